#pragma once

#include "ZRMain_old/App/Include/IZRPlugin.h"

// The room's chat. All of it fails while its page has not been shown.
struct IZRChatPlugin : IZRPlugin
{
    using Base = IZRPlugin;
    static constexpr GUID iid = "{28954F4F-85D5-4324-BCAC-2A8C1F250842}"_guid;

    // Withdrawn: it asserts and fails.
    virtual HRESULT OpenPrivateChat(uint64_t uid, std::u16string_view nick) = 0;
    // Puts a mention into the input, in place of the one that is being typed.
    virtual HRESULT InsertAtPeer(uint64_t uid, std::u16string_view nick) = 0;
    // Shows the picture line that "zr\commonMessage.json" in the user's data folder describes.
    virtual HRESULT ShowCommonMessageFile() = 0;
};
