#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/RichPicObj.h"

#include "Platform/Core/Encode.h"
#include "Platform/Core/Files.h"
#include "Platform/Core/Log.h"
#include "Platform/Core/Paths.h"
#include "Platform/Core/Rects.h"
#include "Platform/Gui/Dpi.h"
#include "Platform/Gui/IQVRichEdit.h"

using namespace Util::QV::DPI;

void CWJRichPicObj::SetInfo(const TRICHPICINFO& info)
{
    const auto take = [&](auto... fields)
    { ((info.*fields ? void(m_info.*fields = info.*fields) : void()), ...); };
    using Info = TRICHPICINFO;
    take(&Info::path, &Info::kind, &Info::linkId, &Info::linkText, &Info::cursor, &Info::value, &Info::id,
         &Info::text, &Info::object, &Info::secondObject);
    m_download.CancelDownload();
    m_isLoaded = false;
}

// --- Loading

HRESULT CWJRichPicObj::Load()
{
    if (m_isLoaded)
        return KZAssert(u"!m_isLoaded"), E_FAIL;
    if (GetKind() == TRICHPICINFO::Local)
        return LoadFile();
    if (GetKind() != TRICHPICINFO::Remote)
        return S_OK;
    m_isLoaded = m_download.Download(GetPath());
    return m_isLoaded ? S_OK : E_FAIL;
}

void CWJRichPicObj::OnDownloadComplete(uint32_t code)
{
    // The file's name is made from the address, so that the server cannot choose it.
    const std::u16string file =
        Format(u"%sTempPic\\%s", FSAlias::UserSysWinTemp, Util::Encode::MD5(GetPath()));
    if (code == CKZHttpDownload::complete && m_download.MoveDownloadFile(file))
        SetPath(file);
}

HRESULT CWJRichPicObj::SetPath(std::u16string_view path)
{
    m_download.CancelDownload();
    m_info.path = path;
    return LoadFile();
}

HRESULT CWJRichPicObj::LoadFile()
{
    m_isLoaded = true;
    const bool isRead = m_picture.LoadImage(GetPath());
    SetTransparent(m_isTransparent);
    Measure();
    return isRead ? S_OK : E_FAIL;
}

// --- Looks

void CWJRichPicObj::FitWidth(int32_t width)
{
    constexpr int32_t spare = 7;
    const IQVRichEdit* const edit = GetContainer();
    if (!edit || GetKind() == TRICHPICINFO::Later)
        return;
    const int32_t line = width < 0 ? edit->GetClientRect().Width() : width;
    m_room = line ? std::max(1, line - ScaleX(spare)) : INT32_MAX;
    Measure();
}

void CWJRichPicObj::Measure()
{
    if (!m_picture.GetFrameCount())
        return ResetExtent();
    const SIZE whole{ScaleX(m_picture.GetSize().cx), ScaleY(m_picture.GetSize().cy)};
    const int32_t width = std::min(whole.cx, m_room);
    SetExtent({width + 2, MulDiv(whole.cy, width, whole.cx) + 2});
}

void CWJRichPicObj::SetTransparent(bool on)
{
    m_isTransparent = on;
    if (m_picture.GetFrameCount() == 1)
        m_picture.SetColorKey(on ? m_transparentColour : noColour);
    Redraw();
}

QVCursor CWJRichPicObj::GetCursor() const
{
    if (m_info.linkId.value_or(GUID()) == GUID() || m_info.linkText.value_or(u"").empty())
        return QVCursor::Default;
    return m_info.cursor.value_or(QVCursor::Default) == QVCursor::Default ? QVCursor::Hand : *m_info.cursor;
}

void CWJRichPicObj::DrawObject(const CanvasPtr& canvas, const RECT& rect)
{
    if (!m_isLoaded && GetKind() == TRICHPICINFO::WhenDrawn)
        LoadFile();
    m_picture.Draw(canvas, InsetRect(rect, {1, 1, 1, 1}));
    if (m_picture.GetFrameCount() > 1)
        m_nextFrame.AskAfter(m_picture.GetFrameDelay());
}

void CWJRichPicObj::ShowNextFrame()
{
    m_picture.NextFrame();
    Redraw();
}

// --- Handing out

CGifDrawPlus CWJRichPicObj::GetPicture() const
{
    CGifDrawPlus picture = m_picture;
    if (!picture.GetFrameCount())
        picture.LoadImage(GetPath());
    return picture;
}

CxImage CWJRichPicObj::GetBitmap() const { return GetPicture().GetBitmap(); }

HRESULT CWJRichPicObj::SaveToFile(const CxImage* bitmap, std::u16string_view path, CxImage::Format type) const
{
    using enum CxImage::Format;
    if (path.empty() || (type != Bmp && type != Gif && type != Jpeg))
        return E_UNEXPECTED;
    const bool isSaved = bitmap ? type != Gif && bitmap->Save(path, type) : GetPicture().SaveAs(path, type);
    return isSaved ? S_OK : E_FAIL;
}

bool CWJRichPicObj::RestoreFile() const { return FS::IsFileExist(GetPath()) || m_picture.SaveAs(GetPath()); }
