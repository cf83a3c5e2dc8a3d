#pragma once

#include "Platform/Core/EventSource.h"
#include "VUdod/Base/Util/Pushes.h"
#include "VUdod/Base/Util/Question.h"
#include "ZRMain_old/App/Plugin/Gift/ZRGiftFlashConfig.h"

#include <list>

class ZRGift_old : public ComClass<IZRGift, IEventSrcImpl<IZRGiftEvt>, IKZComponent>
{
public:
    static constexpr GUID clsid = "{BA2581F1-4A49-4AB8-A52D-76428F1C556D}"_guid;

    ZRGift_old();

    bool RequestBalance() override;
    uint32_t GetBalance() override { return m_balance; }
    bool IsBalanceBelow(uint64_t price) override
    {
        return price > UINT32_MAX || (m_balanceQuestion.IsAnswered() && m_balance < price);
    }
    void TakeBalance(const ZRReply& reply, uint32_t balance) override;
    bool RequestGiftList() override;
    std::u16string GetGiftPicUrl(uint32_t giftId) override;
    bool RequestGiftConfig() override;
    std::optional<ZRGiftFlash> FindGiftFlashConfig(uint32_t giftId, uint32_t count) override;
    std::optional<uint32_t> GetGiftEffectLevel(uint32_t giftId, uint32_t count) override;
    std::vector<ZRGiftWord> GetGiftWordConfig() override { return m_words; }
    bool SendGift(const ZRGiftOrder& order) override;
    bool ComboSendGift(const ZRGiftCombo& combo, const ZRGiftOrder& order) override;

    HRESULT Uninit() override;

private:
    void SetBalance(uint32_t balance);
    void TakeGiftList(const mavu::love::GetGiftListRsp& reply);
    void ApplyGiftConfig(const mavu::love::GiftConfig& config);

    bool Send(const ZRGiftOrder& order, const ZRGiftCombo* combo);
    void OnSent(uint32_t giftId, const ZRReply& reply, const mavu::love::SendGiftRsp& left);

    void OnPush(const mavu::love::SendGiftReq& record);
    void ShowGiftAnimation(const ZRPushedGift& gift, uint32_t count);

    uint32_t m_balance = 0;
    std::map<uint32_t, ZRGiftInfo> m_gifts;
    std::vector<ZRGiftWord> m_words;
    std::multimap<uint32_t, uint32_t> m_effectLevels; // the key is the price below which the level holds
    std::list<ZRGiftFlashConfig> m_flashes;

    ZRQuestion m_balanceQuestion{ZRQuestion::KeptByPushes};
    ZRQuestion m_configQuestion;
    ZRQuestion m_stockQuestion;
    ZRRequests m_requests;
    ZRPushes m_pushes;
};
