/*
 * Serves a form and writes the text sent with it to the log, then shows that text on a page of
 * thanks.
 */
#include "Server/Features/Feedback/FeedbackFeature.h"

#include "Platform/Core/Log.h"

#include <QString>

namespace Server
{
namespace
{
constexpr qsizetype longestText = 500; // as in the form

Web::Reply ShowForm(const Web::Request&) { return Web::Page("Feedback/Form.html"); }

Web::Reply TakeFeedback(const Web::Request& request)
{
    // Spaces are reduced before cutting, so they do not use up the limit. Text of nothing but
    // spaces becomes empty and brings the form back.
    const QString text = QString::fromStdString(request.Value("text")).simplified().left(longestText);
    if (text.isEmpty())
        return ShowForm(request);
    Util::Log::Write(Util::Log::Information, u"Feedback", u"%s", text.toStdU16String());
    return Web::Page("Feedback/Thanks.html", {{"text", text.toStdString()}});
}
} // namespace

FeedbackFeature::FeedbackFeature(RoomServer& server) : Feature(server)
{
    Serve(Web::Get, "/feedback", ShowForm);
    Serve(Web::Post, "/feedback", TakeFeedback);
}
} // namespace Server
