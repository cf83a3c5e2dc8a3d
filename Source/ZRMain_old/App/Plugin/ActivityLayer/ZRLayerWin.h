#pragma once

#include "VUdod/Base/Ctrls/ControlBase.h"
#include "ZRMain_old/App/Ctrl/ZRHallWatch.h"

// Where all layers lie: a clear frame over the whole room, which takes no clicks itself.
class ZRLayerWin : public ControlBase<IQVFrame>
{
public:
    static constexpr GUID clsid = "{FE994736-91CB-460F-AD94-EBC05DDD270E}"_guid;

    // False, with nothing left in the room, when it cannot be built.
    bool Init(IZRPlugin* plugin);
    ComPtr<IQVFrame> GetContentFrame() { return Find<IQVFrame>(u"ContentFrame"); }

private:
    ZRHallWatch m_hall;
};
