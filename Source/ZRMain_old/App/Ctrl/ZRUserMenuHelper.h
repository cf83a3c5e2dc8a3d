#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Gui/Listener.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoom.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRSeat.h"
#include "ZRMain_old/App/Include/IZRDatingProcess.h"
#include "ZRMain_old/App/Include/IZRPlugin.h"

// The menu that a right click on somebody opens: what the signed-in user may do to that person, by places and
// roles in the room.
//
//     m_menu.PopupMenu(message.point, this, {.uid = user->GetUid(), .seat = seat});
class ZRUserMenuHelper
{
public:
    struct Target
    {
        uint64_t uid = 0;
        // Given if the menu belongs to a seat: only then it offers voice and truth game.
        ComPtr<IZRSeat> seat = {};
        // Goes to the server when the target is removed from the room.
        std::string kickOutParam = {};
    };

    ZRUserMenuHelper();

    // Any plugin of the room window.
    void SetPlugin(IZRPlugin* plugin) { m_plugin = plugin; }
    // Opens no menu when there is nothing to offer.
    void PopupMenu(POINT screen, IQVElement* owner, const Target& target);

private:
    struct Item;

    std::vector<Item> GetItems(const Target& target);
    void AddVoice(std::vector<Item>& items, const Target& target);
    void AddTruthGame(std::vector<Item>& items, const Target& target);

    void Manage(ZRManageType type, const Target& target);
    template <class Action, class Who>
    void Act(ComPtr<Action> (IZRDatingProcess::*get)(), HRESULT (Action::*act)(Who, IZRActionEvt*),
             std::type_identity_t<Who> who);
    void OnError(uint32_t code);

    WeakPtr<IZRPlugin> m_plugin;
    QVListener m_listener;
    SinkPtr<IZRActionEvt> m_actionEvents;
    EventSink<IZRRoomEvt> m_roomEvents;
    uint64_t m_managedUid = 0; // whose result the room will report
};
