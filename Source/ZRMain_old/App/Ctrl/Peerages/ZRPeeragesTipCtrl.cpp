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
    ShowLine(u"peeragesName", Format(KZLoadString(u"Peerage_Name"), peerage.name));
    // Unlike everywhere else, the switch means 星豆 here.
    ShowLine(u"payCount", isOwn ? Format(KZLoadString(u"Peerage_Spent"), GroupDigits(peerage.monthCon))
                                : Format(KZLoadString(u"Peerage_Price"), GroupDigits(peerage.GetNeedCount()),
                                         KZLoadString(ZRPaySwitch::GetGiftSwitch() ? u"Currency_StarBean"
                                                                                   : u"Currency_GoldBean")));
    ShowLine(u"expireTime", isOwn && peerage.failTime
                                ? Format(KZLoadString(u"Peerage_Until"), end.year, end.month, end.day)
                                : u"");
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
                                                 .title = KZLoadString(u"Peerage_Description"),
                                                 .url = KZLoadString(u"URL_Peerages"),
                                                 .width = 456,
                                                 .height = 496});
}
