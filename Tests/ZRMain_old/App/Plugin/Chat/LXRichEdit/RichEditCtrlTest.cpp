#include "Tests/ZRMain_old/App/Plugin/Chat/RichControlsTest.h"

#include "Platform/Core/Encode.h"
#include "Tests/Fixtures/Drop.h"
#include "Tests/Fixtures/HttpReceiver.h"
#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/RichOle.h"

#include <random>

using testing::ElementsAre;

namespace
{
constexpr uint32_t red = 0xFFFF0000;

std::string Pollux(const std::string& elements)
{
    return R"(<PolluxRichEditFormat><Info version="1001"></Info>)" + elements + "</PolluxRichEditFormat>" +
           '\0';
}
std::string ZR(const std::string& elements)
{
    return R"(<ZRRichEditFormat><Info version="1001"></Info>)" + elements + "</ZRRichEditFormat>" + '\0';
}
std::string Text(const std::string& text)
{
    return R"(<EditElement type="0"><![CDATA[)" + text + "]]></EditElement>";
}
std::string Face(int number)
{
    return R"(<EditElement type="2" sysfaceindex=")" + std::to_string(number) +
           R"(" filepath="" shortcut=""></EditElement>)";
}
} // namespace

class RichEditCtrlTest : public RichControlsTest
{
protected:
    RichEditCtrlTest() { edit->SetFocus(); }

    // Formats without content are not offered.
    void Paste(const std::string& zr, const std::string& pollux, const std::u16string& text)
    {
        ClipboardData data;
        if (!zr.empty())
            data.SetData(ZRClipboardFormat::ZRRichEdit, zr);
        if (!pollux.empty())
            data.SetData(ZRClipboardFormat::UnicodeRichEdit, pollux);
        if (!text.empty())
            data.SetData(CF_UNICODETEXT, text);
        SetClipboardData(data);
        person->Key('V', ctrl);
    }
    ClipboardData CopyAll()
    {
        edit->SetSel(0, -1);
        edit->Copy();
        return GetClipboardData();
    }
    uint32_t MiddleOf(const CKZRichOleObject& object)
    {
        PixelAt({});
        const RECT place = object.GetVisibleRect();
        return PixelAt({(place.left + place.right) / 2, 210 + (place.top + place.bottom) / 2});
    }
};

using ViewAndEditTest = ScaledRichControlsTest;
INSTANTIATE_TEST_SUITE_P(, ViewAndEditTest, testing::Values(100, 150));

TEST_P(ViewAndEditTest, WhatIsCopiedInTheViewIsEditedWithItsFaces)
{
    const CViewItemBase* const first = AddLine(u"你好👍🏽");
    view.AddSysFace(movingFace);
    AddLine(u"a]]>b");
    const CViewItemBase* const third = view.NewItem(0);
    view.AddSysFace(84);
    view.AddText(u"<&x");
    Drag({At(first, 1), At(third, 3)});
    person->Key('C', ctrl);
    EXPECT_EQ(GetClipboardText(), u"好👍🏽 \r\na]]>b\r\n <&");

    const std::string pasted = "好👍🏽[1]\ra]]>b\r[84]<&";
    edit->SetSize(300, 90);
    person->Click(edit);
    person->Key('V', ctrl);
    EXPECT_EQ(Content(), pasted);
    person->Key('Z', ctrl);
    EXPECT_EQ(Content(), "") << "one paste is one step";
    person->Key('Y', ctrl);
    EXPECT_EQ(Content(), pasted);

    edit->SetSel(1, 11);
    person->Key('X', ctrl);
    EXPECT_EQ(Content(), "好b\r[84]<&");
    person->Key('Z', ctrl);
    EXPECT_EQ(Content(), pasted);
    person->Key('Y', ctrl);
    edit->SetSel(-1, -1);
    person->Key('V', ctrl);
    EXPECT_EQ(Content(), "好b\r[84]<&👍🏽[1]\ra]]>");

    edit->SetSel(3, 5);
    edit->ScrollCaret();
    Drag({At(edit, 3), At(edit, 6), At(edit, 1)});
    EXPECT_EQ(Content(), "好[84]<b\r&👍🏽[1]\ra]]>");
    person->Key('Z', ctrl);
    EXPECT_EQ(Content(), "好b\r[84]<&👍🏽[1]\ra]]>");

    edit->SetSel(4, 4);
    person->Compose(u"zhongwen");
    EXPECT_EQ(Content(), "好b\r[84]<&👍🏽[1]\ra]]>");
    person->Commit(u"中文");
    EXPECT_EQ(Content(), "好b\r[84]中文<&👍🏽[1]\ra]]>");
}

TEST_F(RichEditCtrlTest, CopiesInTheFormatsThatCanHoldTheSelection)
{
    using namespace ZRClipboardFormat;
    edit->SetInsertFlags(CKZRichEditCtrl::Faces | CKZRichEditCtrl::Pictures);
    edit->ReplaceSel(u"a\r");
    edit->InsertPicture({.path = WriteFile(u"p.png", PlainPicture(red, 8))});
    EXPECT_THAT(CopyAll().GetFormats(), ElementsAre(CF_UNICODETEXT));

    edit->SetSel(-1, -1);
    edit->InsertSysFace(5);
    edit->InsertObject(Mention(u"你"), true);
    const ClipboardData data = CopyAll();
    EXPECT_THAT(data.GetFormats(), ElementsAre(ZRRichEdit, UnicodeRichEdit, CF_UNICODETEXT));
    EXPECT_EQ(data.GetData<std::string>(ZRRichEdit), ZR(Text("a\r\n") + Face(5) + Text("@\xC4\xE3")));
    EXPECT_EQ(data.GetData<std::string>(UnicodeRichEdit), Pollux(Text("a\r\n") + Face(5) + Text("@你")));
    EXPECT_EQ(GetClipboardText(), u"a\r\n@你");
    EXPECT_EQ(edit->GetSel(), (IQVRichEdit::Range{0, 5}));
    edit->Paste();
    EXPECT_EQ(Content(), "a\r[5]@你");

    edit->ReplaceSel(u"😄");
    EXPECT_THAT(CopyAll().GetFormats(), ElementsAre(UnicodeRichEdit, CF_UNICODETEXT));
}

TEST_F(RichEditCtrlTest, PastesTheFirstFormatThatCanBeRead)
{
    const std::string file = R"(<EditElement type="1" filepath=")" +
                             Util::Convert::Utf8FromWS(WriteFile(u"p.png", PlainPicture(red, 8))) + "\"/>";
    const struct
    {
        std::string zr, pollux;
        std::u16string text;
        const char* content;
    } cases[] = {
        {ZR(Text("\xC4\xE3") + Face(2)), Pollux(Text("p")), u"t", "你[2]"},
        {"<ZRRichEditFormat><broken", Pollux(Text("p")), u"t", "p"},
        {Pollux(Text("wrong root")), ZR(Text("wrong root")), u"t", "t"},
        {"", "<!DOCTYPE a [<!ENTITY e 'x'>]>" + Pollux("<EditElement>&e;</EditElement>"), u"t", "t"},
        {"", Pollux("<EditElement>a&lt;</EditElement><Other>b</Other><EditElement type='2'/>"), u"", "a<[0]"},
        {ZR("<EditElement>a</EditElement><EditElement type='2'/>" + Text("b")), "", u"", "b"},
        {"", Pollux(Face(85) + Face(140) + Face(999) + Face(-1) + file + Text("a")), u"", "a"},
        {"", Pollux(Text("a")) + "behind its zero", u"", "a"},
        {"", "", std::u16string(u"a\r\nb\uFFFC\0c", 7), "a\rb"},
        // The limit is six.
        {ZR(Text("abcde") + Face(2) + Face(3) + Text("f")), "", u"", "abcde[2]"},
        {"", Pollux(Face(2) + Text("ab👍🏽") + Face(3)), u"", "[2]ab"},
    };
    edit->SetLimit(6);
    for (const auto& [zr, pollux, text, content] : cases)
    {
        edit->Clear();
        Paste(zr, pollux, text);
        EXPECT_EQ(Content(), content);
    }

    edit->SetText(u"123456");
    Paste("", Pollux(Face(2)), u"");
    EXPECT_THAT(log.Take("CWombatClipboardCode"), ElementsAre("输入框的长度已经超过了最大可粘贴的长度."));
    edit->Clear();
    edit->SetInsertFlags(CKZRichEditCtrl::Pictures);
    Paste("", Pollux(Face(2) + file + "<EditElement type='3' filepath='/dev/zero'/>"), u"");
    EXPECT_EQ(Content(), "[picture]");
}

TEST_F(RichEditCtrlTest, StandsRubbishOnTheClipboard)
{
    std::string many;
    for (int element = 0; element < 60'000; ++element)
        many += element % 100 ? "<EditElement>a</EditElement>" : element % 200 ? Face(0) : Text("\n");
    Paste("", Pollux(many), u"");
    EXPECT_EQ(edit->GetLength(), 50'000);

    edit->SetLimit(40);
    edit->SetInsertFlags(CKZRichEditCtrl::Faces | CKZRichEditCtrl::Pictures);
    const std::u16string broken = WriteFile(u"broken.gif", twoFrames.substr(0, 30));
    const std::string elements = Text("a👍🏽]]]]><![CDATA[>") + Face(1) +
                                 "<EditElement type='1' filepath='" + Util::Convert::Utf8FromWS(broken) +
                                 "'/>";
    std::mt19937 random(1);
    const auto damaged = [&](std::string bytes)
    {
        for (uint32_t left = random() % 3; left > 0; --left)
            bytes[random() % bytes.size()] = "<>&]\"=/9\x01\x81\xFF"[random() % 12];
        return bytes;
    };
    for (int round = 0; round < 200; ++round)
    {
        if (round % 10 == 0)
            edit->Clear();
        Paste(damaged(ZR(elements)), damaged(Pollux(elements)),
              {char16_t(0xD800 + random() % 0x800), u'a', 1, 0xFFFF});
        ASSERT_LE(edit->GetLength(), 40);
        edit->SetSel(int32_t(random() % 40), int32_t(random() % 40));
        person->Key("XZYC"[random() % 4], ctrl);
        AddLine(edit->GetText());
        PixelAt({});
    }
}

TEST_F(RichEditCtrlTest, AFaceMovesOnlyInSightAndRepaintsNoMoreThanItself)
{
    EXPECT_EQ(edit->InsertSysFace(224), E_INVALIDARG);
    EXPECT_EQ(edit->InsertSysFace(200), E_FAIL) << "it has no picture";
    person->Type(u"ab");
    ASSERT_EQ(edit->InsertSysFace(movingFace), S_OK);
    const POINT screen{edit->GetScreenRect().left + edit->PosFromChar(2).x + 20,
                       edit->GetScreenRect().top + 20};
    int32_t index = 0;
    const auto face = edit->HitTestObject(screen, &index);
    ASSERT_TRUE(face && index == 2);
    view.GetElement()->SetFocus(); // no caret blinks

    std::vector<RECT> painted;
    std::set<uint32_t> looks;
    MiddleOf(*face);
    listener.OnMessage(edit, QVMsg::Paint,
                       [&](QVMessage& message) { painted.push_back(message.paint->dirty); });
    for (int frame = 0; frame < 3; ++frame)
    {
        Clock::Advance(100);
        looks.insert(MiddleOf(*face));
    }
    EXPECT_GT(looks.size(), 1u);
    EXPECT_EQ(painted, std::vector(3, face->GetVisibleRect()));

    edit->ReplaceSel(u"\r\r\r\r\r\r\r\r");
    PixelAt({});
    Clock::Advance(100);
    PixelAt({});
    EXPECT_TRUE(loop.IsIdle());
}

TEST_F(RichEditCtrlTest, TakesPicturesOfAllFourKinds)
{
    const std::u16string file = WriteFile(u"red.png", PlainPicture(red, 20));
    int told = 0;
    listener.On(edit, QVEvent::PictureFileInsert,
                [&](IKZData* data) { told += bool(data->GetArray("arFiles")); });
    EXPECT_EQ(edit->InsertPicture({.path = file}), E_FAIL);
    EXPECT_EQ(told, 1);
    edit->SetInsertFlags(CKZRichEditCtrl::Pictures);
    EXPECT_EQ(edit->InsertPicture({.path = WriteFile(u"text.png", "text"), .kind = TRICHPICINFO::Local}),
              E_FAIL);

    HttpReceiver web;
    web.Answer("/red.png", {.body = PlainPicture(red, 20)});
    const std::u16string address = web.Url("/red.png");
    ComPtr<IWJRichPicObj> pictures[4];
    for (uint32_t kind = 0, id; kind < 4; ++kind)
    {
        ASSERT_EQ(edit->InsertPicture({.path = kind == TRICHPICINFO::Remote ? address : file,
                                       .kind = TRICHPICINFO::Kind(kind)},
                                      &id),
                  S_OK);
        pictures[kind] = edit->GetPictureById(kind + 1);
        EXPECT_EQ(pictures[kind]->GetExtent().cx, kind == TRICHPICINFO::Local ? 22 : 1);
    }
    EXPECT_EQ(pictures[TRICHPICINFO::Remote]->Load(), E_FAIL);
    TurnUntil(loop, [] { return !CKZHttpDownload::IsAnyRunning(); });
    EXPECT_TRUE(
        pictures[TRICHPICINFO::Remote]->GetInfo().path->ends_with(u"TempPic\\" + Util::Encode::MD5(address)));
    EXPECT_TRUE(pictures[TRICHPICINFO::Later]->GetVisibleRect().IsEmpty());
    EXPECT_EQ(edit->ShowPicture(pictures[TRICHPICINFO::Later], file), S_OK);
    PixelAt({});
    for (const auto& picture : pictures)
        EXPECT_TRUE(MiddleOf(*picture) == red && picture->GetExtent().cx == 22);

    using enum CxImage::Format;
    CWJRichPicObj& picture = *pictures[TRICHPICINFO::Local];
    picture.SetInfo({.linkId = IUnknown::iid, .linkText = u"link"});
    EXPECT_EQ(picture.GetCursor(), QVCursor::Hand);
    EXPECT_EQ(picture.SaveToFile(nullptr, folder.path + u"/a", Bmp), S_OK);
    EXPECT_EQ(picture.SaveToFile(nullptr, folder.path + u"/a", Gif), E_FAIL);
    EXPECT_EQ(picture.SaveToFile(nullptr, folder.path + u"/a", Png), E_UNEXPECTED);
    FS::DeleteFile(file);
    EXPECT_TRUE(picture.RestoreFile() && FS::IsFileExist(file));
    edit->GetData()->Set("bSkipOleObject", 1);
    edit->Redraw();
    EXPECT_NE(MiddleOf(picture), red);

    edit->SetAutoFitWidth(true);
    ComPtr<IWJRichPicObj> wide;
    edit->InsertPicture({.path = WriteFile(u"wide.png", PlainPicture(red, 900)), .kind = TRICHPICINFO::Local},
                        nullptr, &wide);
    EXPECT_EQ(wide->GetExtent().cx, edit->GetClientRect().Width() - 5);
    edit->DeleteRange(1, 4);
    EXPECT_TRUE(edit->GetPictureById(1) && !edit->GetPictureById(2) && edit->GetTextLength() == 2);
}

TEST_F(RichEditCtrlTest, TheOtherCallbackDealsInBitmapsAndFiles)
{
    const std::u16string gif = WriteFile(u"moving.gif", twoFrames),
                         png = WriteFile(u"still.png", PlainPicture(red, 9));
    const auto paste = [&](const ClipboardData::Files& files, bool withBitmap)
    {
        ClipboardData data;
        if (withBitmap)
            data.SetData(CF_DIB, CxImage(5, 5));
        data.SetData(CF_HDROP, files);
        SetClipboardData(data);
        edit->Clear();
        edit->Paste();
        return CopyAll().GetData<CxImage>(CF_DIB).Size().cx * edit->GetLength();
    };
    edit->SetInsertFlags(CKZRichEditCtrl::Pictures);
    paste({}, true);
    EXPECT_EQ(Content(), "") << "not with the usual callback";

    const auto callback = Util::Core::CreateObject<CKZRichOle>(CKZRichOle::clsid);
    callback->SetRichEdit(edit);
    edit->SetCallback(callback);
    EXPECT_EQ(paste({}, true), 5);
    EXPECT_EQ(FS::ListFiles(u"GlobalSysTemp:RichOle\\*.jpg").size(), 1u);
    EXPECT_EQ(paste({u"/missing.gif", gif}, true), 2);
    EXPECT_EQ(paste({png}, true), 5);
    EXPECT_EQ(paste({png}, false), 9);
    EXPECT_EQ(paste({WriteFile(u"letter.txt", "no picture")}, false), 0);

    edit->Clear();
    ClipboardData files;
    files.SetData(CF_HDROP, ClipboardData::Files{gif});
    EXPECT_FALSE(DropOn(window, {50, 50}, files)) << "the view takes nothing";
    EXPECT_TRUE(DropOn(window, At(edit, 0), files));
    EXPECT_EQ(Content(), "[picture]");
}

TEST_F(RichEditCtrlTest, ItsMenuOffersWhatCanBeDone)
{
    const auto offered = [&]
    {
        person->RightClick(edit);
        std::string items;
        for (const auto& [name, letter] :
             {std::pair(u"57635", 'X'), {u"57634", 'C'}, {u"57637", 'V'}, {u"57642", 'A'}})
            if (const auto item = person->GetPopup()->FindByName(name))
                items += item->IsEnabled() ? letter : '-';
        return items;
    };
    const auto choose = [&](std::u16string_view name)
    {
        GuiDriver(person->GetPopup()).Click(name);
        loop.RunPending();
    };
    SetClipboardData({});
    edit->InsertSysFace(3);
    EXPECT_EQ(offered(), "---A");
    choose(u"57642");
    EXPECT_EQ(offered(), "XC-A");
    choose(u"57635");
    EXPECT_EQ(offered(), "--V-");
    choose(u"57637");
    EXPECT_EQ(Content(), "[3]");
    edit->Clear();
    edit->SetReadOnly(true);
    EXPECT_EQ(offered(), "--");
    edit->EnableContextMenu(false);
    EXPECT_EQ(edit->ShowContextMenu({}), E_FAIL);
}
