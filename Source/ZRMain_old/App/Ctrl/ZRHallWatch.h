#pragma once

#include "Platform/Gui/Listener.h"

struct IZRPlugin;

// Tells a feature when the user switches between the room and the host's hall, so that it can hide its
// windows.
class ZRHallWatch
{
public:
    // Tells each change of tab. A host without a hall never has one.
    void Start(IZRPlugin* plugin, std::function<void(bool isInHall)> onChange);
    void Stop() { m_listener.LeaveAll(); }

private:
    QVListener m_listener;
};
