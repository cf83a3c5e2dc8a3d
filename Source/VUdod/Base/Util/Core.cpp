/*
 * Gives short ways to the services of the room. Most functions start at GetCore and walk from one
 * manager to the next, checking each link, so that a missing one yields null, or 0 for a number,
 * instead of a crash. Nothing is kept between calls: each one looks the services up again, and
 * callers must test what they get.
 */
#include "VUdod/Base/Util/Core.h"

#include "Platform/Core/PlatformCore.h"

namespace ZRUtil::Core
{
ComPtr<IZRCore> GetCore() { return Util::Core::GetService<IZRCore>(); }

uint64_t GetSelfUid()
{
    const auto core = GetCore();
    return core ? core->GetSelfUid() : 0;
}

// Without a core, GetSelfUid gives 0, so no other uid counts as one's own then.
bool IsSelf(uint64_t uid) { return uid == GetSelfUid(); }

uint64_t GetSelfUin()
{
    const auto core = GetCore();
    return core ? core->GetSelfUin() : 0;
}

uint32_t GetFromId()
{
    const auto core = GetCore();
    return core ? core->GetFromId() : 0;
}

ComPtr<IZRKeyMgr> GetKeyMgr()
{
    const auto core = GetCore();
    return core ? core->GetKeyMgr() : nullptr;
}

ComPtr<IZRConversation> GetConversation(uint64_t id, uint32_t type)
{
    const auto core = GetCore();
    // There are two links to check here, the core and its conversation manager.
    const auto conversations = core ? core->GetConversationMgr() : nullptr;
    return conversations ? conversations->GetConversation(id, type) : nullptr;
}

ComPtr<IZRAVMgr> GetAVMgr()
{
    const auto core = GetCore();
    return core ? core->GetAVMgr() : nullptr;
}

// The store is a service of its own, so this works without the core.
ComPtr<IZRKeyValueDomain> OpenStore(std::u16string_view domain)
{
    const auto store = Util::Core::GetService<IZRKeyValueDB>();
    return store ? store->OpenDomain(domain) : nullptr;
}

// Asking changes the answer: the first call for a key writes 1, and later ones find it. Without a
// store nothing can be noted, so the answer is true each time.
bool IsFirstTime(std::u16string_view domain, std::string_view key)
{
    const auto values = OpenStore(domain);
    if (!values)
        return true;
    const bool isFirst = values->GetInt(key) == 0;
    if (isFirst)
        values->SetInt(key, 1);
    return isFirst;
}
} // namespace ZRUtil::Core

namespace ZRUtil::AV
{
// The session comes straight from the manager, without going through GetRoomAV.
ComPtr<ZRRoomAVSession> GetRoomAVSession(uint64_t roomId)
{
    const auto manager = Core::GetAVMgr();
    return manager ? manager->GetRoomSession(roomId) : nullptr;
}

// The functions below build on this one, so they give null when the core, the AV manager or the
// room is missing.
ComPtr<IZRRoomAV> GetRoomAV(uint64_t roomId)
{
    const auto manager = Core::GetAVMgr();
    return manager ? manager->GetRoomAV(roomId) : nullptr;
}

ComPtr<IAudioLogic> GetUserAudioLogic(uint64_t roomId, uint64_t uid)
{
    const auto room = GetRoomAV(roomId);
    return room ? room->GetUserAudio(uid) : nullptr;
}

ComPtr<IZRCamera> GetUserCamera(uint64_t roomId, uint64_t uid)
{
    const auto room = GetRoomAV(roomId);
    return room ? room->GetUserCamera(uid) : nullptr;
}

// The player and the microphone belong to the room as a whole, so neither takes a uid.
ComPtr<IAudioPlayerLogic> GetAudioPlayerLogic(uint64_t roomId)
{
    const auto room = GetRoomAV(roomId);
    return room ? room->GetAudioPlayer() : nullptr;
}

ComPtr<IMicAudioLogic> GetMicAudioLogic(uint64_t roomId)
{
    const auto room = GetRoomAV(roomId);
    return room ? room->GetMicAudio() : nullptr;
}
} // namespace ZRUtil::AV
