#include "ZRMain_old/App/Ctrl/Peerages/ZRPeeragesTipCtrl.h"

#include "Platform/Core/Clock.h"
#include "Platform/Core/Digits.h"
#include "Platform/Core/Log.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Gui/IQVLabel.h"
#include "ZRMain_old/App/Ctrl/ActivityWindow.h"
#include "ZRMain_old/App/Include/ZRPayment.h"
#include "ZRMain_old/App/ZRAppUtil.h"

using Util::Text::GroupDigits;

HRESULT ZRPeeragesTipCtrl::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml_old:Profile.xml|PeeragesTipCtrl", parent)))
    {
        Util::Log::Write(Util::Log::Failure, u"PeeragesTipCtrl", u"Create Fail");
        return E_FAIL;
    }
    On(Find(u"infoBtn"), QVEvent::Click, [this] { OpenDescription(); });
    return S_OK;
}

void ZRPeeragesTipCtrl::SetInfo(const ZRPeeragesInfo& peerage, bool isOwn)
{
    const Clock::Date end = Clock::LocalDate(peerage.failTime);
    ShowLine(u"peeragesName", Format(u"%s勋章", peerage.name));
    // Unlike everywhere else, the switch means 星豆 here.
    ShowLine(u"payCount", isOwn ? Format(u"近30天已消费%s星豆", GroupDigits(peerage.monthCon))
                                : Format(u"近30天消费%s%s可获得", GroupDigits(peerage.GetNeedCount()),
                                         ZRPaySwitch::GetGiftSwitch() ? u"星豆" : u"金豆"));
    ShowLine(u"expireTime",
             isOwn && peerage.failTime ? Format(u"有效期至：%d-%d-%d", end.year, end.month, end.day) : u"");
}

void ZRPeeragesTipCtrl::ShowLine(std::u16string_view name, std::u16string_view text)
{
    if (const auto line = Find<IQVLabel>(name))
    {
        line->SetText(text);
        line->SetHidden(text.empty());
    }
}

void ZRPeeragesTipCtrl::OpenDescription()
{
    ZRUtil::OpenActivityWindow(m_plugin.Lock(), {.id = "peerages_info",
                                                 .title = u"爵位说明",
                                                 .url = KZLoadString(u"URL_Peerages"),
                                                 .width = 456,
                                                 .height = 496});
}
