#include "ZRMain_old/App/Plugin/Gift/Panel/ZRGiftCountPage.h"

#include "Platform/Core/Format.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Core/Text.h"
#include "Platform/Gui/Keys.h"
#include "ZRMain_old/App/Include/IZRGift.h"
#include "ZRMain_old/App/Plugin/Gift/Panel/ZRGiftCountItem.h"

ZRGiftCountPage::ZRGiftCountPage(IQVElement* list, IZRGift* gifts, uint32_t giftId, OnChoice onChoice)
    : m_onChoice(std::move(onChoice))
{
    list->BeginUpdate();
    if (gifts)
        AddItems(list, *gifts, giftId);
    AddEditRow(list);
    list->EndUpdate();
}

void ZRGiftCountPage::AddItems(IQVElement* list, IZRGift& gifts, uint32_t giftId)
{
    for (const ZRGiftWord& entry : gifts.GetGiftWordConfig())
    {
        const auto item = Make<ZRGiftCountItem>();
        if (FAILED(item->Create(list)))
            return;
        const std::u16string number = Util::Text::FromNumber(entry.count);
        const auto level = gifts.GetGiftEffectLevel(giftId, entry.count);
        item->SetContent(number,
                         level ? Format(KZLoadString(u"GiftEffect"), entry.word, *level) : entry.word);
        item->SetName(number);
        m_listener.On(item, QVEvent::Click,
                      [onChoice = m_onChoice, count = entry.count] { onChoice(count); });
    }
}

void ZRGiftCountPage::AddEditRow(IQVElement* list)
{
    const auto row = Util::QV::CreateElementByXtml(u"platformxtml_old:Gift.xml|CountListItemEdit", list);
    if (!row)
        return;
    const auto edit = row->FindByName<IQVEdit>(u"content1");
    const auto ground = row->FindByName(u"editBk");
    const auto ok = row->FindByName(u"edit_ok");
    if (!edit || !ground || !ok)
        return;

    m_edit = edit;
    m_listener.On(ok, QVEvent::Click, [this] { TakeTyped(); });
    m_listener.OnMessage(edit, QVMsg::KeyDown,
                         [this](QVMessage& message)
                         {
                             message.handled = message.key == QVKey::Return;
                             if (message.handled)
                                 TakeTyped();
                         });
    m_listener.On(edit, QVEvent::EditEntered,
                  [ok, ground]
                  {
                      ok->SetHidden(false);
                      ground->SetBackground(u"platformres:\\Gift\\input_selected.png");
                  });
}

bool ZRGiftCountPage::TakeTyped()
{
    const std::u16string typed = m_edit ? m_edit->GetText() : u"";
    if (typed.empty())
        return true;
    const auto count = Util::Text::ToNumber<int32_t>(typed);
    if (count.value_or(0) <= 0)
        return m_edit->SetText({}), false;
    const OnChoice choose = m_onChoice; // the choice closes the page, and destroys this object
    choose(uint32_t(*count));
    return true;
}
