#pragma once

#include "Platform/Com/Event.h"
#include "VUdod/Base/Util/Json.h"

// Each type has a frame and a player of its own in the room window.
enum class ZRFullScreenAnimationType : int32_t
{
    Gift = 0,
    Hand = 1,
    PeeragesEntrance = 2,
    PeeragesUpgrade = 3
};

struct ZRFullScreenAnimationInfo
{
    // A file or an address. Values that follow it ("?name=value&…") are percent-encoded.
    std::u16string url;
    ZRFullScreenAnimationType type = ZRFullScreenAnimationType::Gift;
    // For the type Gift alone; the others fill their frame.
    ZRLayoutInfo layout;
    int32_t duration = 20000; // milliseconds, for a movie that does not say when it ends
    bool traceLayout = false; // logs how it was placed
    bool renewPlayer = false; // plays in a fresh player
};

// What a feature fires for the room window to play: one animation after the other, in the order in which they
// came.
struct IFullScreenAnimationEventExt final : EventSet<IFullScreenAnimationEventExt>
{
    static constexpr GUID iid = "{B925E4A7-8043-4E0C-BE51-CC3AA5E94048}"_guid;

    Event<std::u16string_view, ZRFullScreenAnimationType> OnShow{"OnShow(url, type)"};
    Event<const ZRFullScreenAnimationInfo&> OnShowAnimation{"OnShowAnimation(info)"};
    // Tells when the wing of the host's seat comes and goes. The room window ignores this event.
    Event<bool> OnShowHostWing{"OnShowHostWing(show)"};
};

// An animation of type Hand has ended.
struct IFullScreenAnimationResultEventExt final : EventSet<IFullScreenAnimationResultEventExt>
{
    static constexpr GUID iid = "{30A1D523-1762-43D8-B5FA-E9355B4140D7}"_guid;

    Event<std::u16string_view, ZRFullScreenAnimationType> OnDone{"OnDone(url, type)"};
};
