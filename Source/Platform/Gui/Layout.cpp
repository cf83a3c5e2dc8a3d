#include "Platform/Gui/Layout.h"

#include "Platform/Core/Log.h"
#include "Platform/Core/Paths.h"
#include "Platform/Core/PlatformCore.h"
#include "Platform/Core/Text.h"
#include "Platform/Core/Xml.h"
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
#include "Platform/Gui/Private/Node.h"

#include <QDateTime>
#include <QFileInfo>

#include <map>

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

// A file is read again only when it has changed: a list builds each row from one.
std::shared_ptr<const XmlElement> LoadLayout(std::u16string_view path)
{
    struct File
    {
        std::pair<QDateTime, qint64> version; // time and size, as a file may be written twice in one tick
        std::shared_ptr<const XmlElement> root;
    };
    static std::map<std::u16string, File> files;

    const std::u16string name = FS::ConvertToPureFile(path);
    const QFileInfo info(QString::fromStdU16String(name));
    const std::pair version(info.lastModified(), info.size());
    File& file = files[name];
    if (!file.root || file.version != version)
    {
        auto root = LoadXml(path);
        file = {version, root ? std::make_shared<const XmlElement>(std::move(*root)) : nullptr};
    }
    return file.root;
}

class Builder
{
public:
    explicit Builder(std::u16string_view reference)
        : m_file(reference.substr(0, reference.find(u'|'))),
          m_root(LoadLayout(m_file))
    {
        if (!m_root)
            return;
        const std::u16string_view name = reference.substr(std::min(m_file.size() + 1, reference.size()));
        for (const XmlElement& node : m_root->children)
            if (!m_node && node.Get("name") == name)
                m_node = &node;
        if (!m_node)
            Complain(*m_root, Format(u"no node %s", name));
    }

    const XmlElement* Node() const { return m_node; }

    ComPtr<IQVElement> Build(const XmlElement& node, IQVElement* parent)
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

    void Fill(const XmlElement& node, IQVElement& element)
    {
        // The style comes first, since the other attributes change its looks.
        if (const auto style = node.Get("style"); !style.empty())
            element.SetStyle(style);
        for (const auto& [name, value] : node.attributes)
            if (name != "style" && name != "class" && !element.SetAttribute(name, value))
                Complain(node, Format(u"%s=\"%s\" means nothing here", name, value));
        for (const XmlElement& child : node.children)
            Build(child, &element);
    }

private:
    ComPtr<IQVElement> MakeElement(const XmlElement& node) const
    {
        for (const auto& [tag, make] : kinds)
            if (tag == node.name)
                return make();
        if (node.name != "Object")
            return Complain(node, Format(u"unknown tag %s", node.name)), nullptr;
        const auto id = GUID::FromText(Util::Convert::Utf8FromWS(node.Get("class")));
        auto element = id ? Util::Core::CreateObject<IQVElement>(*id) : nullptr;
        if (!element)
            Complain(node, Format(u"no element of class %s", node.Get("class")));
        return element;
    }

    void Complain(const XmlElement& node, std::u16string_view what) const
    {
        Util::Log::Write(Util::Log::Failure, u"QVLayout", u"%s, line %d: %s", m_file, node.line, what);
    }

    const std::u16string_view m_file;
    const std::shared_ptr<const XmlElement> m_root;
    const XmlElement* m_node = nullptr;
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
    QVNode::Of(*element).changes.NoteBirth(); // it has had a place before, but not yet its attributes
    return S_OK;
}
