#include "Platform/Gui/IQVComboBox.h"

#include "Platform/Gui/Dpi.h"
#include "Platform/Gui/Private/HostedWidget.h"
#include "Platform/Gui/Private/Node.h"
#include "Platform/Gui/Private/Painter.h"
#include "Platform/Gui/Private/StyleSheet.h"

#include <QAbstractItemView>
#include <QComboBox>
#include <QSignalBlocker>
#include <QStyledItemDelegate>
#include <QWheelEvent>

namespace
{
constexpr int32_t chevronWidth = 20;
constexpr int32_t rowHeight = 26;

// The list looks like a menu.
QString ListLooks()
{
    const auto* const menu = QVStyleSheet::Get().FindStyle(u"Menu");
    const auto* const item = QVStyleSheet::Get().FindStyle(u"MenuItem");
    if (!menu || !item)
        return {};
    const auto colour = [](uint32_t argb) { return QColor::fromRgba(argb).name(QColor::HexArgb); };
    const QVLook& back = menu->looks->In(0);
    return QStringLiteral("QAbstractItemView { background: %1; border: 1px solid %2; color: %3; outline: 0;"
                          " selection-background-color: %4; selection-color: %3 }"
                          "QAbstractItemView::item { border: 0; min-height: %5px; padding-left: %8px }"
                          "QAbstractItemView::item:selected { background: %4 }"
                          "QScrollBar { background: transparent; width: %6px }"
                          "QScrollBar::handle { background: %2; border-radius: %7px }"
                          "QScrollBar::add-line, QScrollBar::sub-line { height: 0 }"
                          "QScrollBar::add-page, QScrollBar::sub-page { background: transparent }")
        .arg(colour(back.background), colour(back.border), colour(item->looks->In(0).color),
             colour(item->looks->In(QVLooks::Hovered).background))
        .arg(Util::QV::DPI::ScaleY(rowHeight))
        .arg(Util::QV::DPI::ScaleX(8))
        .arg(Util::QV::DPI::ScaleX(4))
        .arg(Util::QV::DPI::ScaleX(6));
}

class DropDownList final : public QComboBox
{
public:
    explicit DropDownList(const IQVElement& element) : m_element(element)
    {
        setStyleSheet(QStringLiteral("combobox-popup: 0")); // opens below the field, and scrolls
        setItemDelegate(new QStyledItemDelegate(this));     // the usual one ignores the looks of the items
    }

private:
    void showPopup() override
    {
        view()->setStyleSheet(ListLooks());
        QComboBox::showPopup();
        // The list is as wide as the whole field, and opens on the side that has the room.
        auto& list = static_cast<QFrame&>(*view()->window());
        list.setFrameShape(QFrame::NoFrame);
        const RECT field = m_element.GetScreenRect();
        const int top = list.y() > field.top ? field.bottom : field.top - list.height();
        list.setGeometry(field.left, top, field.Width(), list.height());
    }
    // The wheel moves the page, not a choice that happens to lie under the pointer.
    void wheelEvent(QWheelEvent* event) override { event->ignore(); }

    const IQVElement& m_element;
};

DropDownList& Of(const QVHostedWidget* hosted) { return static_cast<DropDownList&>(hosted->Widget()); }
} // namespace

IQVComboBox::IQVComboBox()
{
    QVNode::Of(*this).SetKind(u"ComboBox");
    auto* list = new DropDownList(*this);
    Host(std::make_unique<QVHostedWidget>(*this, list));
    QObject::connect(list, &QComboBox::currentIndexChanged, Hosted()->SignalReceiver(),
                     [this] { Fire(QVEvent::SelectionChange); });
}

void IQVComboBox::Clear()
{
    const QSignalBlocker silent(Of(Hosted()));
    Of(Hosted()).clear();
    Redraw();
}

void IQVComboBox::AddItem(std::u16string_view text, std::u16string_view data)
{
    DropDownList& list = Of(Hosted());
    const QSignalBlocker silent(list);
    const int selected = list.currentIndex();
    list.addItem(ToQt(text), ToQt(data));
    list.setCurrentIndex(selected); // the first entry selects itself
}

void IQVComboBox::Select(int32_t index) { Of(Hosted()).setCurrentIndex(index); }
void IQVComboBox::SetText(std::u16string_view text) { Select(Of(Hosted()).findText(ToQt(text))); }
int32_t IQVComboBox::GetSelected() const { return Of(Hosted()).currentIndex(); }
std::u16string IQVComboBox::GetText() const { return Of(Hosted()).currentText().toStdU16String(); }
std::u16string IQVComboBox::GetItemData(int32_t index) const
{
    return Of(Hosted()).itemData(index).toString().toStdU16String();
}
void IQVComboBox::SetDropHeight(int32_t height)
{
    Of(Hosted()).setMaxVisibleItems(std::max(1, height / rowHeight));
}

// Draws the closed field like other fields of the room. The widget is there for its list and for the keys.
void IQVComboBox::Draw(QVPainter& painter)
{
    const QVNode& node = QVNode::Of(*this);
    const QVLook& look = node.looks->In(node.state);
    Hosted()->Adapt();
    QRect place = painter.Inside(look.padding);
    place.setRight(place.right() - Util::QV::DPI::ScaleX(chevronWidth));
    QPainter& qt = painter.Qt();
    qt.setFont(look.Font());
    qt.setPen(QColor::fromRgba(look.color));
    qt.drawText(place, Qt::AlignLeft | Qt::AlignVCenter,
                qt.fontMetrics().elidedText(Of(Hosted()).currentText(), Qt::ElideRight, place.width()));
    painter.DrawChevron(chevronWidth, look.color);
}
