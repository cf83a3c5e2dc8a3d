// What peers and the server may send to the chat, well meant or not.
#include "Tests/ZRMain_old/App/Plugin/Chat/ChatTest.h"

#include "Platform/Core/HttpDownload.h"
#include "Platform/Gui/IQVImage.h"
#include "Platform/Gui/IQVPanel.h"
#include "Platform/Gui/IQVRichText.h"
#include "Tests/Platform/Graphics/Pictures.h"
#include "ZRMain_old/App/Include/IZRChatPlugin.h"
#include "ZRMain_old/App/Plugin/Chat/ZRCommonMessageCtrl.h"

#include <random>

using testing::ElementsAre;
using testing::ElementsAreArray;

namespace
{
std::string Times(size_t count, std::string_view text)
{
    std::string all;
    while (count--)
        all += text;
    return all;
}

class StrangeLinesTest : public ChatTest
{
protected:
    StrangeLinesTest() { Open(); }

    static Element Text(std::string_view text)
    {
        return {.type = Element::Text, .text = Util::Convert::WSFromUtf8(text)};
    }
    static Element Face(int32_t number) { return {.type = Element::Face, .face = number}; }
    static Element Custom(std::string tag, std::string data) { return {Element::Custom, {}, 0, tag, data}; }
    static Element Info(std::string_view nick)
    {
        return RoomChat::Line(0, 0, Util::Convert::WSFromUtf8(nick), u"").elements[0];
    }
    static std::vector<Element> Many(size_t count, const Element& element, std::vector<Element> last = {})
    {
        last.insert(last.begin(), count, element);
        last.insert(last.begin(), Info("Eve"));
        return last;
    }

    // The line that these items make; null for none.
    ComPtr<IQVElement> Show(const std::string& items,
                            const std::string& layout = R"({"width":200,"height":60})",
                            const std::string& head = R"("ver":1,"content":["一",7,"Face/50.png"])")
    {
        const size_t before = view->GetChildren().size();
        Describe("{" + head + R"(,"style":{"layout":)" + layout + R"(,"data":[)" + items + "]}}");
        person.GetPixel({});
        return view->GetChildren().size() > before ? view->GetChildren().back() : nullptr;
    }
    template <class Kind>
    ComPtr<Kind> ShowOne(const std::string& type, const std::string& data)
    {
        const auto line =
            Show(R"({"type":")" + type + R"(","layout":{"width":40,"height":40},"data":)" + data + "}");
        return Query<Kind>(line->GetChildren().at(0));
    }
    uint32_t ColourOf(IQVElement* element)
    {
        AwaitDownloads();
        person.GetPixel({});
        const RECT place = element->GetRectInWindow();
        return person.GetPixel({(place.left + place.right) / 2, (place.top + place.bottom) / 2});
    }
};
} // namespace

TEST_F(StrangeLinesTest, AMessageChangesNothingButItsOwnLine)
{
    constexpr uint64_t stranger = 9001;
    const uint64_t known = Bring("Ann").Uid();
    const uint64_t nameless = Bring("").Uid();
    const struct
    {
        const char* what;
        std::vector<Element> elements;
        Texts rows;
        uint64_t sender = stranger;
        int32_t kind = 0;
    } cases[] = {
        {"no elements", {}, {}},
        {"no MIF first", {Text("a"), Info("Eve")}, {}},
        {"another tag", {Custom("MIFX", Info("Eve").data), Text("a")}, {}},
        {"the hidden kind", {Info("Eve"), Text("a")}, {}, stranger, 1},
        {"the user's own", {Info("Eve"), Text("a")}, {}, self},
        {"no Base64", {Custom("MIF", "?!"), Text("a")}, {"9001:", "a"}},
        {"no record", {Custom("MIF", "/////w=="), Text("a")}, {"9001:", "a"}},
        {"a false nick", {Info("主持人"), Text("a")}, {"Ann:", "a"}, known},
        {"the only nick", {Info("Eve"), Text("a")}, {"Eve:", "a"}, nameless},
        {"a huge nick", {Info(Times(1 << 20, "x")), Text("a")}, {Times(64, "x") + ":", "a"}},
        {"a nick of lines", {Info("a\r\nb\u2028c\u0085"), Text("a")}, {"a  b c :", "a"}},
        {"a kaomoji", {Info("Eve"), Text("(๑•̀ㅂ•́)و✧")}, {"Eve:", "(๑•̀ㅂ•́)و✧"}},
        {"31 letters", Many(31, Text("a")), {"Eve:", Times(30, "a")}},
        {"a text of 31", {Info("Eve"), Text(Times(31, "a")), Face(0)}, {"Eve:"}},
        {"faces count",
         Many(10, Face(0), {Text(Times(20, "a")), Face(0)}),
         {"Eve:", Times(10, " ") + Times(20, "a")}},
        {"others do not", Many(10'000, Custom("X", "y"), {Text("a")}), {"Eve:", "a"}},
        {"10,000 faces", Many(10'000, Face(1)), {"Eve:", Times(30, " ")}},
        {"unknown faces", {Info("Eve"), Face(-1), Face(85), Face(INT32_MAX)}, {"Eve:", Times(3, "[表情]")}},
        {"overrides", {Info("\u202Dx\u202C"), Text("\u202Bab\u202C")}, {" x :", " ab "}},
        {"a pile of marks",
         {Info("e" + Times(5000, "\u0301")), Text("e" + Times(29, "\u0301"))},
         {"9001:", "e" + Times(29, "\u0301")}}};

    chat.Prompt(me, Times(1 << 20, "x"));
    Turn();
    Texts expected{Times(1000, "x")};
    for (const auto& [what, elements, rows, sender, kind] : cases)
    {
        Deliver({serverRoom.Id(), sender, elements, kind});
        expected.insert(expected.end(), rows.begin(), rows.end());
        ASSERT_THAT(Rows(), ElementsAreArray(expected)) << what;
    }
    LeavePicture("Chat-strange-messages");
}

TEST_F(StrangeLinesTest, ADescriptionNeedsItsVersionAndAText)
{
    constexpr std::pair<const char*, bool> heads[] = {{R"("ver":true,"content":["a"])", true},
                                                      {R"("ver":1.5,"content":[1,""])", true},
                                                      {R"("ver":2,"content":["a"])", false},
                                                      {R"("ver":"1","content":["a"])", false},
                                                      {R"("ver":1,"content":[1,2])", false},
                                                      {R"("ver":1,"content":{"a":"b"})", false},
                                                      {R"("ver":1,)", false}};
    for (const auto& [head, isShown] : heads)
        EXPECT_EQ(bool(Show("", "{}", head)), isShown) << head;
    Describe("");
    Describe("[]");
    Describe(R"({"ver":1,"content":["a"]})", 6);
    EXPECT_EQ(view->GetChildren().size(), 2u);

    const auto plugin = Query<IZRChatPlugin>(center->GetPlugin(ZRPluginKey::Chat));
    EXPECT_EQ(plugin->ShowCommonMessageFile(), E_FAIL);
    FS::WriteFile(
        FS::CombineQNC(FS::GetAppDataFolder(), u"zr\\commonMessage.json"),
        R"({"ver": 1, "content": ["a b"], "style": {"data": [{"type": "text", "data": {"va_id": 1}}]}})");
    EXPECT_EQ(plugin->ShowCommonMessageFile(), S_OK);
    EXPECT_EQ(Query<IQVLabel>(view->GetChildren().back()->GetChildren().at(0))->GetText(), u"a b");
}

TEST_F(StrangeLinesTest, ItemsAreBuiltAsDescribed)
{
    constexpr std::pair<const char*, std::u16string_view> substitutions[] = {
        {"1", u"a一"}, {"2", u"aFace/50.png"}, {"3", u"a"},     {"0", u"a"},
        {"1.0", u"a"}, {"true", u"a"},         {R"("1")", u"a"}};
    for (const auto& [id, text] : substitutions)
        EXPECT_EQ(ShowOne<IQVLabel>("text", std::string(R"({"txt":"a","va_id":)") + id + "}")->GetText(),
                  text)
            << id;
    EXPECT_EQ(ShowOne<IQVLabel>("text", R"({"font":16.9})")->GetStyle(), u"ZR_Static_16px");
    EXPECT_EQ(ShowOne<IQVLabel>("text", R"({"font":15,"txt":[]})")->GetStyle(), u"ZR_Static_12px");

    const auto runs = ShowOne<IQVRichText>("multext", R"([
        {"txt":"一二三四五","maxbytes":8,"color":16711680,"font":11}, {"txt":"一二三四五","maxbytes":10,"color":2164195328},
        {"txt":"一二三四五","maxbytes":2}, {"txt":"a一二三","maxbytes":6}, {"txt":"😀é한一二三四五六七","maxbytes":13}])");
    const auto content = [&](size_t run)
    { return Util::Convert::Utf8FromWS(runs->GetItem(run)->GetText("content")); };
    EXPECT_THAT((Texts{content(0), content(1), content(2), content(3)}),
                ElementsAre("一二三...", "一二三四五", "一二三四五", "a一..."));
    EXPECT_THAT(content(4), testing::AllOf(testing::StartsWith("😀é한一"), testing::EndsWith("...")));
    EXPECT_EQ(runs->GetItem(0)->GetNumber<uint32_t>("normalColor"), 0xFFFF0000);
    EXPECT_EQ(runs->GetItem(0)->GetText("font"), u"Font_11px");
    EXPECT_EQ(runs->GetItem(1)->GetNumber<uint32_t>("normalColor"), 0x7FFF0000u);

    const std::string box = R"({"type":"image","layout":{"width":10,"height":20,"locx":50,"marginLeft":3}})";
    const auto line =
        Show(box + R"(,{"type":"video"},{"type":"stackpannel","layout":{"orient":"V","locy":5},"data":[)" +
             box + R"(,{"type":"stackpannel","layout":{"orient":"H"},"data":[)" + box + "," + box + "]}]}");
    EXPECT_EQ(line->GetSize(), (SIZE{200, 60}));
    ASSERT_EQ(line->GetChildren().size(), 2u);
    EXPECT_EQ(line->GetChildren()[0]->GetRect(), (RECT{53, 0, 63, 20}));
    EXPECT_EQ(line->GetChildren()[1]->GetRect(), (RECT{0, 5, 26, 45}));
}

TEST_F(StrangeLinesTest, ALineRunsAsItsOwnWordsAndNotAsTheNames)
{
    for (const auto& [words, isGiverLeft] : {std::pair(" 送给 ", true), {" أرسل إلى ", false}})
    {
        const auto line = Show(std::string(R"({"type":"multext","layout":{"width":200,"height":40},"data":[)"
                                           R"({"va_id":1,"color":16711680},{"txt":")") +
                                   words + R"("},{"va_id":2,"color":65280}]})",
                               R"({"width":200,"height":60})", R"("ver":1,"content":["علي","سارة"])");
        const RECT place = line->GetChildren().at(0)->GetRectInWindow();
        int32_t redness = 0;
        for (int32_t x = place.left; x < place.right && std::abs(redness) < 100; ++x)
            for (int32_t y = place.top; y < place.bottom && std::abs(redness) < 100; ++y)
            {
                const uint32_t pixel = person.GetPixel({x, y});
                redness = int32_t(pixel >> 16 & 0xFF) - int32_t(pixel >> 8 & 0xFF);
            }
        EXPECT_EQ(redness > 0, isGiverLeft) << words;
    }
}

TEST_F(StrangeLinesTest, PicturesAreTheProgramsOwnOrDownloaded)
{
    const auto colourOf = [&](const std::string& data) { return ColourOf(ShowOne<IQVImage>("image", data)); };
    const auto isRed = [](uint32_t argb) { return (argb >> 16 & 0xFF) > 2 * (argb >> 8 & 0xFF); };
    const uint32_t ground = colourOf("{}");
    EXPECT_TRUE(isRed(colourOf(R"({"url":"platformres:","va_id":2})")));
    const uint32_t grey = colourOf(R"({"url":"platformRes:Face\\50.png","gray":1})");
    EXPECT_TRUE(grey != ground && !isRed(grey));

    const std::string missing = roomServer.web.Url("/nothing"),
                      heart = R"(","default_url":"platformres:Face/50.png"})";
    EXPECT_TRUE(isRed(colourOf(R"({"url":")" + missing + heart)));
    const uint32_t downloaded = colourOf(R"({"url":")" + roomServer.web.Url("/head/woman/80") + heart);
    EXPECT_TRUE(downloaded != ground && !isRed(downloaded));

    const std::u16string secret = FS::CombineQNC(FS::GetAppDataFolder(), u"Temp/secret.png");
    ASSERT_TRUE(FS::WriteFile(secret, PlainPicture(0xFFFF0000, 40)));
    const std::string file = Util::Convert::Utf8FromWS(FS::ConvertToPureFile(secret));
    for (const std::string& path :
         {file, "OSRoot:" + file, std::string("UserSysWinTemp:secret.png"),
          "platformres:" + Times(20, "../") + file, "platformres:" + Times(20, "..\\\\") + file,
          "file://" + file + "?http://"})
    {
        EXPECT_EQ(colourOf(R"({"url":")" + path + R"("})"), ground) << path;
        EXPECT_EQ(colourOf(R"({"url":")" + missing + R"(","default_url":")" + path + R"("})"), ground)
            << path;
    }
}

TEST_F(StrangeLinesTest, ALineThatGoesTakesItsDownloadsAlong)
{
    AwaitDownloads();
    const auto line = Make<ZRCommonMessageCtrl>();
    line->Create(nullptr);
    line->SetMessage(R"({"ver":1,"content":[""],"style":{"data":[{"type":"image","data":{"url":")" +
                     roomServer.web.Url("/head/woman/160") + R"("}}]}})");
    EXPECT_TRUE(CKZHttpDownload::IsAnyRunning());
    line->Destroy();
    EXPECT_FALSE(CKZHttpDownload::IsAnyRunning());

    const auto shown = Show("");
    AddPrompts(100);
    EXPECT_TRUE(shown->IsDestroyed());
}

TEST_F(StrangeLinesTest, ADescriptionOfAnyShapeStaysInsideItsLine)
{
    chat.Prompt(me, "first");
    Turn();
    EXPECT_EQ(Show("", R"({"width":1e300,"height":4294967295})")->GetSize(), (SIZE{2000, 2000}));
    const std::string tall = R"({"type":"image","layout":{"width":-5,"height":9999,"marginTop":9999}},)";
    EXPECT_EQ(Show(R"({"type":"stackpannel","data":[)" + Times(10'000, tall) + "0]}", "[]")->GetSize().cy,
              2000);
    const auto nested = [](size_t depth)
    {
        return Times(depth, R"({"type":"stackpannel","data":[)") + R"({"type":"text","data":{"txt":"a"}})" +
               Times(depth, "]}");
    };
    EXPECT_TRUE(Show(nested(45), "{}"));
    EXPECT_FALSE(Show(nested(100'000)));
    EXPECT_TRUE(Show(
        R"({"type":"text","data":{"va_id":1}},{"type":"multext","layout":{"width":200,"height":60},"data":[)" +
            Times(10'000, R"({"va_id":1},)") + "0]}",
        R"({"width":200,"height":60})", R"("ver":1,"content":[")" + Times(1 << 20, "x") + R"("])"));

    // What reaches out of the line is not painted.
    AddPrompts();
    const auto line = Show(R"({"type":"image","layout":{"locy":-100,"width":200,"height":200},)"
                           R"("data":{"url":"platformres:Face/50.png"}})");
    const RECT place = line->GetRectInWindow();
    EXPECT_NE(person.GetPixel({place.left + 100, place.top + 1}),
              person.GetPixel({place.left + 220, place.top}));
    EXPECT_EQ(person.GetPixel({place.left + 100, place.top - 1}),
              person.GetPixel({place.left + 220, place.top}));

    // Every member in turn, of every type
    std::mt19937 dice;
    const std::function<std::string(int32_t)> anything = [&](int32_t depth) -> std::string
    {
        constexpr const char* plain[] = {"null",         "true",
                                         "-1",           "2",
                                         "1e99",         "30.5",
                                         R"("image")",   R"("text")",
                                         R"("multext")", R"("stackpannel")",
                                         R"("H")",       R"("\u0000\ud800\udc00")"};
        constexpr const char* names[] = {"layout", "width", "height", "locx",  "marginTop", "orient",  "url",
                                         "va_id",  "gray",  "font",   "color", "txt",       "maxbytes"};
        const auto shape = depth ? dice() % 4 : 0;
        if (shape == 0)
            return plain[dice() % std::size(plain)];
        if (shape == 1)
            return "[" + anything(depth - 1) + "," + anything(depth - 1) + "]";
        std::string object =
            std::string(R"({"type":)") + plain[5 + dice() % 5] + R"(,"data":)" + anything(depth - 1);
        for (int32_t member = 0; member < 4; ++member)
            object += std::string(",\"") + names[dice() % std::size(names)] + "\":" + anything(depth - 1);
        return object + "}";
    };
    for (int32_t round = 0; round < 60; ++round)
        EXPECT_TRUE(Show(anything(4) + "," + anything(4), anything(1)));
    EXPECT_EQ(Rows().front(), "first");
}
