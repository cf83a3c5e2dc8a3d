#pragma once

#include "Server/Feature.h"

namespace Server
{
// Tells clients what each role may do, and lets role holders remove and silence others.
class AdministrationFeature final : public Feature
{
public:
    explicit AdministrationFeature(RoomServer& server);

    void PrepareUser(User& user) override;
};
} // namespace Server
