#pragma once

#include <map>
#include <string>

class QImage;
class QJsonObject;

// Each web address is answered by one function. A function with a user as its second argument answers only
// signed-in pages, whose cookies "uin" and "skey" say who the user is.
//
//     Web::Reply ShowForm(const Web::Request& request);
//     Web::Reply ShowBalance(const Web::Request& request, User& user);
namespace Server::Web
{
enum Method
{
    Get,
    Post
};

using Values = std::map<std::string, std::string, std::less<>>;

struct Request
{
    // A value of the query or of a posted form, where it may be a file; "" when there is none.
    const std::string& Value(std::string_view name) const;

    std::string rest; // of the path: what the "*" of the route stands for
    Values values;
};

struct Reply
{
    int status;
    std::string type = "text/plain";
    std::string body = {};
};

// A page of Resources/Web, with each {{name}} in it replaced by that text.
Reply Page(std::string_view name, const Values& texts = {});
// A file of Resources/Web as it is. Each of these files also has an address: "/web/" and its name.
Reply File(std::string_view name);
Reply Json(const QJsonObject& object);
Reply Png(const QImage& picture);
Reply NotFound();
} // namespace Server::Web
