#include "ZRMain_old/App/Plugin/ActivityLayer/ZRLayerImpl.h"

namespace
{
template <class... Values>
void Trace(std::u16string_view format, const Values&... values)
{
    Util::Log::Write(Util::Log::Information, u"LayerImpl", format, values...);
}
} // namespace

bool ZRLayerImpl::Init(IZRPlugin* plugin, IQVFrame* parent)
{
    Trace(u"CreateLayer");
    if (!m_view->Init(plugin, parent))
        return false;
    CreateContent(plugin, m_view->GetContentFrame());
    return true;
}

void ZRLayerImpl::Close()
{
    EndShow();
    Trace(u"DestoryLayer");
    m_view->Destroy();
}

bool ZRLayerImpl::Start(const ZRActivityLayerInfo& info)
{
    m_view->SetLayout(info.layout, info.zOrder);
    m_timeout = info.timeout;
    m_hasContent = LoadUrl(info.url);
    Show();
    return m_hasContent;
}

void ZRLayerImpl::Show()
{
    if (!m_hasContent)
        return;
    Trace(u"Show, m_timeout:%d", m_timeout);
    m_isRunning = true;
    m_timer.Erase();
    if (m_timeout > 0)
        m_timer.SetTimeout(uint64_t(m_timeout));
    m_view->Show();
}

void ZRLayerImpl::Hide()
{
    Trace(u"Hide");
    m_timeout = 0;
    m_timer.Erase();
    m_view->SetHidden(true);
}

void ZRLayerImpl::EndShow()
{
    Trace(u"EndShow");
    m_isRunning = false;
    m_hasContent &= StopContent();
    Hide();
}

void ZRLayerImpl::CloseLayer()
{
    if (!m_isRunning)
        return;
    Trace(u"CloserLayer");
    EndShow();
    Fire(&IZRLayerEvt::OnShowEnd);
}

void ZRLayerImpl::LoseContent()
{
    m_hasContent = false;
    CloseLayer();
}

void ZRLayerImpl::OnTimeOut()
{
    Trace(u"BASELAYER_TIMER_ID_TIMEOUT");
    CloseLayer();
}
