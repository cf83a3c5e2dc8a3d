#pragma once

#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/IQVLabel.h"
#include "VUdod/Base/Ctrls/ControlBase.h"

// A count to choose, and what it means.
class ZRGiftCountItem : public ComExtension<ZRGiftCountItem, ControlBase<IQVButton>>
{
public:
    static constexpr GUID clsid = "{25DDE20A-EDBD-4BC6-BB86-1F8BDCC64126}"_guid;
    static constexpr GUID iid = "{9A30DFD6-FFFA-40CC-9A45-EAAA9494D536}"_guid;

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

    // Call this after Create has succeeded.
    void SetContent(std::u16string_view count, std::u16string_view meaning);

protected:
    void OnMessage(IQVElement* source, QVMessage& message) override;

private:
    void UpdateTextColor();

    ComPtr<IQVLabel> m_count;
    ComPtr<IQVLabel> m_meaning;
};
