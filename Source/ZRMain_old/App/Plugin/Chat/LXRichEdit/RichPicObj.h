#pragma once

#include "Platform/Core/HttpDownload.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/Utils/FrameTimer.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/Utils/GifDrawPlus.h"
#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/RichOleObject.h"

// Describes a picture for a rich edit. Fields without a value change nothing.
struct TRICHPICINFO
{
    enum Kind
    {
        WhenDrawn = 0, // a file, read when it first comes into sight
        Local = 1,     // a file, read at once
        Later = 2,     // hidden, until it is given its path
        Remote = 3     // an address
    };

    std::optional<std::u16string> path;
    std::optional<Kind> kind;
    // With a link id and a text, the picture is a link. Its cursor is the hand, unless another is given.
    std::optional<GUID> linkId;
    std::optional<std::u16string> linkText;
    std::optional<QVCursor> cursor;
    // Tells the edit where to place the picture.
    bool isBelowBaseline = false;

    // The caller's own values. The picture only stores them.
    std::optional<uint32_t> value;
    std::optional<GUID> id;
    std::optional<std::u16string> text;
    std::optional<ComPtr<IUnknown>> object;
    std::optional<ComPtr<IUnknown>> secondObject;
};

// A picture in a rich edit, with a pixel of space around. Animations run while the picture is visible.
class CWJRichPicObj : public ComExtension<CWJRichPicObj, CKZRichOleObject>
{
public:
    static constexpr GUID iid = "{EF26B03E-38ED-4536-92D8-0331A6A6FC6D}"_guid;
    static constexpr GUID clsid = "{2D446D07-7A2F-4678-AE7F-822169B51D7F}"_guid;

    // Fields without a value stay as they are. Afterwards, the picture may be loaded again.
    void SetInfo(const TRICHPICINFO& info);
    const TRICHPICINFO& GetInfo() const { return m_info; }
    // Loads the picture as its kind demands; only once.
    HRESULT Load();
    // Reads another file at once.
    HRESULT SetPath(std::u16string_view path);
    // Limits the picture to the width of a text, in pixels; -1 is the edit's width, 0 no limit.
    void FitWidth(int32_t width);

    // The first frame, from the file if the picture is not loaded.
    CxImage GetBitmap() const;
    // Saves the bitmap, or if null the picture itself, as BMP, GIF or JPEG. Only GIFs are saved as GIF.
    HRESULT SaveToFile(const CxImage* bitmap, std::u16string_view path, CxImage::Format type) const;
    // Writes the picture's file again if that has been deleted.
    bool RestoreFile() const;

    // Transparency is only for pictures with one frame.
    void SetTransparent(bool on);
    bool GetTransparent() const { return m_isTransparent; }
    void SetTransparentColor(COLORREF colour) { m_transparentColour = colour; }
    COLORREF GetTransparentColor() const { return m_transparentColour; }

    QVCursor GetCursor() const override;

private:
    friend class CKZRichEditCtrl;

    void DrawObject(const CanvasPtr& canvas, const RECT& rect) override;
    TRICHPICINFO::Kind GetKind() const { return m_info.kind.value_or(TRICHPICINFO::WhenDrawn); }
    std::u16string GetPath() const { return m_info.path.value_or(u""); }
    // The loaded picture, or else what its file contains.
    CGifDrawPlus GetPicture() const;
    HRESULT LoadFile();
    void OnDownloadComplete(uint32_t code);
    void Measure();
    void ShowNextFrame();

    TRICHPICINFO m_info;
    uint32_t m_idInEdit = 0;
    bool m_isLoaded = false;
    CGifDrawPlus m_picture;
    int32_t m_room = INT32_MAX; // in pixels
    bool m_isTransparent = false;
    COLORREF m_transparentColour = 0xFF00FF;
    CFrameTimer m_nextFrame{[this] { ShowNextFrame(); }};
    CKZHttpDownload m_download{[this](uint32_t code) { OnDownloadComplete(code); }};
};
using IWJRichPicObj = CWJRichPicObj;
