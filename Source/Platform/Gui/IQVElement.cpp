#include "Platform/Gui/IQVElement.h"

#include "Platform/Core/Log.h"
#include "Platform/Graphics/Private/TextureData.h"
#include "Platform/Gui/Dpi.h"
#include "Platform/Gui/IQVWin.h"
#include "Platform/Gui/Private/Node.h"
#include "Platform/Gui/Private/StyleSheet.h"
#include "Platform/Gui/Private/Values.h"
#include "Platform/Gui/Private/Window.h"

#include <deque>

IQVElement::IQVElement() : m_node(std::make_unique<QVNode>(*this)) {}
IQVElement::~IQVElement()
{
    for (const auto& child : m_node->children.All())
    {
        child->m_node->parent = nullptr;
        child->Destroy();
    }
}

HRESULT IQVElement::Create(IQVElement* parent, IKZData*)
{
    if (parent)
        m_node->Attach(*parent->m_node);
    else
        m_node->Relayout();
    return S_OK;
}

// --- Tree

void* IQVElement::Find(std::u16string_view name, const GUID& id)
{
    std::deque<QVNode*> level{m_node.get()};
    for (; !level.empty(); level.pop_front())
        for (const auto& child : level.front()->children.All())
        {
            void* found = nullptr;
            if (child->m_node->name == name && SUCCEEDED(child->QueryInterface(id, &found)))
                return found;
            level.push_back(child->m_node.get());
        }
    return nullptr;
}

std::vector<ComPtr<IQVElement>> IQVElement::GetChildren() const
{
    const auto all = m_node->children.All();
    return {all.begin(), all.end()};
}
ComPtr<IQVElement> IQVElement::GetParent() const
{
    return m_node->parent ? &m_node->parent->element : nullptr;
}
ComPtr<IQVWin> IQVElement::GetOwnerWin() const
{
    QVWindow* const window = m_node->Window();
    return window ? &window->element : nullptr;
}
HWND IQVElement::GetHandle() const
{
    QVWindow* const window = m_node->Window();
    return window ? window->Handle() : nullptr;
}

void IQVElement::SetName(std::u16string_view name) { m_node->name = name; }
std::u16string IQVElement::GetName() const { return m_node->name; }

bool IQVElement::Close(int32_t)
{
    const ComPtr<IQVElement> held = this;
    const auto answer = Make<IKZData>();
    Fire(QVEvent::Closing, answer);
    if (answer->GetNumber<int32_t>("bCancelClose"))
        return false;
    Fire(QVEvent::Closed);
    Destroy();
    return true;
}
void IQVElement::Destroy() { m_node->Destroy(); }
bool IQVElement::IsDestroyed() const { return m_node->destroyed; }
void IQVElement::RemoveAllChildren()
{
    BeginUpdate();
    for (const auto& child : GetChildren())
        child->Destroy();
    EndUpdate();
}

// --- Place

void IQVElement::SetPos(int32_t x, int32_t y)
{
    const SIZE size = GetSize();
    m_node->MoveTo({x, y, x + size.cx, y + size.cy});
}
POINT IQVElement::GetPos() const { return {m_node->place.left, m_node->place.top}; }
void IQVElement::SetSize(int32_t width, int32_t height)
{
    m_node->wish = {width, height};
    m_node->Relayout();
}
SIZE IQVElement::GetSize() const { return m_node->Size(); }
void IQVElement::SetWidth(int32_t width) { SetSize(width, m_node->wish.cy); }
void IQVElement::SetRect(const RECT& rect)
{
    m_node->wish = {rect.Width(), rect.Height()};
    m_node->MoveTo(rect);
}
RECT IQVElement::GetRect() const { return m_node->place; }

void IQVElement::MoveToScreen(int32_t x, int32_t y)
{
    const RECT now = GetScreenRect();
    const POINT pos = GetPos();
    SetPos(pos.x + Util::QV::DPI::UnscaleX(x - now.left), pos.y + Util::QV::DPI::UnscaleY(y - now.top));
}
RECT IQVElement::GetRectInWindow() const
{
    const POINT origin = m_node->OriginInWindow();
    return {origin.x, origin.y, origin.x + m_node->place.Width(), origin.y + m_node->place.Height()};
}
RECT IQVElement::GetScreenRect() const
{
    const QVWindow* const window = m_node->Window();
    const POINT origin = window ? window->ScreenOrigin() : POINT{};
    const RECT rect = Util::QV::DPI::ScaleRECT(GetRectInWindow());
    return {rect.left + origin.x, rect.top + origin.y, rect.right + origin.x, rect.bottom + origin.y};
}

void IQVElement::SetMargins(int32_t left, int32_t top, int32_t right, int32_t bottom)
{
    m_node->margins = {left, top, right, bottom};
    m_node->Relayout();
}
RECT IQVElement::GetMargins() const { return m_node->margins; }
void IQVElement::SetAnchor(std::u16string_view anchor)
{
    m_node->anchor = QVValues::Edges(anchor);
    m_node->Relayout();
}
void IQVElement::SetFillParent(bool fill) { SetAnchor(fill ? u"TOPLEFT,BOTTOMRIGHT" : u"TOPLEFT"); }
void IQVElement::Arrange()
{
    BeginUpdate();
    EndUpdate();
}

// --- Looks

void IQVElement::SetHidden(bool hidden)
{
    if (m_node->hidden == hidden)
        return;
    const ComPtr<IQVElement> held = this;
    m_node->RedrawAll();
    m_node->hidden = hidden;
    m_node->changes.NoteTurn();
    m_node->RedrawAll();
    if (hidden)
        m_node->GiveUpFocus();
    else
        m_node->changes.NoteArrival();
    if (m_node->window)
        hidden ? m_node->window->Hide() : m_node->window->Show(false);
    m_node->Relayout();
    m_node->TellSized();
}
bool IQVElement::IsHidden() const { return m_node->hidden; }
void IQVElement::SetEnabled(bool enabled)
{
    if (enabled && !IsEnabled())
        m_node->changes.NoteArrival();
    m_node->SetState(QVLooks::Disabled, !enabled);
    if (!enabled)
        m_node->GiveUpFocus();
}
bool IQVElement::IsEnabled() const { return !m_node->IsOff(); }
void IQVElement::SetZOrder(int32_t z) { m_node->SetDepth(z); }
void IQVElement::SetAlpha(uint8_t alpha)
{
    if (std::exchange(m_node->alpha, alpha) != alpha)
        m_node->RedrawAll();
}
uint8_t IQVElement::GetAlpha() const { return m_node->alpha; }
void IQVElement::SetTransform(const IQVTransform* transform)
{
    m_node->RedrawAll();
    m_node->angles = transform ? transform->GetAngles() : IQVTransform::Angles();
    m_node->RedrawAll();
}

void IQVElement::SetStyle(std::u16string_view name)
{
    const QVStyle* const style = QVStyleSheet::Get().FindStyle(name);
    if (!style)
        return Util::Log::Write(Util::Log::Failure, u"QVStyle", u"no style %s", name);
    BeginUpdate();
    m_node->style = name;
    m_node->SetLooks(style->looks);
    for (const auto& [attribute, value] : style->attributes)
        SetAttribute(attribute, value);
    EndUpdate();
}
std::u16string IQVElement::GetStyle() const { return m_node->style; }
void IQVElement::SetBackground(std::u16string_view path)
{
    SetBackground(path.empty() ? nullptr : MakeTexture(Picture::Load(path)));
}
void IQVElement::SetBackground(TexturePtr picture)
{
    m_node->AlterLooks([&](QVLook& look) { look.picture = picture; });
}
void IQVElement::SetBackgroundColor(uint32_t argb)
{
    m_node->AlterLooks([=](QVLook& look) { look.background = look.backgroundEnd = argb; });
}
void IQVElement::SetTooltip(std::u16string_view text) { m_node->tooltip = text; }

void IQVElement::Redraw() { m_node->RedrawAll(); }
void IQVElement::RedrawRect(const RECT& rect) { m_node->Redraw(rect); }
void IQVElement::BeginUpdate() { m_node->Hold(); }
void IQVElement::EndUpdate() { m_node->Release(); }

// --- Attributes

namespace
{
using Setter = bool (*)(IQVElement& element, std::u16string_view value);

template <auto set>
bool SetFlag(IQVElement& element, std::u16string_view value)
{
    const auto flag = QVValues::Flag(value);
    if (flag)
        set(element, *flag);
    return flag.has_value();
}

template <size_t count, auto set>
bool SetNumbers(IQVElement& element, std::u16string_view value)
{
    const auto numbers = QVValues::Numbers<count>(value, IQVElement::Auto);
    if (numbers)
        std::apply([&](auto... number) { set(element, number...); }, *numbers);
    return numbers.has_value();
}

bool SetCursor(IQVElement& element, std::u16string_view value)
{
    constexpr std::pair<std::u16string_view, QVCursor> cursors[] = {{u"arrow", QVCursor::Arrow},
                                                                    {u"hand", QVCursor::Hand},
                                                                    {u"text", QVCursor::Text},
                                                                    {u"move", QVCursor::Move}};
    for (const auto& [name, cursor] : cursors)
        if (name == value)
            return QVNode::Of(element).cursor = cursor, true;
    return false;
}

// Most frequent first.
constexpr std::pair<std::string_view, Setter> setters[] = {
    {"name", [](IQVElement& element, auto value) { return element.SetName(value), true; }},
    {"size", SetNumbers<2, [](auto& element, int32_t w, int32_t h) { element.SetSize(w, h); }>},
    {"pos", SetNumbers<2, [](auto& element, int32_t x, int32_t y) { element.SetPos(x, y); }>},
    {"margins", SetNumbers<4, [](auto& element, int32_t l, int32_t t, int32_t r, int32_t b)
                           { element.SetMargins(l, t, r, b); }>},
    {"anchor", [](IQVElement& element, auto value) { return element.SetAnchor(value), true; }},
    {"style", [](IQVElement& element, auto value) { return element.SetStyle(value), true; }},
    {"fill", SetFlag<[](auto& element, bool fill) { element.SetFillParent(fill); }>},
    {"hidden", SetFlag<[](auto& element, bool hidden) { element.SetHidden(hidden); }>},
    {"disabled", SetFlag<[](auto& element, bool disabled) { element.SetEnabled(!disabled); }>},
    {"alpha", SetNumbers<1, [](auto& element, int32_t alpha) { element.SetAlpha(uint8_t(alpha)); }>},
    {"z", SetNumbers<1, [](auto& element, int32_t z) { element.SetZOrder(z); }>},
    {"tooltip", [](IQVElement& element, auto value) { return element.SetTooltip(value), true; }},
    {"cursor", SetCursor},
    {"collapse", SetFlag<[](auto& element, bool collapses)
                         {
                             QVNode::Of(element).collapses = collapses;
                             element.SetHidden(collapses && element.GetChildren().empty());
                         }>},
    {"yield", SetFlag<[](auto& element, bool yields) { QVNode::Of(element).yields = yields; }>},
    {"keep", SetFlag<[](auto& element, bool keeps) { QVNode::Of(element).keepsRoom = keeps; }>},
    {"focus", SetFlag<[](auto& element, bool takes) {
         QVNode::Of(element).focus = takes ? QVNode::Focus::ByPointer : QVNode::Focus::Never;
     }>},
    {"clip", SetFlag<[](auto& element, bool clip) { QVNode::Of(element).clips = clip; }>},
};
} // namespace

bool IQVElement::SetAttribute(std::string_view name, std::u16string_view value)
{
    for (const auto& [known, set] : setters)
        if (known == name)
            return set(*this, value);
    const auto change = QVLook::Read(name, value);
    if (change)
        m_node->AlterLooks(change);
    return bool(change);
}

// --- Input and events

void IQVElement::SetFocus()
{
    if (QVWindow* const window = m_node->Window())
        window->input.SetFocus(m_node.get());
}
bool IQVElement::HasFocus() const
{
    const QVWindow* const window = m_node->Window();
    return window && window->input.Focus() == m_node.get();
}
void IQVElement::Fire(uint32_t event, IKZData* data)
{
    m_node->Call(QVHandler::Event, event, {.source = this, .data = data});
}
ComPtr<IKZData> IQVElement::GetData()
{
    auto& data = m_node->data;
    if (!data)
        data = Make<IKZData>();
    return data;
}

// --- Hooks

void IQVElement::OnMessage(IQVElement*, QVMessage& message)
{
    if (message.number == QVMsg::HitTest && message.result == QVMessage::ByShape && !m_node->TakesPointer())
        message.result = QVMessage::Outside;
}

// An element is as large as what lies in it.
SIZE IQVElement::CalcSize(int32_t width, int32_t height)
{
    SIZE content;
    m_node->ForEachShownChild(
        [&](QVNode& child)
        {
            const SIZE size = child.WantedSize({width, height});
            const RECT& margins = child.margins;
            if (!child.IsStretchedAcross())
                content.cx = std::max(content.cx, margins.left + size.cx + margins.right);
            if (!child.IsStretchedDown())
                content.cy = std::max(content.cy, margins.top + size.cy + margins.bottom);
        });
    return content;
}
void IQVElement::ArrangeChildren()
{
    for (const auto& child : m_node->children.All())
        child->m_node->Place(child->m_node->WantedPlace(GetSize()));
}

void IQVElement::Draw(QVPainter&) {}
// A click belongs to the nearest element that somebody listens to.
bool IQVElement::Act(QVMessage& message)
{
    if (message.number == QVMsg::RightClick)
        return m_node->FireIfHeard(QVEvent::RightClick);
    if (message.number != QVMsg::LeftClick)
        return false;
    const bool isClicked = m_node->FireIfHeard(QVEvent::Click);
    return m_node->FireIfHeard(QVEvent::LeftClick) || isClicked;
}
bool IQVElement::OnNativeEvent(QVNativeEvent&) { return false; }

void IQVFrame::SetParent(IQVElement* parent)
{
    const ComPtr<IQVElement> held = this;
    QVNode& node = QVNode::Of(*this);
    if (!parent)
        return void(Close());
    node.Detach();
    node.Attach(QVNode::Of(*parent));
    node.RedrawAll();
}
