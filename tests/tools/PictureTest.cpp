/*
 * Draws one-line picture definitions and probes the alpha of single pixels just inside and just
 * outside an expected edge.
 */
#include "tools/pictures/Picture.h"

#include "engine/Common.h"

static Pixels Draw(std::string_view text) {
    return DrawPicture(SourceText("pictures.txt", text).Definitions().at(0)).pixels;
}

static int Alpha(const Pixels& pixels, int x, int y) {
    return pixels.At(x, y)[3];
}

TEST(PictureTest, ShowsThePartOfTheDrawingThatItsOptionsName) {
    // The view is centred on 30,0 at double size, so the first box spans 4 to 16 and the second
    // lies far outside.
    Pixels pixels = Draw("icon 20x20 center 30,0 zoom 2 = box 6x6 at 30,0 + box 6x6 at 0,0");
    EXPECT_EQ(Alpha(pixels, 5, 10), 255);
    EXPECT_EQ(Alpha(pixels, 14, 10), 255);
    EXPECT_EQ(Alpha(pixels, 2, 10), 0);
    EXPECT_EQ(Alpha(pixels, 17, 10), 0);
}

TEST(PictureTest, HasAFineTwinWhereThatShowsMore) {
    auto fine = [](std::string_view text) {
        return DrawPicture(SourceText("pictures.txt", text).Definitions().at(0)).fine;
    };
    EXPECT_EQ(fine("coin = 🪙 + star 4 20").width, 0);
    EXPECT_EQ(fine("glow = circle 64 soft 60").width, 0);
    // The box is centred at 10 + 4 = 14 and reaches 2.5 + 1 to each side, so 10.5 to 17.5, which
    // is 21 to 35 in the twin.
    Pixels plate = fine("plate 20x10 = box 5x4 at 4,0 outline 1 #ff0000");
    ASSERT_EQ(plate.width, 40);
    for (int x = 0; x < 40; ++x) EXPECT_EQ(Alpha(plate, x, 10), x >= 21 && x < 35 ? 255 : 0) << x;
}

TEST(PictureTest, APolygonHasStraightEdges) {
    Pixels pixels = Draw("tile 40x40 = polygon 4 40");
    EXPECT_EQ(Alpha(pixels, 11, 11), 255);
    // This pixel is about 19 from the centre: a circle of diameter 40 would cover it, a straight
    // edge doesn't.
    EXPECT_EQ(Alpha(pixels, 6, 6), 0);
}

TEST(PictureTest, TheOutlineOfAnEllipseIsEquallyWideAllAround) {
    Pixels pixels = Draw("shield 100x60 = circle 80x20 outline 6 #ff0000");
    // The ellipse ends at y 20 and x 10, so an even outline of 6 ends at y 14 and x 4.
    EXPECT_EQ(Alpha(pixels, 50, 16), 255);
    EXPECT_EQ(Alpha(pixels, 50, 12), 0);
    EXPECT_EQ(Alpha(pixels, 5, 30), 255);
    EXPECT_EQ(Alpha(pixels, 2, 30), 0);
}
