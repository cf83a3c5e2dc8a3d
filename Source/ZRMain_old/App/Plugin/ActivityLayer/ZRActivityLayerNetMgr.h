#pragma once

#include "Platform/Core/EventSource.h"
#include "VUdod/Base/Util/Question.h"
#include "ZRMain_old/App/Plugin/ActivityLayer/ZRActivityConfig.h"

struct IZRActivityLayerNetMgrEvt final : EventSet<IZRActivityLayerNetMgrEvt>
{
    static constexpr GUID iid = "{F85F5450-9A06-4225-9B9D-513467F28430}"_guid;

    Event<const ZRActivityConfig&> OnActivityLayerInfoCallback;
};

// Reads activity documents from the server, pages and files, and fires their entries. Keeps no document.
class ZRActivityLayerNetMgr : public ComClass<IEventSrcImpl<IZRActivityLayerNetMgrEvt>>
{
public:
    static constexpr GUID clsid = "{C0F0EF63-64AA-4017-9379-16495169F99F}"_guid;

    // Asks the server. With the switch LayerMode, the file zr\activityLayers.json replaces its answer.
    void RequestActivityLayerInfo();
    // E_FAIL if the text is no activity document.
    HRESULT ShowWindows(std::u16string_view json);
    HRESULT ShowWindowsFromFile(std::u16string_view path);

private:
    void OnRecvReply_ActivityLayerInfo(const ZRReply& reply, const mavu::love::ActEntranceConfigRsp& slots);

    ZRQuestion m_question;
};
