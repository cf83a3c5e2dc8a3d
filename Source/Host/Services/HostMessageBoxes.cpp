#include "Host/Services/HostMessageBoxes.h"

#include "Platform/Gui/IQVWin.h"

int32_t HostMessageBoxes::Show(IQVWin* parent, IMessagaeBoxBuilder* builder, bool* noShowAgain)
{
    const auto window = builder ? builder->Build() : nullptr;
    const auto box = Query<IZRMessageBox>(window);
    if (!box)
        return MessageBoxResult::None;

    if (noShowAgain)
        box->ShowNoShowAgain(true);
    Answer given;
    if (answer)
    {
        given = answer(*window);
        window->Close();
    }
    else
    {
        window->ShowModal(parent);
        given = {box->GetResult(), box->GetNoShowAgain()};
    }
    if (noShowAgain)
        *noShowAgain = given.noShowAgain;
    return given.result;
}
