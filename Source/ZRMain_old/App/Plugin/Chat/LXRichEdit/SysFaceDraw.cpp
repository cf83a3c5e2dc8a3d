#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/SysFaceDraw.h"

#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/RichImage/FaceMgrEx.h"

const CGifDrawPlus& CWJSysFaceDraw::Load(int32_t number)
{
    const auto [face, isNew] = m_faces.try_emplace(number);
    if (isNew)
        face->second.LoadImage(GetFacePath(number));
    return face->second;
}

std::u16string CWJSysFaceDraw::GetFacePath(int32_t number) const { return TFACE::PathOf(number); }

HRESULT CWJSysFaceDraw::GetFaceInfo(int32_t number, FaceInfo& info)
{
    if (number < 0 || number > lastFace)
        return E_INVALIDARG;
    const CGifDrawPlus& face = Load(number);
    info = {TFACE::size};
    for (size_t frame = 0; frame < face.GetFrameCount(); ++frame)
        info.delays.push_back(face.GetFrameDelay(frame));
    return info.delays.empty() ? E_FAIL : S_OK;
}

void CWJSysFaceDraw::DrawFrame(int32_t number, size_t frame, const CanvasPtr& canvas, const RECT& rect)
{
    Load(number).DrawFrame(frame, canvas, rect);
}

HRESULT CWJSysFaceDraw::DrawFile(const CanvasPtr& canvas, const RECT& rect, std::u16string_view path)
{
    constexpr COLORREF magenta = 0xFF00FF;
    CGifDrawPlus picture;
    if (!picture.LoadImage(path))
        return KZAssert(u"FALSE"), E_FAIL;
    picture.SetColorKey(magenta);
    picture.Draw(canvas, rect);
    return S_OK;
}
