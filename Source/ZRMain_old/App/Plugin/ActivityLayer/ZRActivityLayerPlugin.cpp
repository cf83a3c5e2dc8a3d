#include "ZRMain_old/App/Plugin/ActivityLayer/ZRActivityLayerPlugin.h"

#include "Platform/Core/Text.h"
#include "VUdod_old/Protocol/AnimationType.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/push.pb.h"

using mavu::love::AnimationPush;

ZRActivityLayerPlugin::ZRActivityLayerPlugin()
{
    m_documents->OnActivityLayerInfoCallback = [this](const ZRActivityConfig& config)
    { OnActivityLayerInfoCallback(config); };
    m_pushes.On(Push::Animation,
                [this](const AnimationPush& push)
                {
                    if (push.type() == AnimationType::ActivityDocument)
                        ShowWindows(Util::Convert::WSFromUtf8(push.content()));
                });
}

void ZRActivityLayerPlugin::OnInit()
{
    m_layers->Init(this);
    m_windows->Init(this);
    m_embeds->Init(this);
    m_documents.SetEvtSrc(m_netMgr);
    m_netMgr->RequestActivityLayerInfo();
}

// Windows and embedded pages have gone with their holders by now.
void ZRActivityLayerPlugin::OnUninit()
{
    m_pushes.Stop();
    m_documents.ResetEvtSrc();
    m_layers->Uninit();
}

void ZRActivityLayerPlugin::ShowWindows(std::u16string_view configuration)
{
    m_netMgr->ShowWindows(configuration);
}

ComPtr<IQVFrame> ZRActivityLayerPlugin::GetContentFrame()
{
    const auto window = m_layers->GetLayerWin();
    return window ? window->GetContentFrame() : nullptr;
}

void ZRActivityLayerPlugin::OnActivityLayerInfoCallback(const ZRActivityConfig& config)
{
    const ComPtr<IZRPlugin> held = this;
    for (const ZRActivityLayerInfo& layer : config.layers)
        m_layers->ShowActivityLayer(layer);
    for (const ZRActivityWindowInfo& window : config.activityWindows)
        m_windows->ShowActivityWindow(window);
    for (const ZREmbedWindowInfo& embed : config.embedWindows)
        m_embeds->ShowEmbedWindow(embed);
}
