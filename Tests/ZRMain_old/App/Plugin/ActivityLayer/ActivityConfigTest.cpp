#include "Platform/Core/Files.h"
#include "Platform/Windows/System.h"
#include "Tests/ZRMain_old/App/Plugin/ActivityLayer/ActivityTest.h"
#include "VUdod_old/Protocol/activity.pb.h"
#include "ZRMain_old/App/Plugin/ActivityLayer/ZRActivityLayerNetMgr.h"

using namespace testing;

namespace
{
// Documents on their way to records, without a room.
class ActivityConfigTest : public ActivityTest
{
protected:
    ActivityConfigTest()
    {
        events->OnActivityLayerInfoCallback = [this](const ZRActivityConfig& config)
        {
            std::string ids;
            for (const auto& layer : config.layers)
                ids += Util::Convert::Utf8FromWS(layer.id);
            told.push_back(ids);
        };
        events.SetEvtSrc(netMgr);
        server.Hold(Command::GetActEntranceConfig);
    }

    static ZRActivityConfig Read(const std::string& list, const std::string& more)
    {
        ZRActivityConfig config;
        EXPECT_TRUE(config.ParseJson(Document(list, {Entry("a", "u", more)}))) << more;
        return config;
    }
    static std::string Layer(const std::string& id) { return Document("layers", {Entry(id, "u")}); }

    // The ids of the layers in each event that follows from an answer with these slots.
    std::vector<std::string> Answer(const std::vector<std::pair<bool, std::string>>& slots)
    {
        mavu::love::ActEntranceConfigRsp reply;
        for (const auto& [isInUse, document] : slots)
        {
            auto& slot = *reply.add_configs();
            slot.set_value_1(0), slot.set_value_2(0), slot.set_value_4(""), slot.set_value_5("");
            slot.set_enabled(isInUse);
            slot.set_config_json(document);
        }
        netMgr->RequestActivityLayerInfo();
        Turn();
        EXPECT_TRUE(server.Reply(Command::GetActEntranceConfig, reply));
        Turn();
        return std::exchange(told, {});
    }

    const ComPtr<ZRActivityLayerNetMgr> netMgr = Make<ZRActivityLayerNetMgr>();
    EventSink<IZRActivityLayerNetMgrEvt> events;
    std::vector<std::string> told;
};
} // namespace

TEST_F(ActivityConfigTest, ABadEntryOrListIsDroppedAlone)
{
    ZRActivityConfig config;
    for (const char* rubbish : {"", "{", "null", "[]", "{}", R"({"v2": null})", R"({"v2": []})"})
        EXPECT_FALSE(config.ParseJson(rubbish)) << rubbish;
    EXPECT_TRUE(config.ParseJson(R"({"v2": {}})"));
    const std::string good = Entry("a", "u");
    EXPECT_TRUE(config.ParseJson(R"({"v2": {"activityWindows": {"x": )" + good +
                                 R"(}, "embedWindows": [7, null, [], {}, )" + good + "]}}"));
    EXPECT_THAT(config.activityWindows, IsEmpty());
    EXPECT_THAT(config.embedWindows, SizeIs(1));

    for (const char* fault : {R"("title": null)", R"("id": 7)", R"("url": {})", R"("width": 200.0)",
                              R"("height": "100")", R"("width": 2147483648)"})
        EXPECT_THAT(Read("activityWindows", fault).activityWindows, IsEmpty()) << fault;
    for (const char* fault :
         {R"("status": null)", R"("queue_type": "2")", R"("timeout": 0.5)", R"("offsety": [])",
          R"("layoutType": "Absolute")", R"("layoutType": "adaptive")"})
        EXPECT_THAT(Read("layers", fault).layers, IsEmpty()) << fault;
}

TEST_F(ActivityConfigTest, WhatMayBeMissingHasADefaultAndSizesHaveBounds)
{
    const auto window =
        Read("activityWindows", R"("modal": "true", "width": true, "height": 30000)").activityWindows.at(0);
    EXPECT_EQ(std::tuple(window.modal, window.closeWhenSwitchToHall, window.width, window.height),
              std::tuple(false, false, 1, 4096));
    const auto embed =
        Read("embedWindows", R"("topMargin": 2147483647, "order": 3, "initHide": 1, "width": -1)")
            .embedWindows.at(0);
    EXPECT_EQ(std::tuple(embed.topMargin, embed.bottomMargin, embed.order, embed.initHide, embed.width),
              std::tuple(4096, 0, 3, false, 0));
    const auto layer =
        Read("layers", R"("layerType": "Flash", "zOrder": "1", "width": 30000, "height": -5)").layers.at(0);
    EXPECT_EQ(std::tuple(layer.isFlash, layer.zOrder, layer.layout.width, layer.layout.height),
              std::tuple(false, 0, 4096, 0));
}

TEST_F(ActivityConfigTest, EntriesAreForTheVersionsThatTheyName)
{
    const auto passes = [](const std::string& versions)
    { return !Read("layers", R"("clientVersion": )" + versions).layers.empty(); };
    for (const char* versions : {"null", R"("all")", R"("1.35.82.0")", R"("1.0.0.0-max")",
                                 R"("1.35.82.0-1.35.82.0")", R"("1.2.3.4, 1.35.82.0")", R"("1.9-1.100")"})
        EXPECT_TRUE(passes(versions)) << versions;
    for (const char* versions : {"1", R"("ALL")", R"(" all")", R"("1.35.82")", R"("1.0-1.35.82")", R"(",,,")",
                                 R"("1.0-1.35.82.0-2")", R"("1.36-max")", R"("")"})
        EXPECT_FALSE(passes(versions)) << versions;
    SetHostVersion(u"");
    EXPECT_TRUE(passes(R"("all")"));
    EXPECT_FALSE(passes(R"("a-max, ")"));
}

TEST_F(ActivityConfigTest, TheSlotsInUseMakeOneEventAndAFailureNone)
{
    EXPECT_THAT(Answer({}), ElementsAre(""));
    EXPECT_THAT(Answer({{true, Layer("a")}, {true, "{"}, {false, Layer("b")}, {true, Layer("c")}}),
                ElementsAre("ac"));

    netMgr->RequestActivityLayerInfo();
    Turn();
    server.Reply(Command::GetActEntranceConfig, "", 77);
    netMgr->RequestActivityLayerInfo();
    Turn(host.settings.channelTimeOut);
    EXPECT_EQ(netMgr->ShowWindows(u""), E_FAIL);
    EXPECT_THAT(told, IsEmpty());
    EXPECT_THAT(log.Take("ZRActivityLayerNetMgr"),
                ElementsAre(StartsWith("ParseJson slot 1 failed"), "RequestActivityLayerInfo Recv Error=77",
                            "Timeout, cmd=8012", "ParseJson failed"));
}

TEST_F(ActivityConfigTest, ALocalFileStandsForTheAnswerOnlyWhenTheSwitchSaysSo)
{
    const std::u16string file = folder.path + u"/zr/activityLayers.json";
    const auto answer = [this] { return Answer({{true, Layer("server")}}); };
    Switch("LayerMode=1");
    EXPECT_THAT(answer(), ElementsAre("server"));
    FS::CreateDirectory(file);
    EXPECT_THAT(answer(), ElementsAre("server"));
    EXPECT_EQ(netMgr->ShowWindowsFromFile(file), E_FAIL);
    FS::DeleteDirectory(file);
    FS::WriteFile(file, "rubbish");
    EXPECT_THAT(answer(), IsEmpty());
    FS::WriteFile(file, Layer("文\r\n件"));
    EXPECT_THAT(answer(), ElementsAre("文件"));

    Switch("LayerMode=0");
    EXPECT_THAT(answer(), ElementsAre("server"));
    EXPECT_EQ(netMgr->ShowWindowsFromFile(file), S_OK);
    EXPECT_THAT(told, ElementsAre("文件"));
}
