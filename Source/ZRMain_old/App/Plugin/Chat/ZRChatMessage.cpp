#include "ZRMain_old/App/Plugin/Chat/ZRChatMessage.h"

#include "Platform/Core/Encode.h"
#include "Platform/Core/PlatformCore.h"
#include "Platform/Core/Text.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod/Base/Util/Protocol.h"
#include "VUdod_old/Protocol/msginfo.pb.h"

using namespace corvane::im::bj;
using namespace Util::Convert;

namespace
{
constexpr std::string_view infoTag = "MIF";
}

IZRMessage& ZRChatMessage::Inner()
{
    if (!m_inner)
        m_inner = Util::Core::CreateObject<IZRMessage>();
    return *m_inner;
}

void ZRChatMessage::Init()
{
    const uint64_t self = ZRUtil::Core::GetSelfUid();
    SetSender(std::to_string(self));

    MsgInfo info;
    info.set_value_1(1);
    info.set_type(MSG_INFO_TYPE_6);
    info.set_text(Utf8FromWS(ZRUtil::Kernel::GetNickByUid(self)));
    const auto element = Util::Core::CreateObject<IZRCustomElement>();
    element->SetTag(infoTag);
    element->SetData(Util::Encode::ToBase64(ZRUtil::Protocol::SerializeMessageToBuffer(info)->Bytes()));
    AddElement(element);
}

HRESULT ZRChatMessage::Attach(IZRMessage* message)
{
    if (!message)
        return E_FAIL;
    m_inner = message;
    return FindInfo() ? S_OK : E_FAIL;
}

ComPtr<IZRCustomElement> ZRChatMessage::FindInfo()
{
    const auto first = Query<IZRCustomElement>(GetElement(0));
    return first && first->GetTag() == infoTag ? first : nullptr;
}

uint64_t ZRChatMessage::GetSenderUid()
{
    return Util::Text::ToNumber<uint64_t>(WSFromUtf8(GetSender())).value_or(0);
}

std::u16string ZRChatMessage::GetSenderNick()
{
    const auto element = FindInfo();
    const auto bytes = element ? Util::Encode::FromBase64(element->GetData()) : std::nullopt;
    MsgInfo info;
    if (!bytes || !ZRUtil::Protocol::ParseBufferToMessage(info, Make<IKZBuffer>(*bytes)))
        return {};
    return WSFromUtf8(info.text());
}

std::u16string ZRChatMessage::GetText()
{
    std::u16string all;
    for (uint32_t index = 0; index < GetElementCount(); ++index)
        if (const auto text = Query<IZRTextElement>(GetElement(index)))
            all += text->GetText();
    return all;
}
