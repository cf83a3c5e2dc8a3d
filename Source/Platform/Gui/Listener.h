#pragma once

#include "Platform/Gui/IQVElement.h"

// A handler, as its element stores it.
struct QVHandler
{
    enum Kind
    {
        Event,
        Message,
        Destroyed
    };
    struct Call
    {
        IQVElement* source;
        IKZData* data = nullptr;
        QVMessage* message = nullptr;
    };
    using Function = std::function<void(const Call& call)>;

    Kind kind;
    uint32_t number;
    std::shared_ptr<const bool> ownerLives;
    Function function;
    bool gone = false;

    bool Fits(Kind wantedKind, uint32_t wantedNumber) const
    {
        return kind == wantedKind && !gone && *ownerLives &&
               (number == wantedNumber || (kind == Message && number == QVMsg::All));
    }
};

// Listens to elements. The class that handles their events has a listener as a member:
//
//     m_listener.On(button, QVEvent::Click, [this] { Send(); });
//
// When the listener dies or the element is destroyed, the handlers go; nobody needs to take them back. A
// handler may destroy its element, its window and its owner. A listener has one handler for each event of an
// element: a later one replaces it.
class QVListener
{
public:
    QVListener() = default;
    ~QVListener() { LeaveAll(); }
    QVListener(const QVListener&) = delete;
    QVListener& operator=(const QVListener&) = delete;

    // The handler takes nothing, (IKZData* data), or (IQVElement* source, IKZData* data); the record may be
    // null. False, with an assertion, when there is no element.
    template <class Handler>
    bool On(IQVElement* element, uint32_t event, Handler handler)
    {
        return Add(element, QVHandler::Event, event,
                   [handler = std::move(handler)](const QVHandler::Call& call) mutable
                   {
                       if constexpr (std::invocable<Handler&, IQVElement*, IKZData*>)
                           handler(call.source, call.data);
                       else if constexpr (std::invocable<Handler&, IKZData*>)
                           handler(call.data);
                       else
                           handler();
                   });
    }

    // The handler takes (QVMessage& message) or (IQVElement* source, QVMessage& message). QVMsg::All hears
    // every message.
    template <class Handler>
    bool OnMessage(IQVElement* element, uint32_t message, Handler handler)
    {
        return Add(element, QVHandler::Message, message,
                   [handler = std::move(handler)](const QVHandler::Call& call) mutable
                   {
                       if constexpr (std::invocable<Handler&, IQVElement*, QVMessage&>)
                           handler(call.source, *call.message);
                       else
                           handler(*call.message);
                   });
    }

    // The handler is called once, when the element is closed or leaves its tree; the element still works
    // then. The handler takes nothing or (IQVElement* element).
    template <class Handler>
    bool OnDestroyed(IQVElement* element, Handler handler)
    {
        return Add(element, QVHandler::Destroyed, 0,
                   [handler = std::move(handler)](const QVHandler::Call& call) mutable
                   {
                       if constexpr (std::invocable<Handler&, IQVElement*>)
                           handler(call.source);
                       else
                           handler();
                   });
    }

    void Leave(IQVElement* element);
    void LeaveAll();

private:
    bool Add(IQVElement* element, QVHandler::Kind kind, uint32_t number, QVHandler::Function function);
    template <class Fits>
    void Remove(IQVElement* element, Fits fits);

    std::shared_ptr<bool> m_live = std::make_shared<bool>(true);
};
