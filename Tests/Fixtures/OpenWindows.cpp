#include "Tests/Fixtures/OpenWindows.h"

#include "Platform/Core/Text.h"
#include "Platform/Gui/Private/Window.h"

std::vector<std::string> ListWindows()
{
    std::vector<std::string> names;
    for (const QVWindow* window : QVWindow::All())
        if (!window->element.IsDestroyed())
            names.push_back(Util::Convert::Utf8FromWS(window->element.GetName()));
    return names;
}

ComPtr<IQVWin> FindWindow(std::u16string_view name)
{
    for (const QVWindow* window : QVWindow::All())
        if (!window->element.IsDestroyed() && window->element.GetName() == name)
            return &window->element;
    return nullptr;
}
