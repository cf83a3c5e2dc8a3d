#include "Platform/Gui/Listener.h"

#include "Platform/Core/Log.h"
#include "Platform/Gui/Private/Node.h"

template <class Fits>
void QVListener::Remove(IQVElement* element, Fits fits)
{
    QVNode* const node = QVNode::Of(element);
    const auto isOurs = [&](auto& handler) { return handler->ownerLives == m_live && fits(*handler); };
    while (node)
    {
        const auto removed = node->handlers.Remove(isOurs);
        if (!removed)
            return;
        (*removed)->gone = true;
    }
}

bool QVListener::Add(IQVElement* element, QVHandler::Kind kind, uint32_t number, QVHandler::Function function)
{
    if (!element)
        return KZAssert(u"!\"监听事件失败\""), false;
    Remove(element, [=](auto& handler) { return handler.kind == kind && handler.number == number; });
    auto& handlers = QVNode::Of(*element).handlers;
    // Removes the handlers of listeners that are gone. An element may outlive many of them, and never raise
    // their events.
    while (handlers.Remove([](auto& handler) { return !*handler->ownerLives; }))
        ;
    handlers.Add(std::make_shared<QVHandler>(QVHandler{kind, number, m_live, std::move(function)}));
    return true;
}

void QVListener::Leave(IQVElement* element)
{
    Remove(element, [](auto&) { return true; });
}

void QVListener::LeaveAll()
{
    *m_live = false;
    m_live = std::make_shared<bool>(true);
}
