#pragma once

#include "Platform/Gui/IQVElement.h"

struct QVAnimationState;

// Plays a moving picture, over and over.
struct IQVAnimation : ComExtension<IQVAnimation, IQVControl>
{
    static constexpr GUID iid = "{34D624B3-A9F5-49B5-AD9F-E97907020202}"_guid;

    IQVAnimation();
    ~IQVAnimation() override;

    // Plays at once; an empty path shows nothing.
    void Load(std::u16string_view path);

    bool SetAttribute(std::string_view name, std::u16string_view value) override;

protected:
    void Draw(QVPainter& painter) override;

private:
    const std::unique_ptr<QVAnimationState> m_animation;
};
