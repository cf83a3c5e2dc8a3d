#include "Host/Services/HostMessageBoxes.h"

#include "Platform/Gui/IQVWin.h"

int32_t HostMessageBoxes::Show(IQVWin* parent, IMessagaeBoxBuilder* builder, bool* noShowAgain)
{
    const auto window = builder ? builder->Build() : nullptr;
    if (!window)
        return MessageBoxResult::None;

    // A window that is no message box gives no answer.
    const auto box = Query<IZRMessageBox>(window);
    if (box && noShowAgain)
        box->ShowNoShowAgain(true);
    Answer given{MessageBoxResult::None};
    if (answer)
    {
        given = answer(*window);
        window->Close();
    }
    else
    {
        window->ShowModal(parent);
        if (box)
            given = {box->GetResult(), box->GetNoShowAgain()};
    }
    if (noShowAgain)
        *noShowAgain = given.noShowAgain;
    return given.result;
}
