#pragma once

#include "Platform/Windows/Clipboard.h"

#include <QMimeData>

// Between our formats and those of the toolkit, for the clipboard and for drags.
std::unique_ptr<QMimeData> ToMime(const ClipboardData& data);
// Nothing is fetched before it is asked for; when the source has gone by then, it is empty.
ClipboardData FromMime(const QMimeData* mime);
