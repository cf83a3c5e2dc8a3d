#pragma once

#include "Platform/Gui/IQVScrollBar.h"

// Shows a part of its content, which may be higher than itself.
struct IQVScrollView : ComExtension<IQVScrollView, IQVControl>
{
    static constexpr GUID iid = "{FF257ED0-78E6-49D6-93A4-AA46A1CF123D}"_guid;

    IQVScrollView();

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

    ComPtr<IQVScrollBar> GetScrollBar() const { return m_bar; }
    // A position beyond the content becomes the nearest one that can be reached.
    void SetScrollPos(int32_t y) { m_bar->SetScrollPos(y); }
    int32_t GetScrollPos() const { return m_bar->GetScrollPos(); }
    // Scrolls as little as it takes to see a descendant.
    void Reveal(IQVElement* element);

protected:
    // How high the content is, and its place: `top` counts from the upper edge of the view.
    virtual int32_t MeasureContent();
    virtual void PlaceContent(int32_t top);
    virtual void OnContentPlaced() {}

    void ArrangeChildren() override;
    bool Act(QVMessage& message) override;

private:
    const ComPtr<IQVScrollBar> m_bar = Make<IQVScrollBar>();
    bool m_isArranging = false;
};
