#pragma once

#include "ZRMain_old/App/Plugin/DatingProcess/ZRActionImpl.h"

class ZRVipAction : public ZRActionImpl<IZRVipAction>
{
public:
    static constexpr GUID clsid = "{32546271-8A03-4C28-8639-63D8024639B3}"_guid;

    explicit ZRVipAction(uint64_t roomId = 0) : ZRActionImpl(roomId) {}

    HRESULT JoinWaiting(IZRActionEvt* callback) override;
    HRESULT QuitWaiting(IZRActionEvt* callback) override;
    HRESULT RemoveWaiting(uint64_t uid, IZRActionEvt* callback) override;
    HRESULT QuitVip(IZRActionEvt* callback) override;
    HRESULT ChooseLover(uint64_t uid, IZRActionEvt* callback) override;

private:
    HRESULT EditWaiting(Id id, decltype(Command::JoinWaiting) command, uint64_t uid, uint32_t micFlag,
                        IZRActionEvt* callback);
};
