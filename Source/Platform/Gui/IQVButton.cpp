#include "Platform/Gui/IQVButton.h"

#include "Platform/Graphics/Private/TextureData.h"
#include "Platform/Gui/Dpi.h"
#include "Platform/Gui/Keys.h"
#include "Platform/Gui/Private/Node.h"
#include "Platform/Gui/Private/Painter.h"
#include "Platform/Gui/Private/TextState.h"
#include "Platform/Gui/Private/Values.h"

namespace
{
constexpr int32_t dropDownWidth = 20;
} // namespace

IQVButton::IQVButton()
{
    QVNode& node = QVNode::Of(*this);
    node.SetKind(u"Button");
    node.focus = QVNode::Focus::ByKey;
    node.cursor = QVCursor::Hand;
}

void IQVButton::SetPicture(std::u16string_view path) { SetImage(MakeTexture(Picture::Load(path))); }
void IQVButton::SetImage(TexturePtr image)
{
    GetTextState().picture = std::move(image);
    QVNode& node = QVNode::Of(*this);
    node.Redraw(node.Box());
    node.ContentChanged();
}
void IQVButton::SetContentOffset(int32_t x, int32_t y)
{
    GetTextState().offset = {x, y};
    Redraw();
}
void IQVButton::SetState(uint32_t state)
{
    for (const auto bit : {QVLooks::Hovered, QVLooks::Pressed, QVLooks::Chosen})
        QVNode::Of(*this).SetState(bit, state & bit);
}
uint32_t IQVButton::GetState() const { return QVNode::Of(*this).state & (Hovered | Pressed | Chosen); }

bool IQVButton::SetAttribute(std::string_view name, std::u16string_view value)
{
    if (name == "careful")
        return QVValues::Take(QVValues::Flag(value), [this](bool careful) { m_isCareful = careful; });
    if (name != "picture")
        return IQVText::SetAttribute(name, value);
    SetPicture(value);
    return true;
}

bool IQVButton::Act(QVMessage& message)
{
    const bool isClick =
        message.number == QVMsg::LeftClick ||
        (message.number == QVMsg::KeyDown && (message.key == QVKey::Return || message.key == QVKey::Space));
    if (isClick)
        OnClick();
    // A press on a button must start nothing else, such as a move of the window.
    return isClick || message.number == QVMsg::LeftDown || IQVText::Act(message);
}

void IQVButton::OnClick()
{
    QVNode::Of(*this).FireIfHeard(QVEvent::Click);
    QVNode::Of(*this).FireIfHeard(QVEvent::LeftClick);
}

// --- Push button

bool IQVPushButton::IsPushed() const { return GetState() & Chosen; }
void IQVPushButton::SetPushed(bool pushed) { QVNode::Of(*this).SetState(QVLooks::Chosen, pushed); }
void IQVPushButton::OnClick()
{
    const ComPtr<IQVElement> held = this;
    SetPushed(!IsPushed());
    const auto data = Make<IKZData>();
    data->Set("bPushed", IsPushed());
    Fire(QVEvent::PushedChange, data);
    IQVButton::OnClick();
}

// --- Check box

IQVCheckBox::IQVCheckBox() { QVNode::Of(*this).SetKind(u"CheckBox"); }
bool IQVCheckBox::IsChecked() const { return GetState() & Chosen; }
void IQVCheckBox::SetChecked(bool checked)
{
    QVNode::Of(*this).SetState(QVLooks::Chosen, checked);
    if (!checked || m_group.empty() || !GetParent())
        return;
    for (const auto& other : GetParent()->GetChildren())
        if (const auto box = Query<IQVCheckBox>(other); box && box.Get() != this && box->m_group == m_group)
            box->SetChecked(false);
}

bool IQVCheckBox::SetAttribute(std::string_view name, std::u16string_view value)
{
    if (name == "group")
        return m_group = value, true;
    const auto checked = QVValues::Flag(value);
    if (name != "checked" || !checked)
        return IQVButton::SetAttribute(name, value);
    SetChecked(*checked);
    return true;
}

void IQVCheckBox::OnClick()
{
    const ComPtr<IQVElement> held = this;
    // A click cannot uncheck a box of a group, as one of them must stay checked.
    if (!IsChecked() || m_group.empty())
    {
        SetChecked(!IsChecked());
        Fire(QVEvent::CheckedChange);
    }
    IQVButton::OnClick();
}

// --- Combo button

bool IQVComboButton::IsDropDown(POINT screen) const
{
    return screen.x >= GetScreenRect().right - Util::QV::DPI::ScaleX(dropDownWidth);
}

bool IQVComboButton::Act(QVMessage& message)
{
    const ComPtr<IQVElement> held = this;
    const uint32_t key = message.number == QVMsg::KeyDown ? message.key : 0;
    if (key == QVKey::Down)
        return Fire(QVEvent::DropDownClick), true;
    if (key == QVKey::Return || key == QVKey::Space)
        Fire(QVEvent::MainClick);
    else if (message.number == QVMsg::LeftClick)
        Fire(IsDropDown(message.point) ? QVEvent::DropDownClick : QVEvent::MainClick);
    return IQVButton::Act(message);
}

void IQVComboButton::Draw(QVPainter& painter)
{
    IQVButton::Draw(painter);
    const QVNode& node = QVNode::Of(*this);
    painter.DrawChevron(dropDownWidth, node.looks->In(node.state).color);
}
