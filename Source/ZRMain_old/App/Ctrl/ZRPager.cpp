#include "ZRMain_old/App/Ctrl/ZRPager.h"

#include "Platform/Core/StringTable.h"
#include "Platform/Gui/IQVRichText.h"
#include "Platform/Gui/StyleColour.h"

namespace
{
constexpr struct TipItem
{
    std::u16string_view kind;
    std::u16string_view label;
    std::u16string_view textKey;
    std::u16string_view colour;
} failTipItems[] = {{u"text", u"tiptext", u"LoadingFail", u"pagerFailure"},
                    {u"link", u"tiplink", u"Retry", u"accent"}};

void FillFailTip(IQVRichText& tip)
{
    for (const TipItem& each : failTipItems)
    {
        const auto item = Make<IKZData>();
        item->Set("label", each.label);
        item->Set("content", KZLoadString(each.textKey));
        item->Set("font", std::u16string_view(u"Font_12px"));
        for (const char* const state : {"normalColor", "highlightColor", "pushedColor"})
            item->Set(state, Util::QV::StyleColour(each.colour));
        item->Set("underLiner", int32_t(each.kind == u"link"));
        tip.AppendItem(each.kind, item);
    }
}
} // namespace

bool ZRPager::Init(const Plan& plan)
{
    const auto failTip = plan.page->FindByName<IQVRichText>(u"LoadFailTip");
    m_failTip = failTip;
    m_loadingTip = plan.page->FindByName(u"LoadingTip");
    m_previousButton = plan.page->FindByName(plan.previousButton);
    m_nextButton = plan.page->FindByName(plan.nextButton);
    if (!m_failTip || !m_loadingTip || !m_previousButton || !m_nextButton)
        return false;

    m_previous = plan.previous;
    m_next = plan.next;
    m_retry = plan.retry;
    FillFailTip(*failTip);
    m_listener.On(m_previousButton, QVEvent::Click, [this] { Previous(); });
    m_listener.On(m_nextButton, QVEvent::Click, [this] { Next(); });
    m_listener.On(m_failTip, QVEvent::ItemClick, [this] { Retry(); });
    OnShown(false, false);
    return true;
}

void ZRPager::OnShown(bool hasPrevious, bool hasNext)
{
    SetState(State::Shown);
    SetHasPrevious(hasPrevious);
    SetHasNext(hasNext);
}

void ZRPager::Load(const Request& request)
{
    SetState(State::Loading);
    if (FAILED(request()))
        OnFailed();
}

void ZRPager::SetState(State state)
{
    m_loadingTip->SetHidden(state != State::Loading);
    m_failTip->SetHidden(state != State::Failed);
}
