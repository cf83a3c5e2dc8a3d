#pragma once

#include "Platform/Gui/Listener.h"

struct IZRPlugin;

// Hears the user switch between the room and the host's hall; a member of whoever has something to put away.
class ZRHallWatch
{
public:
    // Tells each change of tab. A host without a hall never has one.
    void Start(IZRPlugin* plugin, std::function<void(bool isInHall)> onChange);
    void Stop() { m_listener.LeaveAll(); }

private:
    QVListener m_listener;
};
