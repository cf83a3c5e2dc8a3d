#include "ZRMain_old/App/Ctrl/MessageBox/Prompts.h"

#include "Platform/Core/PlatformCore.h"
#include "Platform/Core/StringTable.h"
#include "VUdod_old/Protocol/Commands.h"
#include "ZRMain_old/App/Ctrl/MessageBox/ZRMessageBox.h"

#include <set>

int32_t ZRUtil::ShowMessageBox(IQVWin* parent, std::u16string_view text, std::u16string_view firstButton,
                               std::u16string_view secondButton, std::u16string_view title)
{
    const auto boxes = Util::Core::GetService<IZRMessageBoxService>();
    if (!boxes)
        return MessageBoxResult::None;
    const auto box = Make<ZRMessageBox>();
    box->SetTitle(title.empty() ? KZLoadString(u"Prompt") : std::u16string(title));
    box->SetText(text);
    box->SetButtonText(firstButton, secondButton);
    return boxes->Show(parent, box);
}

bool ZRUtil::Confirm(IQVWin* parent, std::u16string_view text)
{
    return ShowMessageBox(parent, text, KZLoadString(u"OK"), KZLoadString(u"CANCEL")) ==
           MessageBoxResult::FirstButton;
}

void ZRUtil::ShowPrompt(IQVWin* parent, std::u16string_view textKey)
{
    static std::set<std::u16string> open;
    const auto [shown, isNew] = open.emplace(textKey);
    if (!isNew)
        return;
    ShowMessageBox(parent, KZLoadString(textKey), KZLoadString(u"OK"));
    open.erase(shown);
}

bool ZRUtil::ShowAuthErrorPrompt(uint32_t errorCode, IQVWin* parent)
{
    constexpr std::pair<uint32_t, std::u16string_view> texts[] = {{ErrorCode::AuthTooLow, u"AuthTooLow"},
                                                                  {ErrorCode::NoAuth, u"NoAuth"},
                                                                  {ErrorCode::VipNoAdmAuth, u"VipNoAdmAuth"}};
    for (const auto& [code, text] : texts)
        if (code == errorCode)
            return ShowPrompt(parent, text), true;
    return false;
}
