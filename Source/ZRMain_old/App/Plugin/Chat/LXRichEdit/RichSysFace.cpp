#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/RichSysFace.h"

#include "Platform/Gui/Dpi.h"

HRESULT CRichSysFace::SetFaceIndex(int32_t number)
{
    const auto faces = Util::Core::GetService<IWJSysFaceDraw>();
    if (!faces)
        return KZAssert(u"FALSE"), E_NOINTERFACE;
    IWJSysFaceDraw::FaceInfo info;
    if (const HRESULT result = faces->GetFaceInfo(number, info); FAILED(result))
        return result;
    m_faces = faces;
    m_nSysFaceIndex = number;
    m_delays = std::move(info.delays);
    m_frame = 0;
    SetExtent({Util::QV::DPI::ScaleX(info.size.cx), Util::QV::DPI::ScaleY(info.size.cy)});
    return S_OK;
}

void CRichSysFace::DrawObject(const CanvasPtr& canvas, const RECT& rect)
{
    if (!m_faces)
        return;
    m_faces->DrawFrame(m_nSysFaceIndex, m_frame, canvas, rect);
    if (m_delays.size() > 1)
        m_nextFrame.AskAfter(m_delays[m_frame]);
}

void CRichSysFace::ShowNextFrame()
{
    m_frame = (m_frame + 1) % m_delays.size();
    Redraw();
}
