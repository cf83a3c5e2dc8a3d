#pragma once

#include "Server/Feature.h"
#include "VUdod_old/Protocol/activity.pb.h"

namespace Server
{
// What is shown over and beside a room: the documents that ask for it, and the pages of a festival. Both lie
// in Resources/Web/Activity; a document is named by its file, in which {{server}} stands for the web server.
class ActivityFeature final : public Feature
{
public:
    explicit ActivityFeature(RoomServer& server);

    // For whoever enters the room from now on.
    void Configure(const Room& room, const std::string& document, bool isInUse = true);
    // For whoever is there now.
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
