#include "ZRMain_old/App/Plugin/DatingProcess/ZRHostAction.h"

#include "VUdod_old/Include/ZR/Kernel_old/IZRSeat.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/room.pb.h"

using namespace mavu::love;

HRESULT ZRHostAction::JoinHost(uint64_t uid, IZRActionEvt* callback)
{
    return EditHost(JoinHostId, Command::JoinHost, uid, callback);
}

HRESULT ZRHostAction::QuitHost(uint64_t uid, IZRActionEvt* callback)
{
    Util::Log::Write(Util::Log::Failure, u"HOSTDROP", u"send quit host request userid: %llu roomid: %llu",
                     uid, RoomId());
    return EditHost(QuitHostId, Command::QuitHost, uid, callback);
}

HRESULT ZRHostAction::AddVip(uint64_t uid, IZRActionEvt* callback)
{
    return EditVip(AddVipId, Command::AddVip, uid, callback);
}

HRESULT ZRHostAction::RemoveVip(uint64_t uid, IZRActionEvt* callback)
{
    return EditVip(RemoveVipId, Command::RemoveVip, uid, callback);
}

HRESULT ZRHostAction::OpenVoice(IZRSeat* seat, IZRActionEvt* callback)
{
    const auto user = seat ? seat->GetUser() : nullptr;
    return user ? SetVoice(OpenVoiceId, user->GetUid(), true, callback) : E_FAIL;
}

HRESULT ZRHostAction::CloseVoice(IZRSeat* seat, IZRActionEvt* callback)
{
    const auto user = seat ? seat->GetUser() : nullptr;
    return user ? CloseVoiceByUid(user->GetUid(), callback) : E_FAIL;
}

HRESULT ZRHostAction::CloseVoiceByUid(uint64_t uid, IZRActionEvt* callback)
{
    return SetVoice(CloseVoiceId, uid, false, callback);
}

HRESULT ZRHostAction::NextDatingStage(IZRActionEvt* callback)
{
    const auto room = Room();
    const auto seats = room ? room->GetDatingList() : nullptr;
    if (!seats)
        return E_FAIL;
    DATING_STAGE next = STAGE_INTRO;
    switch (seats->GetDatingStageNo())
    {
    case ZRDatingStage::SelfIntro: next = STAGE_SELECT; break;
    case ZRDatingStage::ChooseLover: next = STAGE_RESULT; break;
    default: break;
    }
    SetDatingStageReq request;
    request.set_room_id(RoomId());
    request.set_dating_stage(next);
    return Send(NextDatingStageId, Command::SetDatingStage, request, callback);
}

HRESULT ZRHostAction::EditHost(Id id, decltype(Command::JoinHost) command, uint64_t uid,
                               IZRActionEvt* callback)
{
    EditHostReq request;
    request.set_room_id(RoomId());
    request.set_uid(uid);
    return Send(id, command, request, callback);
}

HRESULT ZRHostAction::EditVip(Id id, decltype(Command::AddVip) command, uint64_t uid, IZRActionEvt* callback)
{
    if (uid == 0)
        return E_FAIL;
    EditVipReq request;
    request.set_room_id(RoomId());
    request.set_uid(uid);
    return Send(id, command, request, callback);
}

HRESULT ZRHostAction::SetVoice(Id id, uint64_t uid, bool open, IZRActionEvt* callback)
{
    SetMicStatusReq request;
    request.set_room_id(RoomId());
    request.set_uid(uid);
    request.set_mic_status(open);
    return Send(id, Command::SetMicStatus, request, callback);
}
