#include "ZRMain_old/App/Plugin/Profile/Card/ZRProfileDetailEditCtrl.h"

#include "Platform/Core/Clock.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Core/Text.h"
#include "Platform/Gui/Dpi.h"
#include "Platform/Gui/IQVScrollView.h"
#include "VUdod/Base/Util/Time.h"
#include "ZRMain_old/App/Ctrl/ZRUserTexts.h"

#include <algorithm>

using mavu::love::UserInfo;
using Util::Convert::Utf8FromWS;
using Util::Convert::WSFromUtf8;
using Util::Text::FromNumber;

namespace
{
using Words = std::vector<std::u16string>;

constexpr uint32_t firstYear = 1900;
constexpr uint32_t usualYear = 1995;

// Selects the last entry that is among `wanted`, else the one at `otherwise`. The list raises its event for
// that inside the call.
void Fill(IQVComboBox& list, const Words& entries, const std::vector<std::string>& wanted,
          int32_t otherwise = -1)
{
    list.Clear();
    int32_t selected = entries.empty() ? -1 : otherwise;
    for (size_t index = 0; index < entries.size(); ++index)
    {
        list.AddItem(entries[index]);
        if (std::ranges::count(wanted, Utf8FromWS(entries[index])))
            selected = int32_t(index);
    }
    list.Select(selected);
}

Words Numbers(uint32_t first, uint32_t last)
{
    Words numbers;
    for (uint32_t number = first; number <= last; ++number)
        numbers.push_back(FromNumber(number));
    return numbers;
}

// 0 for anything but a number.
uint32_t NumberIn(const std::u16string& text)
{
    return Util::Text::ToNumber<uint32_t>(Util::Text::Trim(text)).value_or(0);
}

bool IsMeasure(const std::u16string& text) { return ZRUserTexts::IsMeasure(NumberIn(text)); }

// What was typed loses its outer blanks. What was chosen stays whole, or the list would not find it again.
std::u16string TextIn(IQVElement* field)
{
    const auto box = Query<IQVEdit>(field);
    return box ? std::u16string(Util::Text::Trim(box->GetText())) : Query<IQVComboBox>(field)->GetText();
}

// A field of the profile, and the text box or drop-down list in which the user edits it. Load fills the boxes
// and Read takes all fields back, by this table; each list has a function of its own that fills it. The
// gender is not here, since it has two check boxes.
struct Field
{
    std::u16string_view element;
    std::u16string (*get)(const UserInfo& info);
    void (*set)(UserInfo& info, const std::u16string& text);
    std::u16string_view emptyTip; // the text that complains of an empty field; without one, it may be empty
    bool isMeasure = false;       // a number from 1 to 250, or empty
    bool isDeclaration = false;   // without a selection, the profile keeps what it has
};
#define TEXT(name, field)                                                                                    \
    .element = name, .get = [](const UserInfo& info) { return WSFromUtf8(info.field()); },                   \
    .set = [](UserInfo& info, const std::u16string& text) { info.set_##field(Utf8FromWS(text)); }
#define NUMBER(name, field)                                                                                  \
    .element = name, .get = [](const UserInfo& info) { return FromNumber(info.field()); },                   \
    .set = [](UserInfo& info, const std::u16string& text) { info.set_##field(NumberIn(text)); }
constexpr Field fields[] = {
    {TEXT(u"Nick", name), .emptyTip = u"NicknameEmpty"},
    {TEXT(u"Country", country), .emptyTip = u"CountryEmpty"},
    {TEXT(u"Province", province)},
    {TEXT(u"City", city)},
    {NUMBER(u"Heigh", height), .isMeasure = true},
    {NUMBER(u"Weight", weight), .isMeasure = true},
    {NUMBER(u"BirthYear", birthday_year)},
    {NUMBER(u"BirthMonth", birthday_month)},
    {NUMBER(u"BirthDay", birthday_day)},
    {TEXT(u"usertag", user_tag), .isDeclaration = true},
    {TEXT(u"trend", trend), .isDeclaration = true},
    {TEXT(u"dosomething", dosomething), .isDeclaration = true},
};
#undef TEXT
#undef NUMBER

int32_t DaysIn(const IQVComboBox& year, const IQVComboBox& month)
{
    return ZRUtil::Time::DaysInMonth(int32_t(NumberIn(year.GetText())), int32_t(NumberIn(month.GetText())));
}

// --- The table of places: countries, in each its provinces, in each its cities

Words NamesIn(const XmlElement* area)
{
    Words names;
    if (area)
        for (const XmlElement& place : area->children)
            names.emplace_back(place.Get("Name"));
    return names;
}

// Null without a selection.
const XmlElement* SelectedIn(const XmlElement* area, const IQVComboBox& list)
{
    const size_t selected = size_t(list.GetSelected());
    return area && selected < area->children.size() ? &area->children[selected] : nullptr;
}
} // namespace

HRESULT ZRProfileDetailEditCtrl::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml_old:Profile.xml|ProfileDetailEdit", parent)))
        return E_FAIL;
    const auto find = [this]<class Kind>(ComPtr<Kind>& field, std::u16string_view name)
    { return bool(field = Find<Kind>(name)); };
    if (!(find(m_nick, u"Nick") && find(m_male, u"Male") && find(m_female, u"Female") &&
          find(m_year, u"BirthYear") && find(m_month, u"BirthMonth") && find(m_day, u"BirthDay") &&
          find(m_country, u"Country") && find(m_province, u"Province") && find(m_city, u"City") &&
          find(m_heIs, u"usertag") && find(m_wants, u"trend") && find(m_together, u"dosomething") &&
          find(m_fieldTip, u"FieldTip") &&
          std::ranges::all_of(fields, [this](const Field& field) { return Find(field.element); })))
    {
        Destroy();
        return E_FAIL;
    }
    if (const auto scroll = Find<IQVScrollView>(u"ProfileDetailEditScroll"))
        scroll->GetScrollBar()->SetStyle(u"ZR_ProfileScrollbar");

    On(m_country, QVEvent::SelectionChange, [this] { FillProvinces(); });
    On(m_province, QVEvent::SelectionChange, [this] { FillCities(); });
    for (const auto& list : {m_year, m_month})
        On(list, QVEvent::SelectionChange, [this] { FillDays(); });
    for (const auto& gender : {m_male, m_female})
        On(gender, QVEvent::CheckedChange, [this] { FillDeclarations(); });
    m_profileEvents->OnGetUserTags =
        [this](const Words& userTags, const Words& trends, const Words& dosomethings)
    {
        // What the user has chosen from an earlier answer stays.
        if (!m_wordsForMen.empty())
            return;
        std::tie(m_wordsForMen, m_wordsForWomen, m_dosomethings) = std::tie(userTags, trends, dosomethings);
        FillDeclarations();
        FillTogether();
    };
    m_profileEvents.SetEvtSrc(m_profile);
    return S_OK;
}

void ZRProfileDetailEditCtrl::Load(const UserInfo& form, const std::u16string& usualNick)
{
    m_loaded = form;
    m_fieldTip->SetHidden(true);
    m_male->SetChecked(form.gender() == mavu::love::GENDER_MALE);
    m_female->SetChecked(form.gender() != mavu::love::GENDER_MALE);
    for (const Field& field : fields)
        if (const auto box = Find<IQVEdit>(field.element))
        {
            const std::u16string text = field.get(form);
            box->SetText(field.isMeasure && !IsMeasure(text) ? u"" : text);
        }
    if (TextIn(m_nick).empty())
        m_nick->SetText(usualNick);
    FillCountries();
    FillBirthday();
    FillDeclarations();
    FillTogether();
    if (m_wordsForMen.empty())
        m_profile->RequestUserTags();
}

void ZRProfileDetailEditCtrl::FillBirthday()
{
    // The month is selected first: both selections fill the list of days, and without a month there are none.
    Fill(*m_month, Numbers(1, 12), {std::to_string(m_loaded.birthday_month())}, 0);
    Fill(*m_year, Numbers(firstYear, uint32_t(Clock::Today().year)),
         {std::to_string(m_loaded.birthday_year())}, usualYear - firstYear);
}

void ZRProfileDetailEditCtrl::FillDays()
{
    const uint32_t day = m_loaded.birthday_day();
    Fill(*m_day, Numbers(1, uint32_t(DaysIn(*m_year, *m_month))),
         {std::to_string(day && day <= 31 ? day : 1)});
}

void ZRProfileDetailEditCtrl::FillCountries()
{
    if (m_locations.children.empty())
        m_locations = LoadXml(u"platformxtml:Location.xml").value_or(XmlElement{});
    m_province->Clear();
    m_city->Clear();
    Fill(*m_country, NamesIn(&m_locations), {m_loaded.country()});
}

void ZRProfileDetailEditCtrl::FillProvinces()
{
    const XmlElement* country = SelectedIn(&m_locations, *m_country);
    m_city->Clear();
    Fill(*m_province, NamesIn(country), {m_loaded.province()}, 0);
}

void ZRProfileDetailEditCtrl::FillCities()
{
    const XmlElement* province = SelectedIn(SelectedIn(&m_locations, *m_country), *m_province);
    Fill(*m_city, NamesIn(province), {m_loaded.city()}, 0);
}

// The user tags are words for men: men say with them what they are, and women whom they look for. The trends
// are such words for women.
void ZRProfileDetailEditCtrl::FillDeclarations()
{
    if (m_wordsForMen.empty() || m_wordsForWomen.empty())
        return;
    const std::vector<std::string> stored{m_loaded.user_tag(), m_loaded.trend()};
    Fill(*m_heIs, m_female->IsChecked() ? m_wordsForWomen : m_wordsForMen, stored);
    Fill(*m_wants, m_female->IsChecked() ? m_wordsForMen : m_wordsForWomen, stored);
}

void ZRProfileDetailEditCtrl::FillTogether() { Fill(*m_together, m_dosomethings, {m_loaded.dosomething()}); }

std::optional<UserInfo> ZRProfileDetailEditCtrl::Read()
{
    m_fieldTip->SetHidden(true);
    UserInfo form = m_loaded;
    for (const Field& field : fields)
    {
        const auto element = Find(field.element);
        const std::u16string text = TextIn(element);
        if (text.empty() && !field.emptyTip.empty())
            return ShowFieldTip(*element, field.emptyTip), std::nullopt;
        if (!text.empty() && field.isMeasure && !IsMeasure(text))
            return ShowFieldTip(*element, u"MeasureOutOfRange"), std::nullopt;
        if (!text.empty() || !field.isDeclaration)
            field.set(form, text);
    }
    if (m_day->GetSelected() < 0)
        form.set_birthday_day(uint32_t(DaysIn(*m_year, *m_month)));
    form.set_gender(m_male->IsChecked() ? mavu::love::GENDER_MALE : mavu::love::GENDER_FEMALE);
    return form;
}

void ZRProfileDetailEditCtrl::ShowFieldTip(IQVElement& field, std::u16string_view textKey)
{
    const RECT place = field.GetScreenRect();
    m_fieldTip->SetText(KZLoadString(textKey));
    m_fieldTip->SetHidden(false);
    m_fieldTip->MoveToScreen(place.left, place.bottom - Util::QV::DPI::ScaleY(6));
}
