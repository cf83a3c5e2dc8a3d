#pragma once

#include "ZRMain_old/App/Plugin/DatingProcess/ZRActionImpl.h"

class ZRHostAction : public ZRActionImpl<IZRHostAction>
{
public:
    static constexpr GUID clsid = "{939AB2B6-1265-4B60-ACCF-3F7006B86BCD}"_guid;

    explicit ZRHostAction(uint64_t roomId = 0) : ZRActionImpl(roomId) {}

    HRESULT JoinHost(uint64_t uid, IZRActionEvt* callback) override;
    HRESULT QuitHost(uint64_t uid, IZRActionEvt* callback) override;
    HRESULT AddVip(uint64_t uid, IZRActionEvt* callback) override;
    HRESULT RemoveVip(uint64_t uid, IZRActionEvt* callback) override;
    HRESULT OpenVoice(IZRSeat* seat, IZRActionEvt* callback) override;
    HRESULT CloseVoice(IZRSeat* seat, IZRActionEvt* callback) override;
    HRESULT CloseVoiceByUid(uint64_t uid, IZRActionEvt* callback) override;
    HRESULT NextDatingStage(IZRActionEvt* callback) override;

private:
    HRESULT EditHost(Id id, decltype(Command::JoinHost) command, uint64_t uid, IZRActionEvt* callback);
    HRESULT EditVip(Id id, decltype(Command::AddVip) command, uint64_t uid, IZRActionEvt* callback);
    HRESULT SetVoice(Id id, uint64_t uid, bool open, IZRActionEvt* callback);
};
