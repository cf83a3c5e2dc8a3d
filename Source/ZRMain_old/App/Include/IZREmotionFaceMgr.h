#pragma once

#include "Platform/Com/Event.h"

#include <string>
#include <vector>

struct IZREmotionFaceMgr;

struct IZREmotionFaceMgrEvt final : EventSet<IZREmotionFaceMgrEvt>
{
    static constexpr GUID iid = "{B02018A2-8581-4BCB-BFD1-824E87511F72}"_guid;

    // Only when the list was refused or could not be read.
    Event<IZREmotionFaceMgr*, uint32_t> OnEmotionFacesList{"OnEmotionFacesList (src, nErrorCode)"};
    // Also fired for the user's own faces, and for faces that are not in the list.
    Event<IZREmotionFaceMgr*, uint32_t, uint64_t> OnReceiveEmotionFace{
        "OnReceiveEmotionFace (src, faceId, sender)"};
};

// The faces that a guest can send from the own seat; one list serves all rooms. A service, and an event
// source of IZREmotionFaceMgrEvt.
struct IZREmotionFaceMgr : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{FFC58A97-BCCF-46E4-9063-B7CF3C2A7CF2}"_guid;

    virtual void RequestEmotionFaces() = 0;
    // A list has come, and each of its pictures was fetched or given up.
    virtual bool IsReady() = 0;
    virtual void SendEmotionFace(uint64_t roomId, uint64_t senderUid, uint32_t faceId) = 0;

    // In the server's order.
    virtual std::vector<uint32_t> GetFaceIds() = 0;
    // Empty for an unknown face, and for a picture that is not there.
    virtual std::u16string GetFaceName(uint32_t faceId) = 0;
    virtual std::u16string GetFacePreviewFile(uint32_t faceId) = 0;
    virtual std::u16string GetFacePicFile(uint32_t faceId) = 0;
};
