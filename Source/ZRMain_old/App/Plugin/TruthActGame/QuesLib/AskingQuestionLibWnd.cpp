#include "ZRMain_old/App/Plugin/TruthActGame/QuesLib/AskingQuestionLibWnd.h"

#include "Platform/Gui/Dpi.h"
#include "Platform/Gui/Keys.h"
#include "ZRMain_old/App/Plugin/TruthActGame/QuesLib/ZRQuestionLibCtrl.h"

namespace
{
// From the parent's bottom left corner to the pop-up's. The pop-up ends above the text box that it fills.
constexpr POINT offset{44, -95};
// The press that closes the pop-up may be a click on the library's button. If the pop-up were closed by then,
// the click would open it again.
constexpr uint64_t closeDelay = 200;
} // namespace

AskingQuestionLibWnd::AskingQuestionLibWnd() : m_closeTimer([this](uint32_t) { Close(); }) {}

HRESULT AskingQuestionLibWnd::Create(IQVElement* parent, IKZData*)
{
    const auto content = Make<ZRQuestionLibCtrl>();
    content->SetQuestionHandler(m_onSelect);
    if (!parent || FAILED(LoadLayout(u"platformxtml:TruthGame.xml|QuesLibWindow", parent)) ||
        FAILED(content->Create(this)))
    {
        TruthActGame::NoteFailure(u"创建问题提示窗口失败");
        Destroy();
        return E_FAIL;
    }
    m_parent = parent;
    for (const uint32_t message : {QVMsg::Moved, QVMsg::Sized})
        OnMessageOf(parent, message, [this](QVMessage&) { UpdatePosition(); });
    // The focus stays in the box where the question is written, so Escape reaches the parent.
    OnMessageOf(parent, QVMsg::KeyDown,
                [this](QVMessage& press)
                {
                    if (press.key != QVKey::Escape)
                        return;
                    press.handled = true;
                    Close();
                });
    OnMessageOf(this, QVMsg::LeftDown,
                [this](QVMessage& press)
                {
                    if (!GetScreenRect().Contains(press.point))
                        m_closeTimer.SetTimeout(closeDelay);
                });
    UpdatePosition();
    Show(false);
    return S_OK;
}

void AskingQuestionLibWnd::OnDestroy()
{
    TruthActGame::Note(u"检测到窗口关闭");
    m_closeTimer.Erase();
    if (const auto parent = std::exchange(m_parent, nullptr))
        Leave(parent);
}

void AskingQuestionLibWnd::UpdatePosition()
{
    const RECT parent = m_parent->GetScreenRect();
    const POINT corner = Util::QV::DPI::UnscalePOINT({parent.left, parent.bottom});
    SetPos(corner.x + offset.x, corner.y + offset.y - GetSize().cy);
}
