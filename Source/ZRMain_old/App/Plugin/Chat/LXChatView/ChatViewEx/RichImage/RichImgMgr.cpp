#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/RichImage/RichImgMgr.h"

#include "Platform/Core/Log.h"
#include "Platform/Gui/Dpi.h"

namespace
{
// Only one side is limited: a picture that was too wide may still be too tall.
SIZE Fitted(SIZE size, SIZE most)
{
    const auto scaled = [](int32_t side, int32_t to, int32_t from)
    { return std::max(1, int32_t(int64_t(side) * to / from)); };
    if (size.cx > most.cx)
        return {most.cx, scaled(size.cy, most.cx, size.cx)};
    if (size.cy > most.cy)
        return {scaled(size.cx, most.cy, size.cy), most.cy};
    return size;
}
} // namespace

TRICHIMGEX::TRICHIMGEX(const CRichImgMgr& manager, std::u16string_view path)
    : m_path(path),
      m_nextFrame(
          [this, &manager]
          {
              m_frames.NextFrame();
              if (manager.onNextFrame)
                  manager.onNextFrame(*this);
          })
{
    if (!m_frames.LoadImage(path))
    {
        Util::Log::Write(Util::Log::Information, u"RichImage", u"Open image %s fail.", path);
        return;
    }
    m_size =
        manager.fixedSize && !IsAnimated() ? *manager.fixedSize : Fitted(GetNaturalSize(), manager.maxSize);
    if (m_size.cx > 0 && m_size.cy > 0)
        m_frames.Shrink(GetSize());
}

SIZE TRICHIMGEX::GetSize() const
{
    return {Util::QV::DPI::ScaleX(m_size.cx), Util::QV::DPI::ScaleY(m_size.cy)};
}

void TRICHIMGEX::Draw(const CanvasPtr& canvas, const RECT& rect)
{
    m_frames.Draw(canvas, rect);
    if (m_frames.GetFrameCount() > 1)
        m_nextFrame.AskAfter(m_frames.GetFrameDelay());
}

TRICHIMGPOS* CRichImgMgr::NewPlacement(std::u16string_view path, std::u16string_view caption,
                                       CRichText* owner)
{
    auto known = m_pictures.find(path);
    if (known == m_pictures.end())
    {
        const auto picture = std::make_shared<TRICHIMGEX>(*this, path);
        if (const SIZE size = picture->GetSize(); size.cx < 1 || size.cy < 1)
            return nullptr;
        known = m_pictures.emplace(path, picture).first;
        Util::Log::Write(Util::Log::Detail, u"RichImgMgr", u"Add image, total %d images.", m_pictures.size());
    }
    const uint32_t id = ++m_lastPlacementId;
    return &(m_placements[id] = {id, known->second, owner, std::u16string(caption)});
}

void CRichImgMgr::ReleasePlacement(uint32_t id, bool dropPicture)
{
    const auto released = m_placements.extract(id);
    constexpr long byTableAndPlacement = 2;
    if (released && dropPicture && released.mapped().picture.use_count() == byTableAndPlacement)
        m_pictures.erase(released.mapped().picture->GetPath());
}

const TRICHIMGPOS* CRichImgMgr::FindPlacement(uint32_t id) const
{
    const auto found = m_placements.find(id);
    return found == m_placements.end() ? nullptr : &found->second;
}

const TRICHIMGEX* CRichImgMgr::FindPicture(std::u16string_view path) const
{
    const auto found = m_pictures.find(path);
    return found == m_pictures.end() ? nullptr : found->second.get();
}

void CRichImgMgr::Clear()
{
    Util::Log::Write(Util::Log::Information, u"RichImgMgrEx", u"Clear %d images.", m_pictures.size());
    std::erase_if(m_pictures, [](const auto& entry) { return entry.second.use_count() == 1; });
}
