#include "ZRMain_old/App/Plugin/Profile/Editor/ZRProfileImageEditorWnd.h"

#include "Platform/Core/Clock.h"
#include "Platform/Core/Files.h"
#include "Platform/Core/NewGuid.h"
#include "Platform/Core/Paths.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Graphics/Canvas.h"
#include "Platform/Graphics/Photo.h"
#include "Platform/Gui/Dpi.h"
#include "Platform/Windows/FileDialog.h"
#include "VUdod/Base/Util/Image.h"
#include "ZRMain_old/App/Ctrl/MessageBox/Prompts.h"

#include <algorithm>

using namespace Util::QV::DPI;
using namespace ZRUtil::Image;

namespace
{
const std::u16string outputFolder = u"UserSysWinTemp:\\ZRPictrue\\";

constexpr int32_t longestSide = 240; // of the edit area
constexpr POINT middleOfArea{150, 174};
constexpr uint32_t guideColour = 0xFFC8C8C8;
constexpr uint32_t shade = 100u << 24;

// Empty when the user cancels.
std::u16string PickFile(IQVWin* owner)
{
    CKZFileDialog dialog(KZLoadString(u"CustomHead_SelectFileFilter"), owner);
    return dialog.DoModal() ? FSAlias::OSRoot + dialog.GetFileFullName() : u"";
}

// A file is deleted after its upload. This deletes the files of earlier runs of the program that ended before
// that.
void DeleteOldOutput()
{
    constexpr uint64_t day = 24 * 3600;
    for (const FS::FileInfo& file : FS::ListFiles(outputFolder + u"*.jpg"))
        if (file.lastWritten + day < Clock::UnixMilliseconds() / 1000)
            FS::DeleteFile(file.path);
}

SIZE FitEditArea(SIZE picture)
{
    const int32_t longer = std::max(picture.cx, picture.cy);
    const double ratio = std::max(1.0, double(longer) / longestSide);
    const auto shrink = [&](int32_t side)
    { return side == longer ? std::min(side, longestSide) : std::max(1, int32_t(side / ratio)); };
    return {shrink(picture.cx), shrink(picture.cy)};
}

TexturePtr TextureOf(const CxImage& picture, SIZE units)
{
    const auto image = CreateTextureImage(picture.Resample(ScaleX(units.cx), ScaleY(units.cy)));
    return image ? image->GetTexture() : nullptr;
}
} // namespace

std::u16string ZRProfileImageEditorWnd::PickAndCut(IQVWin* owner, ZRPictureKind kind)
{
    const ComPtr<IQVWin> held = owner;
    const std::u16string file = PickFile(owner);
    const auto editor = Make<ZRProfileImageEditorWnd>();
    editor->SetKind(kind);
    if (file.empty() || FAILED(editor->Create(owner)))
        return {};
    if (!editor->LoadPicture(file))
        ZRUtil::ShowPrompt(owner, u"ImageEditorErrorTip");
    editor->ShowModal(owner);
    return editor->m_savedFile;
}

HRESULT ZRProfileImageEditorWnd::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml_old:PictureEditorWnd.xml|MainWnd", parent)))
        return E_FAIL;
    m_editArea = Find(u"editImage");
    m_preview = Find<IQVImage>(u"previewImage");
    if (!m_editArea || !m_preview)
    {
        Destroy();
        return E_FAIL;
    }
    if (IsHead())
        m_circleMask = LoadTexture(u"platformres:app\\CircleMask.png");
    else
        m_preview->SetSize(100, 100);
    m_square->SetName(u"marquee_control");
    m_square->Create(m_editArea);

    OnMessageOf(m_editArea, QVMsg::Paint,
                [this](QVMessage& message) { OnEditImagePaint(message.paint->GetCanvas()); });
    On(m_square, CContactImageCoolClipRectEx::DragEnded, [this] { UpdatePreview(); });
    On(Find(u"btnReSelect"), QVEvent::Click, [this] { OnReSelectClick(); });
    On(Find(u"btnSavePic"), QVEvent::Click, [this] { OnSaveClick(); });
    On(Find(u"CloseBtn"), QVEvent::Click, [this] { Close(1); });
    DeleteOldOutput();
    return S_OK;
}

bool ZRProfileImageEditorWnd::LoadPicture(std::u16string_view path)
{
    CxImage source = LoadPhoto(path);
    if (source.IsEmpty())
        return false;
    m_source = std::move(source);
    const SIZE size = FitEditArea(m_source.Size());
    const POINT corner{middleOfArea.x - size.cx / 2, middleOfArea.y - size.cy / 2};
    m_editArea->SetRect({corner.x, corner.y, corner.x + size.cx, corner.y + size.cy});
    m_display = TextureOf(m_source, size);
    PlaceSquare();
    UpdatePreview();
    if (const auto save = Find(u"btnSavePic"))
        save->SetEnabled(true);
    return true;
}

// Places the square in the middle, and makes it smaller than the picture, so that the user can move it.
void ZRProfileImageEditorWnd::PlaceSquare()
{
    const SIZE area = m_editArea->GetSize();
    const int32_t shorter = std::min(area.cx, area.cy);
    const int32_t side = shorter > 40 ? shorter - 25 : shorter;
    const int32_t smallest = std::min(side, IsHead() ? 40 : 120);
    const POINT corner{(area.cx - side) / 2, (area.cy - side) / 2};
    m_square->SetMinClipSize({smallest, smallest});
    m_square->SetClipRect({corner.x, corner.y, corner.x + side, corner.y + side});
}

CxImage ZRProfileImageEditorWnd::GetCroppedImage() const
{
    if (m_source.IsEmpty())
        return {};
    const SIZE area = m_editArea->GetSize();
    const RECT square = m_square->GetClipRect();
    const auto x = [&](int32_t units) { return int32_t(int64_t(units) * m_source.Size().cx / area.cx); };
    const auto y = [&](int32_t units) { return int32_t(int64_t(units) * m_source.Size().cy / area.cy); };
    // The edit area of a very long picture is thicker than the picture's own shape, so the two scales differ.
    // What is cut out must be square all the same.
    const int32_t side = std::min(x(square.right) - x(square.left), y(square.bottom) - y(square.top));
    return m_source.Crop({x(square.left), y(square.top), x(square.left) + side, y(square.top) + side});
}

void ZRProfileImageEditorWnd::UpdatePreview()
{
    const SIZE size = m_preview->GetSize();
    const TexturePtr preview = ResizeTexture(TextureOf(GetCroppedImage(), size), size.cx, size.cy);
    if (IsHead() && preview)
        ClipTextureAlpha(
            preview, ResizeTexture(LoadTexture(u"platformres:app\\male_default_80px.png"), size.cx, size.cy));
    m_preview->SetImage(preview);
}

void ZRProfileImageEditorWnd::OnEditImagePaint(const CanvasPtr& canvas)
{
    if (!m_display)
        return;
    const RECT area = ScaleRECT({0, 0, m_editArea->GetSize().cx, m_editArea->GetSize().cy});
    const RECT square = ScaleRECT(m_square->GetClipRect());
    const auto [left, top, right, bottom] = square;
    DrawImage(canvas, m_display, area);
    for (const RECT& outside : {RECT{0, 0, area.right, top},
                                {0, bottom, area.right, area.bottom},
                                {0, top, left, bottom},
                                {right, top, area.right, bottom}})
        BlendRect(canvas, outside, shade);

    const Pen dots{.colour = guideColour, .isDotted = true};
    for (const int32_t third : {1, 2})
    {
        const POINT at{left + square.Width() * third / 3, top + square.Height() * third / 3};
        DrawLine(canvas, {at.x, top + 1}, {at.x, bottom}, dots);
        DrawLine(canvas, {left + 1, at.y}, {right, at.y}, dots);
    }
    if (!IsHead())
        return;
    const int32_t radius = square.Width() / 2;
    DrawCircle(canvas, {left + radius, top + square.Height() / 2}, radius, dots);
    DrawImage(canvas, m_circleMask, square);
}

void ZRProfileImageEditorWnd::OnReSelectClick()
{
    const ComPtr<IQVWin> held = this;
    if (const std::u16string file = PickFile(this); !file.empty() && !LoadPicture(file))
        ZRUtil::ShowPrompt(this, u"ImageEditorErrorTip");
}

// A picture is never saved larger than it was cut.
void ZRProfileImageEditorWnd::OnSaveClick()
{
    const CxImage cut = GetCroppedImage();
    const int32_t side = std::min(IsHead() ? 160 : 340, cut.Size().cx);
    const std::u16string file = outputFolder + NewGuidText() + u".jpg";
    if (cut.IsEmpty() || !cut.Resample(side, side).Save(file, CxImage::Format::Jpeg))
        return ZRUtil::ShowPrompt(this, u"ImageEditorErrorTip");
    m_savedFile = file;
    Close(1);
}
