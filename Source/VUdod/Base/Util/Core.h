#pragma once

#include "VUdod/Include/ZR/Core/IZRAVMgr.h"
#include "VUdod/Include/ZR/Core/IZRConversationMgr.h"
#include "VUdod/Include/ZR/Core/IZRCore.h"
#include "VUdod/Include/ZR/Core/IZRKeyMgr.h"
#include "VUdod/Include/ZR/Core/IZRKeyValueDB.h"

// What belongs to the signed-in client, asked anew at every call; null, 0 or "" where it is missing.
namespace ZRUtil::Core
{
ComPtr<IZRCore> GetCore();
uint64_t GetSelfUid();
bool IsSelf(uint64_t uid);
uint64_t GetSelfUin();
uint32_t GetFromId();
ComPtr<IZRKeyMgr> GetKeyMgr();
ComPtr<IZRConversation> GetConversation(uint64_t id, uint32_t type);
ComPtr<IZRAVMgr> GetAVMgr();
// A group of stored values, which outlast the process.
ComPtr<IZRKeyValueDomain> OpenStore(std::u16string_view domain);
// True once for each user of the computer, and always where nothing can be stored.
bool IsFirstTime(std::u16string_view domain, std::string_view key);
} // namespace ZRUtil::Core

namespace ZRUtil::AV
{
ComPtr<ZRRoomAVSession> GetRoomAVSession(uint64_t roomId);
ComPtr<IZRRoomAV> GetRoomAV(uint64_t roomId);
ComPtr<IAudioLogic> GetUserAudioLogic(uint64_t roomId, uint64_t uid);
ComPtr<IZRCamera> GetUserCamera(uint64_t roomId, uint64_t uid);
ComPtr<IAudioPlayerLogic> GetAudioPlayerLogic(uint64_t roomId);
ComPtr<IMicAudioLogic> GetMicAudioLogic(uint64_t roomId);
} // namespace ZRUtil::AV
