#pragma once

#include "Platform/Core/EventSource.h"
#include "VUdod/Base/Util/Pushes.h"
#include "VUdod/Base/Util/Question.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRTruthActGameMgr.h"

#include <set>

// The truth game as the server last told it. The manager lives as long as the process, so the records of a
// room stay until the server has sent those of the next room.
class ZRTruthActGameMgr
    : public ComClass<IZRTruthActGameMgr, IKZComponent, IEventSrcImpl<IZRTruthActGameMgrEvt>>
{
public:
    static constexpr GUID clsid = "{7E1E2B97-220F-4FD5-8C46-9CF08C0765AD}"_guid;

    ZRTruthActGameMgr();
    ~ZRTruthActGameMgr() override;

    void SetRoomID(uint64_t roomId) override { m_roomId = uint32_t(roomId); }
    void SetRoom(IZRRoom* room) override;
    void CalcServerAndLocalTimeOffset(uint64_t serverTime) override;
    void ChangeScreenMode(int32_t mode) override;

    int32_t GetScreenMode() override { return m_screenMode; }
    bool IsTruthActGameRunning() override { return !m_records.empty(); }
    ZRTruthState GetUserState(uint64_t uid) override;
    uint64_t GetNowUid() override { return m_nowUid; }
    ZRTruthActGameInfo GetNowUserInfo() override;
    uint64_t GetCountDown() override;
    uint64_t GetCountDownTotal() override;
    std::optional<ZRQuesAuthInfo> HasQuesAuthOfUser(uint64_t uid) override;
    std::vector<ZRQuesAuthInfo> GetQuesAuths() override;
    std::vector<ZRAskingQuesInfo> GetAskingQuesList() override;
    int32_t GetUserSeatId(uint64_t uid) override;
    ZRTruthUserInfo GetUserBaseInfo(uint64_t uid) override;

    void QueryTruthActInfo() override;
    void SetTruthGameMode(int32_t mode) override;
    void AdminTruthAct(uint64_t uid, ZRTruthOperation operation) override;
    bool IsOperationUnderWay() override { return m_operationsUnderWay > 0; }
    void AddTruthActPrice(uint64_t uid, uint32_t price, std::shared_ptr<void> wait) override;
    void SubmitQuestion(uint64_t uid, std::u16string_view question) override;

    void SetCurAnswerUid(uint64_t uid) override { m_answerUid = uid; }
    uint64_t GetCurAnswerUid() override { return m_answerUid; }
    void QueryQuestionsLib(ZRQuesLibPage page) override;
    std::vector<std::u16string> GetQuestionsLib() override { return m_library.questions; }

    bool RequestBalance() override;
    uint32_t GetBalance() override;

private:
    struct ZRTruthActUserRecord
    {
        uint64_t uid = 0;
        ZRTruthState state = ZRTruthState::Idle;
        uint64_t startTime = 0; // milliseconds on the server's clock
        uint64_t countDown = 0; // seconds
        std::u16string bidderName;
        uint32_t price = 0;
        uint64_t askerUid = 0;
        std::u16string askerName;
        std::u16string question;

        void Update(const mavu::love::TruthActUser& user);
    };
    struct LibraryPage
    {
        std::vector<std::u16string> questions;
        uint32_t offset = 0;
        uint32_t total = 0;
    };

    // False if the request could not be sent, or if the user is in no room.
    template <class Request, class Response, class Handler>
    bool SendToRoom(const CommandOf<Request, Response>& command, Request request, Handler handler);
    void OnStateReply(uint32_t command, const ZRReply& reply, const mavu::love::TruthActInfo& info);
    void ProcRsp(const mavu::love::TruthActInfo& info, uint32_t cause, bool isNews);
    void UpdateAutionList();

    // Null once the user has left the room.
    ComPtr<IZRRoom> GetRoom() const;
    const ZRTruthActUserRecord* FindRecord(uint64_t uid) const;

    uint32_t m_roomId = 0;
    ComPtr<IZRRoom> m_room;
    uint64_t m_serverAhead = 0; // milliseconds; it wraps around for a server that is behind
    int32_t m_screenMode = ZRTruthScreenMode::Truth;

    std::vector<ZRTruthActUserRecord> m_records; // in the server's order
    uint64_t m_nowUid = 0;
    std::set<uint64_t> m_ownBids; // the guests for whom the user may have to pay
    size_t m_operationsUnderWay = 0;
    uint64_t m_answerUid = 0;
    LibraryPage m_library;

    ZRQuestion m_state{ZRQuestion::KeptByPushes};
    ZRNews m_modeNews;
    ZRQuestion m_libraryPage;
    ZRRequests m_requests;
    ZRPushes m_pushes;
};
