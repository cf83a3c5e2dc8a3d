// Our elements beside a bare Qt Graphics View with the same content, in a window of 1200 × 800; and what long
// texts cost.
#include "Benchmarks/Application.h"
#include "Benchmarks/Median.h"
#include "Benchmarks/ProcessorTime.h"
#include "Platform/Core/Files.h"
#include "Platform/Core/Format.h"
#include "Platform/Core/MessageLoop.h"
#include "Platform/Core/Text.h"
#include "Platform/Graphics/Canvas.h"
#include "Platform/Graphics/IQVTransform.h"
#include "Platform/Gui/IQVImage.h"
#include "Platform/Gui/IQVLabel.h"
#include "Platform/Gui/IQVRichEdit.h"
#include "Platform/Gui/IQVRichText.h"
#include "Platform/Gui/IQVWin.h"
#include "Platform/Gui/Layout.h"
#include "Platform/Gui/Private/Look.h"

#include <QGraphicsPixmapItem>
#include <QGraphicsView>

#include <benchmark/benchmark.h>

#include <filesystem>

namespace
{
constexpr int columns = 30;
constexpr SIZE cell{40, 16};
constexpr int seen = 1500;
constexpr int rings = 36;
constexpr int ringSize = 64;

POINT PlaceOf(int i) { return {i % columns * cell.cx, i / columns * cell.cy}; }
std::u16string TextOf(int i) { return u"名" + Util::Text::FromNumber(i); }
POINT PlaceOfRing(int i) { return {i % 9 * 130 + 20, i / 9 * 190 + 20}; }

std::string Layout(int texts)
{
    std::string content;
    for (int i = 0; i < texts; ++i)
        content += Util::Convert::Utf8FromWS(
            Format(u"<Label name=\"Name%d\" pos=\"%d,%d\" size=\"%d,%d\" text=\"%s\"/>\n", i, PlaceOf(i).x,
                   PlaceOf(i).y, cell.cx, cell.cy, TextOf(i)));
    return "<layouts><StandardWin name=\"Window\" size=\"1200,800\" background=\"ground\">\n" + content +
           "</StandardWin></layouts>";
}

// The window is painted as it is for a person: through the loop.
struct Ours
{
    explicit Ours(int texts = seen)
    {
        StartApplication();
        loop = std::make_unique<AsyncTask::MessageLoop>();
        FS::WriteFile(file, Layout(texts));
        window = Util::QV::CreateElementByXtml<IQVWin>(file + u"|Window");
    }
    ~Ours()
    {
        window->Destroy();
        window = nullptr;
        loop->RunPending();
    }
    void Show()
    {
        window->Show();
        loop->RunPending();
    }

    const std::u16string file = std::filesystem::temp_directory_path().u16string() + u"/GuiBenchmark.xml";
    std::unique_ptr<AsyncTask::MessageLoop> loop;
    ComPtr<IQVWin> window;
};

struct Theirs
{
    explicit Theirs(int texts = seen)
    {
        StartApplication();
        scene.setSceneRect(0, 0, 1200, 800);
        scene.setBackgroundBrush(QColor(0x16, 0x17, 0x1E));
        const QFont& font = QVFont::Make({}, 12)->OnScreen();
        for (int i = 0; i < texts; ++i)
        {
            auto* const text = scene.addSimpleText(QString::fromStdU16String(TextOf(i)), font);
            text->setPos(PlaceOf(i).x, PlaceOf(i).y);
            text->setBrush(Qt::white);
        }
        view.setScene(&scene);
        view.setFrameShape(QFrame::NoFrame);
        view.resize(1200, 800);
    }
    void Show()
    {
        view.show();
        QCoreApplication::processEvents();
    }

    QGraphicsScene scene;
    QGraphicsView view;
};

void BuildOurs(benchmark::State& state)
{
    StartApplication();
    for (auto _ : state)
    {
        state.PauseTiming();
        auto ours = std::make_unique<Ours>(0);
        // The file is new, so it is read and parsed.
        FS::WriteFile(ours->file, Layout(2000));
        state.ResumeTiming();
        auto window = Util::QV::CreateElementByXtml<IQVWin>(ours->file + u"|Window");
        state.PauseTiming();
        window->Destroy();
        window = nullptr;
        ours = nullptr;
        state.ResumeTiming();
    }
}
void BuildGraphicsView(benchmark::State& state)
{
    StartApplication();
    for (auto _ : state)
    {
        auto theirs = std::make_unique<Theirs>(2000);
        state.PauseTiming();
        theirs = nullptr;
        state.ResumeTiming();
    }
}

void RepaintOurs(benchmark::State& state)
{
    Ours ours;
    ours.Show();
    for (auto _ : state)
    {
        ours.window->Redraw();
        ours.loop->RunPending();
    }
}
void RepaintGraphicsView(benchmark::State& state)
{
    Theirs theirs;
    theirs.Show();
    for (auto _ : state)
    {
        theirs.view.viewport()->update();
        QCoreApplication::processEvents();
    }
}

void MoveOneOurs(benchmark::State& state)
{
    Ours ours;
    ours.Show();
    const auto text = ours.window->FindByName(u"Name700");
    const POINT place = text->GetPos();
    int32_t shift = 0;
    for (auto _ : state)
    {
        text->SetPos(place.x + (shift = 3 - shift), place.y);
        ours.loop->RunPending();
    }
}
void MoveOneGraphicsView(benchmark::State& state)
{
    Theirs theirs;
    theirs.Show();
    QGraphicsItem* const text = theirs.scene.items(Qt::AscendingOrder)[700];
    const QPointF place = text->pos();
    int shift = 0;
    for (auto _ : state)
    {
        text->setPos(place.x() + (shift = 3 - shift), place.y());
        QCoreApplication::processEvents();
    }
}

// Paints rings that fade and turn above the texts, one frame at a time.
void RingsOurs(benchmark::State& state)
{
    Ours ours;
    std::vector<ComPtr<IQVImage>> images;
    for (int i = 0; i < rings; ++i)
    {
        const CanvasPtr canvas = CreateCanvas(ringSize, ringSize);
        FillCanvas(canvas, {0, 0, ringSize, ringSize}, 0xFFED5565);
        images.push_back(Make<IQVImage>());
        images.back()->SetImage(CanvasToTexture(canvas));
        images.back()->SetPos(PlaceOfRing(i).x, PlaceOfRing(i).y);
        images.back()->SetSize(ringSize, ringSize);
        images.back()->Create(ours.window);
    }
    ours.Show();
    const auto turn = Make<IQVTransform>();
    int step = 0;
    for (auto _ : state)
    {
        ++step;
        turn->SetAngles(0, 0, float(step % 360));
        for (const auto& image : images)
        {
            image->SetAlpha(uint8_t(100 + step % 100));
            image->SetTransform(turn);
        }
        ours.loop->RunPending();
    }
}
void RingsGraphicsView(benchmark::State& state)
{
    Theirs theirs;
    QPixmap ring(ringSize, ringSize);
    ring.fill(QColor(0xED, 0x55, 0x65));
    std::vector<QGraphicsPixmapItem*> items;
    for (int i = 0; i < rings; ++i)
    {
        items.push_back(theirs.scene.addPixmap(ring));
        items.back()->setPos(PlaceOfRing(i).x, PlaceOfRing(i).y);
        items.back()->setTransformOriginPoint(ringSize / 2.0, ringSize / 2.0);
        items.back()->setTransformationMode(Qt::SmoothTransformation);
    }
    theirs.Show();
    int step = 0;
    for (auto _ : state)
    {
        ++step;
        for (auto* const item : items)
        {
            item->setOpacity((100 + step % 100) / 255.0);
            item->setRotation(step % 360);
        }
        QCoreApplication::processEvents();
    }
}

// What a word of 1 MB costs beside one of 10 KB. The limit for "ratio" is 10, or 200 for a field, where all
// of the word can be scrolled to.
template <class Element>
void ShowLongWord(benchmark::State& state)
{
    Ours ours(0);
    ours.Show();
    const auto show = [&](size_t length)
    {
        const std::u16string word(length, u'a');
        const auto element = Make<Element>();
        element->SetAttribute("wrap", u"1");
        element->SetSize(300, std::is_same_v<Element, IQVRichEdit> ? 200 : Element::Auto);
        element->Create(ours.window);
        if constexpr (std::is_same_v<Element, IQVRichText>)
            element->AppendText(word, 0xFFFFFFFF);
        else
            element->SetText(word);
        ours.loop->RunPending();
        element->Destroy();
    };
    std::vector<double> shortTimes, longTimes;
    for (auto _ : state)
    {
        shortTimes.push_back(Milliseconds<ofThisThread>([&] { show(10'000); }));
        longTimes.push_back(Milliseconds<ofThisThread>([&] { show(1'000'000); }));
    }
    state.counters["ratio"] = Median(longTimes) / Median(shortTimes);
}

BENCHMARK(BuildOurs)->Unit(benchmark::kMillisecond);
BENCHMARK(BuildGraphicsView)->Unit(benchmark::kMillisecond);
BENCHMARK(RepaintOurs)->Unit(benchmark::kMillisecond);
BENCHMARK(RepaintGraphicsView)->Unit(benchmark::kMillisecond);
BENCHMARK(MoveOneOurs)->Unit(benchmark::kMillisecond);
BENCHMARK(MoveOneGraphicsView)->Unit(benchmark::kMillisecond);
BENCHMARK(RingsOurs)->Unit(benchmark::kMillisecond);
BENCHMARK(RingsGraphicsView)->Unit(benchmark::kMillisecond);
BENCHMARK(ShowLongWord<IQVLabel>)->Unit(benchmark::kMillisecond)->Iterations(5);
BENCHMARK(ShowLongWord<IQVRichText>)->Unit(benchmark::kMillisecond)->Iterations(5);
BENCHMARK(ShowLongWord<IQVRichEdit>)->Unit(benchmark::kMillisecond)->Iterations(5);
} // namespace
