#pragma once

#include "Platform/Gui/IQVText.h"

struct IQVLabel : ComExtension<IQVLabel, IQVText>
{
    static constexpr GUID iid = "{CEE5ADED-CDE8-4977-AB89-F83DD988F4B2}"_guid;
};
