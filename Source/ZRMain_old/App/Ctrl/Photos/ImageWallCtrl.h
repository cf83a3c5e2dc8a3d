#pragma once

#include "VUdod/Base/Ctrls/ControlBase.h"

#include <memory>

// A row of square photos, with page buttons if not all fit. On the own profile, one cell adds a photo, and
// buttons delete photos. The wall knows only the photos' addresses, and reports clicks by index.
class ImageWallCtrl : public ComExtension<ImageWallCtrl, ControlBase<IQVControl>>
{
public:
    static constexpr GUID clsid = "{80108408-8B77-4448-A9F6-69503A0796D1}"_guid;
    static constexpr GUID iid = "{500DE9E6-3408-407C-9600-D5C53038FF8E}"_guid;

    using PhotoCallback = std::function<void(size_t index)>;

    ImageWallCtrl();
    ~ImageWallCtrl() override;

    // The wall fills its parent.
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

    // S_FALSE for a layout that could show nothing; the cells stay as they are.
    HRESULT SetCellLayout(uint32_t cellCount, uint32_t cellSize, bool withAddCell);
    // Shows the first page. Only the photos in sight are fetched.
    void SetImageList(std::vector<std::u16string> urls);
    // Leaves the photo's place empty.
    void RemoveImage(size_t index);
    // E_FAIL if the layout has no cell to add a photo.
    HRESULT SetAddImage(std::u16string_view picture);
    void SetImageClickCallback(PhotoCallback callback) { m_imageClickCallback = std::move(callback); }
    void SetDeleteCallback(PhotoCallback callback) { m_deleteCallback = std::move(callback); }
    void SetAddCallback(std::function<void()> callback) { m_addCallback = std::move(callback); }
    void ShowDeleteButtons(bool show);

protected:
    void OnDestroy() override;

private:
    struct Cell;

    std::unique_ptr<Cell> MakeCell(uint32_t place);
    // The start is counted in cells: the cell to add a photo, if there is one, comes before the photos.
    void ShowPage(size_t start);
    void ShowPageButtons();
    size_t GetPageSize() const;

    ComPtr<IQVElement> m_pagePrev;
    ComPtr<IQVElement> m_pageNext;
    std::vector<std::unique_ptr<Cell>> m_cells;
    std::unique_ptr<Cell> m_addCell;
    int32_t m_cellSize = 1;

    std::vector<std::u16string> m_urls;
    size_t m_pageStart = 0;

    PhotoCallback m_imageClickCallback;
    PhotoCallback m_deleteCallback;
    std::function<void()> m_addCallback;
};
