#include "ZRMain_old/App/Plugin/BigScreen/SelfIntro/ZRPairSubPages.h"

#include "VUdod_old/Include/ZR/Kernel_old/IZRSeat.h"
#include "ZRMain_old/App/Plugin/BigScreen/SelfIntro/ZRDialogAnimation.h"
#include "ZRMain_old/App/Plugin/BigScreen/SelfIntro/ZRPKAnimation.h"
#include "ZRMain_old/App/Plugin/BigScreen/Stagecraft.h"

struct ZRPairSubPage::Kind
{
    std::u16string_view layout;
    // The place of the left guest; that of the right one mirrors it.
    POINT (*place)(SIZE page, SIZE item);
    bool hasManOnTheLeft;
    std::unique_ptr<ZRPairAnimation> (*animate)(IQVElement& page, IQVElement& left, IQVElement& right);
};

namespace
{
constexpr ZRPairSubPage::Kind dialog{.layout = u"platformxtml_old:BigScreen.xml|DialogSubPage",
                                     .place =
                                         [](SIZE page, SIZE item) {
                                             return POINT{page.cx / 2 - item.cx - 20, page.cy / 2};
                                         },
                                     .hasManOnTheLeft = true,
                                     .animate = ZRDialogAnimation::For};
constexpr ZRPairSubPage::Kind pk{.layout = u"platformxtml_old:BigScreen.xml|PKSubPage",
                                 .place =
                                     [](SIZE page, SIZE item) {
                                         return POINT{0, (page.cy - item.cy) / 2};
                                     },
                                 .hasManOnTheLeft = false,
                                 .animate = ZRPKAnimation::For};
} // namespace

ZRDialogSubPage::ZRDialogSubPage() : ComExtension(dialog) {}
ZRPKSubPage::ZRPKSubPage() : ComExtension(pk) {}

ZRPairSubPage::ZRPairSubPage(const Kind& kind) : m_kind(kind) {}
ZRPairSubPage::~ZRPairSubPage() = default;

HRESULT ZRPairSubPage::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(m_kind.layout, parent)))
        return E_FAIL;
    m_left = BuildIn<ZRSeatUserItem>(this);
    m_right = BuildIn<ZRSeatUserItem>(this);
    if (!m_left || !m_right)
        return E_FAIL;
    const POINT place = m_kind.place(GetSize(), m_left->GetSize());
    m_left->SetName(u"maleItem");
    m_left->SetPos(place.x, place.y);
    m_right->SetName(u"femaleItem");
    m_right->SetPos(GetSize().cx - place.x - m_right->GetSize().cx, place.y);
    m_animation = m_kind.animate(*this, *m_left, *m_right);
    Stop();
    return S_OK;
}

void ZRPairSubPage::OnDestroy() { m_animation = nullptr; }

void ZRPairSubPage::SetSeats(IZRSeat* first, IZRSeat* second)
{
    if (m_kind.hasManOnTheLeft && first && first->GetSeatType() == ZRSeatType::Female)
        std::swap(first, second);
    m_left->SetSeat(first);
    m_right->SetSeat(second);
}

void ZRPairSubPage::Start()
{
    if (m_animation)
        m_animation->Start();
}

void ZRPairSubPage::Stop()
{
    if (!m_animation)
        return;
    m_animation->Stop();
    m_left->SetAlpha(0);
    m_right->SetAlpha(0);
}
