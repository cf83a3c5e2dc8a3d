#pragma once

#include "Platform/Com/Event.h"
#include "VUdod/Base/Util/WeakComRef.h"

struct IZRAppContext;
struct IZRPluginCenter;
struct IZRRoom;

// The plugin center finds a plugin by this key. The missing numbers are free.
enum class ZRPluginKey : int32_t
{
    Profile = 0,
    WaitingList = 1,
    WeathList = 2,
    BigScreen = 3,
    VipSeats = 4,
    Gift = 5,
    Chat = 6,
    VisitorList = 7,
    NewbieGuide = 8,
    RoomNotice = 9,
    RoomFavorite = 10,
    FirstChargeGift = 13,
    CharmWealthRanking = 15,
    TruthActGame = 16,
    Lottery = 18,
    ChargeActivity = 19,
    ActivityLayer = 20,
    SpeakerList = 21,
    PaySwitch = 22,
    PK = 23,
    MigrateToFlick = 24
};

struct IZRPluginEvt final : EventSet<IZRPluginEvt>
{
    static constexpr GUID iid = "{6C1F0B52-83D7-4E19-A4B6-2F9D57E0C318}"_guid;

    // Fired before the plugin takes anything down.
    Event<> OnUninit;
};

// A plugin is a feature of the room window: the chat, the gifts, the seats.
struct IZRPlugin : IWeakableComObj
{
    using Base = IWeakableComObj;
    static constexpr GUID iid = "{B95AA25C-E444-4F44-9E8B-993D0BA91BF4}"_guid;

    virtual void Init(IZRPluginCenter* center) = 0;
    virtual void Uninit() = 0;
    // Tells the sink when the plugin ends. False before Init and after Uninit.
    virtual bool TellUninit(IZRPluginEvt* sink) = 0;
    // Null before Init and after Uninit.
    virtual ComPtr<IZRPluginCenter> GetPluginCenter() = 0;
    virtual ComPtr<IZRRoom> GetRoom() = 0;
    // The host's side of the session.
    virtual ComPtr<IZRAppContext> GetAppContext() = 0;
};
