#pragma once

#include "Platform/Gui/IQVFlash.h"
#include "ZRMain_old/App/Plugin/ActivityLayer/ZRLayerImpl.h"

// A layer with a movie. The movie takes no clicks, and the show ends with it.
class ZRFlashLayer : public ZRLayerImpl
{
public:
    static constexpr GUID clsid = "{36D243DF-BD1C-4FD9-94A4-78B1F67777AD}"_guid;

    bool IsFlash() const override { return true; }

private:
    void CreateContent(IZRPlugin* plugin, IQVFrame* frame) override;
    bool LoadUrl(std::u16string_view address) override;
    bool StopContent() override;

    const ComPtr<IQVFlash> m_player = Make<IQVFlash>();
    QVListener m_listener;
};
