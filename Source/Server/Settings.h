#pragma once

#include <cstdint>
#include <string>

namespace Server
{
// What a person may choose about the server. HostSettings.cpp has the line for each in the settings file.
struct Settings
{
    // About how many simulated people make a room of the demo live.
    uint32_t people = 30;
    // The user of the demo may lead the dates in all rooms.
    bool isHost = false;
    // Whether guides cover the room unasked: the host program's guide for newcomers, and the server's pages
    // about the live-streaming app. They would get in the way of tests, so only the program switches them on.
    bool hasGuides = false;
    // Milliseconds until a request is answered, as on a real line.
    uint32_t answerTime = 0;

    // The balance with which the user of the demo starts, in beans.
    uint32_t balance = 20;
    bool hasFirstChargeOffer = true;
    // With the switch to the new pay service the old balance is moved. A user who also has the phone's client
    // is asked where to.
    bool giftSwitch = false;
    uint32_t oldBalance = 0;
    bool hasIPhone = false;
};

// What a client shows to prove who it is. None of it reaches a log.
struct Credentials
{
    // For web pages, in the cookies "uin" and "skey"
    uint64_t account;
    std::string sessionKey;
    // For the commands that move money
    std::string payAppId;
    std::string payOpenId;
    std::string payOpenKey;
    // For uploads
    std::string pictureSignature;
};
} // namespace Server
