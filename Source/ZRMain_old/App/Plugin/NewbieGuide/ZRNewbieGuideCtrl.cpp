#include "ZRMain_old/App/Plugin/NewbieGuide/ZRNewbieGuideCtrl.h"

#include "Platform/Core/Format.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Gui/IQVImage.h"
#include "Platform/Gui/IQVText.h"
#include "Platform/Gui/IQVWin.h"
#include "Platform/Gui/Keys.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod/Base/Util/Report.h"
#include "ZRMain_old/App/Include/IZRFirstChargeGiftPlugin.h"
#include "ZRMain_old/App/ZRAppUtil.h"

namespace
{
constexpr uint32_t pictureCount = 5;

void ReportPicture(IZRPlugin* plugin)
{
    const auto room = ZRAppUtil::GetRoom(plugin);
    ZRUtil::Report::ReportInRoom(u"click", u"newbieguide_completed", room,
                                 ZRUtil::Kernel::GetUserRoomRole(ZRUtil::Core::GetSelfUid(), room));
}
} // namespace

HRESULT ZRNewbieGuideCtrl::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml:NewbieGuide.xml|NewbieGuideCtrl", parent)))
        return E_FAIL;
    On(Find(u"NextClick"), QVEvent::Click, [this] { ShowNextPicture(); });
    On(Find(u"CloseClick"), QVEvent::Click, [this] { HideGuide(); });
    // The keys are heard at the window, since a click on the picture takes the focus away.
    OnMessageOf(GetOwnerWin(), QVMsg::KeyDown,
                [this](QVMessage& message)
                {
                    if (message.key == QVKey::Escape)
                        HideGuide();
                });
    return S_OK;
}

void ZRNewbieGuideCtrl::ShowGuide()
{
    m_picture = 0;
    ShowNextPicture();
}

void ZRNewbieGuideCtrl::ShowNextPicture()
{
    if (++m_picture > pictureCount)
        return HideGuide();
    const auto frame = GetParent();
    const auto picture = Find<IQVImage>(u"guidePic");
    if (!frame || !picture)
        return;
    picture->SetPicture(Format(u"platformres:NewbieGuide\\%d.png", m_picture));
    ShowWords();
    frame->SetHidden(false);
    // Otherwise the keys would still go to what the guide covers.
    if (const auto next = Find(u"NextClick"))
        next->SetFocus();
    ReportPicture(m_plugin.Lock());
}

void ZRNewbieGuideCtrl::ShowWords()
{
    const std::pair<std::u16string_view, std::u16string> words[] = {
        {u"guideTitle", KZLoadString(Format(u"NewbieGuide_Title%u", m_picture))},
        {u"guideText", KZLoadString(Format(u"NewbieGuide_Text%u", m_picture))},
        {u"guideStep", Format(u"%u / %u", m_picture, pictureCount)},
        {u"NextClick", KZLoadString(m_picture < pictureCount ? u"NewbieGuide_Next" : u"NewbieGuide_Done")}};
    for (const auto& [name, word] : words)
        if (const auto label = Find<IQVText>(name))
            label->SetText(word);
}

void ZRNewbieGuideCtrl::HideGuide()
{
    const auto frame = GetParent();
    if (!frame || frame->IsHidden())
        return;
    frame->SetHidden(true);
    if (const auto offer =
            ZRAppUtil::GetPlugin<IZRFirstChargeGiftPlugin>(m_plugin.Lock(), ZRPluginKey::FirstChargeGift))
        offer->ResumeAfterNewbieGuide();
}
