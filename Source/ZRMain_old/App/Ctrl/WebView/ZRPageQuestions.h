#pragma once

#include "Platform/Gui/IQVWebCtrl.h"

// Shows what a page asks in the room's own box, which names the page's server.
class ZRPageQuestions
{
public:
    // As IQVWebCtrl::AskUser.
    bool Ask(const IQVWebCtrl& page, QVPageQuestion question, std::u16string_view text,
             std::u16string& answer);

private:
    bool m_hasAsked = false;
    bool m_isEnough = false; // the user wants no more of them
};
