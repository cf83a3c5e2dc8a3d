#pragma once

#include "Platform/Core/Timer.h"
#include "Platform/Gui/IQVElement.h"

// Stands in for the player of flash movies. It shows nothing, but says at once that a movie has ended
// (QVEvent::MovieCall with the request "flashAnimateEnd"), so that nobody waits for it.
struct IQVFlash : ComExtension<IQVFlash, IQVControl>
{
    static constexpr GUID iid = "{15AA8793-980B-41E8-AA0F-ACE0D2A3C74E}"_guid;

    IQVFlash() = default;

    // A file or an address, also with "?name=value&…".
    void Load(std::u16string_view movie);
    // The end comes from the loop, unless the movie repeats itself.
    void Play();
    void Stop() { m_end.Erase(); }
    // "request" is the text of the event under way.
    std::u16string GetVariable(std::string_view name) const;
    // Whether the data of a QVEvent::MovieCall says that the movie has ended; movies make other calls too.
    static bool IsEndCall(const IKZData* call);

protected:
    void OnDestroy() override;

private:
    void SayEnd();

    std::u16string m_movie;
    std::u16string m_request;
    CKZTimerCallbackPtr m_end{[this](uint32_t) { SayEnd(); }};
};
