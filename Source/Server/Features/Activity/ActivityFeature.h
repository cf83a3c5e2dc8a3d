#pragma once

#include "Server/Feature.h"
#include "VUdod_old/Protocol/activity.pb.h"

namespace Server
{
// The activities that clients show over and beside a room: documents, which say what to show, and web pages.
// Both lie in Resources/Web/Activity; a document is named by its file, in which {{server}} stands for the web
// server.
class ActivityFeature final : public Feature
{
public:
    explicit ActivityFeature(RoomServer& server);

    // Clients that enter the room from now on get the document.
    void Configure(const Room& room, const std::string& document, bool isInUse = true);
    // Sends the document to the clients that are in the room now.
    void Announce(const Room& room, const std::string& document, Web::Values values = {});

    void OnStage(Room& room) override;
    void OnCouple(Room& room, User& man, User& woman) override;
    void PrepareRoom(Crowd& crowd) override;
    void Play(Crowd& crowd) override;

private:
    struct Slot
    {
        std::string document;
        bool isInUse;
    };

    uint32_t GetConfig(Caller& caller, const mavu::love::ActEntranceConfigReq&,
                       mavu::love::ActEntranceConfigRsp& reply);
    std::string Write(const std::string& document, Web::Values values = {}) const;
    Web::Reply ShowCouple(const Web::Request& request);

    std::map<uint32_t, std::vector<Slot>> m_slots; // by room id
};
} // namespace Server
