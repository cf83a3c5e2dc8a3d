#include "ZRMain_old/App/Ctrl/FloatingTip/ZRFloatingTipCtrl.h"

#include "Platform/Core/Log.h"
#include "Platform/Gui/IQVRichText.h"
#include "Platform/Gui/StyleColour.h"

HRESULT ZRFloatingTipCtrl::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml:Misc.xml|FloatingTipCtrl", parent)))
    {
        Util::Log::Write(Util::Log::Failure, u"FloatingTipCtrl", u"Create Fail");
        return E_FAIL;
    }
    On(Find(u"close"), QVEvent::Click, [this] { Close(); });
    On(Find(u"tipContent"), QVEvent::ItemClick,
       [this]
       {
           const ComPtr<IQVElement> held = this;
           Fire(LinkClicked);
           Close();
       });
    return S_OK;
}

void ZRFloatingTipCtrl::AddItem(std::u16string_view kind, std::u16string_view text)
{
    const auto content = Find<IQVRichText>(u"tipContent");
    if (!content)
        return;
    const auto item = Make<IKZData>();
    item->Set("content", text);
    if (kind == u"link")
    {
        item->Set("normalColor", Util::QV::StyleColour(u"accent"));
        item->Set("highlightColor", Util::QV::StyleColour(u"accent"));
        item->Set("pushedColor", Util::QV::StyleColour(u"accentPressed"));
        item->Set("underLiner", 1);
    }
    content->AppendItem(kind, item);
}
