#include "ZRMain_old/App/Plugin/ActivityLayer/ZRActivityLayer.h"

#include "Platform/Core/MovieServer.h"
#include "Platform/Core/WebOrigin.h"
#include "ZRMain_old/App/Plugin/ActivityLayer/ZRFlashLayer.h"
#include "ZRMain_old/App/Plugin/ActivityLayer/ZRWebLayer.h"

ZRActivityLayer::ZRActivityLayer()
{
    m_layerEvents->OnShowEnd = [this] { ShowNext(); };
}

void ZRActivityLayer::Init(IZRPlugin* plugin, IQVFrame* parent)
{
    m_plugin = plugin;
    m_parent = parent;
}

void ZRActivityLayer::Close()
{
    m_parent = nullptr;
    m_queue.clear();
    CloseCurrentLayer();
}

void ZRActivityLayer::AddLayer(const ZRActivityLayerInfo& info)
{
    switch (info.queueType)
    {
    case ZRActivityLayerInfo::Replace: m_queue.clear(); [[fallthrough]];
    case ZRActivityLayerInfo::Interrupt:
        m_queue.push_front(info);
        if (m_layer)
            m_layer->EndShow();
        break;
    case ZRActivityLayerInfo::Append: m_queue.push_back(info); break;
    case ZRActivityLayerInfo::OnlyAsFirst:
        if (m_layer)
            return;
        m_queue.push_front(info);
        break;
    default: return;
    }
    ShowNext();
}

void ZRActivityLayer::ShowLayer(bool show)
{
    if (m_layer)
        show ? m_layer->Show() : m_layer->Hide();
}

// Starts the next show of the queue, and drops those that cannot be shown.
void ZRActivityLayer::ShowNext()
{
    if (m_layer && m_layer->IsShowing())
        return;
    while (!m_queue.empty())
    {
        const ZRActivityLayerInfo next = std::move(m_queue.front());
        m_queue.pop_front();
        if (Start(next))
            return;
        Util::Log::Write(Util::Log::Failure, u"ZRActivityLayer", u"layer %s cannot show %s", next.id,
                         next.url);
    }
    Fire(&IZRActivityLayerEvt::OnShowEnd, this);
}

bool ZRActivityLayer::Start(const ZRActivityLayerInfo& info)
{
    if (info.isFlash ? !IsOnMovieServer(info.url) : !WebOrigin::Of(info.url))
        return false;
    if (!m_layer || m_layer->IsFlash() != info.isFlash)
        CreateLayerByType(info.isFlash);
    return m_layer && m_layer->Start(info);
}

void ZRActivityLayer::CreateLayerByType(bool isFlash)
{
    CloseCurrentLayer();
    const auto layer =
        isFlash ? ComPtr<ZRLayerImpl>(Make<ZRFlashLayer>()) : ComPtr<ZRLayerImpl>(Make<ZRWebLayer>());
    if (!m_parent || !layer->Init(m_plugin.Lock(), m_parent))
        return;
    m_layer = layer;
    m_layerEvents.SetEvtSrc(layer);
}

void ZRActivityLayer::CloseCurrentLayer()
{
    m_layerEvents.ResetEvtSrc();
    if (const auto layer = std::exchange(m_layer, nullptr))
        layer->Close();
}
