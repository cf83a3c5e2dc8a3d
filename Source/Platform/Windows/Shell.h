#pragma once

#include "Platform/Com/Types.h"

// Opens a link, such as "https://…" or "corvane://…", with the program that the system has for it. True when
// the system has taken the link. Files are no links.
bool ShellExecuteW(std::u16string_view link);

// Opens links instead of the system, as tests do to see them; null gives links back to the system.
using LinkOpener = std::function<bool(std::u16string_view link)>;
void SetLinkOpener(LinkOpener opener);
// Called from the loop when the system turned out to have no program for a link; null: nobody is told.
using LinkFailure = std::function<void(std::u16string_view link)>;
void SetLinkFailure(LinkFailure tell);
