#include "Platform/Graphics/Canvas.h"

#include <gtest/gtest.h>

namespace
{
constexpr uint32_t red = 0xFFFF0000;

// The pixels row by row: '#' is covered, '.' is empty, and '+' is anything between.
std::string Sketch(const CanvasPtr& canvas)
{
    const auto pixels = GetTexturePixels(CanvasToTexture(canvas));
    std::string sketch;
    for (int32_t y = 0; y < pixels.Size().cy; ++y)
    {
        sketch += y ? " " : "";
        for (const uint32_t pixel : pixels.Row(y))
            sketch += pixel >> 24 == 255 ? '#' : pixel >> 24 ? '+' : '.';
    }
    return sketch;
}

uint32_t PixelAt(const CanvasPtr& canvas, int32_t x, int32_t y)
{
    return GetTexturePixels(CanvasToTexture(canvas)).Row(y)[x];
}
} // namespace

TEST(Canvas, DrawsStraightShapesOnWholePixels)
{
    const struct
    {
        void (*draw)(const CanvasPtr& canvas);
        const char* sketch;
    } cases[] = {
        {[](auto& canvas) {
             DrawLine(canvas, {1, 1}, {5, 1}, {red});
         },
         "...... .####. ...... ......"},
        {[](auto& canvas) {
             DrawLine(canvas, {2, 0}, {2, 3}, {red, 2});
         },
         ".##... .##... .##... ......"},
        {[](auto& canvas) {
             DrawLine(canvas, {0, 3}, {6, 3}, {red, 1, true});
         },
         "...... ...... ...... #.#.#."},
        {[](auto& canvas) {
             DrawOutline(canvas, {1, 0, 6, 4}, {red});
         },
         ".##### .#...# .#...# .#####"},
        {[](auto& canvas) {
             DrawOutline(canvas, {4, 3, 1, 1}, {red});
         },
         "...... ...... ...... ......"},
        {[](auto& canvas) {
             BlendRect(canvas, {4, 2, 9, 9}, 0x80FF0000);
         },
         "...... ...... ....++ ....++"},
    };
    for (const auto& [draw, sketch] : cases)
    {
        const auto canvas = CreateCanvas(6, 4);
        draw(canvas);
        EXPECT_EQ(Sketch(canvas), sketch);
        draw(nullptr);
    }
}

TEST(Canvas, DrawsRoundShapes)
{
    // Whether these are covered: three, six, nine and twelve o'clock, the middle, a corner.
    constexpr POINT points[] = {{37, 20}, {20, 37}, {2, 20}, {20, 2}, {20, 20}, {1, 1}};
    const struct
    {
        void (*draw)(const CanvasPtr& canvas);
        const char* covered;
    } cases[] = {
        {[](auto& canvas) {
             DrawCircle(canvas, {20, 20}, 18, {red, 4});
         },
         "####.."},
        {[](auto& canvas) {
             DrawArc(canvas, {20, 20}, 18, -70, 180, {red, 4});
         },
         "##...."},
        {[](auto& canvas) {
             DrawArc(canvas, {20, 20}, 18, 0, 0, {red, 4});
         },
         "......"},
        {[](auto& canvas) {
             DrawEllipse(canvas, {0, 0, 40, 40}, {red, 4});
         },
         "####.."},
        {[](auto& canvas) {
             BlendEllipse(canvas, {0, 0, 40, 40}, red);
         },
         "#####."},
        {[](auto& canvas) {
             BlendRect(canvas, {0, 0, 40, 40}, red, 10);
         },
         "#####."},
    };
    for (const auto& [draw, covered] : cases)
    {
        const auto canvas = CreateCanvas(40, 40);
        draw(canvas);
        std::string seen;
        for (const POINT point : points)
            seen += PixelAt(canvas, point.x, point.y) ? '#' : '.';
        EXPECT_EQ(seen, covered);
    }
}

TEST(Canvas, BlendsOverWhatIsThere)
{
    const auto canvas = CreateCanvas(2, 2);
    FillCanvas(canvas, {0, 0, 2, 2}, 0xFFFFFFFF);
    BlendRect(canvas, {0, 0, 2, 2}, 0x64000000);
    EXPECT_EQ(PixelAt(canvas, 1, 1), 0xFF9B9B9B);
}

TEST(Canvas, KeepsEverythingInsideItsClips)
{
    constexpr RECT all{0, 0, 6, 3};
    const auto canvas = CreateCanvas(6, 3);
    const auto picture = CreateCanvas(1, 1);
    {
        const CanvasClip outer(canvas, {1, 0, 4, 3});
        {
            const CanvasClip inner(canvas, {2, 0, 6, 1});
            FillCanvas(canvas, all, red);
            const CanvasClip apart(canvas, {0, 2, 2, 3});
            DrawImage(canvas, picture, all);
        }
        DrawLine(canvas, {0, 1}, {6, 1}, {red});
    }
    EXPECT_EQ(Sketch(canvas), "..##.. .###.. ......");
    DrawImage(canvas, picture, {0, 2, 6, 3});
    EXPECT_EQ(Sketch(canvas), "..##.. .###.. ######");
}

TEST(Canvas, DrawsPartsAndFramesOfAPicture)
{
    const CanvasPtr ring = CreateCanvas(3, 3);
    DrawOutline(ring, {0, 0, 3, 3}, {red});
    SetCanvasFilter(ring, OwnAlpha);
    const TexturePtr picture = CanvasToTexture(ring);

    CanvasPtr canvas = CreateCanvas(6, 4);
    DrawNineGrid(canvas, picture, {0, 0, 6, 4}, {1, 1, 1, 1});
    EXPECT_EQ(Sketch(canvas), "###### #....# #....# ######");

    canvas = CreateCanvas(4, 2);
    DrawImagePart(canvas, picture, {1, 1, 3, 3}, {1, 0, 3, 2});
    EXPECT_EQ(Sketch(canvas), "..#. .##.");
    InvertCanvas(canvas, {2, 0, 3, 1});
    EXPECT_EQ(PixelAt(canvas, 2, 0), 0xFF00FFFF);
    EXPECT_EQ(PixelAt(canvas, 2, 1), red);
}
