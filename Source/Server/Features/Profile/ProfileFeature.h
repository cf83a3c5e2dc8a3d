#pragma once

#include "Server/Feature.h"
#include "Server/Features/Profile/Gallery.h"
#include "VUdod_old/Protocol/activity.pb.h"

namespace Server
{
// Profiles with their pictures, likes, account numbers, badges and wings.
class ProfileFeature final : public Feature
{
public:
    explicit ProfileFeature(RoomServer& server);

    // The badges that exist.
    mavu::love::GetPropertyRsp properties;

    void PreparePerson(Crowd& crowd, User& user) override;
    void PrepareRoom(Crowd& crowd) override;
    void PrepareUser(User& user) override;
    void Play(Crowd& crowd) override;

private:
    uint32_t GetProperties(Caller& caller, const mavu::love::GetPropertyReq& request,
                           mavu::love::GetPropertyRsp& reply);
    template <Gallery::Draw draw>
    Web::Reply Show(const Web::Request& request)
    {
        return m_gallery.Show(request.rest, draw);
    }
    Web::Reply Upload(const Web::Request& request);

    Gallery m_gallery;
};
} // namespace Server
