#include "ZRMain_old/App/MainWnd/ZRFullScreenAnimations.h"

#include "Platform/Gui/IQVWin.h"
#include "VUdod_old/Protocol/AnimationType.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/push.pb.h"

#include <algorithm>

namespace
{
// By type.
constexpr struct
{
    std::u16string_view frame;
    std::u16string_view align;
    std::u16string_view scaleMode = {};
} stagePlans[] = {{u"GiftAnmFrame", u"CENTER"},
                  {u"HandAnmFrame", u"CENTER"},
                  {u"PeeragesEntranceAnmFrame", u"LT", u"noscale"},
                  {u"PeeragesUpgradeAnmFrame", u"CENTER", u"noscale"}};
} // namespace

ZRFullScreenAnimations::ZRFullScreenAnimations(IQVWin& window) : m_window(window)
{
    m_events->OnShow = [this](std::u16string_view url, ZRFullScreenAnimationType type)
    { OnShowAnimation({.url = std::u16string(url), .type = type}); };
    m_events->OnShowAnimation = [this](const ZRFullScreenAnimationInfo& info) { OnShowAnimation(info); };
    m_pushes.On(Push::Animation,
                [this](const mavu::love::AnimationPush& push)
                {
                    if (push.type() != AnimationType::Movie || !push.has_content())
                        return;
                    const auto config = m_pushed.emplace(m_pushed.end());
                    config->Parse(push.content(), [this, config] { m_pushed.erase(config); });
                });
}

void ZRFullScreenAnimations::Stop()
{
    m_events.Unregister();
    m_pushes.Stop();
    m_pushed.clear();
    m_timeOut.Erase();
    m_listener.LeaveAll();
    m_queue.clear();
    m_stages = {};
}

void ZRFullScreenAnimations::OnShowAnimation(const ZRFullScreenAnimationInfo& info)
{
    m_queue.push_back(info);
    if (m_queue.size() == 1)
        Play(info);
}

void ZRFullScreenAnimations::Play(const ZRFullScreenAnimationInfo& info)
{
    constexpr int32_t playsOfOnePlayer = 200;
    const bool isGift = info.type == ZRFullScreenAnimationType::Gift;
    if (isGift && (info.renewPlayer || ++m_giftPlays == playsOfOnePlayer))
    {
        m_giftPlays = 0;
        if (const auto player = std::exchange(m_stages[size_t(info.type)].player, nullptr))
            player->Destroy();
    }

    m_timeOut.SetTimeout(std::max(0, info.duration));
    const Stage* const stage = GetStage(info.type);
    if (!stage)
        return;
    stage->frame->SetHidden(false);
    if (isGift)
        DoAnimationLayout(*stage->player, info.layout, info.traceLayout);
    stage->player->Load(info.url);
    stage->player->Play();
}

void ZRFullScreenAnimations::OnEnd()
{
    const ComPtr<IQVWin> held = &m_window;
    m_timeOut.Erase();
    const ZRFullScreenAnimationInfo ended = m_queue.front();
    if (const Stage* const stage = GetStage(ended.type))
    {
        stage->player->Stop();
        stage->frame->SetHidden(true);
    }
    // Animations that are asked for meanwhile wait behind the others.
    if (ended.type == ZRFullScreenAnimationType::Hand)
        Util::Core::FireExtensions(&IFullScreenAnimationResultEventExt::OnDone, ended.url, ended.type);
    if (!m_queue.empty())
        m_queue.pop_front();
    if (!m_queue.empty())
        Play(m_queue.front());
}

const ZRFullScreenAnimations::Stage* ZRFullScreenAnimations::GetStage(ZRFullScreenAnimationType type)
{
    const auto index = size_t(type);
    if (index >= m_stages.size())
        return nullptr;
    Stage& stage = m_stages[index];
    if (!stage.frame)
        stage.frame = m_window.FindByName<IQVFrame>(stagePlans[index].frame);
    if (!stage.frame || stage.player)
        return stage.frame ? &stage : nullptr;
    stage.player = Make<IQVFlash>();
    stage.player->Create(stage.frame);
    stage.player->SetAlign(stagePlans[index].align);
    stage.player->SetScaleMode(stagePlans[index].scaleMode);
    stage.player->SetFillParent(true);
    m_listener.On(stage.player, QVEvent::MovieCall,
                  [this](IKZData* call)
                  {
                      if (!m_queue.empty() && IQVFlash::IsEndCall(call))
                          OnEnd();
                  });
    return &stage;
}

void ZRFullScreenAnimations::DoAnimationLayout(IQVFlash& player, const ZRLayoutInfo& layout, bool trace)
{
    constexpr int32_t absolute = 0;
    constexpr int32_t adaptive = 1;
    const auto log = [=](std::u16string_view format, const auto&... numbers)
    {
        if (trace)
            Util::Log::Write(Util::Log::Information, u"AnimationLayout", format, numbers...);
    };
    log(u"layoutInfo size (%u, %u) offset (%d, %d) align (%d, %d)", layout.width, layout.height,
        layout.offsetX, layout.offsetY, layout.horzAlign, layout.vertAlign);
    const bool isPlaced =
        layout.width && layout.height && (layout.layoutType == absolute || layout.layoutType == adaptive);
    player.SetFillParent(!isPlaced);
    player.SetMargins(0, 0, 0, 0);
    if (!isPlaced)
        return;

    const bool isAbsolute = layout.layoutType == absolute;
    const RECT target = isAbsolute ? RECT{0, 0, m_window.GetSize().cx, m_window.GetSize().cy}
                                   : GetTarget(layout.nativeWidgetName);
    const SIZE size{std::min(target.Width(), layout.width), std::min(target.Height(), layout.height)};
    const POINT place = layout.PlaceAt(target, size);
    player.SetRect({place.x, place.y, place.x + size.cx, place.y + size.cy});
    if (isAbsolute)
        return;
    log(u"target frame rect: (%d, %d, %d, %d)", target.left, target.top, target.right, target.bottom);
    log(u"parent frame rect: (%d, %d, %d, %d)", 0, 0, m_window.GetSize().cx, m_window.GetSize().cy);
    log(u"the view size = (%d, %d), loc = (%d,%d)", size.cx, size.cy, place.x, place.y);
}

RECT ZRFullScreenAnimations::GetTarget(std::u16string_view frameName)
{
    const RECT window = m_window.GetRectInWindow();
    const auto frame = frameName.empty() ? nullptr : m_window.FindByName<IQVFrame>(frameName);
    if (!frame)
    {
        const int32_t caption = m_window.GetCaptionRect().Height();
        return {0, caption, window.Width(), window.Height() + caption};
    }
    const RECT place = frame->GetRectInWindow();
    return {place.left - window.left, place.top - window.top, place.right - window.left,
            place.bottom - window.top};
}
