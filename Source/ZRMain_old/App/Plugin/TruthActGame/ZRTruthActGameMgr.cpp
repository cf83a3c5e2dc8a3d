#include "ZRMain_old/App/Plugin/TruthActGame/ZRTruthActGameMgr.h"

#include "Platform/Core/Clock.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRDatingList.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/gift.pb.h"
#include "VUdod_old/Protocol/truthActGame.pb.h"
#include "ZRMain_old/App/Ctrl/MessageBox/Prompts.h"
#include "ZRMain_old/App/Include/IZRGift.h"
#include "ZRMain_old/App/Include/ZRPayment.h"
#include "ZRMain_old/App/Plugin/TruthActGame/TruthGameHelpers.h"

#include <algorithm>

using namespace mavu::love;
using namespace TruthActGame;
using Util::Convert::WSFromUtf8;

namespace
{
constexpr uint32_t libraryPageSize = 5;

bool IsGood(uint32_t command, const ZRReply& reply)
{
    if (!reply.Succeeded())
        NoteFailure(u"cmd=%lu errorCode=%lu", command, reply.code);
    return reply.Succeeded();
}
} // namespace

ZRTruthActGameMgr::ZRTruthActGameMgr()
{
    m_pushes.On(Push::TruthAct,
                [this](const TruthActPush& push)
                {
                    ProcRsp(push.truth_act_info(), Push::TruthAct, true);
                    UpdateAutionList();
                });
}

ZRTruthActGameMgr::~ZRTruthActGameMgr() = default;

// --- The room

void ZRTruthActGameMgr::SetRoom(IZRRoom* room)
{
    m_room = room;
    if (!room)
        m_state.Forget();
}

ComPtr<IZRRoom> ZRTruthActGameMgr::GetRoom() const
{
    return m_room && m_room->GetRoomState() == ZRRoomState::In ? m_room : nullptr;
}

void ZRTruthActGameMgr::CalcServerAndLocalTimeOffset(uint64_t serverTime)
{
    m_serverAhead = serverTime - Clock::UnixMilliseconds();
}

void ZRTruthActGameMgr::ChangeScreenMode(int32_t mode)
{
    m_modeNews.Renew();
    m_screenMode = mode;
    Fire(&IZRTruthActGameMgrEvt::OnTruthActGameCallBack, nullptr, mode);
}

int32_t ZRTruthActGameMgr::GetUserSeatId(uint64_t uid)
{
    const auto seat = ZRUtil::Kernel::FindSeatByUid(GetRoom(), uid);
    return seat ? int32_t(seat->GetId()) : 0;
}

ZRTruthUserInfo ZRTruthActGameMgr::GetUserBaseInfo(uint64_t uid)
{
    const auto room = GetRoom();
    const auto visitors = room ? room->GetVisitorMgr() : nullptr;
    if (const auto visitor = visitors ? visitors->FindVisitor(uid) : nullptr)
        return {visitor->GetNick(), visitor->GetGender(), visitor->GetHeadUrl()};
    // The user may be missing in the visitor list, which is loaded page by page, and only when it is shown.
    const auto seat = ZRUtil::Kernel::FindSeatByUid(room, uid);
    if (const auto guest = seat ? seat->GetUser() : nullptr)
        return {guest->GetNick(), guest->GetGender(), guest->GetHeadUrl()};
    return {};
}

// --- Requests

template <class Request, class Response, class Handler>
bool ZRTruthActGameMgr::SendToRoom(const CommandOf<Request, Response>& command, Request request,
                                   Handler handler)
{
    request.set_room_id(m_roomId);
    return GetRoom() && m_requests.Send(command, request, std::move(handler));
}

void ZRTruthActGameMgr::QueryTruthActInfo()
{
    if (!GetRoom())
        return;
    GetTruthActInfoReq request;
    request.set_room_id(m_roomId);
    m_state.Ask(Command::GetTruthActInfo, request,
                [this](const ZRReply& reply, const GetTruthActInfoRsp& state)
                {
                    if (IsGood(Command::GetTruthActInfo, reply))
                        ProcRsp(state.truth_act_info(), Command::GetTruthActInfo, true);
                });
}

void ZRTruthActGameMgr::SetTruthGameMode(int32_t mode)
{
    if (!DATING_GAME_MODEL_IsValid(mode))
        return;
    SetGameModelReq request;
    request.set_game_model(DATING_GAME_MODEL(mode));
    SendToRoom(Command::SetGameModel, request,
               [this](const ZRReply& reply, const SetGameModelRsp& state)
               {
                   if (IsGood(Command::SetGameModel, reply) && m_modeNews.Accept(reply))
                       ChangeScreenMode(state.dating_info().game_model());
               });
}

void ZRTruthActGameMgr::AdminTruthAct(uint64_t uid, ZRTruthOperation operation)
{
    AdminTruthActReq request;
    request.set_uid(uid);
    request.set_op(TruthActOp(operation));
    const auto onReply = [this](const ZRReply& reply, const GetTruthActInfoRsp& state)
    {
        --m_operationsUnderWay;
        OnStateReply(Command::AdminTruthAct, reply, state.truth_act_info());
    };
    if (SendToRoom(Command::AdminTruthAct, request, onReply))
        ++m_operationsUnderWay;
    else
        m_state.AskLater();
}

void ZRTruthActGameMgr::AddTruthActPrice(uint64_t uid, uint32_t price, std::shared_ptr<void> wait)
{
    AddTruthActPriceReq request;
    request.set_uid(uid);
    request.set_price(price);
    ZRGift::FillPayAccount(request);
    const auto onReply =
        [this, uid, wait = std::move(wait)](const ZRReply& reply, const GetTruthActInfoRsp& state)
    {
        // After a time-out, the server may have accepted the bid all the same.
        if (reply.code == ErrorCode::TimeOut)
            m_ownBids.insert(uid);
        OnStateReply(Command::AddTruthActPrice, reply, state.truth_act_info());
    };
    SendToRoom(Command::AddTruthActPrice, request, onReply);
}

void ZRTruthActGameMgr::SubmitQuestion(uint64_t uid, std::u16string_view question)
{
    SubmitQuestionReq request;
    request.set_uid(uid);
    request.set_question(Util::Convert::Utf8FromWS(question));
    SendToRoom(Command::SubmitQuestion, request,
               [this](const ZRReply& reply, const SubmitQuestionRsp& state)
               { OnStateReply(Command::SubmitQuestion, reply, state.truth_act_info()); });
}

void ZRTruthActGameMgr::QueryQuestionsLib(ZRQuesLibPage page)
{
    const uint64_t next = uint64_t(m_library.offset) + libraryPageSize;
    m_library.offset = page == ZRQuesLibPage::Next && next < m_library.total ? uint32_t(next) : 0;
    GetQuestionsListReq request;
    request.set_value_1(0);
    request.set_start(m_library.offset);
    request.set_limit(libraryPageSize);
    const auto onReply = [this](const ZRReply& reply, const GetQuestionsListRsp& list)
    {
        if (!IsGood(Command::GetQuestionsList, reply))
            return;
        m_library.total = list.total_count();
        m_library.questions.clear();
        for (const std::string& question : list.questions())
            m_library.questions.push_back(WSFromUtf8(question));
        Fire(&IZRTruthActGameMgrEvt::OnTruthActGameCallBack, nullptr, int32_t(Command::GetQuestionsList));
    };
    m_libraryPage.Ask(Command::GetQuestionsList, request, onReply);
}

bool ZRTruthActGameMgr::RequestBalance()
{
    return m_requests.Send(Command::GetTruthActBalance, ZRGift::MakeGetBalanceReq(),
                           [](const ZRReply& reply, const GetBalanceRsp& answer)
                           {
                               IsGood(Command::GetTruthActBalance, reply);
                               if (const auto gifts = Util::Core::GetService<IZRGift>())
                                   gifts->TakeBalance(reply, answer.balance());
                           });
}

uint32_t ZRTruthActGameMgr::GetBalance()
{
    const auto gifts = Util::Core::GetService<IZRGift>();
    return gifts ? gifts->GetBalance() : 0;
}

// --- What the server tells

void ZRTruthActGameMgr::OnStateReply(uint32_t command, const ZRReply& reply, const TruthActInfo& info)
{
    const bool isNews = m_state.Accept(reply);
    if (IsGood(command, reply))
        return ProcRsp(info, command, isNews);
    if (reply.code == ErrorCode::TimeOut || !GetRoom())
        return;
    // The server refuses changes that do not fit the state of the game, so our state may be out of date.
    QueryTruthActInfo();
    if (reply.code == ErrorCode::BalanceTooLow && command != Command::SubmitQuestion)
        ZRUtil::ShowPrompt(nullptr, u"TruthBidFailed");
}

void ZRTruthActGameMgr::ProcRsp(const TruthActInfo& info, uint32_t cause, bool isNews)
{
    if (info.room_id() != m_roomId)
        return NoteFailure(u"state of room %lu in room %lu", info.room_id(), m_roomId);
    if (cause == Push::TruthAct)
        m_state.Renew();
    if (isNews)
    {
        m_records.resize(size_t(info.user_list_size()));
        for (int i = 0; i < info.user_list_size(); ++i)
            m_records[size_t(i)].Update(info.user_list(i));
        m_nowUid = info.cur_uid();
    }
    if (cause == Command::AddTruthActPrice)
        m_ownBids.insert(info.cur_uid());
    Fire(&IZRTruthActGameMgrEvt::OnTruthActGameCallBack, this, int32_t(cause));
}

// Names that the server leaves out stay as they are, unless the record is for another guest now.
void ZRTruthActGameMgr::ZRTruthActUserRecord::Update(const TruthActUser& user)
{
    if (uid != user.uid())
        *this = {.uid = user.uid()};
    state = ZRTruthState(user.state());
    startTime = user.start_time();
    countDown = user.count_down();
    price = user.auction_list().empty() ? 0 : user.auction_list(0).price();
    if (!user.auction_list().empty())
        bidderName = WSFromUtf8(user.auction_list(0).name());
    if (user.ask_list().empty())
        return;
    askerUid = user.ask_list(0).uid();
    askerName = WSFromUtf8(user.ask_list(0).name());
    question = WSFromUtf8(user.ask_list(0).question());
    // Line breaks could make the question too high for its place.
    std::ranges::replace_if(
        question, [](char16_t c) { return c == u'\r' || c == u'\n'; }, u' ');
}

// The server does not tell when a bid is paid, so the balance is fetched whenever that may have happened.
void ZRTruthActGameMgr::UpdateAutionList()
{
    const size_t ended = std::erase_if(m_ownBids, [this](uint64_t uid) { return !FindRecord(uid); });
    for (size_t i = 0; i < ended + m_ownBids.count(m_nowUid); ++i)
        RequestBalance();
}

// --- The records

const ZRTruthActGameMgr::ZRTruthActUserRecord* ZRTruthActGameMgr::FindRecord(uint64_t uid) const
{
    const auto found = std::ranges::find(m_records, uid, &ZRTruthActUserRecord::uid);
    return found == m_records.end() ? nullptr : &*found;
}

ZRTruthState ZRTruthActGameMgr::GetUserState(uint64_t uid)
{
    const auto* const record = FindRecord(uid);
    return record ? record->state : ZRTruthState::None;
}

ZRTruthActGameInfo ZRTruthActGameMgr::GetNowUserInfo()
{
    const auto* const record = FindRecord(m_nowUid);
    if (!record)
        return {.uid = m_nowUid};
    return {m_nowUid, record->price, record->state, record->bidderName, record->question};
}

uint64_t ZRTruthActGameMgr::GetCountDown()
{
    const auto* const record = FindRecord(m_nowUid);
    if (!record || !record->startTime)
        return 0;
    const uint64_t start = (record->startTime - m_serverAhead) / 1000;
    const uint64_t now = Clock::UnixMilliseconds();
    if (const auto left = int64_t(start + record->countDown - now / 1000); left > 0)
        return uint64_t(left);
    Note(u"time is up: now=%llu start=%llu length=%llu", now, record->startTime, record->countDown);
    return 0;
}

uint64_t ZRTruthActGameMgr::GetCountDownTotal()
{
    const auto* const record = FindRecord(m_nowUid);
    return record ? record->countDown : 0;
}

std::optional<ZRQuesAuthInfo> ZRTruthActGameMgr::HasQuesAuthOfUser(uint64_t uid)
{
    const auto rights = GetQuesAuths();
    const auto found = std::ranges::find(rights, uid, &ZRQuesAuthInfo::uid);
    return found == rights.end() ? std::nullopt : std::optional(*found);
}

std::vector<ZRQuesAuthInfo> ZRTruthActGameMgr::GetQuesAuths()
{
    const uint64_t self = ZRUtil::Core::GetSelfUid();
    std::vector<ZRQuesAuthInfo> rights;
    for (const auto& record : m_records)
        if (record.state == ZRTruthState::Asking && record.askerUid == self)
            rights.push_back({record.uid, record.price});
    return rights;
}

std::vector<ZRAskingQuesInfo> ZRTruthActGameMgr::GetAskingQuesList()
{
    std::vector<ZRAskingQuesInfo> rows;
    for (const auto& record : m_records)
        if (IsSold(record.state))
            rows.push_back({GetUserSeatId(record.uid), record.question, record.uid, record.askerName,
                            record.price, record.state});
    return rows;
}
