#pragma once

#include "Platform/Gui/IQVElement.h"

class QVHostedWidget;

// An element with a widget of the toolkit inside: a text field, a drop-down list or a web page. The widget
// lies in the window and has the focus, but the element paints it and hands it the pointer, so it stacks,
// clips and fades like any other element.
struct IQVHosted : ComExtension<IQVHosted, IQVControl>
{
    static constexpr GUID iid = "{3F1B7E60-5A0C-4B7D-9C58-6E2A4D81B0F3}"_guid;

    ~IQVHosted() override;

protected:
    IQVHosted();

    void Host(std::unique_ptr<QVHostedWidget> widget);
    QVHostedWidget* Hosted() const { return m_widget.get(); }
    // Called when the user has brought the focus here, but not when code has.
    virtual void OnFocused() {}

    SIZE CalcSize(int32_t width, int32_t height) override;
    void ArrangeChildren() override;
    void Draw(QVPainter& painter) override;
    bool Act(QVMessage& message) override;
    bool OnNativeEvent(QVNativeEvent& event) override;

private:
    std::unique_ptr<QVHostedWidget> m_widget;
};
