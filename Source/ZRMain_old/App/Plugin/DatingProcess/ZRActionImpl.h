#pragma once

#include "Platform/Core/EventSource.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod/Base/Util/Requests.h"
#include "VUdod/Include/ZR/Core/HostEvents.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRDatingList.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRWaitingList.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/host.pb.h"
#include "ZRMain_old/App/Include/IZRAction.h"

// The way of every action: request, reply, news applied to the room, result told.
template <class Interface>
class ZRActionImpl : public ComClass<Interface, IEventSrcImpl<IZRActionEvt>>
{
protected:
    explicit ZRActionImpl(uint64_t roomId) : m_roomId(roomId)
    {
        // At the end of the process no reply comes any more, and the request would hold this action for ever.
        m_processEvents->OnExit = [this]
        {
            const ComPtr<ZRActionImpl> held = this;
            m_requests.Forget();
        };
    }

    uint32_t RoomId() const { return ZRUtil::Protocol::RoomIdToUInt32(m_roomId); }
    ComPtr<IZRRoom> Room() const { return ZRUtil::Kernel::FindRoomById(m_roomId); }

    // The action lives until the result has been told.
    template <class Request, class Response>
    HRESULT Send(int32_t actionId, const CommandOf<Request, Response>& command, const Request& request,
                 IZRActionEvt* callback)
    {
        const auto tell = [this, self = ComPtr<ZRActionImpl>(this), callback = ComPtr<IZRActionEvt>(callback),
                           actionId](const ZRReply& reply, const Response& response)
        {
            if (reply.code != ErrorCode::TimeOut)
                Apply(response);
            if (callback)
                Call(callback.Get(), &IZRActionEvt::OnActionResult, this, actionId, reply.code, reply.text);
            this->Fire(&IZRActionEvt::OnActionResult, this, actionId, reply.code, reply.text);
        };
        return m_requests.Send(command, request, tell) ? S_OK : E_FAIL;
    }

    // Even the reply to a refused request may carry the current state of the room.
    template <class Response>
    void Apply(const Response& response)
    {
        const auto room = Room();
        if (!room)
            return;
        if constexpr (requires { response.waiting_info(); })
            if (const auto waiting = Query<IZRWaitingListModify>(room->GetWaitingList());
                waiting && response.has_waiting_info())
                waiting->ApplyWaitingInfo(response.waiting_info());
        // A host may have come from the waiting list, of which these replies say nothing.
        if constexpr (std::same_as<Response, mavu::love::EditHostRsp>)
            if (const auto waiting = room->GetWaitingList())
                waiting->RequestWaitingList();
        if constexpr (requires { response.dating_info(); })
            if (const auto seats = Query<IZRDatingListModify>(room->GetDatingList());
                seats && response.has_dating_info())
                seats->ApplyEssentialDatingInfo(response.dating_info());
    }

private:
    const uint64_t m_roomId;
    ZRRequests m_requests;
    ExtensionPtr<IProcessExitEvt> m_processEvents;
};
