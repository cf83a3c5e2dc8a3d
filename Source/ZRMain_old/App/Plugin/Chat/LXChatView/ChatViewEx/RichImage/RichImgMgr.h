#pragma once

#include "ZRMain_old/App/Plugin/Chat/LXChatView/Utils/FrameTimer.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/Utils/GifDrawPlus.h"

#include <map>
#include <unordered_map>

class CRichImgMgr;
class CRichText;

// One picture file in a view. All places that show it show the same frame.
class TRICHIMGEX
{
public:
    TRICHIMGEX(const CRichImgMgr& manager, std::u16string_view path);

    const std::u16string& GetPath() const { return m_path; }
    // As it is shown, in pixels; 0 × 0 for a file that is missing or broken.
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

// One place at which a picture stands in a text.
struct TRICHIMGPOS
{
    uint32_t id;
    std::shared_ptr<TRICHIMGEX> picture;
    CRichText* owner;
    std::u16string caption;
    int32_t faceNumber = -1;
    bool hasOwnSize = false; // and not its picture's
};

// The pictures of one view: each file is read once, however often it is shown.
class CRichImgMgr
{
public:
    // In units, for the pictures that are read from now on. A fixed size is that of every still picture.
    SIZE maxSize{486, 400};
    std::optional<SIZE> fixedSize;
    // A picture that was painted has moved on.
    std::function<void(const TRICHIMGEX& picture)> onNextFrame;

    // Null when the file shows nothing. It stays where it is until it is released.
    TRICHIMGPOS* NewPlacement(std::u16string_view path, std::u16string_view caption, CRichText* owner);
    // A picture that is dropped goes with its last placement; others stay for the next time.
    void ReleasePlacement(uint32_t id, bool dropPicture);
    const TRICHIMGPOS* FindPlacement(uint32_t id) const;
    const TRICHIMGEX* FindPicture(std::u16string_view path) const;
    // The pictures that stayed.
    void Clear();

private:
    std::map<std::u16string, std::shared_ptr<TRICHIMGEX>, std::less<>> m_pictures;
    std::unordered_map<uint32_t, TRICHIMGPOS> m_placements;
    uint32_t m_lastPlacementId = 0;
};
