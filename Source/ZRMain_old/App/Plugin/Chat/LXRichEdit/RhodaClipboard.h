#pragma once

#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/ClipboardCode.h"

// Pictures: one that is selected leaves as a bitmap; bitmaps and picture files enter.
class CRhodaClipboard final : public CWJClipboardCode
{
public:
    void Encode(const CKZRichEditCtrl& edit, CKZOleDataSource& data) const override;
    bool CanDecode(const CKZOleDataSource& data) const override;
    bool Decode(CKZRichEditCtrl& edit, const CKZOleDataSource& data) const override;
};
