#pragma once

#include "ZRMain_old/App/Include/IZRBaseCtrl.h"

// A panel and a logic with nothing of their own, for layouts and plugins that need no more.
class ZRBaseCtrl : public IZRBaseCtrl
{
public:
    static constexpr GUID clsid = "{7CCF7F24-511F-494E-8CDD-48CC380B33E2}"_guid;
};

class ZRBaseCtrlLogic : public IZRBaseCtrlLogic
{
public:
    static constexpr GUID clsid = "{6A9485C6-334A-4CD6-B0EB-68E223B7954C}"_guid;
};
