#pragma once

#include "Platform/Com/ComClass.h"
#include "VUdod/Include/ZR/Core/IZRMessageBoxService.h"

// Shows one message box at a time over its parent, and gives the user's answer.
class HostMessageBoxes final : public ComClass<IZRMessageBoxService>
{
public:
    int32_t Show(IQVWin* parent, IMessagaeBoxBuilder* builder, bool* noShowAgain) override;

    struct Answer
    {
        int32_t result;
        bool noShowAgain = false;
    };
    // When set, this answers in place of the user, and no box is shown.
    std::function<Answer(IQVStandardWin& box)> answer;
};
