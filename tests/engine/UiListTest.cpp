/*
 * Drives a scrolling list and a grid of text rows through real frames and compares what is in
 * sight with the expected lines. The fixture hooks canvas layout and tap watching into the world's
 * Layout phase, so changes to items, offsets or input are mostly checked after Frames has run.
 * AddList builds a window of 400 x 300 with a row template, the list clones rows from it and Fill
 * writes the text, and Seen reads the result back as distances from the window's upper edge. The
 * expected numbers follow from that window and the row heights.
 */
#include <gtest/gtest.h>

#include "engine/object/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Input.h"
#include "engine/ui/ListAdapter.h"
#include "engine/ui/Text.h"

namespace {

// Counts the Fill calls of LineList, while LineGrid leaves it alone. It outlives a test, so the
// fixture's constructor sets it back to 0.
int filled = 0;

class LineSlot : public Component {
    COMPONENT(LineSlot, text)
public:
    Ref<Text> text;
};

// A line of "\n" more is a row that is higher.
class LineList : public ListAdapter<std::string, LineSlot> {
    COMPONENT(LineList)
    void Fill(LineSlot& slot, const std::string& line, int) override {
        slot.text->text = line;
        ++filled;
    }
};
class LineGrid : public ListAdapter<std::string, LineSlot> {
    COMPONENT(LineGrid)
public:
    LineGrid() { columns = 5; }

private:
    void Fill(LineSlot& slot, const std::string& line, int) override { slot.text->text = line; }
};

struct UiListTest : testing::Test {
    World world;
    Input input;
    Canvas& canvas = Object::New("Canvas").Add<Canvas>();

    UiListTest() {
        // Elements are placed before the taps are watched, so a press is judged against this
        // frame's layout. The canvas is 1280 x 720 with y going up, which puts the list's window
        // at y 420 to 720.
        world.OnPhase(Phase::Layout, [this] {
            Canvas::ArrangeAll({1280, 720});
            input.WatchTaps();
        });
        filled = 0;
    }
    void Frames(int count) {
        for (int i = 0; i < count; ++i) world.Frame(1.0 / 60);
    }

    // 400 wide, 300 high, at the upper left.
    template <class T>
    T& AddList(float rowHeight) {
        auto& area = NewElement<Image>("list", canvas.Host());
        FromText("top left", area.Element().anchor);
        area.Element().SetSize({400, 300});
        auto row = Object::NewTemplate("row");
        auto& rect = row->Add<RectTransform>();
        rect.height = rowHeight;
        auto& slot = row->Add<LineSlot>();
        // A negative height leaves the size to the content, and the Column supplies it from the
        // text below.
        if (rowHeight < 0) row->Add<Column>();
        Object& text = Object::New("text", row.get());
        text.Add<RectTransform>();
        // Points at the text inside the template. The tests read different lines from different
        // rows, so they rely on a clone's slot pointing at the clone's own text.
        slot.text = &text.Add<Text>();
        slot.text->fontSize = 16;  // 20 a line
        auto& list = area.Host().Add<T>();
        list.row = std::move(row);
        return list;
    }
    static std::vector<std::string> Lines(int count, const char* name = "line ") {
        std::vector<std::string> lines;
        for (int i = 0; i < count; ++i) lines.push_back(name + std::to_string(i));
        return lines;
    }
    // The lines in sight with their distance from the upper edge of the window.
    static std::map<int, std::string> Seen(ListView& list) {
        // Keyed by distance, so of two rows at the same place one would hide the other here. A row
        // that is partly scrolled out above has a negative key: 100 high at -50 counts as seen, at
        // -100 it does not, nor does one at 300.
        std::map<int, std::string> seen;
        auto& view = *list.Host().Get<RectTransform>();
        for (LineSlot* slot : list.Host().GetAllBelow<LineSlot>()) {
            auto& rect = *slot->Host().Get<RectTransform>();
            float top = slot->Host().WorldPosition().y + rect.Area().y + rect.Area().h;
            float edge = list.Host().WorldPosition().y + view.Area().y + view.Area().h;
            int at = int(std::lround(edge - top));
            if (at < 300 && at + rect.Size().y > 0) seen[at] = slot->text->text;
        }
        return seen;
    }
};

using SeenLines = std::map<int, std::string>;

}  // namespace

TEST_F(UiListTest, HasObjectsOnlyForWhatIsInSight) {
    auto& list = AddList<LineList>(100);
    list.InitAdapter();
    auto lines = Lines(1000);
    list.SetItems(lines);
    lines[0] = "changed";
    Frames(1);
    EXPECT_EQ(Seen(list), (SeenLines{{0, "line 0"}, {100, "line 1"}, {200, "line 2"}}));
    EXPECT_EQ(list.NormalizedPosition(), 1);

    // Thrown through a thousand rows, it makes no more than fit.
    while (list.Offset().y < 50000) {
        input.Scroll({100, 600}, -7);
        Frames(1);
    }
    // Three rows of 100 fill the window and a fourth shows when they stand askew, so five is a
    // tight bound however far one scrolls.
    EXPECT_LE(list.Host().GetAllBelow<LineSlot>(true).size(), 5u);
    // The way down passes 50000 / 100 = 500 rows, so 520 leaves no room for filling rows much more
    // than once on average.
    EXPECT_LT(filled, 520);
    list.ScrollToItem(500);
    // Asked before the next frame: the jump itself must already have made and filled the row.
    EXPECT_EQ(list.RowOf(500)->Get<LineSlot>()->text->text, "line 500");
    Frames(1);
    EXPECT_EQ(Seen(list).at(0), "line 500");
    list.RequestScrollToEnd();
    Frames(1);
    EXPECT_EQ(Seen(list), (SeenLines{{0, "line 997"}, {100, "line 998"}, {200, "line 999"}}));
    EXPECT_EQ(list.NormalizedPosition(), 0);

    filled = 0;
    list.SetItems({});
    Frames(1);
    EXPECT_TRUE(Seen(list).empty());
    EXPECT_EQ(filled, 0);
    list.RequestScrollToEnd();
}

TEST_F(UiListTest, KeepsTheEndOrTheStartInPlace) {
    auto& list = AddList<LineList>(100);
    list.SetItems(Lines(10));
    list.ScrollToItem(9);
    Frames(1);
    // With true the end stays in place: the offset goes from 700 to 800 and the new row comes into
    // sight. With false, below, the offset stays at 800 and "newer" waits under the edge.
    list.Data->InsertOneAtEnd("new", true);
    Frames(1);
    EXPECT_EQ(Seen(list), (SeenLines{{0, "line 8"}, {100, "line 9"}, {200, "new"}}));
    list.Data->InsertOneAtEnd("newer", false);
    Frames(1);
    EXPECT_EQ(Seen(list).at(200), "new");
    // Two rows fewer above take 200 off the offset, 800 to 600, so "new", now item 8, still stands
    // at 800 - 600 = 200.
    list.Data->RemoveItems(0, 2, true);
    Frames(1);
    EXPECT_EQ(Seen(list).at(200), "new");
    // The two rows left are 200 high, less than the window, so they begin at its upper edge.
    list.RemoveItemsFrom(0, 8);
    Frames(1);
    EXPECT_EQ(Seen(list), (SeenLines{{0, "new"}, {100, "newer"}}));

    // A fling goes on while items come.
    list.SetItems(Lines(200));
    // The finger drags 20 up in a frame and lets go. The offset is then taken before the item is
    // added, and ten frames later it must have run on by more than 50.
    input.Press(0, {100, 500});
    for (int i = 1; i < 10; ++i) {
        input.Move(0, {100, 500.f + float(i) * 20});
        Frames(1);
    }
    input.Release(0, {100, 680});
    float before = list.Offset().y;
    list.AddOneAtEnd("last");
    Frames(10);
    EXPECT_GT(list.Offset().y, before + 50);
}

TEST_F(UiListTest, RowsTakeTheHeightOfTheirContent) {
    auto& list = AddList<LineList>(RectTransform::automatic);
    std::vector<std::string> lines;
    for (int i = 0; i < 100; ++i) lines.push_back(std::to_string(i) + (i % 2 ? "<br>second" : ""));
    list.SetItems(lines);
    Frames(1);
    // 20 and 40 in turn, and no gap in the first frame.
    auto seen = Seen(list);
    EXPECT_EQ(seen.at(20), "1<br>second");
    EXPECT_EQ(seen.at(60), "2");
    // Five pairs of 20 + 40 fill the 300 exactly, so row 10 would begin at 300 and is out of
    // sight.
    EXPECT_EQ(seen.size(), 10u);

    // The end is found although the sizes on the way there are only guessed.
    list.RequestScrollToEnd();
    Frames(1);
    seen = Seen(list);
    EXPECT_EQ(seen.at(260), "99<br>second");
    // Scrolling up by so much moves what is in sight by so much, whatever the rows above turn out to be.
    input.Scroll({100, 600}, 1);
    Frames(1);
    // With row 99 at 260, row 97 stood at 200. One notch of the wheel moves it by 80 to 280.
    EXPECT_EQ(Seen(list)[280], "97<br>second");
}

TEST_F(UiListTest, GridsScrollByGroups) {
    auto& grid = AddList<LineGrid>(100);
    grid.columns = 4;
    grid.SetItems(Lines(42));
    Frames(1);
    auto* cell = grid.RowOf(5);
    ASSERT_TRUE(cell);
    EXPECT_EQ(cell->Get<RectTransform>()->Size(), (Vec2{100, 100}));
    // Cell 5 of a grid with four columns is in group 1, column 1: one cell of 400 / 4 = 100 to the
    // right of cell 0 and one down.
    EXPECT_EQ(cell->WorldPosition() - grid.RowOf(0)->WorldPosition(), (Vec2{100, -100}));
    grid.ScrollToGroup(3);
    Frames(1);
    EXPECT_EQ(grid.Offset().y, 300);
    // Item 11 closes group 2, which has just left the window, and item 12 opens group 3.
    EXPECT_FALSE(grid.RowOf(11));
    EXPECT_TRUE(grid.RowOf(12));
    grid.ScrollToItem(41);
    Frames(1);
    // 42 items make 11 groups. Item 41 is in the last, so the offset stops at the end of the
    // content, 800.
    EXPECT_EQ(grid.Offset().y, 11 * 100 - 300);
}

TEST_F(UiListTest, CopiesOfALiveListStartAnew) {
    auto& list = AddList<LineList>(100);
    list.SetItems(Lines(10));
    Frames(2);
    // The original has rows on show when it is cloned. Had the copy kept them, Seen would find
    // more than its one line.
    auto& copy = *list.Host().Clone(&canvas.Host()).Get<LineList>();
    copy.SetItems(Lines(1, "copy "));
    Frames(2);
    EXPECT_EQ(Seen(copy), (SeenLines{{0, "copy 0"}}));
    EXPECT_EQ(Seen(list), (SeenLines{{0, "line 0"}, {100, "line 1"}, {200, "line 2"}}));
}

TEST_F(UiListTest, APressBelongsToTheItemThatItBeganOn) {
    auto& list = AddList<LineList>(100);
    auto row = list.row->CloneTemplate();
    row->Add<Button>();
    list.row = std::move(row);
    list.SetItems(Lines(100));
    Frames(1);
    std::string clicked;
    Scope ear;
    // The event belongs to the type and not to one button, so the handler takes the line from the
    // row that was clicked.
    Button::clicked.Add(ear, [&](Button& button) { clicked += button.Host().Get<LineSlot>()->text->text; });
    // Presses 40 below the window's upper edge, inside the first row, makes the change while the
    // finger is down, and lets go after a frame. Emptying clicked on return keeps one try out of
    // the next.
    auto clickAround = [&](auto change) {
        input.Press(0, {100, 680});
        change();
        Frames(1);
        input.Release(0, {100, 680});
        return std::exchange(clicked, {});
    };
    EXPECT_EQ(clickAround([&] { list.SetItems(Lines(100)); }), "line 0") << "a redraw takes no press away";
    EXPECT_EQ(clickAround([&] { list.RemoveItemsFrom(0, 1); }), "");
    EXPECT_EQ(clickAround([&] { list.ScrollToItem(50); }), "");
    Frames(30);  // a player sees first what lies there now
    EXPECT_EQ(clickAround([] {}), "line 51");
}

TEST_F(UiListTest, ARedrawHidesNoRowThoughTheyDifferInHeight) {
    auto& list = AddList<LineList>(-1);
    std::vector<std::string> lines = Lines(30);
    for (int i = 5; i < 10; ++i) lines[size_t(i)] = "four<br>lines<br>are<br>tall";
    list.SetItems(lines);
    Frames(2);
    auto seen = Seen(list);
    // The list is not scrolled, so the rows in sight begin at item 0 and the count gives the
    // lowest. Five rows of 20 and then rows of 80 put item 7 at 260, cut by the edge.
    Object* lowest = list.RowOf(int(seen.size()) - 1);
    ASSERT_TRUE(lowest);
    Life shown = lowest->Get<LineSlot>()->shown.GetLife();
    list.SetItems(lines);
    // Taken before the redraw, this life must still go on: the row was not hidden and shown again
    // on the way.
    EXPECT_TRUE(shown.Goes());
    EXPECT_EQ(Seen(list), seen);
}

TEST_F(UiListTest, MakesRoomForItsBarWhileThatShows) {
    for (bool vertical : {true, false}) {
        auto& list = AddList<LineList>(vertical ? 100 : -1);
        list.vertical = vertical, list.horizontal = !vertical;
        auto& bar = NewElement<RectTransform>("bar", list.Host());
        bar.width = 14;
        list.bar = &bar;
        // The size across the scrolling direction, which is where the bar takes its room.
        auto across = [&](RectTransform& rect) { return vertical ? rect.Size().x : rect.Size().y; };
        float whole = vertical ? 400 : 300;
        list.SetItems(Lines(1000));
        Frames(1);
        EXPECT_EQ(across(*list.RowOf(0)->Get<RectTransform>()), whole - 14);
        EXPECT_EQ(across(bar), 14);
        // In proportion, 300 of 100000 would leave the vertical bar less than one unit long, so it
        // needs a least length.
        EXPECT_GT(vertical ? bar.Size().y : bar.Size().x, 30) << "long enough to be seen";
        list.SetItems(Lines(10));
        Frames(1);
        Vec2 first = bar.Size();
        Frames(1);
        EXPECT_EQ(bar.Size(), first) << "right from the first frame";
        // Two rows of 100 fit into 300, so the vertical bar has nothing to scroll and its 14 go
        // back to the rows.
        list.SetItems(Lines(2));
        Frames(1);
        EXPECT_EQ(across(*list.RowOf(0)->Get<RectTransform>()), whole);
    }
}
