#pragma once

#include "Platform/Core/PlatformCore.h"
#include "ZRMain_old/App/Include/IFullScreenAnimation.h"
#include "ZRMain_old/App/Plugin/BigScreen/Result/LoverPairAnimation.h"
#include "ZRMain_old/App/Plugin/BigScreen/Result/ZRLoverItem.h"

// Announces a couple: by an animation in this control, or by a movie over the whole room if one of the two
// has the swf id for that.
class ZRLoverPairAniItem : public ControlBase<IQVControl>
{
public:
    static constexpr GUID clsid = "{72D94E0A-B1C6-4385-A7F0-E83D5B269C41}"_guid;

    ZRLoverPairAniItem();

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

    // StartAnimation needs both users.
    void SetLovers(IZRUser* man, IZRUser* woman);
    // Calls onDone once at the end, perhaps before this returns. The handler may destroy the item.
    void StartAnimation(std::function<void()> onDone);
    // Ends the animation without calling onDone. A movie plays on.
    void StopAnimation();
    // Shows the couple without an animation, and without heart and logo.
    void SetMode(ZRLoverMode mode);

protected:
    void OnDestroy() override;

private:
    void SetLoverMode(ZRLoverMode mode);
    void ShowSpecAnimation();
    void Finish();

    ComPtr<IZRUser> m_man;
    ComPtr<IZRUser> m_woman;
    ComPtr<ZRLoverItemImpl> m_manItem;
    ComPtr<ZRLoverItemImpl> m_womanItem;
    LoverPairAnimation::Cast m_cast;

    std::function<void()> m_onDone;
    std::optional<LoverPairAnimation> m_animation;
    std::u16string m_flashUrl; // the movie whose end is awaited
    ExtensionPtr<IFullScreenAnimationResultEventExt> m_movieEvents;
};
