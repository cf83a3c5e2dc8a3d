#pragma once

#include "Host/HostSignIn.h"
#include "Tests/Fixtures/FeatureTest.h"
#include "Tests/Fixtures/PageDriver.h"
#include "Tests/Fixtures/WhileModal.h"

// The room for activities: the user is signed in at the web server, which also has the pages that a test
// makes up, and notes what it is asked.
class ActivityTest : public FeatureTest
{
protected:
    static constexpr char sessionKey[] = "key-of-the-session";
    // Beyond 32 bits.
    static constexpr uint64_t account = 50'000'001'001;
    static inline const std::string signedIn = "o50000001001 key-of-the-session";

    explicit ActivityTest(FeatureSetup setup = {});
    ~ActivityTest() override;

    // As the host does it: with the sign-in plugin.
    void EnterWithSignIn(uint32_t showNo = 888);
    // A line of the machine's switches: "AutoTest=1".
    void Switch(const std::string& line);

    // --- Documents. An entry is whole; `more` holds members that add to it or take the place of its own.

    // The address of a page with that content. Foreign gives the same address under another name of the host.
    std::string Page(const std::string& html = "<p>page");
    static std::string Foreign(std::string address);
    static std::string Entry(const std::string& id, const std::string& url, const std::string& more = "");
    static std::string Document(const std::string& list, const std::vector<std::string>& entries);
    void Push(const std::string& document);
    void PushLayers(const std::vector<std::string>& entries) { Push(Document("layers", entries)); }
    void PushWindows(const std::vector<std::string>& entries) { Push(Document("activityWindows", entries)); }
    void PushEmbeds(const std::vector<std::string>& entries) { Push(Document("embedWindows", entries)); }

    // --- What is there, seen or not, in the order in which it came

    std::vector<ComPtr<IQVElement>> Layers();
    std::vector<ComPtr<IQVElement>> Embeds();
    std::vector<ComPtr<IQVWin>> Windows();
    // The layers that are seen.
    std::vector<RECT> Places();
    bool IsShaded() { return IsSeen(Find(u"ActivityOverlay")); }

    // The cookies "uin" and "skey" of the last request for that path and query, when there has been one.
    std::string AwaitRequest(const std::string& address);
    // What the client adds to an address.
    std::string UserParameters();

    std::vector<std::pair<std::string, std::string>> requests;
    HostSignIn signIn;

private:
    std::vector<std::string> m_pages;
};

class ScaledActivityTest : public testing::WithParamInterface<int32_t>, public ActivityTest
{
protected:
    ScaledActivityTest() : ActivityTest({.percent = GetParam()}) {}
};
