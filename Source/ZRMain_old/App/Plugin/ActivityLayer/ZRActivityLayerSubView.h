#pragma once

#include "Platform/Core/Timer.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "VUdod/Base/Util/Json.h"
#include "ZRMain_old/App/Include/IZRPlugin.h"

// The place of one layer: in the middle of the room, aligned to one of its elements, or, without a size, all
// of it. It keeps that place when the room is sized.
class ZRActivityLayerSubView : public ControlBase<IQVFrame>
{
public:
    static constexpr GUID clsid = "{D467194B-4015-412E-8C88-3619FF7FFC67}"_guid;

    // Hidden, in a parent that covers the room. False, with nothing left there, when it cannot be built.
    bool Init(IZRPlugin* plugin, IQVFrame* parent);
    ComPtr<IQVFrame> GetContentFrame() { return Find<IQVFrame>(u"ContentFrame"); }

    // For the next Show.
    void SetLayout(const ZRLayoutInfo& layout, int32_t zOrder);
    void Show();

private:
    void DoLayout();

    WeakPtr<IZRPlugin> m_plugin;
    ZRLayoutInfo m_layout;
    CKZTimerCallbackPtr m_layoutDue{[this](uint32_t) { DoLayout(); }};
};
