/*
 * Lays out a canvas and checks in pixels where elements land, how groups share out their room, and
 * what is drawn and hit. The tests build elements under one root, call Arrange after their changes
 * and only then read the places back. Places count from the lower left corner of the screen, and
 * on the reference screen of 1280 x 720 a unit is one pixel. Other screens change that scale, so
 * the same element then has another size in pixels.
 */
#include <gtest/gtest.h>

#include "engine/draw/Renderer.h"
#include "engine/object/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/FreePlace.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace {

// One canvas on a screen of its reference size.
struct UiLayoutTest : testing::Test {
    World world;
    Canvas& canvas = Object::New("Canvas").Add<Canvas>();
    Object& root = canvas.Host();

    // The place of an element on the screen, from its lower left corner.
    Rect On(const RectTransform& rect) {
        // Area counts from the object's own position. Their sum is still in units and becomes
        // pixels here, as the size does in the next line.
        Vec2 corner = canvas.ToScreen(rect.Host().WorldPosition() + Vec2{rect.Area().x, rect.Area().y});
        Vec2 size = rect.Size() * canvas.PixelsPerUnit();
        return {corner.x, corner.y, size.x, size.y};
    }
    // Makes an element and sets its fields from text, looking them up by name in its class.
    RectTransform& Box(const char* name, Object& parent, std::map<std::string, std::string> fields = {}) {
        auto& rect = NewElement<RectTransform>(name, parent);
        for (auto& [name, value] : fields) {
            const Field* field = rect.Class().Find(name);
            // An unknown name or a value that can't be read fails the test with both in the
            // message; the element is returned all the same.
            EXPECT_TRUE(field && ReadText(*field->type, field->In(&rect), value)) << name << "=" << value;
        }
        return rect;
    }
    void Arrange(Vec2 screen = {1280, 720}) { canvas.Arrange(screen); }
};

}  // namespace

TEST_F(UiLayoutTest, HoldsElementsByTheirAnchors) {
    struct Case {
        std::map<std::string, std::string> fields;
        Rect expected;
    };
    // A lone box is centred: (1280 - 200) / 2 = 540 and (720 - 100) / 2 = 310. Four margins are
    // left, bottom, right and top, so "1 2 3 4" leaves 1280 - 1 - 3 = 1276 by 720 - 2 - 4 = 714.
    // Anchor numbers are shares of the parent: from 0.25 to 0.5 of 1280 is 320 wide and starts at
    // 320.
    const Case cases[] = {
        {{{"width", "200"}, {"height", "100"}}, {540, 310, 200, 100}},
        {{{"anchor", "top right"}, {"width", "200"}, {"height", "100"}, {"margin", "10"}}, {1070, 610, 200, 100}},
        {{{"anchor", "bottom"}, {"width", "80"}, {"height", "20"}, {"position", "5 7"}}, {605, 7, 80, 20}},
        {{{"anchor", "stretch top"}, {"height", "60"}, {"margin", "20 0"}}, {20, 660, 1240, 60}},
        {{{"anchor", "stretch"}, {"margin", "1 2 3 4"}}, {1, 2, 1276, 714}},
        {{{"anchor", "0.25 0 0.5 1 0 0"}}, {320, 0, 320, 720}},
        {{}, {0, 0, 1280, 720}},  // nothing says how large it is
    };
    for (auto& c : cases) Box("Box", root, c.fields);
    Arrange();
    // The boxes were added in the order of the cases, so child and case share their index.
    for (size_t i = 0; i < std::size(cases); ++i) {
        EXPECT_EQ(On(*root.Children()[i]->Get<RectTransform>()), cases[i].expected) << "case " << i;
    }
    Anchor anchor;
    EXPECT_FALSE(FromText("upwards", anchor));
    // Each anchor's text has to be readable again.
    EXPECT_TRUE(FromText(ToText(anchor), anchor));
}

TEST_F(UiLayoutTest, KeepsEverythingReachableOnOtherScreens) {
    // The scale is the smaller of the two ratios to the reference size. For 2560 x 1080 these are
    // 2 and 1.5, so 100 units become 150 pixels. For 640 x 640 they are 0.5 and 0.89, which makes
    // the canvas 1280 units high instead of 720.
    auto& corner = Box("Corner", root, {{"anchor", "top right"}, {"width", "100"}, {"height", "100"}});
    Arrange({2560, 1080});  // wider: 1.5 times as large, with more room to the sides
    EXPECT_EQ(On(corner), (Rect{2410, 930, 150, 150}));
    Arrange({640, 640});  // higher
    EXPECT_EQ(On(corner), (Rect{590, 590, 50, 50}));
    EXPECT_EQ(canvas.Size(), (Vec2{1280, 1280}));
}

TEST_F(UiLayoutTest, PlacesNestedGroupsFromInsideOut) {
    // A window as high as its parts: a title, a row of a fixed icon and what is left over, and a grid.
    auto& window = Box("Window", root, {{"width", "400"}, {"anchor", "top left"}});
    auto& column = window.Host().Add<Column>();
    column.padding = Edges(10);
    column.spacing = 5;
    auto& title = Box("Title", window.Host(), {{"height", "40"}});
    auto& line = Box("Line", window.Host());
    line.Host().Add<Row>().spacing = 10;
    auto& icon = Box("Icon", line.Host(), {{"width", "50"}, {"height", "50"}});
    auto& rest = Box("Rest", line.Host(), {{"height", "30"}});
    auto& cells = Box("Cells", window.Host());
    auto& grid = cells.Host().Add<Grid>();
    grid.columns = 3;
    grid.spacing = 10;
    grid.cellHeight = 20;
    for (int i = 0; i < 4; ++i) Box("Cell", cells.Host());
    // Takes part in neither the column's height nor its spacing and keeps to its own anchor in the
    // window's corner.
    auto& badge = Box("Badge", window.Host(),
                      {{"outsideLayout", "true"}, {"anchor", "top right"}, {"width", "20"}, {"height", "20"}});
    Arrange();
    // 10 + 40 + 5 + 50 + 5 + (20 + 10 + 20) + 10
    EXPECT_EQ(On(window), (Rect{0, 550, 400, 170}));
    EXPECT_EQ(On(title), (Rect{10, 670, 380, 40}));
    // The line starts 5 below the title, at 670 - 5 - 50 = 615. The lower "Rest" is centred in it,
    // 10 higher, and gets the width that the icon and the gap leave: 380 - 50 - 10 = 320.
    EXPECT_EQ(On(icon), (Rect{10, 615, 50, 50}));
    EXPECT_EQ(On(rest), (Rect{70, 625, 320, 30}));
    // The fourth cell opens the second row. Three columns with two gaps of 10 share 380, which
    // makes (380 - 20) / 3 = 120 for each.
    EXPECT_EQ(On(*cells.Host().Children()[3]->Get<RectTransform>()), (Rect{10, 560, 120, 20}));
    EXPECT_EQ(On(badge), (Rect{380, 700, 20, 20}));

    // What is hidden takes no room.
    title.SetActive(false);
    Arrange();
    // The title takes its 40 and one gap of 5 with it: 170 - 45 = 125.
    EXPECT_EQ(On(window), (Rect{0, 595, 400, 125}));
}

TEST_F(UiLayoutTest, SharesWhatIsLeftAndTakesBackWhatIsMissing) {
    auto& row = Box("Row", root, {{"width", "300"}, {"height", "50"}, {"anchor", "bottom left"}});
    row.Host().Add<Row>();
    auto& one = Box("One", row.Host(), {{"width", "60"}, {"grow", "1"}});
    auto& two = Box("Two", row.Host(), {{"width", "60"}, {"grow", "2"}});
    Arrange();
    // Of 300 units 120 are taken. The other 180 are shared 1 to 2, so the boxes get 60 + 60 and 60
    // + 120.
    EXPECT_EQ(On(one).w, 120);
    EXPECT_EQ(On(two), (Rect{120, 0, 180, 50}));

    auto& text = NewElement<Text>("Long", row.Host());
    text.text = "A text that is much too long for what the others have left of this row";
    Arrange();
    // The text wants more than there is, so nothing is left to grow into. Both boxes keep their
    // 60, and the text has to do with 300 - 120 = 180.
    EXPECT_EQ(On(one).w, 60);
    EXPECT_NEAR(On(text.Element()).w, 180, 0.1);
}

TEST_F(UiLayoutTest, GivesTextsTheRoomTheyNeed) {
    auto& text = NewElement<Text>("Text", root);
    text.text = "one line";
    text.fontSize = 20;
    Arrange();
    Vec2 line = text.Element().Size();
    EXPECT_EQ(line.y, 25);
    EXPECT_GT(line.x, 50);
    EXPECT_LT(line.x, 100);
    // Five units too few for the line, so it breaks in two and doubles the height to 50.
    text.Element().width = line.x - 5;
    Arrange();
    EXPECT_EQ(text.Element().Size(), (Vec2{line.x - 5, 50}));

    // The translation counts, not its source.
    Text::translate = [](const std::string& source) { return source == "one line" ? "two<br>lines" : source; };
    // Lets the text choose its width again, so that only the <br> of the translation can make a
    // second line.
    text.Element().width = RectTransform::automatic;
    Text::Retranslate();
    Arrange();
    EXPECT_EQ(text.Element().Size().y, 50);
    text.asWritten = true;
    Arrange();
    EXPECT_EQ(text.Element().Size(), line);
    // The function is shared by all texts, so it must not stay set for later tests.
    Text::translate = nullptr;
}

TEST_F(UiLayoutTest, LeavesElementsWhereAnimationsPutThem) {
    auto& box = Box("Box", root, {{"anchor", "top left"}, {"width", "100"}, {"height", "100"}});
    Arrange();
    // Moves the object itself, as an animation would, and not the field. The next Arrange has to
    // take the difference over into position instead of undoing it.
    box.Host().SetPosition(box.Host().Position() + Vec3{30, -20});
    Arrange();
    EXPECT_EQ(box.position, (Vec2{30, -20}));
    EXPECT_EQ(On(box), (Rect{30, 600, 100, 100}));
    // A copy stands at the same place, and both still follow their anchor.
    auto& copy = *box.Host().Clone(&root).Get<RectTransform>();
    Arrange({1280, 1280});
    // The canvas is now 1280 units high at the same scale, so the box stands at 1280 - 20 - 100 =
    // 1160.
    EXPECT_EQ(On(copy), (Rect{30, 1160, 100, 100}));
    EXPECT_EQ(On(box), On(copy));
}

TEST_F(UiLayoutTest, DrawsFromBackToFrontAndClips) {
    // A tenth of the reference size, so an element at 400 units is drawn at pixel 40.
    auto renderer = Renderer::OpenHidden(128, 72);
    auto paint = [&](Object& parent, const char* name, Rect area, Color color) -> Image& {
        auto& image = NewElement<Image>(name, parent);
        FromText("bottom left", image.Element().anchor);
        image.Element().position = {area.x, area.y};
        image.Element().SetSize({area.w, area.h});
        image.color = color;
        return image;
    };
    auto& back = paint(root, "Back", {0, 0, 1280, 720}, {0, 0, 1, 1});
    auto& masked = paint(root, "Masked", {100, 100, 200, 200}, {0, 1, 0, 1});
    masked.Host().Add<Mask>();
    // Starts 100 inside its parent, at 200, and is 500 large, but the mask ends at 300. Only the
    // pixels from 20 to 30 stay red.
    paint(masked.Host(), "Inside", {100, 100, 500, 500}, {1, 0, 0, 1});
    auto& faded = paint(root, "Faded", {600, 0, 600, 720}, {1, 1, 1, 1});
    faded.Host().Add<CanvasGroup>().alpha = 0.5f;
    auto& pie = paint(root, "Pie", {400, 400, 200, 200}, {1, 1, 1, 1});
    pie.fill = FillFrom::clockwise;
    pie.amount = 0.375f;  // up to the lower right corner
    // Keeps the background out of the hit checks below, where it would otherwise answer for every
    // empty spot.
    back.hittable = false;

    canvas.Arrange(renderer->Size());
    renderer->Begin({});
    canvas.Paint(*renderer);
    renderer->End();
    Pixels shown = renderer->Capture();
    // Counts y from the bottom like the canvas, while the rows of the picture count from the top.
    // Each channel is cut to one hex digit, so small differences in rounding rarely show.
    auto at = [&](int x, int y) {
        const uint8_t* p = shown.At(x, 71 - y);
        return fmt::format("{:x}{:x}{:x}", p[0] / 16, p[1] / 16, p[2] / 16);
    };
    EXPECT_EQ(at(5, 5), "00f");
    EXPECT_EQ(at(15, 15), "0f0");
    EXPECT_EQ(at(25, 25), "f00");
    EXPECT_EQ(at(35, 25), "00f");  // cut off
    // White at half strength over blue: red and green are about 127, and 127 / 16 gives 7.
    EXPECT_EQ(at(80, 25), "77f");
    // The pie's centre is at (50, 50), and 0.375 of a turn is 135 degrees from the top. The first
    // two points lie within that, the next two beyond it.
    EXPECT_EQ(at(53, 57), "fff");
    EXPECT_EQ(at(58, 47), "fff");
    EXPECT_EQ(at(52, 42), "00f");
    EXPECT_EQ(at(45, 55), "00f");

    // Presses see the same picture.
    EXPECT_EQ(canvas.Hit({25, 25})->name, "Inside");
    // The mask cuts off touches as well as the drawing.
    EXPECT_EQ(canvas.Hit({35, 25}), nullptr);
    faded.Host().Get<CanvasGroup>()->hittable = false;
    EXPECT_EQ(canvas.Hit({80, 25}), nullptr);
}

TEST_F(UiLayoutTest, ANoteMakesWayForButtonsBehindItAndReturnsOnceTheyHaveGone) {
    auto box = [this](const char* name) -> Object& {
        // All three boxes get the same place in the middle, and a later one lies in front.
        return Box(name, root, {{"width", "200"}, {"height", "100"}}).Host();
    };
    Object &behind = box("Behind"), &note = box("Note"), &inFront = box("InFront");
    behind.Add<Button>();
    note.Add<FreePlace>();
    inFront.Add<Button>();
    behind.SetActive(false);
    auto after = [&](double seconds) {
        // Lets the time pass in one go, then lays out several times at that same moment before the
        // place is read.
        world.clock.Advance(seconds);
        for (int frame = 0; frame < 8; ++frame) Arrange();
        return On(*note.Get<RectTransform>());
    };
    Rect home = after(0);
    EXPECT_EQ(home, (Rect{540, 310, 200, 100})) << "a menu that opens in front doesn't move it";
    behind.SetActive(true);
    Rect aside = after(5);
    // No common area: boxes that merely touch along an edge would pass too.
    EXPECT_EQ(aside.Overlap(home).w * aside.Overlap(home).h, 0);
    behind.SetActive(false);
    EXPECT_EQ(after(2), aside) << "what has just moved stays for a while";
    // Four seconds after the button has gone, the note is back.
    EXPECT_EQ(after(2), home);
}
