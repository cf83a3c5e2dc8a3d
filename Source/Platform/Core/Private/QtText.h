#pragma once

#include <QStringView>

#include <string_view>

// Our wide texts as Qt takes them, without a copy.
inline QStringView View(std::u16string_view text) { return {text.data(), qsizetype(text.size())}; }
