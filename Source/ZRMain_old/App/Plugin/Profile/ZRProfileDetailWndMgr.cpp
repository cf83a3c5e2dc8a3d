#include "ZRMain_old/App/Plugin/Profile/ZRProfileDetailWndMgr.h"

#include "Platform/Core/Files.h"
#include "Platform/Core/Log.h"
#include "Platform/Core/StringTable.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserModify.h"
#include "VUdod_old/Protocol/Commands.h"
#include "ZRMain_old/App/Ctrl/MessageBox/Prompts.h"
#include "ZRMain_old/App/Plugin/Profile/Card/ZRProfileDetailWnd.h"
#include "ZRMain_old/App/ZRAppUtil.h"

namespace
{
ComPtr<IZRUserModify> GetOwnProfile() { return Query<IZRUserModify>(ZRUtil::Kernel::GetSelfUser()); }

void Trace(std::u16string_view step)
{
    Util::Log::Write(Util::Log::Information, u"ZRProfileTest", u"%s", step);
}
} // namespace

ZRProfileDetailWndMgr::ZRProfileDetailWndMgr() = default;
ZRProfileDetailWndMgr::~ZRProfileDetailWndMgr() = default;

void ZRProfileDetailWndMgr::Show(uint64_t uid, bool edit)
{
    Trace(u"ZRProfileDetailWndMgr::Show begin");
    const auto card = m_wnds.Open(
        m_plugin.Lock(), [&] { return BuildCard(uid); }, uid);
    if (!card)
        return;
    Trace(u"ZRProfileDetailWndMgr Finish Create");
    card->Init(edit);
    card->Centre();
    card->Show();
    card->Raise();
    Trace(u"ZRProfileDetailWndMgr::Show end");
}

ComPtr<ZRProfileDetailWnd> ZRProfileDetailWndMgr::BuildCard(uint64_t uid)
{
    const auto plugin = m_plugin.Lock();
    const auto card = Make<ZRProfileDetailWnd>();
    card->SetOwners(plugin, this);
    card->SetUser(ZRUtil::Kernel::GetUser(uid));
    return SUCCEEDED(card->Create(ZRAppUtil::GetMainWnd(plugin))) ? card : nullptr;
}

void ZRProfileDetailWndMgr::Save(const mavu::love::UserInfo& form, const mavu::love::UserInfo& given)
{
    if (const auto profile = GetOwnProfile())
        profile->SaveForm(form, given, MakeResultHandler());
}

void ZRProfileDetailWndMgr::Upload(ZRPictureKind kind, const std::u16string& file)
{
    const auto profile = GetOwnProfile();
    if (!profile)
        return;
    const auto onStored = [kind, file, onResult = MakeResultHandler()](std::u16string_view key)
    {
        FS::DeleteFile(file);
        const auto profile = GetOwnProfile();
        if (key.empty() || !profile)
            return onResult(ErrorCode::NoResult);
        // The server adds an uploaded photo to the album by itself, but a new head must also be set in the
        // profile.
        if (kind != ZRPictureKind::Head)
            return;
        profile->EditHeadUrl(key);
        profile->Commit(onResult);
    };
    kind == ZRPictureKind::Head ? profile->UploadHead(file, onStored) : profile->UploadPic(file, onStored);
}

std::function<void(uint32_t)> ZRProfileDetailWndMgr::MakeResultHandler()
{
    return [weak = WeakPtr<IZRProfileDetailWndMgr>(this)](uint32_t code)
    {
        if (const auto self = weak.Lock(); self && code)
            static_cast<ZRProfileDetailWndMgr&>(*self).TellFailure(code);
    };
}

void ZRProfileDetailWndMgr::TellFailure(uint32_t code)
{
    const auto key = code == ErrorCode::NameAlreadyExists ? u"ErrorNameAlreadyExist" : u"SaveFail";
    if (const auto card = m_wnds.Get(ZRUtil::Core::GetSelfUid()))
        card->ShowEditTip(KZLoadString(key));
    else if (const auto room = ZRAppUtil::GetMainWnd(m_plugin.Lock()))
        ZRUtil::ShowPrompt(room, key);
}
