#pragma once

#include "Platform/Com/Event.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/RichText/IRichTextEvent.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/TextFilter.h"

// What a message view tells those who listen.
struct IChatEventEx final : EventSet<IChatEventEx>
{
    static constexpr GUID iid = "{6C1F0B52-8E47-4A39-B5D2-0F93A7E14C68}"_guid;

    enum ScrollPlace
    {
        Between = 4,
        AtTop = 6,
        AtEnd = 7
    };

    // Clicks on links, by the kind of the link. Right clicks on tickets and keywords come as
    // OnOtherLinkRClick.
    Event<const TRICHLINK&> OnNickClick;
    Event<const TRICHLINK&> OnNickRClick;
    Event<const TRICHLINK&> OnUrlClick;
    Event<const TRICHLINK&> OnUrlRClick;
    Event<const TRICHLINK&> OnTicketClick;
    Event<const TTEXTKEYWORD&> OnKeywordClick;
    Event<const TRICHLINK&> OnOtherLinkClick;
    Event<const TRICHLINK&> OnOtherLinkRClick;
    // A link of the kind Other has gone.
    Event<const TRICHLINK&> OnPictureLinkRemove;

    // The point in the item, and whether it is on a photo.
    Event<POINT, bool> OnViewRButtonUp;
    // The ids of placement and link, and the path.
    Event<RunKind, uint32_t, uint32_t, const std::u16string&> OnViewPictureDblClick;
    // Null when it is hidden.
    Event<IUnknown*, uint32_t> OnViewHoverTip;
    Event<ScrollPlace> OnScroll;
    // With the record's id and second value. Afterwards the element is destroyed, unless it was given another
    // parent.
    Event<IQVFrame*, uint32_t, uint32_t> OnQVObjtRemove;
};
