#include "ZRMain_old/App/Ctrl/ZRUserInfoCtrlLogic.h"

#include "Platform/Core/StringTable.h"
#include "Platform/Core/Text.h"
#include "Platform/Gui/IQVLabel.h"
#include "Platform/Gui/StandFor.h"
#include "ZRMain_old/App/Ctrl/ZRUserTexts.h"

namespace
{
bool IsOnItsWay(IZRUser* user) { return user && !ZRUserTexts::IsKnown(*user, ZRUserLevel::Brief); }

std::u16string HomeOf(IZRUser* user)
{
    if (IsOnItsWay(user))
        return {};
    return user ? ZRUserTexts::GetOrigin(user->GetHometownCountry(), user->GetHometownProvince(),
                                         user->GetHometownCity())
                : ZRUserTexts::GetOrigin({}, {}, {});
}

std::u16string WishOf(IZRUser* user)
{
    const std::u16string wish = user ? user->GetDeclarationWant() : u"";
    return wish.empty() ? wish : Format(KZLoadString(u"LookingFor"), wish);
}

template <uint32_t (IZRUser::*get)()>
std::u16string NumberOf(IZRUser* user)
{
    const uint32_t number = user ? (user->*get)() : 0;
    return IsOnItsWay(user) ? u"" : Util::Text::FromNumber(number);
}

constexpr std::pair<std::u16string_view, std::u16string (*)(IZRUser* user)> labels[] = {
    {u"name", [](IZRUser* user) { return user ? user->GetNick() : std::u16string(); }},
    {u"age", NumberOf<&IZRUser::GetAge>},
    {u"location", HomeOf},
    {u"trend", WishOf},
    {u"popularity", NumberOf<&IZRUser::GetPopularity>},
    {u"giftCount", NumberOf<&IZRUser::GetGiftAmount>},
};

// The largest size class that fits.
int32_t HeadSizeFor(SIZE room)
{
    for (const int32_t size : {160, 120, 100, 80, 60, 42})
        if (std::min(room.cx, room.cy) >= size)
            return size;
    return 24;
}
} // namespace

ZRUserInfoCtrlLogic::ZRUserInfoCtrlLogic(std::u16string vacantPicture)
    : m_vacantPicture(std::move(vacantPicture))
{
    m_userEvents->OnUserInfoChanged = [this](IZRUser*) { ShowTexts(); };
}

void ZRUserInfoCtrlLogic::SetUser(IQVElement* control, IZRUser* user)
{
    if (control == m_control && user == m_user.Get())
        return;
    m_control = control;
    m_user = user;
    StandFor(control, user ? user->GetUid() : 0);
    m_userEvents.SetEvtSrc(user, true);
    ShowHead();
    ShowTexts();
}

void ZRUserInfoCtrlLogic::ShowHead()
{
    m_head.reset();
    const auto head = m_control->FindByName<IQVImage>(u"head");
    if (!head)
        return;
    if (!m_user)
        return head->SetPicture(m_vacantPicture);
    m_head.emplace();
    m_head->SetElement(head);
    m_head->KeepRoom();
    m_head->SetUser(m_user, HeadSizeFor(head->GetSize()), true);
}

void ZRUserInfoCtrlLogic::ShowTexts()
{
    for (const auto& [name, textOf] : labels)
        if (const auto label = m_control->FindByName<IQVLabel>(name))
            label->SetText(textOf(m_user));
    // The facts are numbers beside fixed words, which say nothing before the numbers have come.
    if (const auto facts = m_control->FindByName(u"facts"))
        facts->SetHidden(IsOnItsWay(m_user));
    if (const auto nick = m_control->FindByName<IQVLabel>(u"name"))
        nick->SetTooltip(nick->GetText());
}
