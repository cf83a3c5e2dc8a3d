#include "ZRMain_old/App/Plugin/Chat/ZROutputChatView.h"

#include "Platform/Core/Clusters.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Core/Text.h"
#include "Platform/Windows/System.h"
#include "VUdod/Base/Util/Core.h"
#include "ZRMain_old/App/Ctrl/Peerages/ZRPeeragesChatCtrl.h"
#include "ZRMain_old/App/Plugin/Chat/ZRChatNick.h"
#include "ZRMain_old/App/Plugin/Chat/ZRCommonMessageCtrl.h"
#include "ZRMain_old/App/Plugin/Chat/ZRVisitorIcons.h"
#include "ZRMain_old/App/ZRAppUtil.h"

namespace
{
enum LineType : int32_t
{
    OwnLine = 0,
    OtherLine = 1
};

constexpr char16_t lineFace[] = u"Microsoft YaHei";
constexpr int32_t linePoints = 10;
constexpr int32_t chatSpacing = 5;
constexpr int32_t promptSpacing = 8;

constexpr COLORREF textColour = 0xFFFFFF;
constexpr COLORREF quietColour = 0xB6B3B3;
constexpr COLORREF nickColour = 0x7F7F7F;
constexpr COLORREF countColour = 0x6455ED;
constexpr uint32_t hiddenKindArgb = 0xFF593A4A;

// A mention is an element of its own, and ends in a blank.
void AddWords(CViewItemBase& line, std::u16string_view words, uint32_t element)
{
    if (words.size() < 3 || !words.starts_with(u'@') || !words.ends_with(u' '))
        return void(line.AddText(words));
    line.AddAtText(element, words.substr(1, words.size() - 2), textColour);
    line.AddText(u" ");
}

uint64_t UidOf(const TRICHLINK& nick) { return uint64_t(nick.param2) << 32 | nick.param1; }
} // namespace

// --- Set-up

ZROutputChatView::ZROutputChatView()
{
    SetDefaultFace(KZLoadString(u"FontMicrosoft"));
    SetBackground(true, 0);
    m_visitorEvents->OnVisitorPeeragesChange = [this](IZRVisitor* visitor, bool isNew)
    {
        if (visitor && isNew && !visitor->GetMemberFlag())
            AnnouncePeer(*visitor);
    };
}

void ZROutputChatView::SetPlugin(IZRPlugin* plugin)
{
    m_plugin = plugin;
    m_menu.SetPlugin(plugin);
    m_tips.SetPlugin(plugin);
}

void ZROutputChatView::SetRoom(IZRRoom* room)
{
    m_room = room;
    m_visitors = room ? room->GetVisitorMgr() : nullptr;
    m_visitorEvents.SetEvtSrc(m_visitors, true);
}

void ZROutputChatView::InitScrollBar()
{
    using enum CDuiScrollBar::State;
    constexpr RECT nineGrid{3, 6, 3, 6};
    for (const auto state : {Normal, Hovered, Pressed})
        SetScrollBarImage(CDuiScrollBar::Thumb, state,
                          state == Normal ? u"platformRes:ScrollBar\\scrollbar_normal.png"
                                          : u"platformRes:ScrollBar\\scrollbar_hover.png",
                          nineGrid);
    SetScrollBarWidth(13);
}

void ZROutputChatView::ReleaseAllItems()
{
    m_pool.Clear();
    m_tips.Destroy();
}

// --- Lines

CViewItemBase& ZROutputChatView::NewTextLine(int32_t type, int32_t lineSpacing, bool atTop)
{
    CViewItemBase& line = *NewItem(type, atTop);
    line.SetMargins({0, 21, 0, 0});
    line.SetLineSpacing(lineSpacing);
    return line;
}

HRESULT ZROutputChatView::AddChatMessage(IZRChatMessage& message, bool atTop)
{
    if (message.GetSender().empty())
        return E_FAIL;
    const bool isOwn = ZRUtil::Core::IsSelf(message.GetSenderUid());
    CViewItemBase& line = NewTextLine(isOwn ? OwnLine : OtherLine, chatSpacing, atTop);
    line.SetFont(lineFace, linePoints, 0);
    if (message.GetKind() == IZRChatMessage::hiddenKind)
        line.SetBackground(hiddenKindArgb);
    AddSender(line, message);
    AddContent(line, message);
    return S_OK;
}

void ZROutputChatView::AddSender(CViewItemBase& line, IZRChatMessage& message)
{
    const uint64_t uid = message.GetSenderUid();
    const auto visitor = m_visitors ? m_visitors->FindVisitor(uid) : nullptr;
    line.SetTextColor(quietColour);
    line.SetLinkUnderline(false);
    if (visitor)
        for (const TRICHIMAGE& icon : GetVisitorIcons(*visitor, m_room))
            if (line.AddImage(icon))
                line.AddText(u" ");

    // The nick in the message is only what its sender claims.
    std::u16string nick = visitor ? TidyNick(visitor->GetNick()) : u"";
    for (const auto& other : {message.GetSenderNick(), Util::Convert::WSFromUtf8(message.GetSender())})
        if (nick.empty())
            nick = TidyNick(other);
    line.AddLink({.text = nick + u':', .param1 = uint32_t(uid), .param2 = uint32_t(uid >> 32)}, nickColour);
    line.AddText(u"\r");
}

void ZROutputChatView::AddContent(CViewItemBase& line, IZRChatMessage& message)
{
    constexpr size_t budget = IZRChatMessage::longest;
    line.SetTextColor(textColour);
    line.SetSpeech(true);
    size_t units = 0;
    for (uint32_t index = 0; index < message.GetElementCount() && units <= budget; ++index)
    {
        const auto element = message.GetElement(index);
        if (const auto text = Query<IZRTextElement>(element))
        {
            if (const std::u16string words = text->GetText(); (units += words.size()) <= budget)
                AddWords(line, words, index);
        }
        else if (const auto face = Query<IZRFaceElement>(element); face && ++units <= budget)
            AddSysFace(face->GetFaceIndex());
    }
}

void ZROutputChatView::AddPrompt(std::u16string_view text)
{
    // The server may send more than fits into the view, and all of it would be measured.
    constexpr size_t longest = 1000;
    CViewItemBase& line = NewTextLine(OtherLine, promptSpacing);
    line.SetTextColor(textColour);
    line.AddText(Util::Text::CutAtCluster(text, longest));
}

void ZROutputChatView::AddGiftMessage(std::u16string_view sender, std::u16string_view receiver,
                                      uint32_t count)
{
    constexpr int32_t flowerFace = 84;
    CViewItemBase& line = NewTextLine(OtherLine, chatSpacing);
    line.SetFont(lineFace, linePoints, 0);
    line.SetTextColor(quietColour);
    line.AddText(Format(KZLoadString(u"GiftLine") + u" ", TidyNick(sender), TidyNick(receiver)));
    AddSysFace(flowerFace);
    line.SetTextColor(countColour);
    line.AddText(Format(u" x%u", count));
}

HRESULT ZROutputChatView::AddCommonMessage(std::string_view description)
{
    const auto control = Make<ZRCommonMessageCtrl>();
    if (FAILED(control->Create(nullptr)) || FAILED(control->SetMessage(description)))
        return E_FAIL;
    AddControlLine(control);
    return S_OK;
}

void ZROutputChatView::AnnouncePeer(IZRVisitor& visitor)
{
    constexpr uint32_t highestLevel = 7;
    const ZRPeeragesInfo peerage = visitor.GetPeeragesInfo();
    if (!peerage.effective || !peerage.timeEffective || peerage.level < 1 || peerage.level > highestLevel)
        return;
    const auto banner = Make<ZRPeeragesChatCtrl>();
    if (SUCCEEDED(banner->Create(nullptr)) &&
        SUCCEEDED(banner->SetPeerage(TidyNick(visitor.GetNick()), int32_t(peerage.level))))
        AddControlLine(banner);
}

void ZROutputChatView::AddControlLine(IQVFrame* control)
{
    NewItem(OtherLine);
    AddQVObjt(control);
}

// --- The pointer. The only links are the senders' names.

void ZROutputChatView::OnLinkClick(const TRICHLINK& link)
{
    ZRAppUtil::ShowProfileCard(m_plugin.Lock(), UidOf(link));
}

void ZROutputChatView::OnLinkRClick(const TRICHLINK& link)
{
    m_menu.PopupMenu(GetCursorPos(), GetElement(), {.uid = UidOf(link)});
}

void ZROutputChatView::ShowTip(std::u16string_view text, const RECT& rect, uint32_t placementId)
{
    text.empty() ? m_tips.Leave() : m_tips.Show(text, rect, placementId);
}
