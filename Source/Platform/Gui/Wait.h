#pragma once

#include "Platform/Gui/IQVElement.h"

// Buttons that wait for the server are off, and pale, for as long as somebody keeps the result. SetEnabled
// does not end the waiting: it sets how the buttons are afterwards. Keep the result with the handler of the
// answer, and the buttons are on again with the answer, the time-out, or the end of whoever has sent the
// request:
//
//     m_requests.Send(command, request, [this, wait = WaitWith({m_button})](const ZRReply& reply) { … });
//
// Where the answer comes as an event, the owner keeps the result until then. After `longestWait` the buttons
// are on in any case. Null elements are ignored.
constexpr uint64_t longestWait = 11'000; // a request times out a little earlier
[[nodiscard]] std::shared_ptr<void> WaitWith(std::initializer_list<IQVElement*> elements);
