/*
 * Builds, fills and takes down a scrolling list of message items. NewItem gives an item the view's
 * looks, inserts it and makes it current; the functions that add content then work on that current
 * item until another takes its place. Items leave through RemoveItem, whether Trim,
 * RemoveItemsByType or RemoveAllItems asks for it, so raw pointers, layout, selection and embedded
 * elements are put right in one place. Handlers are called during removals and may change the
 * view, which is why counts are read again and state is settled before such calls.
 */
#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/ChatViewEx.h"

#include "Platform/Core/Log.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Gui/IQVImage.h"

using Util::Log::Detail;
using Util::Log::Information;

namespace
{
// Places in the table of icons.
enum TipIcon : size_t
{
    NoticeIcon,
    RemindIcon,
    WarningIcon,
    GreenIcon,
    YellowIcon,
    RedIcon
};

// NoIcon and Bare would end up in the default case, so AddTips tests for them before it calls
// this.
std::pair<TipIcon, CChatViewEx::Colour> LooksOfTips(int32_t kind)
{
    using enum CChatViewEx::Tips;
    using enum CChatViewEx::Colour;
    switch (kind)
    {
    case Notice: return {NoticeIcon, OtherTips};
    case Remind: return {RemindIcon, OtherTips};
    case Warning: return {WarningIcon, WarningTips};
    case Red: return {RedIcon, AlarmTips};
    case Green: return {GreenIcon, OtherTips};
    case Yellow: return {YellowIcon, OtherTips};
    default: return {RedIcon, WarningTips};
    }
}

// Turns the result of a search into that of a removal: null means that no item was found, so
// nothing is detached and the answer is false.
bool Detach(CViewItemBase* framed)
{
    if (framed)
        framed->DetachFrame();
    return framed;
}
} // namespace

// --- Life and set-up

CChatViewEx::CChatViewEx()
{
    m_itemLooks.font.name = KZLoadString(u"FontSong");
    // A COLORREF has red in its lowest byte, so 0x0000FF is pure red. Places that are not set here
    // stay 0, which is black.
    m_colours[WarningTips] = 0x1BA7EA;
    m_colours[AlarmTips] = 0x0000FF;
    m_colours[OtherTips] = 0x008000;
    m_colours[TicketLinks] = 0x70AD47;
    m_colours[UrlLinks] = CRichText::defaultLinkColour;
    m_objects.links.onLinkRemove = [this](const TRICHLINK& link) { OnLinkRemove(link); };
    m_objects.pictures.onNextFrame = [this](const TRICHIMGEX& picture) { OnNextFrame(picture); };

    m_bar.SetOwner(this);
    // Replaces the bar's default style, which has both arrows, by one without arrows or buttons.
    m_bar.SetStyle(0);
    m_bar.SetLineStep(16);
    m_bar.SetMargin(1);
    m_bar.SetVisible(false);
    SetScrollBarWidth(10);
}

// During this destructor, virtual calls reach only the versions of this class. A derived view that
// overrides DeleteItem or ReleaseAllItems must call Destroy in its own destructor to get its items
// back.
CChatViewEx::~CChatViewEx() { Destroy(); }

// Refuses a second element, so Destroy must come between two calls.
bool CChatViewEx::Create(IQVElement* parent)
{
    constexpr uint32_t hoverDelay = 100;
    if (!parent || m_element)
        return KZAssert(u"0"), false;
    m_element = Make<IQVImage>();
    m_element->SetName(u"ChatViewEx");
    m_element->SetAttribute("clip", u"1");
    m_element->SetAttribute("focus", u"1");
    m_element->SetFillParent(true);
    // Applies margins that were set before there was an element; until now, SetViewRect could only
    // store them.
    SetViewRect(m_viewRect);
    m_events.Attach(m_element, this, hoverDelay);
    m_listener.OnDestroyed(m_element, [this] { Destroy(); });
    m_repaints.SetElement(m_element);
    m_faces.LoadFaces();
    InitScrollBar();
    InitTipIcons();
    return SUCCEEDED(m_element->Create(parent));
}

void CChatViewEx::InitTipIcons()
{
    // The order must be that of TipIcon, because AddTips uses a TipIcon as index: YellowIcon is 4,
    // and "yel" is the fifth name.
    for (const char16_t* const name : {u"notice", u"remind", u"warning", u"grn", u"yel", u"red"})
        m_tipIcons.push_back(Format(u"platformres:ChatFrame\\%sIcon.png", name));
}

void CChatViewEx::Destroy()
{
    // Events and listener go first, so that neither input nor the end of the element calls back
    // into a view that is half taken down.
    m_events.Detach();
    m_listener.LeaveAll();
    // Must run while m_element is still set: OnFrameRemove destroys an embedded element only if
    // its parent is m_element.
    RemoveAllItems();
    m_bar.OnLButtonUp({});
    m_press.End();
    m_repaints.SetElement(nullptr);
    // The member is null before the element is destroyed, so a nested call of Destroy finds
    // nothing left to destroy.
    if (const auto element = std::exchange(m_element, nullptr))
        element->Destroy();
}

void CChatViewEx::SetVisible(bool show)
{
    CDuiCtrl::SetVisible(show);
    if (!m_element)
        return KZAssert(u"0");
    m_element->SetHidden(!show);
    Util::Log::Write(Information, u"RoomShowChatView", u"房间公屏是否显示：%lu", show);
    OnMouseLeave();
}

void CChatViewEx::SetViewRect(const RECT& margins)
{
    m_viewRect = margins;
    if (m_element)
        m_element->SetMargins(margins.left, margins.top, margins.right, margins.bottom);
}

void CChatViewEx::AddEventHandler(IChatEventEx* handler)
{
    if (handler)
        m_handlers.Add(handler);
}

void CChatViewEx::SetMaxItem(int32_t count)
{
    Util::Log::Write(Information, u"ChatViewEx", u"设置最大显示条数: %d.", count);
    m_maxItems = count;
}

void CChatViewEx::SetColor(size_t index, COLORREF colour)
{
    if (index >= m_colours.size())
        return KZAssert(u"0");
    // AddTips reads the colours of tips and Prepare those of links, both while an item is being
    // made.
    m_colours[index] = colour;
}

void CChatViewEx::SetTipIcon(int32_t kind, std::u16string_view path)
{
    // The icons by number, which is not the order of the kinds of AddTips: the last two are the other way
    // round.
    constexpr TipIcon icons[] = {NoticeIcon, RemindIcon, RedIcon, WarningIcon};
    // A negative kind becomes a huge size_t, so this one test refuses it too. Only 0 to 3 pass,
    // which leaves no way to set the green and yellow icons here.
    if (size_t(kind) >= std::size(icons))
        return KZAssert(u"0");
    (icons[kind] < m_tipIcons.size() ? m_tipIcons[icons[kind]] : m_tipIcons.emplace_back()) = path;
}

void CChatViewEx::SetItemAlign(CRichText::Align align, CRichText::VAlign vAlign)
{
    m_itemLooks.align = align;
    m_itemLooks.vAlign = vAlign;
}

// --- Items

std::unique_ptr<CViewItemBase> CChatViewEx::CreateItem(int32_t, uint32_t)
{
    // The type can be ignored here because NewItem sets it on whatever item it gets.
    return std::make_unique<CViewItemBase>();
}

CViewItemBase* CChatViewEx::NewItem(int32_t type, bool atTop, uint32_t param)
{
    // The new item moves the others away from under a resting pointer.
    if (!m_layout.IsHeld() && (m_bar.IsVisible() || !m_layout.newestIsLast))
        Hover(nullptr);
    // Trimming comes before CreateItem, so a view with a pool has the old items back when it is
    // asked for a new one. If CreateItem then fails, the trimmed items are gone all the same.
    Trim();
    std::unique_ptr<CViewItemBase> item = CreateItem(type, param);
    if (!item)
        return KZAssert(u"创建新对象失败。"), nullptr;
    Prepare(*item);
    item->SetType(type);
    // A raw pointer, as ownership moves into m_items below. RemoveItem sets it to null when the
    // item goes.
    m_current = item.get();
    // A new item goes to the end, or, at the top, behind the pinned items that lead the list. With
    // two of those, an ordinary item gets index 2 and a pinned one index 0.
    auto place = m_items.end();
    if (atTop || !m_layout.newestIsLast)
        place =
            item->IsPinned() ? m_items.begin() : std::ranges::find_if_not(m_items, &CViewItemBase::IsPinned);
    const auto index = int32_t(place - m_items.begin());
    m_items.Insert(index, std::move(item));
    m_selection.OnInserted(index);
    RecalcLayout(index);
    return m_current;
}

void CChatViewEx::Prepare(CViewItemBase& item)
{
    const ItemLooks& looks = m_itemLooks;
    // CreateItem may hand out an item that was used before, so its old state is cleared before the
    // looks are applied.
    item.Reset();
    item.SetObjects(&m_objects);
    item.SetLinkUnderline(looks.underlinesLinks);
    item.SetFont(looks.font.name, looks.font.size, looks.font.style);
    item.SetTextColor(looks.colour, looks.background);
    item.SetAlign(looks.align);
    item.SetVAlign(looks.vAlign);
    item.SetMargins(looks.padding);
    item.SetShowPressed(looks.showsPressed);
    item.SetTicketLinkColor(m_colours[TicketLinks]);
    item.SetUrlLinkColor(m_colours[UrlLinks]);
    item.SetSelColors(looks.selection);
    item.SetEventSink(this);
}

// Removes old items until there is room for a new one. In a view with the newest item at the top, that item
// always stays.
void CChatViewEx::Trim()
{
    const int32_t staying = m_layout.newestIsLast ? 0 : 1;
    const auto count = [this] { return m_items.Count(); };
    // Counts the items that may not be trimmed and steps over them. With a limit of 3 and items A,
    // B, C, of which A must stay, passed becomes 1, B is removed, and the count of 2 ends the
    // loop. If no item can go, the view exceeds its limit.
    for (int32_t passed = 0; m_maxItems > 0 && count() >= m_maxItems && passed < count() - staying;)
        if (const int32_t oldest = m_layout.newestIsLast ? passed : count() - 1 - passed;
            m_items[oldest].CanTrim())
            RemoveItem(oldest);
        else
            ++passed;
}

bool CChatViewEx::RemoveItem(int32_t index)
{
    // RemoveAllItems relies on this false to end its loop.
    if (index < 0 || index >= m_items.Count())
        return false;
    // The local pointer keeps the item alive until the handlers below have run.
    std::unique_ptr<CViewItemBase> item = m_items.Remove(index);
    for (CViewItemBase** const named : {&m_current, &m_hovered, &m_rightPressed})
        if (*named == item.get())
            *named = nullptr;
    m_layout.OnRemoved(*item, index);
    m_selection.OnRemoved(index, m_press.IsDown());
    // This index lies past the last item, so no remaining item is named as moved; m_layout has
    // already heard of the gap through OnRemoved.
    RecalcLayout(m_items.Count());

    // The view is in order again, so the handlers that are called below may use it.
    item->OnMouseLeave();
    // From here on the item cannot report to the view, so the removal of its element is passed on
    // directly below.
    item->SetEventSink(nullptr);
    if (const std::optional<QVObjt> frame = item->GetFrame())
        OnFrameRemove(frame->element, frame->id, frame->value2);
    item->Reset();
    DeleteItem(std::move(item));
    return true;
}

int32_t CChatViewEx::RemoveItemsByType(int32_t type)
{
    int32_t removed = 0;
    // Going backwards keeps the indexes still to be visited valid. The index is checked again each
    // time because a handler called by RemoveItem may have removed further items.
    for (int32_t index = m_items.Count() - 1; index >= 0; --index)
        removed += index < m_items.Count() && m_items[index].GetType() == type && RemoveItem(index);
    return removed;
}

void CChatViewEx::RemoveAllItems()
{
    while (RemoveItem(0))
        continue;
    ReleaseAllItems();
    m_objects.links.Clear();
    m_objects.pictures.Clear();
    m_frames.RestartIds();
    // Emptying the view also ends a scroll lock.
    m_layout.Hold(false);
}

void CChatViewEx::Clear()
{
    RemoveAllItems();
    Util::Log::Write(Information, u"ChatViewExLog", u"Clear ChatViewEx.");
}

// --- Content

bool CChatViewEx::HasCurrent() const
{
    if (!m_current)
        KZAssert(u"请先调用NewItem。");
    return m_current;
}

void CChatViewEx::SetFont(std::u16string_view name, int32_t size, uint32_t style, COLORREF colour)
{
    // With the default range of 8 to 22, a size of 40 becomes 22.
    size = std::clamp(size, m_fontSizes.first, m_fontSizes.second);
    Util::Log::Write(Detail, u"chatviewFont", u"基类设置字体 Font:%s, size:%lu", name, size);
    // Passes no background, so one that was set earlier is replaced by noColour.
    SetTextColor(colour);
    if (m_current)
        m_current->SetFont(name, size, style);
    else
        m_itemLooks.font = {std::u16string(name), size, style};
}

void CChatViewEx::SetTextColor(COLORREF colour, COLORREF background)
{
    // Once there is a current item, the defaults for later items stay as they are. They can be
    // changed only before the first NewItem or after the current item has been removed.
    if (m_current)
        return m_current->SetTextColor(colour, background);
    m_itemLooks.colour = colour;
    m_itemLooks.background = background;
}

void CChatViewEx::SetItemLineSpacing(int32_t spacing)
{
    if (m_current)
        m_current->SetLineSpacing(spacing);
}

void CChatViewEx::SetItemLinkUnderline(bool always)
{
    if (m_current)
        m_current->SetLinkUnderline(always);
}

bool CChatViewEx::AddText(std::u16string_view text, bool parseAddresses, bool parseTickets)
{
    // The filter has the first go at the text; the item gets it unchanged only if the filter
    // returns false.
    return HasCurrent() && (m_filter.Filter(*m_current, text, parseAddresses, parseTickets) ||
                            m_current->AddText(text, parseAddresses, parseTickets) > 0);
}

uint32_t CChatViewEx::AddLink(TRICHLINK link, COLORREF colour)
{
    if (link.text.empty())
        return KZAssert(u"尝试添加一个空的超链接。"), 0;
    return HasCurrent() ? m_current->AddLink(std::move(link), colour) : 0;
}

bool CChatViewEx::AddSysFace(int32_t number)
{
    // A known face is added as an image, whose id of 0 turns into false. For an unknown number, a
    // text takes the place of the face.
    if (const TFACE* const face = m_faces.FindFace(number))
        return AddImage(
            {.path = face->path, .kind = RunKind::Face, .caption = face->name, .faceNumber = number});
    return HasCurrent() && m_current->AddText(KZLoadString(u"UnknownSysFace"));
}

uint32_t CChatViewEx::AddImage(const TRICHIMAGE& image, uint32_t* linkId)
{
    // Without a current item, linkId is not written.
    const uint32_t id = HasCurrent() ? m_current->AddImage(image, linkId) : 0;
    Util::Log::Write(Detail, u"ChatViewExLog", u"ImageID: %d.", id);
    return id;
}

bool CChatViewEx::AddTips(std::u16string_view text, COLORREF colour, int32_t kind)
{
    if (text.empty())
        return KZAssert(u"尝试添加一个空的Tips。"), false;
    // The tip becomes the current item, so content added afterwards lands in it until the next
    // NewItem.
    CViewItemBase* const item = NewItem(tipsItemType);
    if (!item)
        return KZAssert(u"NewItem失败。"), false;
    if (kind != NoIcon && kind != Bare)
    {
        const auto [icon, ownColour] = LooksOfTips(kind);
        // An override of InitTipIcons may supply fewer icons; the tip then goes without one but
        // keeps its colour.
        if (icon < m_tipIcons.size())
            item->AddImage({.path = m_tipIcons[icon], .kind = RunKind::Icon});
        item->SetTextColor(m_colours[ownColour]);
        item->AddText(u" ");
    }
    // Comes after the colour of the kind, so that the caller's colour wins.
    if (colour != noColour)
        item->SetTextColor(colour);
    return item->AddText(text);
}

uint32_t CChatViewEx::ReplaceImg(uint32_t placementId, const TRICHIMAGE& image, uint32_t* linkId)
{
    const TRICHIMGPOS* const old = m_objects.pictures.FindPlacement(placementId);
    if (!old)
        return KZAssert(u"0"), 0;
    // The item is found through the placement, so it need not be the current one.
    const uint32_t id = old->owner->ReplaceImage(placementId, image, linkId);
    Util::Log::Write(Detail, u"ChatViewExLog", u"ReplaceImage, OldID: %d NewID: %d.", placementId, id);
    return id;
}

uint32_t CChatViewEx::UpdateItemLink(uint32_t linkId, CViewItemBase* item, std::u16string_view text,
                                     COLORREF colour, COLORREF background)
{
    return item ? item->UpdateLink(linkId, text, colour, background) : (KZAssert(u"0"), 0);
}

bool CChatViewEx::ClearItemLink(CViewItemBase* item, uint32_t linkId)
{
    item ? item->ClearLinkFlag(linkId) : KZAssert(u"0");
    // True says only that there was an item, not that it has such a link.
    return item;
}

void CChatViewEx::OnLinkRemove(const TRICHLINK& link)
{
    m_filter.ForgetLink(link.id);
    if (link.kind == TRICHLINK::Other)
        m_handlers.Fire(&IChatEventEx::OnPictureLinkRemove, link);
}

// --- Elements in items

uint32_t CChatViewEx::AddQVObjt(IQVFrame* element, uint32_t value1, uint32_t value2)
{
    // An item can hold one element only, and an element that is already a child of the view is
    // refused.
    if (!m_element || !m_current || m_current->HasFrame() ||
        (element && (element->IsDestroyed() || element->GetParent() == m_element)))
        return KZAssert(u"添加QVObjt，状态错误。"), 0;
    Util::Log::Write(Detail, u"ChatViewEx", u"添加QV对象： %p %u %u", element, value1, value2);
    return m_frames.Add(*m_current, {.element = element, .value1 = value1, .value2 = value2}, m_element);
}

uint32_t CChatViewEx::GetQVObjtValue(uint32_t id) const
{
    const CViewItemBase* const item = m_frames.Find(id);
    // An unknown id also gives 0, so callers cannot tell it from a stored 0.
    return item ? item->GetFrame()->value2 : 0;
}

bool CChatViewEx::RemoveQVObjt(const IQVFrame* element) { return Detach(m_frames.Find(element)); }
bool CChatViewEx::RemoveQVObjtById(uint32_t id) { return Detach(m_frames.Find(id)); }

void CChatViewEx::OnFrameRemove(IQVFrame* element, uint32_t recordId, uint32_t value2)
{
    // A handler may call Destroy, which sets m_element to null. The copy keeps the element alive
    // and the comparison below valid.
    const ComPtr<IQVElement> own = m_element;
    m_frames.Forget(element);
    m_handlers.Fire(&IChatEventEx::OnQVObjtRemove, element, recordId, value2);
    // A handler can keep the embedded element by giving it another parent; it is then not
    // destroyed.
    if (element->GetParent() == own)
        element->Destroy();
}
