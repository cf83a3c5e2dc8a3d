#pragma once

#include "ZRMain_old/App/Ctrl/ZRWindowHolder.h"
#include "ZRMain_old/App/Plugin/Profile/IZRProfileDetailWndMgr.h"

class ZRProfileDetailWnd;

class ZRProfileDetailWndMgr : public ComClass<IWeakableComObjImpl<IZRProfileDetailWndMgr>>
{
public:
    static constexpr GUID clsid = "{B263439D-AA93-4384-9938-1EC871BC5F9D}"_guid;

    ZRProfileDetailWndMgr();
    ~ZRProfileDetailWndMgr() override;

    void SetPlugin(IZRPlugin* plugin) { m_plugin = plugin; }

    void Show(uint64_t uid, bool edit) override;
    void Save(const mavu::love::UserInfo& form, const mavu::love::UserInfo& given) override;
    void Upload(ZRPictureKind kind, const std::u16string& file) override;

private:
    ComPtr<ZRProfileDetailWnd> BuildCard(uint64_t uid);
    // A handler for requests of the own user, which may end after this object is gone.
    std::function<void(uint32_t code)> MakeResultHandler();
    void TellFailure(uint32_t code);

    WeakPtr<IZRPlugin> m_plugin;
    ZRWindowHolder<ZRProfileDetailWnd, uint64_t> m_wnds;
};
