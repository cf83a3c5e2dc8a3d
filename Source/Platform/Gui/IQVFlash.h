#pragma once

#include "Platform/Gui/IQVElement.h"

class QVPlayer;

// Plays a movie (docs/movies.md) over what lies below, and takes no clicks. The end of each play is reported
// once, from the loop: QVEvent::MovieCall with the request "flashAnimateEnd". A hidden, broken or missing
// movie reports its end, too, so nobody waits in vain; one that loops never does.
struct IQVFlash : ComExtension<IQVFlash, IQVControl>
{
    static constexpr GUID iid = "{15AA8793-980B-41E8-AA0F-ACE0D2A3C74E}"_guid;

    IQVFlash();
    ~IQVFlash() override;

    // "CENTER", or the edges at which the stage lies, out of L, T, R and B: "LT".
    void SetAlign(std::u16string_view align);
    // With "noscale" the stage has its own size. Otherwise it is as large as fits, and keeps its shape.
    void SetScaleMode(std::u16string_view mode);

    // A file in the download cache or the resources, or an address on the movie server; also with
    // "?name=value&…". No text, a folder and "empty.swf" show nothing, and never end.
    void Load(std::u16string_view movie);
    // From the start.
    void Play();
    // Shows nothing any more, and reports no end.
    void Stop();

    // The variable "request" holds the request of the event that is being handled.
    std::u16string GetVariable(std::string_view name) const;
    // Whether the data of a QVEvent::MovieCall says that the movie has ended; movies make other calls too.
    static bool IsEndCall(const IKZData* call);

protected:
    void Draw(QVPainter& painter) override;
    void OnDestroy() override;

private:
    void SayEnd();

    std::u16string m_movie;
    std::u16string m_request;
    const std::unique_ptr<QVPlayer> m_player;
};
