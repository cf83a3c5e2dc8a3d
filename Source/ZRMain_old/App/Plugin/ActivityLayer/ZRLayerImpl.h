#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Core/Timer.h"
#include "ZRMain_old/App/Include/IZRPlugin.h"
#include "ZRMain_old/App/Plugin/ActivityLayer/ZRActivityConfig.h"
#include "ZRMain_old/App/Plugin/ActivityLayer/ZRActivityLayerSubView.h"

struct IZRLayerEvt final : EventSet<IZRLayerEvt>
{
    static constexpr GUID iid = "{3E7069A3-CEA7-499D-A0FE-27EE5D31BF72}"_guid;

    // The show has ended by itself: its content or its time is over.
    Event<> OnShowEnd;
};

// What pages and movies over the room have in common: a place, and a show that can be hidden and that ends.
class ZRLayerImpl : public ComClass<IEventSrcImpl<IZRLayerEvt>>
{
public:
    // Builds the layer, hidden. False, with nothing left in the parent, when that fails.
    bool Init(IZRPlugin* plugin, IQVFrame* parent);
    // Closes the layer for good.
    void Close();

    // False when the content is refused.
    bool Start(const ZRActivityLayerInfo& info);
    // Starts the time-out anew; hiding takes it away for the rest of the show.
    void Show();
    void Hide();
    // Raises no event.
    void EndShow();
    bool IsShowing() const { return !m_view->IsHidden(); }
    virtual bool IsFlash() const = 0;

protected:
    // Ends the show and says so, once.
    void CloseLayer();
    // The same for content that is lost: it cannot be shown again.
    void LoseContent();

private:
    virtual void CreateContent(IZRPlugin* plugin, IQVFrame* frame) = 0;
    virtual bool LoadUrl(std::u16string_view address) = 0;
    // At the end of a show. False when the content cannot be shown again after that.
    virtual bool StopContent() = 0;
    void OnTimeOut();

    const ComPtr<ZRActivityLayerSubView> m_view = Make<ZRActivityLayerSubView>();
    bool m_hasContent = false;
    bool m_isRunning = false; // a show, seen or hidden
    int32_t m_timeout = 0;
    CKZTimerCallbackPtr m_timer{[this](uint32_t) { OnTimeOut(); }};
};
