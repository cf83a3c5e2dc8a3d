#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Gui/Listener.h"
#include "ZRMain_old/App/Ctrl/ZRAddFriend.h"
#include "ZRMain_old/App/Include/IZRDatingProcess.h"
#include "ZRMain_old/App/Include/IZRPlugin.h"

// The hearts on a guest's seat: who has chosen, and in the end whom. A guest chooses there, and two who have
// chosen each other can add each other as contacts.
class ZRSeatLoverLogic
{
public:
    ZRSeatLoverLogic();

    // The control must outlive this object.
    void Init(IQVElement* control, IZRPlugin* plugin, IZRSeat* seat);

private:
    void FollowStage(IZRDatingStage* stage);
    void Update();
    void ShowMark(bool isGuest);
    void ShowChoice(IZRSeat* ownSeat);
    void OfferFriendship(IZRSeat* ownSeat);
    void ChooseLover();
    void AddFriend();

    IQVElement* m_control = nullptr; // not counted: it owns this object
    WeakPtr<IZRPlugin> m_plugin;
    ComPtr<IZRSeat> m_seat;
    ComPtr<IZRStageChooseLover> m_choosing;
    ComPtr<IZRStageShowResult> m_result;
    ZRAddFriend m_addFriend;

    QVListener m_listener;
    EventSink<IZRSeatEvt> m_seatEvents;
    EventSink<IZRDatingProcessEvt> m_processEvents;
    EventSink<IZRStageChooseLoverEvt> m_choosingEvents;
    EventSink<IZRStageShowResultEvt> m_resultEvents;
};
