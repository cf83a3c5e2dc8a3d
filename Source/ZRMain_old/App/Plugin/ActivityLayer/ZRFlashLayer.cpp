#include "ZRMain_old/App/Plugin/ActivityLayer/ZRFlashLayer.h"

void ZRFlashLayer::CreateContent(IZRPlugin*, IQVFrame* frame)
{
    m_player->Create(frame);
    m_player->SetAlign(u"CENTER");
    m_player->SetFillParent(true);
    // The player also makes the end call for a movie that cannot be fetched or played.
    m_listener.On(m_player, QVEvent::MovieCall,
                  [this](IKZData* call)
                  {
                      if (IQVFlash::IsEndCall(call))
                          CloseLayer();
                  });
}

bool ZRFlashLayer::LoadUrl(std::u16string_view address)
{
    m_player->Load(address);
    m_player->Play();
    return true;
}

bool ZRFlashLayer::StopContent()
{
    m_player->Stop();
    m_player->Load(u"platformmisc:animation\\empty.swf");
    return false;
}
