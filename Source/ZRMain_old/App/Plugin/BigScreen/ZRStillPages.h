#pragma once

#include "ZRMain_old/App/Plugin/BigScreen/IZRDatingBasePage.h"

// Until the host starts the date: a picture and a line of text.
class ZRUnStartedPage : public ZRDatingBasePageImpl<ZRUnStartedPage>
{
public:
    static constexpr GUID clsid = "{36E8E197-3A32-405E-A454-90D5CCD9695A}"_guid;
    static constexpr GUID iid = "{2117D5B8-7890-46EB-B02C-87E828068817}"_guid;

    HRESULT Create(IQVElement* parent, IKZData* = nullptr) override
    {
        return LoadLayout(u"platformxtml_old:BigScreen.xml|UnStartedPage", parent);
    }
};

// The same while the guests choose; their choices show on the seats.
class ZRChooseLoverPage : public ZRDatingBasePageImpl<ZRChooseLoverPage>
{
public:
    static constexpr GUID clsid = "{658C12DD-0DA7-4412-A01F-80A4F88B5053}"_guid;
    static constexpr GUID iid = "{D430C6D4-BCF6-46AA-A48F-FF1D6590BDF8}"_guid;

    HRESULT Create(IQVElement* parent, IKZData* = nullptr) override
    {
        return LoadLayout(u"platformxtml_old:BigScreen.xml|ChooseLoverPage", parent);
    }
};
