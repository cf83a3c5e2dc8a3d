#pragma once

#include "Platform/Core/EventSource.h"
#include "VUdod/Base/Util/Question.h"

struct IZRProfileEvt final : EventSet<IZRProfileEvt>
{
    static constexpr GUID iid = "{CC9756DC-C22A-489C-B8DF-CBD43565E51C}"_guid;

    using Words = const std::vector<std::u16string>&;
    // Fired for every answer, also for a refusal, but not after a time-out.
    Event<Words, Words, Words> OnGetUserTags{"OnGetUserTags (user_tags, trends, dosomethings)"};
};

// The words from which the three declarations of a profile are chosen: an event source of IZRProfileEvt.
struct IZRProfile : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{08D375E8-F992-41A9-A483-C47F9F10836F}"_guid;

    virtual HRESULT RequestUserTags() = 0;
};

class ZRProfile : public ComClass<IZRProfile, IEventSrcImpl<IZRProfileEvt>>
{
public:
    static constexpr GUID clsid = "{82539263-0723-4680-835F-91D42E83EBD3}"_guid;

    ZRProfile() { SetFireMode(true, true); }

    HRESULT RequestUserTags() override;

private:
    ZRQuestion m_question;
};
