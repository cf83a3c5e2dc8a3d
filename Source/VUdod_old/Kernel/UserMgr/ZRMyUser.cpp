#include "VUdod_old/Kernel/UserMgr/ZRMyUser.h"

#include "Platform/Core/Clock.h"
#include "VUdod_old/Kernel/UserMgr/ProfileFields.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/Messages.h"
#include "VUdod_old/Protocol/user.pb.h"

#include <algorithm>

using mavu::love::UserInfo;

void ZRMyUser::EditGender(uint32_t gender)
{
    if (mavu::love::GENDER_IsValid(int(gender)))
        m_edit.set_gender(mavu::love::GENDER(gender));
}

void ZRMyUser::EditAge(uint32_t age)
{
    const uint32_t year = uint32_t(Clock::Today().year);
    if (age == 0 || age >= year)
        return;
    EditAndShow(
        [=](UserInfo& info)
        {
            info.set_birthday_year(year - age);
            info.set_birthday_month(1);
            info.set_birthday_day(1);
        });
}

void ZRMyUser::DeletePhotos(std::span<const std::u16string> keys)
{
    for (const std::u16string& key : keys)
        m_edit.add_photos(Utf8(key));
    if (!keys.empty())
        m_edit.set_photo_mark(0);
}

void ZRMyUser::Commit(OnCommitted onCommitted)
{
    mavu::love::EditUserInfoReq request;
    UserInfo& edit = *request.mutable_user_info();
    edit.Swap(&m_edit);
    edit.set_seq(0);
    edit.set_uid(GetUid());
    DropUnknownFields(edit);
    const auto onReply = [this, edit, onCommitted](const ZRReply& reply)
    {
        const ComPtr<ZRMyUser> held = this;
        // Fetches the profile anew when it may differ from the server's: some edits show before the server
        // refuses them, an edit without an answer may have been stored, and a later one may have been
        // answered first.
        reply.Succeeded() && !m_news.IsOvertaken(reply) ? Apply(edit) : FetchAnew();
        EndCommit(reply.code, onCommitted);
    };
    if (m_requests.Send(Command::EditUserInfo, request, onReply))
        return;
    // A part of the edit may be shown already.
    FetchAnew();
    m_tasks.Post(0, &ZRMyUser::EndCommit, ErrorCode::NoResult, onCommitted);
}

UserInfo ZRMyUser::GetForm()
{
    UserInfo form = m_profile;
    form.MergeFrom(m_unsaved);
    return form;
}

void ZRMyUser::SaveForm(const UserInfo& form, const UserInfo& given, OnCommitted onCommitted)
{
    ProfileFields::TakeChanges(m_unsaved, form, given);
    m_edit.MergeFrom(m_unsaved);
    Commit(
        [this, sent = m_unsaved.SerializePartialAsString(), onCommitted](uint32_t code)
        {
            // A form that was saved later may still be on its way or refused, and stays unsaved.
            if (!code && m_unsaved.SerializePartialAsString() == sent)
                m_unsaved.Clear();
            onCommitted(code);
        });
}

void ZRMyUser::EndCommit(uint32_t code, const OnCommitted& onCommitted)
{
    Fire(&IZRUserModifyEvt::OnCommit, GetUid(), code);
    if (onCommitted)
        onCommitted(code);
}

// The photos of an edit are those to be deleted, each once.
void ZRMyUser::Apply(UserInfo edit)
{
    if (edit.has_photo_mark())
    {
        auto left = m_profile.photos();
        for (const std::string& deleted : edit.photos())
            if (const auto found = std::find(left.begin(), left.end(), deleted); found != left.end())
                left.erase(found);
        *edit.mutable_photos() = std::move(left);
    }
    m_news.Renew();
    PutData(edit);
}

void ZRMyUser::Upload(UploadType type, std::u16string_view path, OnStored onStored)
{
    m_uploads.push_back(std::move(onStored));
    m_uploader.Upload(type, path);
}

void ZRMyUser::OnUploaded(UploadType type, const std::string& fileId)
{
    const ComPtr<ZRMyUser> held = this;
    const OnStored onStored = std::move(m_uploads.front());
    m_uploads.pop_front();
    const bool isStored = !fileId.empty();
    if (isStored && type == UploadType::Head)
        m_profile.set_avatar(fileId);
    // The whole profile may have come meanwhile, with the new photo in it.
    else if (isStored && !std::ranges::count(m_profile.photos(), fileId))
    {
        auto& photos = *m_profile.mutable_photos();
        photos.Add(std::string(fileId));
        std::rotate(photos.begin(), photos.end() - 1, photos.end());
    }
    if (isStored)
    {
        m_news.Renew();
        FireUserInfoChanged();
    }
    Fire(type == UploadType::Head ? &IZRUserModifyEvt::OnUploadHead : &IZRUserModifyEvt::OnUploadPic,
         Wide(fileId), isStored);
    if (onStored)
        onStored(Wide(fileId));
}
