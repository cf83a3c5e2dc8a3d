#pragma once

struct IQVElement;

// Says that the panel has just come up because the user has waited for it, with the pointer on the element.
// It takes clicks at once, while other panels leave them to what they cover; a click on the element stays
// with that. Not for a panel that also comes up when the pointer only rests on its way, such as the card of a
// guest.
void NoteAwaited(IQVElement* panel, IQVElement* element);
