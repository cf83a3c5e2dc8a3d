#pragma once

#include "Platform/Graphics/CxImage.h"
#include "Platform/Gui/IQVImage.h"
#include "Platform/Gui/IQVWin.h"
#include "ZRMain_old/App/Plugin/Profile/Editor/CContactImageCoolClipRectEx.h"
#include "ZRMain_old/App/Plugin/Profile/IZRProfileDetailWndMgr.h"

// The window in which the user cuts a square from a picture file, for the own head or a photo.
class ZRProfileImageEditorWnd : public ControlBase<IQVStandardWin>
{
public:
    static constexpr GUID clsid = "{4E0D6375-A5A7-4A07-8645-5C8D9C283C91}"_guid;

    // Asks for a file and runs the editor on it. The answer is a new JPEG file, or empty when the user has
    // given up or the owner has gone.
    static std::u16string PickAndCut(IQVWin* owner, ZRPictureKind kind);

    // To be called before Create.
    void SetKind(ZRPictureKind kind) { m_kind = kind; }
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    // False, and the picture stays as it is, when the file cannot be read.
    bool LoadPicture(std::u16string_view path);

private:
    bool IsHead() const { return m_kind == ZRPictureKind::Head; }
    void PlaceSquare();
    // What lies in the square, in the pixels of the source.
    CxImage GetCroppedImage() const;
    void UpdatePreview();
    void OnEditImagePaint(const CanvasPtr& canvas);
    void OnReSelectClick();
    void OnSaveClick();

    ZRPictureKind m_kind = ZRPictureKind::Head;
    CxImage m_source;
    TexturePtr m_display; // the source, as large as the edit area
    TexturePtr m_circleMask;
    std::u16string m_savedFile;

    ComPtr<IQVElement> m_editArea;
    ComPtr<IQVImage> m_preview;
    const ComPtr<CContactImageCoolClipRectEx> m_square = Make<CContactImageCoolClipRectEx>();
};
