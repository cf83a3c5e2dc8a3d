#pragma once

#include "Platform/Core/StringTable.h"
#include "Server/Features/Wallet/WalletFeature.h"
#include "Tests/Fixtures/AskWeb.h"
#include "Tests/Fixtures/FeatureTest.h"
#include "Tests/Fixtures/OpenWindows.h"
#include "Tests/Fixtures/PageDriver.h"
#include "VUdod/Base/Util/Env.h"

// A user with 20 beans, and the windows in which beans are got.
class PayTest : public FeatureTest
{
protected:
    static constexpr std::u16string_view payWindow = u"PayWindow";
    static constexpr std::u16string_view offerWindow = u"FirstChargeGiftWindow";
    static constexpr std::u16string_view activityWindow = u"ChargeActivityWindow";

    explicit PayTest(FeatureSetup setup = {}) : FeatureTest(std::move(setup))
    {
        ZRUtil::Env::Forget();
        wallet.balance = 20;
        roomServer.AddRoom({.id = 10520, .showNo = 520, .name = "Side room"});
    }
    ~PayTest() override { ZRUtil::Env::Forget(); }

    // The machine's own switches. "WebViewMode=1" leaves all pages empty, which is much quicker.
    static void SetEnv(const std::string& switches)
    {
        FS::WriteFile(ZRUtil::Env::GetEnvIniPath(), "[Env]\n" + switches);
        ZRUtil::Env::Forget();
    }
    // Takes effect at the next entry.
    void ConnectPaySwitch()
    {
        KZSetString(u"URL_GiftPaySwitch", u"platform",
                    Util::Convert::WSFromUtf8(roomServer.web.Url("/pay/switch")));
    }

    // Waits until the switch has answered, and then the transfer.
    void AwaitTransfer()
    {
        for (int call = 0; call < 2; ++call)
        {
            AwaitDownloads();
            Turn();
        }
    }
    void Reenter(uint32_t showNo = 888)
    {
        Leave();
        Enter(showNo);
    }

    // Clicks in the room's window, or in the one that is named, and waits for what follows.
    void Click(std::u16string_view name)
    {
        person.Click(name);
        Turn();
    }
    void Click(std::u16string_view windowName, std::u16string_view name)
    {
        const auto found = FindWindow(windowName);
        ASSERT_TRUE(found) << Util::Convert::Utf8FromWS(windowName) << " is not open";
        GuiDriver(found).Click(name);
        Turn();
    }
    // Recharges on the page in the open pay window.
    void Recharge(uint32_t amount)
    {
        PageDriver page(FindWindow(payWindow));
        page.Click("#amount" + std::to_string(amount));
        page.Click("#pay");
        EXPECT_TRUE(page.Shows("#paid", std::to_string(amount)));
    }

    // The same as a browser does it: the page names an order, which is then paid.
    std::string PlaceOrder(const std::string& query = {})
    {
        const std::string page = AskWeb(roomServer.web, "GET /vq_pay_v2" + query, Cookies());
        const std::string mark = R"(name="order" value=")";
        const size_t start = page.find(mark) + mark.size();
        return page.substr(start, page.find('"', start) - start);
    }
    std::string PayOrder(const std::string& order, const std::string& amount, const std::string& cookies = {})
    {
        return AskWeb(roomServer.web, "POST /pay/order", cookies.empty() ? Cookies() : cookies,
                      "order=" + order + "&amount=" + amount);
    }
    std::string Cookies() const
    {
        return "uin=o" + std::to_string(host.settings.uin) +
               "; skey=" + host.settings.Credentials().sessionKey;
    }

    Server::Wallet& wallet = roomServer.Get<Server::WalletFeature>().Of(me);
};
