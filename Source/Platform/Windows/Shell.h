#pragma once

#include "Platform/Com/Types.h"

// Opens a link, such as "https://…" or "corvane://…", with the program that the system has for it. True when
// the system has taken the link. Files are no links.
bool ShellExecuteW(std::u16string_view link);

// Whoever opens links in the system's place, as a test does to see them; null gives them back.
using LinkOpener = std::function<bool(std::u16string_view link)>;
void SetLinkOpener(LinkOpener opener);
// Who is told, from the loop, of a link for which the system turned out to have no program; null for nobody.
using LinkFailure = std::function<void(std::u16string_view link)>;
void SetLinkFailure(LinkFailure tell);
