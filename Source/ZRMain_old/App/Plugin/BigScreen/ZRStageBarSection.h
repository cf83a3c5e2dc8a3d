#pragma once

#include "Platform/Gui/IQVImage.h"
#include "Platform/Gui/IQVLabel.h"
#include "VUdod/Base/Ctrls/ControlBase.h"

// A stage on the stage bar: light, title, and an arrow to the next. The layout may lack any of them.
class ZRStageBarSection : public ComExtension<ZRStageBarSection, ControlBase<IQVControl>>
{
public:
    static constexpr GUID clsid = "{5D1E7A94-3B62-4C08-9F35-A7C2E04B81D6}"_guid;
    static constexpr GUID iid = "{9C6AA283-F181-400B-9740-7F20888C8750}"_guid;

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

    void SetTitle(std::u16string_view title);
    void ShowArrow(bool show);
    void SetSelected(bool selected);
};
