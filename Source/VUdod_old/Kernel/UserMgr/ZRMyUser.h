#pragma once

#include "Platform/Core/EventSource.h"
#include "VUdod/Base/Util/Requests.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserModify.h"
#include "VUdod_old/Kernel/UserMgr/ZRUserImpl.h"
#include "VUdod_old/Kernel/UserMgr/ZRUserUploader.h"

// The signed-in user.
class ZRMyUser : public ComSubclass<ZRUserImpl, IZRUserModify, IEventSrcImpl<IZRUserModifyEvt, IZRUserEvt>>
{
public:
    static constexpr GUID clsid = "{159FEBB3-B76A-4260-A93F-270B1865B1A4}"_guid;

    bool Like() override { return false; }

    bool HasProfile() override { return m_isWhole; }
    void EditNick(std::u16string_view nick) override { m_edit.set_name(Utf8(nick)); }
    void EditGender(uint32_t gender) override;
    void EditAge(uint32_t age) override;
    void EditHeadUrl(std::u16string_view key) override { m_edit.set_avatar(Utf8(key)); }
    void EditDeclarationHeIs(std::u16string_view text) override { m_edit.set_user_tag(Utf8(text)); }
    void EditDeclarationWant(std::u16string_view text) override { m_edit.set_trend(Utf8(text)); }
    void EditDeclarationTogether(std::u16string_view text) override { m_edit.set_dosomething(Utf8(text)); }
    void EditBirthYear(uint32_t year) override { m_edit.set_birthday_year(year); }
    void EditBirthMonth(uint32_t month) override { m_edit.set_birthday_month(month); }
    void EditBirthDay(uint32_t day) override { m_edit.set_birthday_day(day); }
    void EditAddrCountry(std::u16string_view country) override { m_edit.set_country(Utf8(country)); }
    void EditAddrProvince(std::u16string_view province) override { m_edit.set_province(Utf8(province)); }
    void EditAddrCity(std::u16string_view city) override { m_edit.set_city(Utf8(city)); }
    void EditHeight(uint32_t height) override { m_edit.set_height(height); }
    void EditWeight(uint32_t weight) override { m_edit.set_weight(weight); }
    void EditProp25(std::u16string_view text) override { m_edit.set_value_25(Utf8(text)); }
    void EditProp26(std::u16string_view text) override { m_edit.set_value_26(Utf8(text)); }
    void EditProp28(uint64_t value) override
    {
        EditAndShow([=](auto& info) { info.set_mavu_uid(int64_t(value)); });
    }
    void EditBloodType(uint32_t type) override
    {
        EditAndShow([=](auto& info) { info.set_blood_type(type); });
    }
    void EditHometownCountry(std::u16string_view country) override
    {
        EditAndShow([=](auto& info) { info.set_birth_country(Utf8(country)); });
    }
    void EditHometownProvince(std::u16string_view province) override
    {
        EditAndShow([=](auto& info) { info.set_birth_province(Utf8(province)); });
    }
    void EditHometownCity(std::u16string_view city) override
    {
        EditAndShow([=](auto& info) { info.set_birth_city(Utf8(city)); });
    }
    void DeletePhotos(std::span<const std::u16string> keys) override;
    void Commit(OnCommitted onCommitted) override;
    mavu::love::UserInfo GetForm() override;
    void SaveForm(const mavu::love::UserInfo& form, const mavu::love::UserInfo& given,
                  OnCommitted onCommitted) override;
    void DropForm() override { m_unsaved.Clear(); }

    void UploadHead(std::u16string_view path, OnStored onStored) override
    {
        Upload(UploadType::Head, path, std::move(onStored));
    }
    void UploadPic(std::u16string_view path, OnStored onStored) override
    {
        Upload(UploadType::Photo, path, std::move(onStored));
    }

private:
    static std::string Utf8(std::u16string_view text) { return Util::Convert::Utf8FromWS(text); }

    // Some changes are shown at once, without waiting for the server.
    template <class Change>
    void EditAndShow(Change change)
    {
        change(m_edit);
        change(m_profile);
    }

    void FireUserInfoChanged() override { Fire(&IZRUserEvt::OnUserInfoChanged, this); }
    void EndCommit(uint32_t code, const OnCommitted& onCommitted);
    void Apply(mavu::love::UserInfo edit);

    void Upload(UploadType type, std::u16string_view path, OnStored onStored);
    void OnUploaded(UploadType type, const std::string& fileId);

    mavu::love::UserInfo m_edit;    // what is to be sent by the next Commit
    mavu::love::UserInfo m_unsaved; // the changes of the form that the server has not accepted yet
    ZRRequests m_requests;
    std::deque<OnStored> m_uploads; // they end in this order
    ZRUserUploader m_uploader{[this](UploadType type, const std::string& fileId)
                              { OnUploaded(type, fileId); }};
    AsyncTask::ScopedRunnableMethodFactory<ZRMyUser> m_tasks{this};
};
