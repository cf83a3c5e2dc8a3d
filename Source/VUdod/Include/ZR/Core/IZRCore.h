#pragma once

#include "Platform/Com/Unknown.h"

#include <string>

struct IZRAVMgr;
struct IZRConversationMgr;
struct IZRCSChannel;
struct IZRKeyMgr;

// The exit lock, owned by the host and shared by all modules: the process may end while the count is 0 or
// below.
class XShell
{
public:
    void LockExit();
    void UnlockExit();

    int32_t m_nCount = 0;
};

// Credentials of the signed-in user for paid requests, which are never logged.
struct ZRPayAccount
{
    std::u16string appId; // in decimal
    std::u16string openId;
    std::u16string openKey;
};

// The same for uploads to the picture service.
struct ZRImageCredentials
{
    std::string appId;
    std::string userSignature;
    std::string third;
};

// What belongs to the signed-in client rather than to one room. Managers may be missing.
struct IZRCore : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{E5D89B51-0F28-4D6D-82FF-712B04504DFA}"_guid;

    virtual uint64_t GetSelfUid() = 0;
    virtual ComPtr<IZRCSChannel> GetCSChannel() = 0;
    virtual ComPtr<IZRAVMgr> GetAVMgr() = 0;
    virtual ComPtr<IZRConversationMgr> GetConversationMgr() = 0;
    virtual ComPtr<IZRKeyMgr> GetKeyMgr() = 0;
    // The channel from which the client was started.
    virtual uint32_t GetFromId() = 0;
    virtual uint64_t GetSelfUin() = 0;
    virtual XShell* GetXShell() = 0;
    virtual ZRPayAccount GetPayAccount() = 0;
    virtual ZRImageCredentials GetImageCredentials() = 0;
    // Call this when a reply says that the sign-in key is no longer good.
    virtual void OnKeyError10015() = 0;
};
