#include "ZRMain_old/App/ZRLogUpload/ZRLogUpload.h"

#include "Platform/Core/StringTable.h"
#include "Tests/Fixtures/HostTest.h"
#include "Tests/Fixtures/HttpReceiver.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

TEST(LogFiles, AreChosenByTheTimeInWhichTheyWereWritten)
{
    // Two hours apart; the first one was begun an hour before it was written to last.
    const uint64_t noon = 1'800'000'000;
    const uint64_t hour = 3600;
    const std::vector<FS::FileInfo> files{{u"b", noon + hour, noon + 2 * hour},
                                          {u"a", noon - hour, noon},
                                          {u"c", noon + 3 * hour, noon + 4 * hour}};
    const auto at = [=](double hours)
    {
        const auto [date, h, minute, second] = Clock::LocalTime(uint64_t(noon + hours * hour));
        return ((date.year * 100ull + date.month) * 100 + date.day) * 1'000'000 + h * 10000 + minute * 100 +
               second;
    };

    struct
    {
        uint64_t start;
        uint64_t end;
        std::u16string chosen;
    } const cases[] = {
        {at(-9), at(-1.5), u""}, {at(-9), at(-1), u"a"}, {at(-9), at(0), u"a"}, {at(-1), at(0.5), u"ab"},
        {at(0), at(2), u"ab"},   {at(1), at(2), u"b"},   {at(3), at(9), u"c"},  {at(-9), at(9), u"abc"},
        {at(4.5), at(9), u""},   {at(2), at(1), u""},    {0, at(9), u""},       {at(1), 0, u""},
    };
    for (const auto& [start, end, chosen] : cases)
    {
        std::u16string names;
        for (const FS::FileInfo& file : SelectLogFiles(files, start, end))
            names += file.path;
        EXPECT_EQ(names, chosen) << start << " to " << end;
    }
    EXPECT_THAT(SelectLogFiles({}, at(0), at(1)), IsEmpty());
}

namespace
{
class LogUploadTest : public HostTest
{
protected:
    LogUploadTest() { KZSetString(u"URL_UploadLogs", u"platform", web.Url("/upload")); }

    // What the log says in the end.
    std::vector<std::string> Run(const std::string& taskList)
    {
        const std::string path = "/tasks" + std::to_string(++m_lists);
        web.Answer(path, {.body = taskList});
        EXPECT_TRUE(logs->FetchTasks(web.Url(path)));
        std::vector<std::string> texts;
        TurnUntil(loop,
                  [&]
                  {
                      std::ranges::move(log.Take("UploadLog"), std::back_inserter(texts));
                      return !texts.empty();
                  });
        return texts;
    }
    void WriteLog(std::u16string_view name)
    {
        FS::WriteFile(FS::CombineQNC(folder.path, std::u16string(u"Corvane/Logs/") + std::u16string(name)),
                      "what happened");
    }

    HttpReceiver web;
    const ComPtr<IZRLogUpload> logs = Make<ZRLogUpload>();

private:
    int m_lists = 0;
};

constexpr char allTime[] = R"({"result":{"tasks":[
    {"taskUuid":"old","data":{"startDate":"1","endDate":"2"}},
    {"taskUuid":"a b","data":{"startDate":"20000101000000","endDate":"29991231235959"}}]}})";
} // namespace

TEST_F(LogUploadTest, SendsTheLogsOfTheLastTask)
{
    WriteLog(u"ZRApp1.log");
    WriteLog(u"other.log");
    web.Answer("/upload", {.body = R"({"retcode":5,"msg":"full"})"});
    EXPECT_THAT(Run(allTime), ElementsAre("Upload logs fail,error code 5,msg: full"));
    const auto sent = web.Requests().back();
    EXPECT_EQ(sent.Field("taskUuid"), "a b");
    EXPECT_THAT(sent.Field("file"), StartsWith("PK"));
    EXPECT_THAT(sent.Field("file"), HasSubstr("ZRApp1.log"));
}

TEST_F(LogUploadTest, SaysWhyItSendsNothing)
{
    EXPECT_THAT(Run(allTime), ElementsAre("Can't Get Log Files"));
    WriteLog(u"ZRApp1.log");
    for (const char* wrong :
         {"", "[]", "{}", R"({"result":[]})", R"({"result":{"tasks":{}}})", R"({"result":3})",
          R"({"result":{"tasks":[]}})", R"({"result":{"tasks":[7]}})",
          R"({"result":{"tasks":[{"taskUuid":1,"data":{"startDate":"1","endDate":"2"}}]}})",
          R"({"result":{"tasks":[{"taskUuid":"a","data":"1"}]}})"})
        EXPECT_THAT(Run(wrong), ElementsAre(StartsWith("Get Time From Json File not right"))) << wrong;
    EXPECT_THAT(Run(R"({"result":{"tasks":[{"taskUuid":"a","data":{"startDate":"1","endDate":"2"}}]}})"),
                ElementsAre("donot have logs  match time"));
    WriteLog(u"ZRApp2.log");
    WriteLog(u"ZRApp3.log");
    EXPECT_THAT(Run(allTime), ElementsAre("the mathed file > 2"));
    EXPECT_FALSE(FS::IsFileExist(FS::CombineQNC(folder.path, u"Corvane/Logs/logs.zip")));
}
