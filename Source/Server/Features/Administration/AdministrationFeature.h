#pragma once

#include "Server/Feature.h"

namespace Server
{
// What role holders do about the others.
class AdministrationFeature final : public Feature
{
public:
    explicit AdministrationFeature(RoomServer& server);

    void PrepareUser(User& user) override;
};
} // namespace Server
