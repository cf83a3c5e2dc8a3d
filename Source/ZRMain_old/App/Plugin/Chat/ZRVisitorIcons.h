#pragma once

#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/RichText/RichText.h"

struct IZRRoom;
struct IZRVisitor;

// The marks in front of a name in the chat, with their tips: peerage, wealth rank, seat or role, badges.
std::vector<TRICHIMAGE> GetVisitorIcons(IZRVisitor& visitor, IZRRoom* room);
