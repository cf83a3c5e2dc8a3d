#include "ZRMain_old/App/Ctrl/Photos/ImageWallCtrl.h"

#include "Platform/Core/Log.h"
#include "Platform/Gui/StandFor.h"
#include "ZRMain_old/App/Ctrl/Photos/ZRShapedImageHelper.h"

#include <algorithm>

namespace
{
constexpr char16_t placeholder[] = u"platformres:app\\default_image.png";

// Calls a copy of the callback, which may set another one, or destroy the wall.
template <class Callback, class... Values>
void Tell(Callback callback, Values... values)
{
    if (callback)
        callback(values...);
}
} // namespace

struct ImageWallCtrl::Cell final : ZRShapedImageHelper
{
    Cell() : ZRShapedImageHelper(placeholder) {}
    ~Cell() override
    {
        if (frame)
            frame->Destroy();
    }

    bool ShowFile(const std::u16string& file) override
    {
        if (!file.empty())
            Util::Log::Write(Util::Log::Information, u"ImageWallCtrl", u"file download finish: %s", file);
        return ZRShapedImageHelper::ShowFile(file);
    }

    ComPtr<IQVElement> frame;
    ComPtr<IQVImage> image;
    ComPtr<IQVElement> deleteButton;
    size_t photo = 0;
};

ImageWallCtrl::ImageWallCtrl() = default;
ImageWallCtrl::~ImageWallCtrl() = default;

HRESULT ImageWallCtrl::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml_old:Profile.xml|ImageWall", parent)))
        return E_FAIL;
    m_pagePrev = Find(u"PagePrev");
    m_pageNext = Find(u"PageNext");
    if (!m_pagePrev || !m_pageNext)
        return Destroy(), E_FAIL;
    On(m_pagePrev, QVEvent::Click, [this] { ShowPage(m_pageStart - std::min(m_pageStart, GetPageSize())); });
    On(m_pageNext, QVEvent::Click, [this] { ShowPage(m_pageStart + GetPageSize()); });
    OnMessageOf(this, QVMsg::Sized, [this](QVMessage&) { ShowPageButtons(); });
    return S_OK;
}

void ImageWallCtrl::OnDestroy()
{
    m_cells.clear();
    m_addCell = nullptr;
}

HRESULT ImageWallCtrl::SetCellLayout(uint32_t cellCount, uint32_t cellSize, bool withAddCell)
{
    if (cellSize == 0 || (cellCount <= 1 && cellSize <= 1))
        return S_FALSE;
    if (IsDestroyed())
        return E_FAIL;
    m_cells.clear();
    m_addCell = nullptr;
    m_cellSize = int32_t(cellSize);

    for (uint32_t place = 0; place < cellCount; ++place)
    {
        auto made = MakeCell(place);
        if (!made)
            return E_FAIL;
        const Cell* const cell = m_cells.emplace_back(std::move(made)).get();
        On(cell->image, QVEvent::Click, [=, this] { Tell(m_imageClickCallback, cell->photo); });
        On(cell->deleteButton, QVEvent::Click, [=, this] { Tell(m_deleteCallback, cell->photo); });
    }
    if (withAddCell)
    {
        m_addCell = MakeCell(0);
        if (!m_addCell)
            return E_FAIL;
        SetAddImage(u"platformres:app\\upload_image.png");
        On(m_addCell->image, QVEvent::Click, [this] { Tell(m_addCallback); });
    }
    ShowPage(0);
    return S_OK;
}

std::unique_ptr<ImageWallCtrl::Cell> ImageWallCtrl::MakeCell(uint32_t place)
{
    auto cell = std::make_unique<Cell>();
    cell->frame = Util::QV::CreateElementByXtml(u"platformxtml_old:Profile.xml|ImageWallCell", this);
    if (!cell->frame)
        return nullptr;
    const int32_t left = int32_t(place) * m_cellSize;
    cell->frame->SetRect({left, 0, left + m_cellSize, m_cellSize});
    cell->image = cell->frame->FindByName<IQVImage>(u"image");
    cell->deleteButton = cell->frame->FindByName(u"deletebtn");
    if (!cell->image || !cell->deleteButton)
        return nullptr;
    cell->SetElement(cell->image);
    if (const auto light = cell->frame->FindByName(u"bg"))
        for (const uint32_t message : {QVMsg::MouseEnter, QVMsg::MouseLeave})
            OnMessageOf(cell->frame, message,
                        [=](QVMessage&) { light->SetHidden(message == QVMsg::MouseLeave); });
    return cell;
}

void ImageWallCtrl::SetImageList(std::vector<std::u16string> urls)
{
    m_urls = std::move(urls);
    ShowPage(0);
}

void ImageWallCtrl::RemoveImage(size_t index)
{
    m_urls[index].clear();
    ShowPage(m_pageStart);
}

HRESULT ImageWallCtrl::SetAddImage(std::u16string_view picture)
{
    if (!m_addCell)
        return E_FAIL;
    m_addCell->image->SetPicture(picture);
    return S_OK;
}

void ImageWallCtrl::ShowDeleteButtons(bool show)
{
    for (const auto& cell : m_cells)
        cell->deleteButton->SetHidden(!show);
}

void ImageWallCtrl::ShowPage(size_t start)
{
    m_pageStart = start;
    if (m_addCell)
        m_addCell->frame->SetHidden(start != 0);
    const size_t firstPhoto = m_addCell ? 1 : 0;
    for (size_t item = start; const auto& cell : m_cells)
    {
        cell->photo = item++ - firstPhoto;
        const std::u16string url = cell->photo < m_urls.size() ? m_urls[cell->photo] : u"";
        cell->frame->SetHidden(url.empty());
        StandFor(cell->frame, std::hash<std::u16string>()(url));
        cell->image->SetPicture(placeholder);
        cell->SetImageUrl(url);
    }
    ShowPageButtons();
}

void ImageWallCtrl::ShowPageButtons()
{
    if (IsDestroyed() || !m_pagePrev)
        return;
    const size_t items = m_urls.size() + (m_addCell ? 1 : 0);
    m_pagePrev->SetHidden(m_pageStart == 0);
    m_pageNext->SetHidden(m_cells.empty() || m_pageStart + GetPageSize() >= items);
}

// Counts only the cells that can be seen, so that the page buttons skip no photo.
size_t ImageWallCtrl::GetPageSize() const
{
    return std::max<size_t>(1, std::min(m_cells.size(), size_t(GetSize().cx / m_cellSize)));
}
