#pragma once

#include "Platform/Com/Types.h"
#include "Platform/Graphics/CxImage.h"

#include <variant>

// The system's own formats. Every other one has a name, and holds bytes.
enum : uint32_t
{
    CF_DIB = 8,          // a CxImage
    CF_UNICODETEXT = 13, // a wide text
    CF_HDROP = 15        // ClipboardData::Files
};

// The number of a format; the same for the same name. Other programs know it by that very name.
uint32_t RegisterClipboardFormatW(std::u16string_view name);

// What the clipboard holds, or a drag carries: one content in several formats, the best first.
class ClipboardData
{
public:
    using Files = std::vector<std::u16string>;
    using Value = std::variant<std::string, std::u16string, Files, CxImage>;

    // A format that is there already keeps its place.
    void SetData(uint32_t format, Value value);
    // For what is costly to get, and perhaps never asked for.
    void Promise(uint32_t format, std::function<Value()> fetch);

    bool Has(uint32_t format) const { return Find(format); }
    std::vector<uint32_t> GetFormats() const;
    // Empty when the format is missing, or holds another kind of value.
    template <class Kind>
    Kind GetData(uint32_t format) const
    {
        const Entry* const entry = Find(format);
        Value value = entry ? entry->fetch() : Value();
        return std::holds_alternative<Kind>(value) ? std::get<Kind>(std::move(value)) : Kind();
    }

private:
    struct Entry
    {
        uint32_t format;
        std::function<Value()> fetch;
    };
    const Entry* Find(uint32_t format) const;

    std::vector<Entry> m_entries;
};

// The system's clipboard. Without a display it is one that only this process sees.

// Replaces all that the clipboard held. False when the clipboard did not take the data.
bool SetClipboardData(const ClipboardData& data);
bool SetClipboardText(std::u16string_view text);
// The system's formats and the registered ones, with no more than a million units of a text. Read them before
// the clipboard changes.
ClipboardData GetClipboardData();
// Empty when it holds no text.
std::u16string GetClipboardText();
