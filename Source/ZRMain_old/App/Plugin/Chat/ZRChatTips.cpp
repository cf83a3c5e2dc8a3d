#include "ZRMain_old/App/Plugin/Chat/ZRChatTips.h"

#include "Platform/Core/Format.h"
#include "Platform/Core/Text.h"
#include "Platform/Gui/Dpi.h"
#include "Platform/Gui/IQVLabel.h"
#include "Platform/Windows/System.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod/Base/Util/Json.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/ChatViewEx.h"
#include "ZRMain_old/App/ZRAppUtil.h"

#include <json/json.h>

using namespace Util::Convert;
using namespace Util::QV::DPI;

namespace
{
constexpr std::u16string_view peerageMarker = u"{AE65C40B-2292-4EBC-9E50-FDA0911B5914}";
}

std::u16string ZRChatTips::CaptionOf(const ZRPeeragesInfo& peerage, uint64_t uid)
{
    return Format(uR"(%s{"peerages":{"name":%s,"level":%u,"payCount":%u,"uid":"%I64u","expireTime":%u}})",
                  peerageMarker, Json::valueToQuotedString(Utf8FromWS(peerage.name).c_str()), peerage.level,
                  peerage.monthCon, uid, peerage.failTime);
}

void ZRChatTips::Show(std::u16string_view caption, const RECT& rect, uint32_t placementId)
{
    const bool isNew = std::exchange(m_placementId, placementId) != placementId;
    if (caption.starts_with(peerageMarker))
        ShowPeerage(Utf8FromWS(caption.substr(peerageMarker.size())), rect);
    else if (isNew || !m_captionTip || !m_captionTip->IsShown())
        ShowCaption(caption);
}

void ZRChatTips::Leave()
{
    if (m_captionTip)
        m_captionTip->Hide();
    CheckPeeragesTip();
}

void ZRChatTips::Destroy()
{
    m_check.Erase();
    if (const auto tip = std::exchange(m_captionTip, nullptr))
        tip->Destroy();
    if (const auto tip = std::exchange(m_peeragesTip, nullptr))
        tip->Destroy();
}

void ZRChatTips::ShowCaption(std::u16string_view caption)
{
    constexpr int32_t belowPointer = 18;
    if (!m_captionTip)
    {
        m_captionTip = Make<IQVTipWin>();
        m_captionTip->Create(m_view.GetElement());
        Util::QV::FillElementByXtml(u"platformxtml:Chat.xml|ChatTip", m_captionTip);
    }
    if (const auto label = m_captionTip->FindByName<IQVLabel>(u"text"))
        label->SetText(caption);
    const POINT pointer = GetCursorPos();
    m_captionTip->MoveInsideScreen({pointer.x, pointer.y + ScaleY(belowPointer)});
    m_captionTip->Show(false);
}

void ZRChatTips::ShowPeerage(std::string_view description, const RECT& rect)
{
    using namespace ZRUtil::Json;
    // From the badge's bottom left corner. Badge and tip overlap, so that the pointer finds no gap.
    constexpr POINT offset{8, -6};
    const auto root = Parse(description).value_or(::Json::Value());
    const ::Json::Value& told = GetMember(root, "peerages");
    const auto name = GetString(told, "name");
    if (!name || (!m_peeragesTip && !CreatePeeragesTip()))
        return;
    const auto uid = Util::Text::ToNumber<uint64_t>(WSFromUtf8(GetString(told, "uid").value_or("")));
    m_peeragesTip->SetInfo({.level = GetUInt(told, "level").value_or(0),
                            .failTime = GetUInt(told, "expireTime").value_or(0),
                            .monthCon = GetUInt(told, "payCount").value_or(0),
                            .name = WSFromUtf8(*name)},
                           uid && ZRUtil::Core::IsSelf(*uid));
    m_peeragesTip->SetHidden(false);
    const RECT view = m_view.GetElement()->GetScreenRect();
    m_peeragesTip->MoveToScreen(view.left + rect.left + ScaleX(offset.x),
                                view.top + rect.bottom + ScaleY(offset.y));
}

bool ZRChatTips::CreatePeeragesTip()
{
    const auto tip = Make<ZRPeeragesTipCtrl>();
    tip->SetPlugin(m_plugin.Lock());
    if (FAILED(tip->Create(ZRAppUtil::GetMainFrame(m_view.GetElement()))))
        return false;
    m_listener.OnMessage(tip, QVMsg::MouseLeave, [this](QVMessage&) { CheckPeeragesTip(); });
    m_peeragesTip = tip;
    return true;
}

// The tip stays while the pointer is on it and its badge is visible.
void ZRChatTips::CheckPeeragesTip()
{
    constexpr uint64_t interval = 100;
    if (!m_peeragesTip || m_peeragesTip->IsHidden())
        return;
    if (m_peeragesTip->GetScreenRect().Contains(GetCursorPos()) && m_view.IsPictureInSight(m_placementId))
        m_check.SetTimeout(interval);
    else
        m_peeragesTip->SetHidden(true);
}
