#pragma once

#include "Platform/Core/EventSource.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRSeat.h"

namespace mavu::love
{
class VipUser;
}

class ZRSeat : public ComClass<IZRSeat, IEventSrcImpl<IZRSeatEvt>>
{
public:
    static constexpr GUID clsid = "{006B6C39-F996-40A8-A21E-682D6DD11064}"_guid;

    explicit ZRSeat(uint64_t roomId = 0, ZRSeatType type = ZRSeatType::Host, uint32_t id = 0);
    ~ZRSeat() override;

    // Takes over what the server says about the seat and the user there. `hats` belong to the seat's side.
    // True when it is another user.
    bool Update(const mavu::love::VipUser& seat, IZRUser* user, const ZRHatContribInfos& hats);
    // Switches sound and picture off unless `uid` sits here. Call this for all seats before any is updated:
    // the old seat of a user who moves must not switch off what the new one has switched on.
    void SilenceUnless(uint64_t uid);
    void ShowFourLevelHat(bool show);

    ZRSeatType GetSeatType() override { return m_type; }
    uint32_t GetId() override { return m_id; }
    std::u16string GetName() override { return m_name; }
    void SetName(std::u16string_view name) override { m_name = name; }
    std::u16string ToString() override;

    ComPtr<IZRUser> GetUser() override;
    ComPtr<IAudioLogic> GetAudioLogic() override;
    ComPtr<IZRCamera> GetCamera() override;
    bool GetAudioAuth() override { return m_audioAuth; }
    uint64_t GetLoverUserId() override { return m_loverUserId; }
    uint32_t GetSwfId() override { return m_swfId; }
    uint32_t GetDatingLevel() override { return m_datingLevel; }
    ZRHatContribInfos GetHatContribInfos() override { return m_hats; }

private:
    void ChangeUser(IZRUser* user);
    void SetEnabled(bool audio, bool video);

    const uint64_t m_roomId;
    const ZRSeatType m_type;
    const uint32_t m_id;
    std::u16string m_name;

    ComPtr<IZRUser> m_user;
    ComPtr<IAudioLogic> m_audioLogic;
    ComPtr<IZRCamera> m_camera;
    bool m_audioAuth = false;
    uint64_t m_loverUserId = 0;
    uint32_t m_swfId = 1;
    uint32_t m_datingLevel = 0;
    ZRHatContribInfos m_hats;
};
