#pragma once

#include <string>

namespace Server
{
class WebServer;
}

// Sends a request exactly as it is given, as no proper client would, and returns the whole answer; "" when
// the server hangs up. The loop turns meanwhile.
//
//     AskWeb(roomServer.web, "POST /feedback", "uin=77; skey=key", "text=hello")
std::string AskWeb(const Server::WebServer& server, const std::string& line, const std::string& cookies = {},
                   const std::string& body = {});
