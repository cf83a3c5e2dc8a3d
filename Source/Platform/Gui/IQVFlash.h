#pragma once

#include "Platform/Gui/IQVElement.h"

struct QVFlashState;

// Stands in for the player of flash movies: it shows nothing, and says that a movie has ended
// (QVEvent::MovieCall with the request "flashAnimateEnd") when it would end, so that nobody waits for it.
struct IQVFlash : ComExtension<IQVFlash, IQVControl>
{
    static constexpr GUID iid = "{15AA8793-980B-41E8-AA0F-ACE0D2A3C74E}"_guid;

    IQVFlash();
    ~IQVFlash() override;

    // A file or an address, also with "?name=value&…".
    void Load(std::u16string_view movie);
    // The end comes from the loop, unless the movie loops.
    void Play();
    void Stop();
    // "request" is the text of the event under way.
    std::u16string GetVariable(std::string_view name) const;

private:
    const std::unique_ptr<QVFlashState> m_movie;
};
