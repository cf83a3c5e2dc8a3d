#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Core/Timer.h"
#include "Platform/Gui/IQVRichEdit.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoomNotice.h"

// The notice for those who may publish, edit and clear it.
class ZRRoomNoticeEditableView : public ControlBase<IQVControl>
{
public:
    static constexpr GUID clsid = "{9D3B8722-D1D4-421F-AB10-6C56EFC4D50A}"_guid;

    enum EditingStatus : uint32_t
    {
        Empty = 1,
        Showing,
        Editing,
        Committing,
        CommitSucc,
        CommitFail
    };

    // To be called before Create.
    void SetRoomNotice(IZRRoomNotice* notice) { m_notice = notice; }
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

private:
    void OnDestroy() override;

    void SetEditingStatus(EditingStatus status);
    void ShowNotice();
    void ShowNoticeBeside();

    void OnPublishClick();
    void OnEditTextChange();
    void OnEditKey(QVMessage& message);
    void OnSendClick();
    void OnClearNoticeClick();

    void OnNoticeUpdate();
    void OnSetNoticeCallback(uint32_t code);

    ComPtr<IZRRoomNotice> m_notice;
    ComPtr<IQVRichEdit> m_display;
    ComPtr<IQVRichEdit> m_editBox;
    EditingStatus m_status = Empty;
    int m_publications = 0; // without an answer

    EventSink<IZRRoomNoticeEvt> m_noticeEvents;
    // The timer's id is the status that follows the result of a publication.
    CKZTimerCallbackPtr m_afterResult{[this](uint32_t next) { SetEditingStatus(EditingStatus(next)); }};
};
