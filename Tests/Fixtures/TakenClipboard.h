#pragma once

// When something is next put on the clipboard, another program takes the clipboard away at once, so that the
// attempt fails.
void TakeClipboardAwayOnce();
