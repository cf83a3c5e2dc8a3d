#pragma once

#include "Platform/Core/PlatformCore.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/Utils/GifDrawPlus.h"

#include <map>

// The service that reads each face once, for all edits.
class CWJSysFaceDraw : public ComSelf<CWJSysFaceDraw, IKZComponent>
{
public:
    static constexpr GUID iid = "{52B8D92D-6129-41B8-801B-303AD4BDD093}"_guid;
    static constexpr GUID clsid = "{A5A77E61-D0D8-4E1E-8B4D-1C8D442802C3}"_guid;

    static constexpr int32_t lastFace = 223;

    struct FaceInfo
    {
        SIZE size;                   // in units
        std::vector<int32_t> delays; // one for each frame, in milliseconds
    };

    // E_INVALIDARG for a number that no face can have, E_FAIL for one that has no picture.
    HRESULT GetFaceInfo(int32_t number, FaceInfo& info);
    // The frames loop.
    void DrawFrame(int32_t number, size_t frame, const CanvasPtr& canvas, const RECT& rect);
    // Any picture file, with magenta as its transparent colour.
    HRESULT DrawFile(const CanvasPtr& canvas, const RECT& rect, std::u16string_view path);
    std::u16string GetFacePath(int32_t number) const;
    // The first frame.
    CxImage GetFaceBitmap(int32_t number) { return Load(number).GetBitmap(); }

private:
    const CGifDrawPlus& Load(int32_t number);

    std::map<int32_t, CGifDrawPlus> m_faces;
};
using IWJSysFaceDraw = CWJSysFaceDraw;
