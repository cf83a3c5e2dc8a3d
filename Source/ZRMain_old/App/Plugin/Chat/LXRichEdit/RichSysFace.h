#pragma once

#include "ZRMain_old/App/Plugin/Chat/LXChatView/Utils/FrameTimer.h"
#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/RichOleObject.h"
#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/SysFaceDraw.h"

// One of the program's faces in a rich edit. Its animation runs while the face is visible.
class CRichSysFace : public ComExtension<CRichSysFace, CKZRichOleObject>
{
public:
    static constexpr GUID iid = "{87FDD4E9-11E0-4998-A458-E37A22534884}"_guid;
    static constexpr GUID clsid = "{7B9BD661-B0E6-4B50-823B-BF7A6CD76F65}"_guid;

    // If this fails, the old face stays.
    HRESULT SetFaceIndex(int32_t number);
    // -1 while no face is set.
    int32_t GetFaceIndex() const { return m_nSysFaceIndex; }
    std::u16string GetFacePath() const
    {
        return m_faces ? m_faces->GetFacePath(m_nSysFaceIndex) : std::u16string();
    }
    CxImage GetFaceBitmap() const { return m_faces ? m_faces->GetFaceBitmap(m_nSysFaceIndex) : CxImage(); }

private:
    void DrawObject(const CanvasPtr& canvas, const RECT& rect) override;
    void ShowNextFrame();

    ComPtr<IWJSysFaceDraw> m_faces;
    int32_t m_nSysFaceIndex = -1;
    std::vector<int32_t> m_delays;
    size_t m_frame = 0;
    CFrameTimer m_nextFrame{[this] { ShowNextFrame(); }};
};
using IWJRichSysFace = CRichSysFace;
