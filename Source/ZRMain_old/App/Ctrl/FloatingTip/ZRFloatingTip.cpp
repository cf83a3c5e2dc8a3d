#include "ZRMain_old/App/Ctrl/FloatingTip/ZRFloatingTip.h"

bool ZRFloatingTip::Show(std::u16string_view text, IQVElement* parent, POINT position)
{
    Close();
    const auto tip = Make<ZRFloatingTipCtrl>();
    if (FAILED(tip->Create(parent)))
        return false;
    tip->AddItem(u"text", text);
    tip->SetPos(position.x, position.y);
    m_tip = tip;
    m_listener.OnDestroyed(tip, [this] { m_tip = nullptr; });
    return true;
}

void ZRFloatingTip::Close()
{
    if (const auto tip = m_tip)
        tip->Close();
}

void ZRFloatingTip::SetPos(POINT position)
{
    if (m_tip)
        m_tip->SetPos(position.x, position.y);
}

void ZRFloatingTip::SetVisible(bool visible)
{
    if (m_tip)
        m_tip->SetHidden(!visible);
}
