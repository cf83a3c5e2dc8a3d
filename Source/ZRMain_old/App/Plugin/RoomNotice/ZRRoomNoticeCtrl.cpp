#include "ZRMain_old/App/Plugin/RoomNotice/ZRRoomNoticeCtrl.h"

#include "VUdod/Base/Util/Core.h"
#include "VUdod/Base/Util/Kernel.h"
#include "ZRMain_old/App/Plugin/RoomNotice/ZRRoomNoticeEditableView.h"
#include "ZRMain_old/App/Plugin/RoomNotice/ZRRoomNoticeView.h"

HRESULT ZRRoomNoticeCtrl::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml:RoomNotice\\RoomNotice.xml|RoomNoticeCtrl", parent)))
        return E_FAIL;
    On(Find(u"CloseNotice"), QVEvent::Click, [this](IKZData* click) { Fire(CloseRequest, click); });

    const auto is = [this](ZRRoomRole role)
    { return ZRUtil::Kernel::IsUserInAuthList(ZRUtil::Core::GetSelfUid(), role, m_room); };
    if (is(ZRRoomRole::Owner) || is(ZRRoomRole::SuperAdmin))
        BuildBody<ZRRoomNoticeEditableView>();
    else
        BuildBody<ZRRoomNoticeView>();
    return S_OK;
}

// The body's layout has the height, which container and panel take on.
template <class Body>
void ZRRoomNoticeCtrl::BuildBody()
{
    const auto body = Make<Body>();
    body->SetRoomNotice(m_room ? m_room->GetRoomNotice() : nullptr);
    body->Create(Find(u"NoticeContainer"));
}
