#include "ZRMain_old/App/Plugin/DatingProcess/ZRVipAction.h"

#include "VUdod/Base/Util/Core.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/user.pb.h"

using namespace mavu::love;

HRESULT ZRVipAction::JoinWaiting(IZRActionEvt* callback)
{
    const auto room = Room();
    const auto mic = room ? ZRUtil::AV::GetMicAudioLogic(room->GetId()) : nullptr;
    const bool hasMic = mic && mic->IsMultiTypeStateOn(AudioState::MicPresent);
    return EditWaiting(JoinWaitingId, Command::JoinWaiting, ZRUtil::Core::GetSelfUid(), hasMic, callback);
}

HRESULT ZRVipAction::QuitWaiting(IZRActionEvt* callback)
{
    return EditWaiting(QuitWaitingId, Command::QuitWaiting, ZRUtil::Core::GetSelfUid(), 1, callback);
}

HRESULT ZRVipAction::RemoveWaiting(uint64_t uid, IZRActionEvt* callback)
{
    return EditWaiting(RemoveWaitingId, Command::QuitWaiting, uid, 1, callback);
}

HRESULT ZRVipAction::QuitVip(IZRActionEvt* callback)
{
    EditVipReq request;
    request.set_room_id(RoomId());
    request.set_uid(ZRUtil::Core::GetSelfUid());
    return Send(QuitVipId, Command::QuitVip, request, callback);
}

HRESULT ZRVipAction::ChooseLover(uint64_t uid, IZRActionEvt* callback)
{
    if (uid == 0)
        return E_FAIL;
    LoveReq request;
    request.set_room_id(RoomId());
    request.set_uid(ZRUtil::Core::GetSelfUid());
    request.set_love_uid(uid);
    return Send(ChooseLoverId, Command::Love, request, callback);
}

HRESULT ZRVipAction::EditWaiting(Id id, decltype(Command::JoinWaiting) command, uint64_t uid,
                                 uint32_t micFlag, IZRActionEvt* callback)
{
    EditWaitingReq request;
    request.set_room_id(RoomId());
    request.set_uid(uid);
    request.set_mic_flag(micFlag);
    return Send(id, command, request, callback);
}
