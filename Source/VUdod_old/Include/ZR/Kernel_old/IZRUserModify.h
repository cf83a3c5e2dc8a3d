#pragma once

#include "Platform/Com/Event.h"

#include <span>
#include <string>

namespace mavu::love
{
class UserInfo;
}

struct IZRUserModifyEvt final : EventSet<IZRUserModifyEvt>
{
    static constexpr GUID iid = "{961023A7-19EC-427E-BE94-33D92970048C}"_guid;

    // uid, error code (0: success). Every Commit ends with it.
    Event<uint64_t, uint32_t> OnCommit{"OnCommit (userId, errorCode)"};
    // The picture's key, empty after a failure.
    Event<std::u16string_view, bool> OnUploadHead{"OnUploadHead (fileId, bSucc)"};
    Event<std::u16string_view, bool> OnUploadPic{"OnUploadPic (fileId, bSucc)"};
};

// The signed-in user's own profile: only this user's IZRUser answers it, as an event source of
// IZRUserModifyEvt.
//
// Edits are collected, sent together by Commit, and shown by the user when the server has accepted them; age,
// blood type and home town show at once.
struct IZRUserModify : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{6B927677-F266-49F5-8BAD-AFBF07D8CE9B}"_guid;

    // Whether there is a whole profile to be edited: the server has given one.
    virtual bool HasProfile() = 0;

    virtual void EditNick(std::u16string_view nick) = 0;
    virtual void EditGender(uint32_t gender) = 0;
    // A birthday on 1 January that gives this age. An impossible age changes nothing.
    virtual void EditAge(uint32_t age) = 0;
    virtual void EditHeadUrl(std::u16string_view key) = 0;
    virtual void EditDeclarationHeIs(std::u16string_view text) = 0;
    virtual void EditDeclarationWant(std::u16string_view text) = 0;
    virtual void EditDeclarationTogether(std::u16string_view text) = 0;
    virtual void EditBirthYear(uint32_t year) = 0;
    virtual void EditBirthMonth(uint32_t month) = 0;
    virtual void EditBirthDay(uint32_t day) = 0;
    virtual void EditAddrCountry(std::u16string_view country) = 0;
    virtual void EditAddrProvince(std::u16string_view province) = 0;
    virtual void EditAddrCity(std::u16string_view city) = 0;
    virtual void EditHeight(uint32_t height) = 0;
    virtual void EditWeight(uint32_t weight) = 0;
    virtual void EditBloodType(uint32_t type) = 0;
    virtual void EditHometownCountry(std::u16string_view country) = 0;
    virtual void EditHometownProvince(std::u16string_view province) = 0;
    virtual void EditHometownCity(std::u16string_view city) = 0;
    virtual void EditProp25(std::u16string_view text) = 0;
    virtual void EditProp26(std::u16string_view text) = 0;
    virtual void EditProp28(uint64_t value) = 0;
    virtual void DeletePhotos(std::span<const std::u16string> keys) = 0;

    // The events do not say whose call has ended: a caller who must know gives a handler, which runs once.
    using OnCommitted = std::function<void(uint32_t errorCode)>;
    using OnStored = std::function<void(std::u16string_view key)>;

    // Every Commit ends its edits, even if the server refuses them or they cannot be sent: an edit that was
    // reported as failed is never sent along with a later one.
    virtual void Commit(OnCommitted onCommitted = {}) = 0;

    // The profile, with the changes on top that SaveForm was given and the server has not stored yet. So
    // nobody has to type them again, not even in another room. DropForm gives them up.
    virtual mavu::love::UserInfo GetForm() = 0;
    // Sends only the fields in which `form` differs from `given`, which is the form as GetForm gave it. The
    // user may have changed the other fields on the phone since.
    virtual void SaveForm(const mavu::love::UserInfo& form, const mavu::love::UserInfo& given,
                          OnCommitted onCommitted) = 0;
    virtual void DropForm() = 0;

    // Uploads a picture file, and then adds the picture to this object; the profile on the server does not
    // change. Uploads run one after the other, and each ends with its event.
    virtual void UploadHead(std::u16string_view path, OnStored onStored = {}) = 0;
    virtual void UploadPic(std::u16string_view path, OnStored onStored = {}) = 0;
};
