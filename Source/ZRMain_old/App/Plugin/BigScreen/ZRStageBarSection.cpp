#include "ZRMain_old/App/Plugin/BigScreen/ZRStageBarSection.h"

namespace
{
struct Look
{
    std::u16string_view titleStyle;
    std::u16string_view arrow;
    uint8_t light;
};
constexpr Look unselectedLook{u"ZR_Static_BigScreen_StageBarItem_UnSelect",
                              u"platformres:BigScreen\\arrow_right_normal.png", 122};
constexpr Look selectedLook{u"ZR_Static_BigScreen_StageBarItem_Select",
                            u"platformres:BigScreen\\arrow_right_highlight.png", 255};
} // namespace

HRESULT ZRStageBarSection::Create(IQVElement* parent, IKZData*)
{
    return LoadLayout(u"platformxtml_old:BigScreen.xml|StageBarSection", parent);
}

void ZRStageBarSection::SetTitle(std::u16string_view title)
{
    if (const auto label = Find<IQVLabel>(u"Title"))
        label->SetText(title);
}

void ZRStageBarSection::ShowArrow(bool show)
{
    if (const auto arrow = Find(u"Arrow"))
        arrow->SetHidden(!show);
}

void ZRStageBarSection::SetSelected(bool selected)
{
    const Look& look = selected ? selectedLook : unselectedLook;
    if (const auto title = Find(u"Title"))
        title->SetStyle(look.titleStyle);
    if (const auto arrow = Find<IQVImage>(u"Arrow"))
        arrow->SetPicture(look.arrow);
    if (const auto light = Find(u"Light"))
        light->SetAlpha(look.light);
}
