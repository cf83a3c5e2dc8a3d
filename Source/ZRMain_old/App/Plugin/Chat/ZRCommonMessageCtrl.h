#pragma once

#include "VUdod/Base/Ctrls/ControlBase.h"
#include "ZRMain_old/App/Ctrl/NetImageCtrlHelper.h"

#include <list>

// A line of the chat that the server describes, as in Resources/Web/Chat/Couple.json: pictures, labels, texts
// of several runs, and panels of those. Whatever is described, it stays inside the line, and opens no file
// but the program's own pictures.
class ZRCommonMessageCtrl : public ComExtension<ZRCommonMessageCtrl, ControlBase<IQVControl>>
{
public:
    static constexpr GUID clsid = "{02D028F2-F386-4300-A295-A096751B8372}"_guid;
    static constexpr GUID iid = "{FDD7D8D8-4999-4745-B0CD-F6F9EC83944D}"_guid;

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    // Once. E_FAIL unless it is JSON of version 1 with some "content".
    HRESULT SetMessage(std::string_view description);

private:
    class Builder;

    void OnDestroy() override { m_downloads.clear(); }

    std::list<NetImageCtrlHelper> m_downloads;
};
