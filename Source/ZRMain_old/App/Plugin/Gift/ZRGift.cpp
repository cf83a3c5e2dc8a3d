#include "ZRMain_old/App/Plugin/Gift/ZRGift.h"

#include "Platform/Core/Encode.h"
#include "Platform/Core/Files.h"
#include "Platform/Core/Paths.h"
#include "VUdod/Base/Util/Report.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/push.pb.h"
#include "ZRMain_old/App/Include/IFullScreenAnimation.h"
#include "ZRMain_old/App/Include/ZRPayment.h"

using namespace mavu::love;
using Util::Convert::Utf8FromWS;
using Util::Convert::WSFromUtf8;

namespace
{
void ReportSending(std::u16string_view what, uint32_t code = 0)
{
    ZRUtil::Report::ReportAction(u"sendgift", uint64_t(int32_t(code)), 0, 0, what);
}

void LogFailure(const ZRReply& reply, std::u16string_view format = u"error code = %d")
{
    if (!reply.Succeeded())
        Util::Log::Write(Util::Log::Failure, u"ZRGift", format, reply.code);
}
} // namespace

ZRGift_old::ZRGift_old()
{
    SetFireMode(true, true);
    m_pushes.On(Push::SendGift, [this](const SendGiftPush& push) { OnPush(push.send_gift_req()); });
}

HRESULT ZRGift_old::Uninit()
{
    m_pushes.Stop();
    m_requests.Forget();
    for (ZRQuestion* const question : {&m_balanceQuestion, &m_configQuestion, &m_stockQuestion})
        question->Forget();
    m_flashes.clear();
    return S_OK;
}

// --- The balance

bool ZRGift_old::RequestBalance()
{
    return m_balanceQuestion.Ask(Command::GetBalance, ZRGift::MakeGetBalanceReq,
                                 [this](const ZRReply& reply, const GetBalanceRsp& answer)
                                 {
                                     LogFailure(reply, u"GET_BALANCE error code = %d");
                                     if (reply.Succeeded())
                                         SetBalance(answer.balance());
                                 });
}

void ZRGift_old::TakeBalance(const ZRReply& reply, uint32_t balance)
{
    if (m_balanceQuestion.Accept(reply))
        SetBalance(balance);
}

void ZRGift_old::SetBalance(uint32_t balance)
{
    m_balance = balance;
    Fire(&IZRGiftEvt::OnFinanceChange, balance);
}

// --- The gifts on offer

bool ZRGift_old::RequestGiftList()
{
    return m_stockQuestion.Ask(Command::GetGiftList, GetGiftListReq(),
                               [this](const ZRReply& reply, const GetGiftListRsp& list)
                               {
                                   LogFailure(reply);
                                   if (reply.Succeeded())
                                       TakeGiftList(list);
                               });
}

void ZRGift_old::TakeGiftList(const GetGiftListRsp& reply)
{
    std::vector<ZRGiftInfo> list;
    m_gifts.clear();
    for (const Gift& gift : reply.gifts())
    {
        list.push_back({.giftId = gift.gift_id(),
                        .name = WSFromUtf8(gift.name()),
                        .picUrl = WSFromUtf8(gift.pic()),
                        .price = gift.price(),
                        .stock = gift.stock(),
                        .onlineTime = uint64_t(gift.online_time()) * 1000,
                        .previewPicUrl = WSFromUtf8(gift.preview_pic())});
        m_gifts[gift.gift_id()] = list.back();
    }
    Fire(&IZRGiftEvt::OnGetGiftList, list, reply.default_gift_id());
}

std::u16string ZRGift_old::GetGiftPicUrl(uint32_t giftId)
{
    const auto found = m_gifts.find(giftId);
    return found == m_gifts.end() ? u"" : found->second.picUrl;
}

// --- The gifts' words, effects and movies

bool ZRGift_old::RequestGiftConfig()
{
    return m_configQuestion.Ask(Command::GetGiftConfig, GetGiftConfigReq(),
                                [this](const ZRReply& reply, const GetGiftConfigRsp& answer)
                                {
                                    LogFailure(reply);
                                    if (reply.Succeeded())
                                        ApplyGiftConfig(answer.config());
                                });
}

// The server sends an empty list if nothing in it has changed.
void ZRGift_old::ApplyGiftConfig(const GiftConfig& config)
{
    if (config.flash_config_size())
        m_flashes.clear();
    for (const GiftFlashConfig& entry : config.flash_config())
        m_flashes.emplace_back(entry);

    if (config.effect_config_size())
        m_effectLevels.clear();
    for (const GiftEffectConfig& entry : config.effect_config())
        m_effectLevels.emplace(entry.gift_max_account(), entry.effect_lvl());

    if (config.word_config_size())
        m_words.clear();
    for (const GiftWordConfig& entry : config.word_config())
        if (entry.gift_num())
            m_words.push_back({entry.gift_num(), WSFromUtf8(entry.gift_word())});
}

std::optional<ZRGiftFlash> ZRGift_old::FindGiftFlashConfig(uint32_t giftId, uint32_t count)
{
    for (const ZRGiftFlashConfig& entry : m_flashes)
        if (entry.IsFor(giftId, count))
            return entry.GetFlash();
    return std::nullopt;
}

std::optional<uint32_t> ZRGift_old::GetGiftEffectLevel(uint32_t giftId, uint32_t count)
{
    const auto gift = m_gifts.find(giftId);
    const int64_t total = gift == m_gifts.end() ? 0 : int64_t(gift->second.price) * count;
    if (total <= 0 || m_effectLevels.empty())
        return std::nullopt;
    const auto above = m_effectLevels.upper_bound(uint32_t(std::min<int64_t>(total, UINT32_MAX)));
    return above == m_effectLevels.end() ? m_effectLevels.rbegin()->second : above->second;
}

// --- Giving

bool ZRGift_old::SendGift(const ZRGiftOrder& order)
{
    Util::Log::Write(Util::Log::Information, u"ZRGift", u"SendGift request");
    return Send(order, nullptr);
}

bool ZRGift_old::ComboSendGift(const ZRGiftCombo& combo, const ZRGiftOrder& order)
{
    return Send(order, &combo);
}

bool ZRGift_old::Send(const ZRGiftOrder& order, const ZRGiftCombo* combo)
{
    SendGiftReq request;
    request.set_room_id(ZRUtil::Protocol::RoomIdToUInt32(order.roomId));
    request.set_uid(ZRUtil::Core::GetSelfUid());
    request.set_to_uid(order.receiverId);
    request.set_sender(Utf8FromWS(order.sender));
    request.set_receiver(Utf8FromWS(order.receiver));
    request.set_gift_id(order.giftId);
    request.set_number(order.count);
    ZRGift::FillPayAccount(request);
    if (combo)
    {
        ComboReq& step = *request.mutable_combo_req();
        step.set_combo_seq(combo->seq);
        step.set_combo_gift_id(order.giftId);
        step.set_combo_gift_number(order.count);
        step.set_combo_times(combo->times);
        step.set_combo_total_count(combo->totalCount);
        step.set_combo_over(combo->isOver);
    }

    ReportSending(u"send");
    // A list that was asked for before still holds what is being given away.
    m_stockQuestion.Renew();
    const auto onReply = [this, giftId = order.giftId](const ZRReply& reply, const SendGiftRsp& left)
    { OnSent(giftId, reply, left); };
    if (m_requests.Send(Command::SendGift, request, onReply))
        return true;
    Util::Log::Write(Util::Log::Failure, u"ZRGift", u"ZRGift::SendGift fail,roomid[%llu],toUserId[%llu]",
                     order.roomId, order.receiverId);
    ReportSending(u"fail");
    return false;
}

void ZRGift_old::OnSent(uint32_t giftId, const ZRReply& reply, const SendGiftRsp& left)
{
    const ComPtr<IZRGift> held = this;
    const uint32_t code = reply.ServerCode();
    if (code)
        ReportSending(u"fail", code);
    // The gift may have been paid for, so it is not sent again. Balance and gift list tell what is left.
    if (code == ErrorCode::TimeOut)
    {
        Util::Log::Write(Util::Log::Failure, u"ZRGift", u"cmd  %u send time out", Command::SendGift.number);
        RequestBalance();
        RequestGiftList();
        return;
    }

    if (code)
        Util::Log::Write(Util::Log::Failure, u"ZRGift", u"Send Gift RecvReplyfail,ErrorCode =%d", code);
    else
    {
        if (left.has_balance())
            TakeBalance(reply, left.balance());
        else
            RequestBalance();
        if (reply.isUnreadable)
            RequestGiftList();
        else if (const GiftStore& store = left.gift_store();
                 left.has_gift_store() && m_stockQuestion.Accept(reply))
            Fire(&IZRGiftEvt::OnGiftChange, store.gift_id(), store.store(), store.online_time());
    }
    Fire(&IZRGiftEvt::OnSendGift, giftId, code, reply.text);
}

// --- What is given in the room

void ZRGift_old::OnPush(const SendGiftReq& record)
{
    constexpr uint32_t mostInOneMovie = 9999;
    constexpr int32_t mostMovies = 10;

    const ComPtr<IZRGift> held = this;
    const ZRPushedGift gift{.senderId = record.uid(),
                            .receiverId = record.to_uid(),
                            .sender = WSFromUtf8(record.sender()),
                            .receiver = WSFromUtf8(record.receiver()),
                            .giftId = record.gift_id(),
                            .num = record.number(),
                            .picUrl = GetGiftPicUrl(record.gift_id())};
    Fire(&IZRGiftEvt::OnPushGift, gift);
    if (gift.giftId == FreeFlowerGiftId)
        return;
    uint32_t rest = gift.num;
    for (int32_t movie = 0; movie == 0 || (rest && movie < mostMovies); ++movie)
    {
        const uint32_t count = std::min(rest, mostInOneMovie);
        ShowGiftAnimation(gift, count);
        rest -= count;
    }
}

void ZRGift_old::ShowGiftAnimation(const ZRPushedGift& gift, uint32_t count)
{
    using Util::Encode::EncodeUrl;
    const auto flash = FindGiftFlashConfig(gift.giftId, count);
    if (!flash || !FS::IsFileExist(flash->file))
        return;
    const ZRFullScreenAnimationInfo info{
        .url = Format(u"%s?sName=%s&rName=%s&count=%d", FS::ConvertToPureFile(flash->file),
                      EncodeUrl(gift.sender), EncodeUrl(gift.receiver), count),
        .layout = flash->layout};
    Util::Core::FireExtensions(&IFullScreenAnimationEventExt::OnShowAnimation, info);
}
