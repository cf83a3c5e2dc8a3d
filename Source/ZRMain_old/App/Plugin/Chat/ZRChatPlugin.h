#pragma once

#include "ZRMain_old/App/Include/IZRChatPlugin.h"
#include "ZRMain_old/App/Plugin/Chat/ZRChatCtrl.h"
#include "ZRMain_old/App/Plugin/ZRTabPlugin.h"

// The first tab of the right panel, and the way to its page for the rest of the room.
class ZRChatPlugin : public ZRTabPlugin<ZRChatCtrl, IZRChatPlugin>
{
public:
    static constexpr GUID clsid = "{52E8B7D0-1F4A-4C69-93B5-E60A7C2D84F1}"_guid;

    ZRChatPlugin();

    HRESULT OpenPrivateChat(uint64_t uid, std::u16string_view nick) override;
    HRESULT InsertAtPeer(uint64_t uid, std::u16string_view nick) override;
    HRESULT ShowCommonMessageFile() override;

private:
    void OnPageCreated() override;
    HRESULT AddCommonMessage(std::string_view description);

    ZRPushes m_pushes;
};
