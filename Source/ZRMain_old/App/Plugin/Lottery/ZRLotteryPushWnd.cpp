#include "ZRMain_old/App/Plugin/Lottery/ZRLotteryPushWnd.h"

#include "Platform/Core/Format.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Core/Text.h"
#include "Platform/Gui/Dpi.h"
#include "Platform/Gui/IQVLabel.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/Messages.h"
#include "VUdod_old/Protocol/zrpush.pb.h"
#include "ZRMain_old/App/Include/IZRGift.h"
#include "ZRMain_old/App/Include/IZRLotteryPlugin.h"

#include <algorithm>

using namespace mavu::love;

namespace
{
constexpr uint32_t winBody = 1;
constexpr uint32_t textBody = 2;

constexpr uint64_t displayTime = 3000;
constexpr int32_t gap = 8;
constexpr int32_t headSize = 42;
} // namespace

HRESULT ZRLotteryPushWnd::Create(IQVElement* parent, IKZData*)
{
    if (!parent || FAILED(IQVControl::Create(parent)))
        return Destroy(), E_FAIL;
    SetHidden(true);
    m_pushes.On(Push::Lottery,
                [this](const RawMessagePush& push)
                {
                    if (push.type() != winBody && push.type() != textBody)
                        return;
                    m_queue.push_back({push.type() == winBody, push.body()});
                    if (IsHidden())
                        ShowNextPush();
                });
    m_pushes.Start();
    return S_OK;
}

void ZRLotteryPushWnd::OnDestroy()
{
    m_pushes.Stop();
    m_display.Erase();
}

// A push that cannot be shown is dropped, and those behind it wait for the next push.
void ZRLotteryPushWnd::ShowNextPush()
{
    if (m_queue.empty())
        return SetHidden(true);
    const bool isShown = Build() && ShowPush(m_queue.front()) && PlaceNextToEntry();
    m_queue.pop_front();
    SetHidden(!isShown);
    if (isShown)
        m_display.SetTimeout(displayTime);
}

bool ZRLotteryPushWnd::Build()
{
    if (GetChildren().empty())
        Util::QV::FillElementByXtml(u"platformxtml:Lottery\\Lottery.xml|LotteryPushWindow", this);
    return Find(u"lotteryFrame") && Find(u"platformFrame");
}

bool ZRLotteryPushWnd::ShowPush(const Announcement& announcement)
{
    if (!(announcement.isWin ? ShowWin(announcement.body) : ShowText(announcement.body)))
        return false;
    Find(u"lotteryFrame")->SetHidden(!announcement.isWin);
    Find(u"platformFrame")->SetHidden(announcement.isWin);
    return true;
}

bool ZRLotteryPushWnd::ShowWin(const std::string& body)
{
    const auto name = Find<IQVLabel>(u"name");
    const auto amount = Find<IQVLabel>(u"amount");
    const auto gift = Find<IQVImage>(u"gift");
    BizDrawlotteryBody win;
    if (!name || !amount || !gift || !ParseMessage(win, body.data(), body.size()))
        return false;
    const std::u16string picture = ZRGift::GetGiftSmallIconPath(win.gift_id());
    if (picture.empty())
        return false;
    m_head.SetElement(Find<IQVImage>(u"head"));
    m_head.SetHead(win.gender(), Util::Convert::WSFromUtf8(win.avatar()), headSize, false);
    name->SetText(Util::Convert::WSFromUtf8(win.nick()));
    amount->SetText(Format(KZLoadString(u"GiftCount"), win.gift_count()));
    gift->SetPicture(picture);
    return true;
}

bool ZRLotteryPushWnd::ShowText(const std::string& body)
{
    const auto label = Find<IQVLabel>(u"platform_text");
    BizDrawlotteryActivityMsgBody message;
    if (!label || !ParseMessage(message, body.data(), body.size()))
        return false;
    label->SetText(Util::Convert::WSFromUtf8(message.text()));
    return true;
}

// The toast is placed by its distances from the panel's top right corner, as the entrance is: so it follows
// the entrance by itself.
bool ZRLotteryPushWnd::PlaceNextToEntry()
{
    const auto lottery = Query<IZRLotteryPlugin>(m_plugin.Lock());
    const auto entry = lottery ? lottery->GetLotteryEntryPos() : std::nullopt;
    if (!entry)
        return false;
    const RECT panel = GetParent()->GetScreenRect();
    const POINT corner = Util::QV::DPI::UnscalePOINT({panel.right, panel.top});
    SetMargins(0, entry->y - corner.y, corner.x - entry->x + gap, 0);
    GiveWayToNeighbours();
    return true;
}

// Another entrance may stand where the toast appears. Then the toast's card ends before that entrance, and
// leaves out the verb. Neighbours that end above the toast, such as those over the seats, do not count.
void ZRLotteryPushWnd::GiveWayToNeighbours()
{
    const RECT margins = GetMargins();
    const int32_t right = GetParent()->GetSize().cx - margins.right;
    int32_t taken = 0;
    for (const auto& neighbour : GetParent()->GetChildren())
    {
        const RECT place = neighbour->GetRect();
        const bool isBeside = place.left < right && place.bottom > margins.top;
        if (neighbour.Get() != this && !neighbour->IsHidden() && isBeside)
            taken = std::max(taken, right - place.left + gap);
    }
    if (const auto card = Find(u"card"))
        card->SetMargins(0, 0, taken, 0);
    if (const auto verb = Find(u"verb"))
        verb->SetHidden(taken > 0);
}
