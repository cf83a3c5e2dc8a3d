#include "Host/HostClient.h"

#include "Host/Services/HostChat.h"
#include "Host/Services/HostGuideState.h"
#include "Host/Services/HostKeys.h"
#include "Host/Services/HostMessage.h"
#include "Host/Services/HostPhotoViewer.h"
#include "Host/Services/HostReports.h"
#include "Host/Services/HostShell.h"
#include "Host/Services/HostStore.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Windows/System.h"
#include "VUdod/Include/ZR/Core/HostEvents.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoomMgr.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRTruthActGameMgr.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserMgr.h"
#include "ZRMain_old/App/Include/IZRChargeActivityMgr.h"
#include "ZRMain_old/App/Include/IZRCharmWealthRankingMgr.h"
#include "ZRMain_old/App/Include/IZREmotionFaceMgr.h"
#include "ZRMain_old/App/Include/IZRFirstChargeMgr.h"
#include "ZRMain_old/App/Include/IZRGift.h"
#include "ZRMain_old/App/Include/IZRPayWindowMgr.h"
#include "ZRMain_old/App/Include/IZRUinGetter.h"

namespace
{
struct ModuleService
{
    GUID service;
    GUID moduleClass;
};
constexpr ModuleService moduleServices[] = {
    {IZRUserMgr::iid, "{20C2F73E-BB06-4DEF-BC6C-524715D235E1}"_guid},
    {IZRRoomMgr::iid, "{1DBEBF8D-23A5-4BA7-8282-A0752012A916}"_guid},
    {IZRGift::iid, "{BA2581F1-4A49-4AB8-A52D-76428F1C556D}"_guid},
    {IZRUinGetter::iid, "{7DFCA13D-B6DC-4284-878B-C39B9A23ABF8}"_guid},
    {IZRPayWindowMgr::iid, "{C6915670-6566-4C04-9AFF-7DA8CC9B1FD8}"_guid},
    {IZRFirstChargeMgr::iid, "{3F4FBF5E-902A-44A9-A290-DE65BF704968}"_guid},
    {IZRChargeActivityMgr::iid, "{CCED51D6-D9D8-497D-8E86-AF8B64A44EFD}"_guid},
    {IZRTruthActGameMgr::iid, "{7E1E2B97-220F-4FD5-8C46-9CF08C0765AD}"_guid},
    {IZRCharmWealthRankingMgr::iid, "{E19F7FBE-9CCF-4B39-A009-5F16F55EC285}"_guid},
    {IZREmotionFaceMgr::iid, "{D76287F6-FAAE-483A-9B9C-95D6493CF559}"_guid},
    // CWJSysFaceDraw, which has no separate interface that could be named here
    {"{52B8D92D-6129-41B8-801B-303AD4BDD093}"_guid, "{A5A77E61-D0D8-4E1E-8B4D-1C8D442802C3}"_guid},
};

template <class Interface, class Class>
ComPtr<IUnknown> MakeObject()
{
    return ComPtr<Interface>(Make<Class>());
}
} // namespace

HostClient::HostClient(HostSettings given, ClassObjectSource module, IRoomServer& server)
    : settings(std::move(given)),
      loop(*Util::Misc::GetMainThreadLoop()),
      platform(Make<KZCore>()),
      channel(Make<HostChannel>(server, settings.uid, settings.channelTimeOut)),
      audio(Make<HostAudio>(settings)),
      follows(Make<HostFollows>()),
      messageBoxes(Make<HostMessageBoxes>()),
      core(Make<HostCore>(settings, channel, audio, Make<HostChat>(channel), Make<HostKeys>(settings)))
{
    SetHostVersion(settings.version);
    KZSetString(u"AppName", u"platform", settings.displayName);
    const auto store = Make<HostStore>();
    AddService<IZRCore>(core);
    AddService<IZRShellService>(Make<HostShell>(settings));
    AddService<IZRDataReport>(Make<HostReports>());
    AddService<IZRKeyValueDB>(store);
    AddService<IZRMessageBoxService>(messageBoxes);
    AddService<IZRSubscribe>(follows);
    AddService<IZRNewbieGuideState>(Make<HostGuideState>(store, settings));
    AddService<IZRPhotoViewer>(Make<HostPhotoViewer>());

    platform->AddClass(IKZData::iid, MakeObject<IKZData, IKZData>);
    platform->AddClass(IZRMessage::iid, MakeObject<IZRMessage, HostMessage>);
    platform->AddClass(IZRTextElement::iid, MakeObject<IZRTextElement, HostTextElement>);
    platform->AddClass(IZRFaceElement::iid, MakeObject<IZRFaceElement, HostFaceElement>);
    platform->AddClass(IZRCustomElement::iid, MakeObject<IZRCustomElement, HostCustomElement>);

    if (!module)
        return;
    platform->AddClassObjects(module);
    for (const auto& [service, moduleClass] : moduleServices)
        platform->AddServiceClass(service, moduleClass);
}

void HostClient::AnnounceExit()
{
    if (!std::exchange(m_exits, true))
        Util::Core::FireExtensions(&IProcessExitEvt::OnExit);
}

template <class Interface>
void HostClient::AddService(const ComPtr<Interface>& service)
{
    platform->AddService(Interface::iid, service);
}

void HostClient::WaitForExit()
{
    AnnounceExit();
    loop.RunUntil([this] { return core->GetXShell()->m_nCount <= 0; });
}

HostClient::~HostClient()
{
    WaitForExit();
    loop.DropTasks();
    platform->Shutdown();
    // The objects that ended just now may have posted new tasks.
    loop.DropTasks();
}
