#pragma once

#include "Platform/Core/Xml.h"
#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/IQVComboBox.h"
#include "Platform/Gui/IQVEdit.h"
#include "Platform/Gui/IQVLabel.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "VUdod_old/Protocol/types.pb.h"
#include "ZRMain_old/App/Plugin/Profile/ZRProfile.h"

// The form of the own profile. A choice in one list fills the next: country, province, city; month, day.
class ZRProfileDetailEditCtrl : public ControlBase<IQVControl>
{
public:
    static constexpr GUID clsid = "{E923483C-5169-43BC-9C1F-958F80B4D61E}"_guid;

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    void Load(const mavu::love::UserInfo& form, const std::u16string& usualNick);
    const mavu::love::UserInfo& GetLoaded() const { return m_loaded; }
    // Nothing, and a tip at the field, when one is missing or impossible.
    std::optional<mavu::love::UserInfo> Read();

private:
    using Words = std::vector<std::u16string>;

    void FillBirthday();
    void FillDays();
    void FillCountries();
    void FillProvinces();
    void FillCities();
    void FillDeclarations();
    void FillTogether();
    void ShowFieldTip(IQVElement& field, std::u16string_view textKey);

    mavu::love::UserInfo m_loaded;
    XmlElement m_locations;
    const ComPtr<IZRProfile> m_profile = Make<ZRProfile>();
    Words m_wordsForMen, m_wordsForWomen, m_dosomethings;
    EventSink<IZRProfileEvt> m_profileEvents;

    ComPtr<IQVEdit> m_nick;
    ComPtr<IQVCheckBox> m_male, m_female;
    ComPtr<IQVComboBox> m_year, m_month, m_day;
    ComPtr<IQVComboBox> m_country, m_province, m_city;
    ComPtr<IQVComboBox> m_heIs, m_wants, m_together;
    ComPtr<IQVLabel> m_fieldTip;
};
