#include "ZRMain_old/App/Plugin/Profile/Adore/ZRAdoreListItem.h"

#include "Platform/Core/Format.h"
#include "Platform/Core/Log.h"
#include "Platform/Core/PlatformCore.h"
#include "Platform/Gui/IQVLabel.h"

HRESULT ZRAdoreListItem::Build(std::u16string_view layout, IQVElement* parent)
{
    if (FAILED(LoadLayout(layout, parent)))
        return E_FAIL;
    const auto head = Find<IQVImage>(u"head");
    m_head.SetElement(head);
    m_liveApp.Init(this, m_plugin.Lock());
    On(head, QVEvent::LeftClick, [this] { m_liveApp.OpenProfileCard(); });
    return S_OK;
}

void ZRAdoreListItem::SetInfo(const ZRAdoreInfo& entry)
{
    m_head.SetHead(entry.gender, entry.headUrl, 50, false);
    if (const auto name = Find<IQVLabel>(u"name"))
    {
        name->SetText(entry.nickName);
        name->SetTooltip(entry.nickName);
    }
    m_liveApp.SetUser(entry.uid);
    // The profile tells whether the person has moved to the live-streaming app.
    if (const auto users = Util::Core::GetService<IZRUserMgr>(); users && entry.uid)
        users->RequestUpdate(entry.uid, ZRUserLevel::Brief);
}

HRESULT ZRAdoreMeListItem::Create(IQVElement* parent, IKZData*)
{
    const HRESULT result = Build(u"platformxtml:Adore\\Adore.xml|AdoreMeListItem", parent);
    if (FAILED(result))
        Util::Log::Write(Util::Log::Failure, u"ZRAdoreMeListItem", u"ZRAdoreMeListItemm Create Fail");
    return result;
}

void ZRAdoreMeListItem::SetInfo(const ZRAdoreInfo& entry)
{
    ZRAdoreListItem::SetInfo(entry);
    if (const auto rank = Find<IQVImage>(u"rank"))
        rank->SetPicture(entry.rankIndex < 3
                             ? Format(u"platformres:Profile\\icon_number_%u.png", entry.rankIndex + 1)
                             : u"");
}
