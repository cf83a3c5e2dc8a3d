#include "ZRMain_old/App/Plugin/Gift/PayWindow/ZRPayWindow.h"

#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/user.pb.h"
#include "ZRMain_old/App/Include/ZRPayment.h"

using namespace mavu::love;

HRESULT ZRPayWindow::Create(IQVElement* owner, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml:Pay.xml|PayWindow", owner)))
        return E_FAIL;
    CreatePage({.functions = {{u"OpenFirstChargeWnd", [this] { OnOpenFirstChargeWnd(); }}},
                .askForKey = [this](auto answer) { GetUinSkey(std::move(answer)); },
                .cookieDomain = u"CookieDomain_Recharge"});
    return S_OK;
}

void ZRPayWindow::Open(std::u16string_view address)
{
    Show();
    m_page.Load(address);
}

void ZRPayWindow::GetUinSkey(ZRSignedInPage::KeyAnswer answer)
{
    GetUinSkeyReq request;
    ZRGift::FillPayAccount(request);
    Util::Log::Write(Util::Log::Information, u"ZRGift", u"GetUinSkey request");
    const auto take = [answer](const ZRReply& reply, const GetUinSkeyResp& key)
    {
        if (reply.Succeeded())
            return answer(key.uin(), Util::Convert::WSFromUtf8(key.skey()));
        answer(0, {});
        if (reply.code != ErrorCode::SignInExpired)
            Util::Log::Write(Util::Log::Failure, u"ZRGift", u"error code = %d", reply.code);
        else if (const auto core = ZRUtil::Core::GetCore())
            core->OnKeyError10015();
    };
    if (!m_requests.Send(Command::GetUinSkey, request, take))
        answer(0, {});
}

void ZRPayWindow::OnOpenFirstChargeWnd()
{
    if (onFirstChargeWanted)
        onFirstChargeWanted();
    m_page.Close();
}
