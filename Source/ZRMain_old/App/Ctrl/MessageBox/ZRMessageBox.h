#pragma once

#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/IQVWin.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "VUdod/Include/ZR/Core/IZRMessageBoxService.h"

// The one kind of message box: a title, something to read, and up to two buttons. The host's service shows
// it; most callers need only ZRUtil::ShowMessageBox.
class ZRMessageBox : public ComSubclass<ControlBase<IQVStandardWin>, IZRMessageBox, ISimpleMessagaeBoxBuilder>
{
public:
    static constexpr GUID clsid = "{4BA9E90F-DA9F-446E-B0BA-FBD3C992344C}"_guid;

    ZRMessageBox();

    void SetTitle(std::u16string_view title) override;
    void SetText(std::u16string_view text) override;
    HRESULT AddLink(std::u16string_view kind, IKZData* item) override;
    void SetContentElement(IQVElement* element) override;
    void SetSize(int32_t width, int32_t height) override;
    void SetButtonText(std::u16string_view first, std::u16string_view second) override;
    void SetStyle(int32_t style) override;
    // Null without its layout.
    ComPtr<IQVStandardWin> Build() override;

    void ShowNoShowAgain(bool show) override;
    bool GetNoShowAgain() override { return m_noShowAgain && m_noShowAgain->IsChecked(); }
    int32_t GetResult() override { return m_result; }

private:
    void EndOn(std::u16string_view element, uint32_t event, int32_t result);

    // Kept for GetNoShowAgain, which is also called when the window has gone.
    ComPtr<IQVCheckBox> m_noShowAgain;
    int32_t m_result = MessageBoxResult::None;
};
