#include "ZRMain_old/App/Plugin/Chat/ZRChatPlugin.h"

#include "Platform/Core/Files.h"
#include "Platform/Core/Paths.h"
#include "VUdod_old/Protocol/AnimationType.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/push.pb.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/Utils/Withdrawn.h"
#include "ZRMain_old/App/ZRAppUtil.h"

using mavu::love::AnimationPush;

ZRChatPlugin::ZRChatPlugin() : ZRTabPlugin(u"TB_Chat")
{
    m_pushes.On(Push::Animation,
                [this](const AnimationPush& push)
                {
                    if (push.type() == AnimationType::ChatLine)
                        AddCommonMessage(push.content());
                });
}

void ZRChatPlugin::OnPageCreated() { GetPage()->SetRoomId(ZRAppUtil::GetRoomId(this)); }

HRESULT ZRChatPlugin::OpenPrivateChat(uint64_t, std::u16string_view) { return RefusePrivateChat(); }

HRESULT ZRChatPlugin::InsertAtPeer(uint64_t uid, std::u16string_view nick)
{
    return GetPage() ? GetPage()->InsertAtPeer(uid, nick) : E_FAIL;
}

HRESULT ZRChatPlugin::ShowCommonMessageFile()
{
    const auto content = FS::ReadFile(FS::CombineQNC(FS::GetAppDataFolder(), u"zr\\commonMessage.json"));
    return content ? AddCommonMessage(*content) : E_FAIL;
}

HRESULT ZRChatPlugin::AddCommonMessage(std::string_view description)
{
    return GetPage() ? GetPage()->AddCommonMessage(description) : E_FAIL;
}
