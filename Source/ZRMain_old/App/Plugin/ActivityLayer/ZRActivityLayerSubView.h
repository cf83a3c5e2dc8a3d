#pragma once

#include "Platform/Core/Timer.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "VUdod/Base/Util/Json.h"
#include "ZRMain_old/App/Include/IZRPlugin.h"

// The frame of a layer: in the middle of the room, aligned to one of its elements, or, without a size, over
// all of it. The frame is placed anew when the room is resized.
class ZRActivityLayerSubView : public ControlBase<IQVFrame>
{
public:
    static constexpr GUID clsid = "{D467194B-4015-412E-8C88-3619FF7FFC67}"_guid;

    // Builds the frame, hidden, in a parent that covers the room. After a failure, nothing is left there.
    bool Init(IZRPlugin* plugin, IQVFrame* parent);
    ComPtr<IQVFrame> GetContentFrame() { return Find<IQVFrame>(u"ContentFrame"); }

    // Takes effect at the next Show.
    void SetLayout(const ZRLayoutInfo& layout, int32_t zOrder);
    void Show();

private:
    void DoLayout();

    WeakPtr<IZRPlugin> m_plugin;
    ZRLayoutInfo m_layout;
    CKZTimerCallbackPtr m_layoutDue{[this](uint32_t) { DoLayout(); }};
};
