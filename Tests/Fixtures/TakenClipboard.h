#pragma once

// Another program takes the clipboard away as soon as something is next put there, so that this fails.
void TakeClipboardAwayOnce();
