#include "Platform/Gui/Layout.h"

#include "Platform/Core/Log.h"
#include "Platform/Core/PlatformCore.h"
#include "Platform/Core/Text.h"
#include "Platform/Gui/IQVAnimation.h"
#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/IQVComboBox.h"
#include "Platform/Gui/IQVEdit.h"
#include "Platform/Gui/IQVFlash.h"
#include "Platform/Gui/IQVImage.h"
#include "Platform/Gui/IQVListView.h"
#include "Platform/Gui/IQVPanel.h"
#include "Platform/Gui/IQVRichEdit.h"
#include "Platform/Gui/IQVRichText.h"
#include "Platform/Gui/IQVSlider.h"
#include "Platform/Gui/IQVTabCtrl.h"
#include "Platform/Gui/IQVWebCtrl.h"
#include "Platform/Gui/IQVWin.h"
#include "Platform/Gui/Private/Markup.h"
#include "Platform/Gui/Private/Node.h"

namespace
{
template <class Kind>
ComPtr<IQVElement> MakeKind()
{
    return Make<Kind>();
}

// A label of a tab control.
ComPtr<IQVElement> MakeTab()
{
    const auto tab = Make<IQVLabel>();
    QVNode::Of(*tab).SetKind(u"Tab");
    return tab;
}

// All kinds that a layout can name. The most frequent come first.
constexpr std::pair<std::string_view, ComPtr<IQVElement> (*)()> kinds[] = {
    {"Label", MakeKind<IQVLabel>},
    {"Frame", MakeKind<IQVFrame>},
    {"Image", MakeKind<IQVImage>},
    {"Button", MakeKind<IQVButton>},
    {"Panel", MakeKind<IQVPanel>},
    {"Control", MakeKind<IQVControl>},
    {"PushButton", MakeKind<IQVPushButton>},
    {"CheckBox", MakeKind<IQVCheckBox>},
    {"ComboButton", MakeKind<IQVComboButton>},
    {"ListView", MakeKind<IQVListView>},
    {"ScrollView", MakeKind<IQVScrollView>},
    {"TabCtrl", MakeKind<IQVTabCtrl>},
    {"Tab", MakeTab},
    {"RichText", MakeKind<IQVRichText>},
    {"Edit", MakeKind<IQVEdit>},
    {"RichEdit", MakeKind<IQVRichEdit>},
    {"ComboBox", MakeKind<IQVComboBox>},
    {"Slider", MakeKind<IQVSlider>},
    {"Animation", MakeKind<IQVAnimation>},
    {"Flash", MakeKind<IQVFlash>},
    {"WebCtrl", MakeKind<IQVWebCtrl>},
    {"Window", MakeKind<IQVWin>},
    {"PopupWin", MakeKind<IQVPopupWin>},
    {"StandardWin", MakeKind<IQVStandardWin>},
};

class Builder
{
public:
    explicit Builder(std::u16string_view reference)
        : m_file(reference.substr(0, reference.find(u'|'))),
          m_root(LoadMarkup(m_file))
    {
        if (!m_root)
            return;
        const std::u16string_view name = reference.substr(std::min(m_file.size() + 1, reference.size()));
        m_node = m_root->FindChild(name);
        if (!m_node)
            Complain(*m_root, Format(u"no node %s", name));
    }

    const QVMarkup* Node() const { return m_node; }

    ComPtr<IQVElement> Build(const QVMarkup& node, IQVElement* parent)
    {
        const auto element = MakeElement(node);
        if (!element)
            return nullptr;
        element->BeginUpdate();
        const bool isCreated = SUCCEEDED(element->Create(parent));
        if (isCreated)
            Fill(node, *element);
        else
            Complain(node, u"the element could not be created");
        element->EndUpdate();
        return isCreated ? element : nullptr;
    }

    void Fill(const QVMarkup& node, IQVElement& element)
    {
        // A style is what the other attributes change.
        if (const auto style = node.Get("style"); !style.empty())
            element.SetStyle(style);
        for (const auto& [name, value] : node.attributes)
            if (name != "style" && name != "class" && !element.SetAttribute(name, value))
                Complain(node, Format(u"%s=\"%s\" means nothing here", name, value));
        for (const QVMarkup& child : node.children)
            Build(child, &element);
    }

private:
    ComPtr<IQVElement> MakeElement(const QVMarkup& node) const
    {
        for (const auto& [tag, make] : kinds)
            if (tag == node.tag)
                return make();
        if (node.tag != "Object")
            return Complain(node, Format(u"unknown tag %s", node.tag)), nullptr;
        const auto id = GUID::FromText(Util::Convert::Utf8FromWS(node.Get("class")));
        auto element = id ? Util::Core::CreateObject<IQVElement>(*id) : nullptr;
        if (!element)
            Complain(node, Format(u"no element of class %s", node.Get("class")));
        return element;
    }

    void Complain(const QVMarkup& node, std::u16string_view what) const
    {
        Util::Log::Write(Util::Log::Failure, u"QVLayout", u"%s, line %d: %s", m_file, node.line, what);
    }

    const std::u16string_view m_file;
    const std::shared_ptr<const QVMarkup> m_root;
    const QVMarkup* m_node = nullptr;
};
} // namespace

ComPtr<IQVElement> Util::QV::RawCreateQVElementByXtml(std::u16string_view reference, IQVElement* parent)
{
    Builder builder(reference);
    return builder.Node() ? builder.Build(*builder.Node(), parent) : nullptr;
}

HRESULT Util::QV::FillElementByXtml(std::u16string_view reference, IQVElement* element)
{
    Builder builder(reference);
    if (!element || !builder.Node())
        return E_FAIL;
    element->BeginUpdate();
    builder.Fill(*builder.Node(), *element);
    element->EndUpdate();
    return S_OK;
}
