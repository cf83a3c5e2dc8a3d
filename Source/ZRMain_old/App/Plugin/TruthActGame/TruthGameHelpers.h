#pragma once

#include "Platform/Core/Log.h"
#include "Platform/Gui/IQVElement.h"

#include <functional>

class ZRHeadCtrlHelperBase;

// What the screen and the windows of the truth game have in common.
namespace TruthActGame
{
// Called with the question that the user has picked from the library.
using QuestionHandler = std::function<void(const std::u16string& question)>;

template <class... Arguments>
void Note(std::u16string_view format, const Arguments&... arguments)
{
    Util::Log::Write(Util::Log::Information, u"TruthActGame", format, arguments...);
}
template <class... Arguments>
void NoteFailure(std::u16string_view format, const Arguments&... arguments)
{
    Util::Log::Write(Util::Log::Failure, u"TruthActGame", format, arguments...);
}

// The functions below skip elements that the control's layout lacks.
void SetTextOf(IQVElement* control, std::u16string_view name, std::u16string_view text);
void SetShown(IQVElement* control, std::u16string_view name, bool isShown);
// Shows the guest who is to answer: "AnswerName", the head, and the seat's badge in "rank".
void ShowAnswerUser(IQVElement* control, ZRHeadCtrlHelperBase& head, uint64_t uid, int32_t seatId);
} // namespace TruthActGame
