#pragma once

#include "ZRMain_old/App/Plugin/Chat/LXChatView/Utils/FrameTimer.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/Utils/GifDrawPlus.h"

#include <map>
#include <unordered_map>

class CRichImgMgr;
class CRichText;

// A picture file in a view. Wherever the picture is shown, it shows the same frame.
class TRICHIMGEX
{
public:
    TRICHIMGEX(const CRichImgMgr& manager, std::u16string_view path);

    const std::u16string& GetPath() const { return m_path; }
    // The size at which the picture is shown, in pixels; 0 × 0 if the file is missing or broken.
    SIZE GetSize() const;
    SIZE GetNaturalSize() const { return m_frames.GetSize(); }
    bool IsAnimated() const { return m_frames.IsGif(); }
    void Draw(const CanvasPtr& canvas, const RECT& rect);

private:
    const std::u16string m_path;
    CGifDrawPlus m_frames;
    SIZE m_size; // in units
    CFrameTimer m_nextFrame;
};

// A place in a text where a picture is shown.
struct TRICHIMGPOS
{
    uint32_t id;
    std::shared_ptr<TRICHIMGEX> picture;
    CRichText* owner;
    std::u16string caption;
    int32_t faceNumber = -1;
    bool hasOwnSize = false; // and not that of its picture
};

// The pictures of one view: each file is read once, however often it is shown.
class CRichImgMgr
{
public:
    // In units, for pictures that are read from now on. With a fixed size, every still picture has that size.
    SIZE maxSize{486, 400};
    std::optional<SIZE> fixedSize;
    // Called when a picture that was painted has moved on to its next frame.
    std::function<void(const TRICHIMGEX& picture)> onNextFrame;

    // Null if the file is no picture. The placement keeps its address until it is released.
    TRICHIMGPOS* NewPlacement(std::u16string_view path, std::u16string_view caption, CRichText* owner);
    // With dropPicture, the picture is freed with its last placement; else it is kept for the next time.
    void ReleasePlacement(uint32_t id, bool dropPicture);
    const TRICHIMGPOS* FindPlacement(uint32_t id) const;
    const TRICHIMGEX* FindPicture(std::u16string_view path) const;
    // Frees the pictures that no text shows.
    void Clear();

private:
    std::map<std::u16string, std::shared_ptr<TRICHIMGEX>, std::less<>> m_pictures;
    std::unordered_map<uint32_t, TRICHIMGPOS> m_placements;
    uint32_t m_lastPlacementId = 0;
};
