#pragma once

#include "Platform/Graphics/Texture.h"

#include <QFont>

#include <algorithm>
#include <functional>
#include <string_view>
#include <vector>

// A font of the style file, or one asked for by face and size.
struct QVFont
{
    std::u16string face;
    int32_t size = 12; // in units
    bool bold = false;

    // Null for a name that the style file does not have.
    static const QVFont* Named(std::u16string_view name);
    static const QVFont* Make(std::u16string_view face, int32_t size, bool bold = false);
    // For drawing on the screen.
    const QFont& OnScreen() const;

private:
    mutable QFont m_onScreen;
};

// How an element looks in one of its states. Colours are 0xAARRGGBB.
struct QVLook
{
    uint32_t background = 0;
    uint32_t backgroundEnd = 0; // the colour at the bottom of a gradient
    uint32_t border = 0;
    uint32_t color = 0xFFFFFFFF;
    uint8_t borderWidth = 0;
    uint8_t radius = 0;
    uint8_t align = 0; // QVNode::Edge; as an anchor
    RECT padding;
    const QVFont* font = nullptr;
    TexturePtr picture; // under everything
    TexturePtr icon;    // in front of the text

    // For drawing on the screen, also when no font is given.
    const QFont& Font() const;

    using Change = std::function<void(QVLook&)>;
    // The change that the attribute makes to a look. Null if looks have no such attribute, or if the value
    // cannot be read.
    static Change Read(std::string_view attribute, std::u16string_view value);

    bool operator==(const QVLook&) const = default;
};

// The looks of all states. Elements of one style share them; one with a look of its own has a copy.
class QVLooks
{
public:
    enum State : uint8_t
    {
        Hovered = 1,
        Pressed = 2,
        Chosen = 4,
        Disabled = 8,
        Focused = 16,
        Count = 32
    };

    static const std::shared_ptr<const QVLooks>& Plain();

    const QVLook& In(uint8_t state) const { return m_looks.size() == 1 ? m_looks[0] : m_looks[state]; }

    // Changes the look in every state …
    void Alter(const QVLook::Change& change) { std::ranges::for_each(m_looks, change); }
    // … or only in those that include the given one.
    void AlterIn(State state, const QVLook::Change& change)
    {
        m_looks.resize(Count, m_looks[0]);
        for (size_t i = 0; i < Count; ++i)
            if (i & state)
                change(m_looks[i]);
    }

private:
    std::vector<QVLook> m_looks{1};
};
