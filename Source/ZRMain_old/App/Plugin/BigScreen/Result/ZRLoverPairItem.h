#pragma once

#include "Platform/Gui/IQVLabel.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "ZRMain_old/App/Ctrl/ZRHeadCtrlHelper.h"

// A line in the list of couples: both heads and both names, which stay current.
class ZRLoverPairItem : public ControlBase<IQVControl>
{
public:
    static constexpr GUID clsid = "{F06B3C28-7E15-49AD-92D4-5C8B0A17E6F3}"_guid;

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    void SetLovers(IZRUser* man, IZRUser* woman);

protected:
    void OnDestroy() override;

private:
    class Lover
    {
    public:
        Lover(IQVImage* head, IQVLabel* name);
        void SetUser(IZRUser* user);

    private:
        void ShowName(IZRUser* user);

        const ComPtr<IQVLabel> m_name;
        ZRHeadCtrlHelper m_head;
        EventSink<IZRUserEvt> m_userEvents;
    };

    std::optional<Lover> m_man;
    std::optional<Lover> m_woman;
};
