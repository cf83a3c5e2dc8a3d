#include "ZRMain_old/App/Plugin/Lottery/ZRLotteryPlugin.h"

#include "Platform/Core/Log.h"
#include "Platform/Core/Text.h"
#include "Platform/Gui/Dpi.h"
#include "VUdod/Base/Util/Image.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/user.pb.h"

using namespace mavu::love;

namespace
{
constexpr char16_t tag[] = u"ZRLotteryPlugin";
} // namespace

void ZRLotteryPlugin::OnInit()
{
    RequestLotteryConfig();
    m_toast.Open(this, [this] { return CreatePushWnd(); });
}

void ZRLotteryPlugin::OnUninit()
{
    m_question.Forget();
    m_picture.CancelDownload();
}

// --- The entrance

void ZRLotteryPlugin::RequestLotteryConfig()
{
    if (!m_question.Ask(Command::GetUserDrawlotteryConfig, GetUserDrawlotteryConfigReq(),
                        std::bind_front(&ZRLotteryPlugin::OnRecvReply_LotteryConfig, this)))
        Util::Log::Write(Util::Log::Failure, tag, u"RequestLotteryConfig Send Fail!");
}

void ZRLotteryPlugin::OnRecvReply_LotteryConfig(const ZRReply& reply,
                                                const GetUserDrawlotteryConfigRsp& config)
{
    // An entrance that is there stays.
    if (m_entrance.Get())
        return;
    if (reply.Succeeded() && config.show_lottery())
        return CreateEntryImage(Util::Convert::WSFromUtf8(config.entrance_pic()));
    if (reply.code == ErrorCode::TimeOut)
        Util::Log::Write(Util::Log::Failure, tag, u"Timeout, cmd=%u",
                         Command::GetUserDrawlotteryConfig.number);
    else if (!reply.Succeeded())
        Util::Log::Write(Util::Log::Failure, tag, u"RequestLotteryConfig Recv Error=%d", reply.code);
    Report(false);
}

// The entrance is reported, and thereby shown, when its picture has been downloaded or has failed.
void ZRLotteryPlugin::CreateEntryImage(std::u16string_view url)
{
    const auto build = [this]
    {
        return Util::QV::CreateElementByXtml<IQVImage>(u"platformxtml:Lottery\\Lottery.xml|ShowLotteryImg",
                                                       GetPluginCenter()->GetRegion(ZRRegion::MiddlePanel));
    };
    const auto entrance = m_entrance.Open(this, build);
    if (entrance)
        m_listener.On(entrance, QVEvent::Click, [this] { OnEntryImageClick(); });
    if (!entrance || url.empty() || !m_picture.Download(url))
        Report(true);
}

// If the file is no picture, the layout's own stays.
void ZRLotteryPlugin::OnEntryPicture(const std::u16string& file)
{
    const TexturePtr picture = file.empty() ? nullptr : ZRUtil::Image::LoadTexture(file);
    if (const auto entrance = m_entrance.Get(); entrance && picture)
        entrance->SetImage(picture);
    Report(true);
}

void ZRLotteryPlugin::Report(bool isOpen)
{
    GetPluginCenter()->SetEntranceState(ZRPluginKey::Lottery, isOpen);
}

HRESULT ZRLotteryPlugin::PlaceEntrance()
{
    const auto entrance = m_entrance.Get();
    if (!entrance)
        return E_FAIL;
    entrance->SetMargins(0, GetPluginCenter()->GetEntranceOffset(ZRPluginKey::Lottery), 0, 0);
    entrance->SetHidden(false);
    return S_OK;
}

std::optional<POINT> ZRLotteryPlugin::GetLotteryEntryPos()
{
    const auto entrance = m_entrance.Get();
    if (!entrance || entrance->IsHidden())
        return std::nullopt;
    const RECT place = entrance->GetScreenRect();
    return Util::QV::DPI::UnscalePOINT({place.left, place.top});
}

// --- Window and toast

void ZRLotteryPlugin::OnEntryImageClick()
{
    if (const auto window = m_window.Open(this, [this] { return BuildWindow(); }))
        window->Open();
}

ComPtr<ZRLotteryWnd> ZRLotteryPlugin::BuildWindow()
{
    const auto window = Make<ZRLotteryWnd>();
    window->SetPlugin(this);
    window->Create(GetPluginCenter()->GetMainWnd());
    return window;
}

ComPtr<ZRLotteryPushWnd> ZRLotteryPlugin::CreatePushWnd()
{
    const auto toast = Make<ZRLotteryPushWnd>();
    toast->SetPlugin(this);
    toast->Create(GetPluginCenter()->GetRegion(ZRRegion::MiddlePanel));
    return toast;
}
