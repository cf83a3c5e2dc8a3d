#pragma once

#include "Server/Settings.h"
#include "VUdod/Include/ZR/Core/IZRAVMgr.h"
#include "VUdod/Include/ZR/Core/IZRCore.h"

// The signed-in user, and the options of the host. The defaults suit the simulated room server.
struct HostSettings
{
    uint64_t uid = 1001;
    uint64_t uin = 10001001;
    uint32_t fromId = 0;
    // The first profile of a user who is new to the server.
    std::u16string name = u"小林";
    uint32_t gender = 1;
    std::u16string country = u"中国";
    std::u16string province = u"浙江";
    std::u16string city = u"杭州";

    // Keys and signatures are never written to a log.
    ZRPayAccount payAccount{u"1", u"test", u"test"};
    ZRImageCredentials imageCredentials{"1", "test", ""};
    std::u16string sessionKey = u"test";

    // The host program, as links and activities know it.
    std::u16string displayName = u"ZRMain";
    std::u16string version = u"1.35.82.0";
    int32_t linkMode = 0;

    uint32_t channelTimeOut = 10000; // milliseconds
    // With an empty list, the machine has no microphone.
    std::vector<AudioDevice> microphones{{"mic1", u"内置麦克风"}, {"mic2", u"耳机麦克风"}};
    std::vector<AudioDevice> speakers{{"speaker1", u"内置扬声器"}, {"speaker2", u"耳机"}};

    // The room that the program opens.
    uint32_t room = 888;
    Server::Settings server;

    // What the simulated server needs to recognise the user.
    Server::Credentials Credentials() const;
};

// Changes the settings as the file's text says. The answer is empty, or says in plain words what is wrong
// with the first line that cannot be used.
std::u16string ReadHostSettings(std::u16string_view text, HostSettings& settings);
