#pragma once

struct IQVElement;

// Says that the panel has just come up because the user has waited for it, with the pointer on the element.
// It takes clicks at once, while other panels leave them to what they cover; a click on the element stays
// with that. Not for the card of a guest: the pointer also rests on a head on its way to the next one.
void NoteAwaited(IQVElement* panel, IQVElement* element);
