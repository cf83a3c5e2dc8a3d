#include "ZRMain_old/App/Plugin/TruthActGame/TruthGameHelpers.h"

#include "Platform/Core/Format.h"
#include "Platform/Gui/IQVImage.h"
#include "Platform/Gui/IQVText.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRTruthActGameMgr.h"
#include "ZRMain_old/App/Ctrl/ZRHeadCtrlHelper.h"

void TruthActGame::SetTextOf(IQVElement* control, std::u16string_view name, std::u16string_view text)
{
    if (const auto label = control->FindByName<IQVText>(name))
        label->SetText(text);
}

void TruthActGame::SetShown(IQVElement* control, std::u16string_view name, bool isShown)
{
    if (const auto element = control->FindByName(name))
        element->SetHidden(!isShown);
}

void TruthActGame::ShowAnswerUser(IQVElement* control, ZRHeadCtrlHelperBase& head, uint64_t uid,
                                  int32_t seatId)
{
    constexpr int32_t headSize = 42;
    const auto game = Util::Core::GetService<IZRTruthActGameMgr>();
    if (!game)
        return;
    const ZRTruthUserInfo guest = game->GetUserBaseInfo(uid);
    SetTextOf(control, u"AnswerName", guest.nick);
    head.SetRingedHead(guest.gender, guest.headUrl, headSize);
    if (const auto badge = control->FindByName<IQVImage>(u"rank"))
        badge->SetPicture(seatId ? Format(u"platformres:truthActGame\\%ld.png", seatId) : u"");
}
