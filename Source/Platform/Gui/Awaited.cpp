#include "Platform/Gui/Awaited.h"

#include "Platform/Gui/Private/Input.h"

void NoteAwaited(IQVElement* panel, IQVElement* element)
{
    QVInput::NoteAwaited(panel->GetScreenRect(), element->GetScreenRect());
}
