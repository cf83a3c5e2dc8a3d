#pragma once

#include "Platform/Core/EventSource.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "ZRMain_old/App/Ctrl/NetImageCtrlHelper.h"

// The picture for a user without a head picture. All heads are cut to its shape.
std::u16string_view GetDefaultHead(uint32_t gender);

// Shows somebody's head on an image element: round, in the middle, with a frame over it. Until the picture
// has come, it is the default one.
class ZRHeadCtrlHelperBase : public NetImageCtrlHelper
{
public:
    // The size, in units, becomes the next larger one that the servers keep. A call that changes nothing
    // costs nothing.
    void SetHead(uint32_t gender, std::u16string_view headKey, int32_t size, bool withFrame);
    // Shows the head in a ring of the gender's colour, as lists do.
    void SetRingedHead(uint32_t gender, std::u16string_view headKey, int32_t size);
    // A picture in place of the usual frame, for the heads to come.
    void SetHeadFrame(std::u16string_view path) { m_ownFrame = path; }
    // Heads are made for the size that the element has now, and grow and shrink with it from then on.
    void KeepRoom() { m_room = GetElement()->GetSize(); }

protected:
    TexturePtr Compose(const TexturePtr& picture) override;

private:
    // All that makes the picture, besides the address.
    struct Look
    {
        IQVImage* element = nullptr;
        SIZE room = {};
        int32_t size = 0;
        std::u16string_view shape = {};
        std::u16string frame = {};

        bool operator==(const Look&) const = default;
    };

    Look m_look;
    std::optional<SIZE> m_room;
    std::u16string m_ownFrame;
};

// The same for a user, whose changes it follows.
class ZRHeadCtrlHelper : public ZRHeadCtrlHelperBase
{
public:
    ZRHeadCtrlHelper();

    void SetUser(IZRUser* user, int32_t size, bool withFrame);

private:
    void ShowUser(IZRUser* user);

    int32_t m_userSize = 0;
    bool m_hasUserFrame = false;
    EventSink<IZRUserEvt> m_user;
};
