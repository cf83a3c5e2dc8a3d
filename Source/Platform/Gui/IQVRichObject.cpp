#include "Platform/Gui/IQVRichObject.h"

#include "Platform/Gui/Private/RichField.h"

void IQVRichObject::SetExtent(SIZE extent)
{
    m_extent = {std::max(1, extent.cx), std::max(1, extent.cy)};
    if (m_field)
        m_field->OnObjectResized();
}

void IQVRichObject::SetHidden(bool hidden)
{
    m_isHidden = hidden;
    if (m_field)
        m_field->OnObjectResized();
}

void IQVRichObject::Redraw()
{
    if (m_field)
        m_field->Redraw(*this);
}

IQVRichEdit* IQVRichObject::GetContainer() const { return m_field ? m_field->Owner() : nullptr; }
