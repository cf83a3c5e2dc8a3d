// The profile card and its picture editor, each beside its plain alternative, in processor time. An empty
// window costs next to nothing without a display, so run this on one (Tools/desktop).
#include "Benchmarks/ProcessorTime.h"
#include "Benchmarks/ZRMain_old/OpenRoom.h"
#include "ZRMain_old/App/Include/IZRProfilePlugin.h"
#include "ZRMain_old/App/Plugin/Profile/Editor/ZRProfileImageEditorWnd.h"

#include <QImage>
#include <QMouseEvent>

#include <benchmark/benchmark.h>

#include <random>

namespace
{
QWidget& WidgetOf(IQVWin& window) { return *QWidget::find(WId(window.GetHandle())); }

// As rich in detail as a photo.
QString WritePhoto(int width, int height)
{
    QImage grain(width / 8, height / 8, QImage::Format_RGB32);
    std::generate_n(reinterpret_cast<uint32_t*>(grain.bits()), grain.width() * grain.height(),
                    std::mt19937());
    const QString file = QString::fromStdU16String(FS::GetAppDataFolder()) + QString("/%1.jpg").arg(width);
    grain.scaled(width, height, Qt::IgnoreAspectRatio, Qt::SmoothTransformation).save(file, "jpeg", 90);
    return file;
}

struct Editor
{
    explicit Editor(const QString& file)
    {
        window->Create(nullptr);
        window->LoadPicture(file.toStdU16String());
        window->Show();
        WaitForPaint(House::Get(), WidgetOf(*window));
    }
    ~Editor() { window->Destroy(); }

    // Drags the square to and fro. False when it has not followed.
    bool Drag(int steps)
    {
        const auto square = window->FindByName(u"marquee_control");
        const auto left = [&]
        { return static_cast<CContactImageCoolClipRectEx&>(*square).GetClipRect().left; };
        const int32_t start = left();
        const auto send = [&](QEvent::Type type, int x)
        {
            QMouseEvent event(type, QPointF(150 + x, 174), {}, Qt::LeftButton, Qt::LeftButton, {});
            QApplication::sendEvent(&WidgetOf(*window), &event);
            House::Get().loop.RunPending();
        };
        send(QEvent::MouseButtonPress, 0);
        for (int step = 1; step <= steps; ++step)
        {
            send(QEvent::MouseMove, step % 2 * 10);
            if (left() != start + step % 2 * 10)
                return false;
        }
        return true;
    }

    const ComPtr<ZRProfileImageEditorWnd> window = Make<ZRProfileImageEditorWnd>();
};

void EditorOn24Megapixels(benchmark::State& state)
{
    House::Get();
    const QString large = WritePhoto(6000, 4000);
    const QString small = WritePhoto(384, 256);
    double opening = 0, decoding = 0, largeSteps = 0, smallSteps = 0;
    for (auto _ : state)
    {
        std::optional<Editor> editor;
        decoding += Milliseconds([&] { benchmark::DoNotOptimize(QImage(large)); });
        opening += Milliseconds([&] { editor.emplace(large); });
        bool hasFollowed = true;
        largeSteps += Milliseconds([&] { hasFollowed &= editor->Drag(100); });
        editor.emplace(small);
        smallSteps += Milliseconds([&] { hasFollowed &= editor->Drag(100); });
        if (!hasFollowed)
            return state.SkipWithError("the square does not follow the pointer");
    }
    state.counters["opening, times bare decoding"] = opening / decoding;
    state.counters["a drag step, times one on 0.1 MP"] = largeSteps / smallSteps;
}

void CardBesideAnEmptyWindow(benchmark::State& state)
{
    House& house = House::Get();
    OpenRoom room(house);
    const auto plugin = Query<IZRProfilePlugin>(room.Center().GetPlugin(ZRPluginKey::Profile));
    const auto openCard = [&]
    {
        plugin->ShowProfileCard(2002, false);
        const auto windows = QApplication::topLevelWidgets();
        QWidget* const card = *std::ranges::find_if(windows, [](QWidget* each)
                                                    { return each->isVisible() && each->width() == 542; });
        WaitForPaint(house, *card);
        return card;
    };
    // The first card is opened before the measurement, so that profile and pictures are there.
    QWidget* const first = openCard();
    room.ShareOfACore(1500);
    first->close();

    double cards = 0, empties = 0;
    for (auto _ : state)
    {
        QWidget* card = nullptr;
        room.ShareOfACore(50);
        cards += Milliseconds([&] { card = openCard(); });
        const QSize size = card->size();
        card->close();
        room.ShareOfACore(50);
        std::optional<QWidget> empty;
        empties += Milliseconds(
            [&]
            {
                empty.emplace().resize(size);
                empty->show();
                WaitForPaint(house, *empty);
            });
    }
    state.counters["times an empty window"] = cards / empties;
}
} // namespace

BENCHMARK(EditorOn24Megapixels)->Iterations(5)->Unit(benchmark::kMillisecond);
BENCHMARK(CardBesideAnEmptyWindow)->Iterations(30)->Unit(benchmark::kMillisecond);
