#pragma once

#include "Platform/Com/ComClass.h"
#include "Platform/Windows/Clipboard.h"

// What leaves or enters a rich edit: one content in several formats, in the order in which they were first
// set. The codecs fill and read it.
class CKZOleDataSource : public ComSelf<CKZOleDataSource>, public ClipboardData
{
public:
    static constexpr GUID clsid = "{2B647183-37B6-4EFE-9128-B4D30AD06C44}"_guid;
    static constexpr GUID iid = clsid;

    CKZOleDataSource() = default;
    explicit CKZOleDataSource(const ClipboardData& data) : ClipboardData(data) {}
};
