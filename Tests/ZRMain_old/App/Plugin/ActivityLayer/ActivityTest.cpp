#include "Tests/ZRMain_old/App/Plugin/ActivityLayer/ActivityTest.h"

#include "Platform/Core/Files.h"
#include "VUdod/Base/Util/Env.h"

#include <algorithm>

using namespace Util::Convert;

ActivityTest::ActivityTest(FeatureSetup setup) : FeatureTest(std::move(setup))
{
    ZRUtil::Env::Forget();
    host.settings.uin = account;
    host.settings.sessionKey = WSFromUtf8(sessionKey);
    roomServer.Register(self, host.settings.Credentials());
    roomServer.web.AddRoute(
        Server::Web::Get, "/test/*",
        [this](const Server::Web::Request& request) {
            return Server::Web::Reply{200, "text/html", m_pages.at(std::stoul(request.rest))};
        });
    roomServer.web.onRequest = [this](const std::string& address, Server::Web::Values cookies)
    { requests.emplace_back(address, cookies.empty() ? "" : cookies["uin"] + " " + cookies["skey"]); };
}

ActivityTest::~ActivityTest()
{
    Leave();
    roomServer.web.onRequest = nullptr;
    EXPECT_FALSE(log.Contains(sessionKey));
    for (const auto& [address, cookies] : requests)
        EXPECT_THAT(address, testing::Not(testing::HasSubstr(sessionKey)));
    ZRUtil::Env::Forget();
}

void ActivityTest::EnterWithSignIn(uint32_t showNo)
{
    Enter(showNo);
    signIn.Join(center);
}

void ActivityTest::Switch(const std::string& line)
{
    FS::WriteFile(folder.path + u"/zr/ZREnv.ini", "[Env]\n" + line + "\n");
    ZRUtil::Env::Forget();
}

// --- Documents

std::string ActivityTest::Page(const std::string& html)
{
    m_pages.push_back("<!DOCTYPE html><meta charset=utf-8>" + html);
    return roomServer.web.Url("/test/" + std::to_string(m_pages.size() - 1));
}

std::string ActivityTest::Foreign(std::string address)
{
    const std::string own = "127.0.0.1";
    return address.replace(address.find(own), own.size(), "localhost");
}

std::string ActivityTest::Entry(const std::string& id, const std::string& url, const std::string& more)
{
    return R"({"id": ")" + id + R"(", "url": ")" + url +
           R"(", "title": "活动", "width": 200, "height": 100, "status": 1, "queue_type": 2, "timeout": 0, )"
           R"("layoutType": "absolute", "offsetx": 0, "offsety": 0)" +
           (more.empty() ? "" : ", ") + more + "}";
}

std::string ActivityTest::Document(const std::string& list, const std::vector<std::string>& entries)
{
    std::string joined;
    for (const std::string& entry : entries)
        joined += (joined.empty() ? "" : ", ") + entry;
    return R"({"v2": {")" + list + R"(": [)" + joined + "]}}";
}

void ActivityTest::Push(const std::string& document)
{
    mavu::love::AnimationPush push;
    push.set_type(4);
    push.set_content(document);
    server.Push(Push::Animation, push);
    Turn(0);
}

// --- What is there

std::vector<ComPtr<IQVElement>> ActivityTest::Layers()
{
    const auto all = Find(u"ActivityLayerWin");
    auto layers = all ? all->FindByName(u"ContentFrame")->GetChildren() : std::vector<ComPtr<IQVElement>>();
    std::erase_if(layers, [](const auto& layer) { return layer->GetName() != u"ActivityLayerSubView"; });
    return layers;
}

std::vector<ComPtr<IQVElement>> ActivityTest::Embeds() { return Find(u"EmbedStack")->GetChildren(); }

std::vector<ComPtr<IQVWin>> ActivityTest::Windows()
{
    auto windows = person.GetOwned();
    std::erase_if(windows, [](const auto& window) { return window->GetName() != u"ActivityWindow"; });
    return windows;
}

std::vector<RECT> ActivityTest::Places()
{
    std::vector<RECT> places;
    for (const auto& layer : Layers())
        if (IsSeen(layer))
            places.push_back(layer->GetRectInWindow());
    return places;
}

std::string ActivityTest::AwaitRequest(const std::string& address)
{
    const auto find = [&]
    {
        return std::find_if(requests.rbegin(), requests.rend(),
                            [&](auto& each) { return each.first == address; });
    };
    if (Await([&] { return find() != requests.rend(); }))
        return find()->second;
    return "no request for " + address + " among " + testing::PrintToString(requests);
}

std::string ActivityTest::UserParameters()
{
    return "uid=1001&gender=1&fromid=0&hostUid=" +
           (serverRoom.Host() ? std::to_string(serverRoom.Host()) : "") + "&roomId=10888";
}
