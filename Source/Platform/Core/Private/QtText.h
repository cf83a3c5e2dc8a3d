#pragma once

#include <QByteArray>
#include <QStringView>

#include <string_view>

// Our texts as Qt takes them: the wide ones without a copy.
inline QStringView View(std::u16string_view text) { return {text.data(), qsizetype(text.size())}; }
inline QByteArray Bytes(std::string_view text) { return {text.data(), qsizetype(text.size())}; }
