// What screens take of a frame while nothing on them changes, while one thing does, and while a list scrolls.
#include "benchmarks/Budget.h"
#include "engine/draw/Renderer.h"
#include "engine/object/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ListAdapter.h"

namespace {

constexpr Vec2 screen{1280, 720};

// Marks which text of a row the list writes to; without it Fill would have to search the row's
// children.
class BenchSlot : public Component {
    COMPONENT(BenchSlot, text)
public:
    Ref<Text> text;
};
class BenchList : public ListAdapter<int, BenchSlot> {
    COMPONENT(BenchList)
    void Fill(BenchSlot& slot, const int& item, int) override { slot.text->text = std::to_string(item); }
};

// A row of a list as screens have them: a frame, a picture, two texts and a button with its own text.
std::unique_ptr<Object> MakeRow() {
    auto row = Object::NewTemplate("row");
    row->Add<RectTransform>().height = 70;
    row->Add<Image>();
    row->Add<Row>().spacing = 10;
    // Takes the component's description instead of its type, so it can only return a Component;
    // each caller casts to the type whose description it passed.
    auto add = [](Object& parent, auto& type) -> Component& {
        Object& object = Object::New("part", &parent);
        object.Add<RectTransform>();
        return object.Add(type);
    };
    add(*row, Image::Describe()).Host().Get<RectTransform>()->SetSize({60, 60});
    auto& text = static_cast<Text&>(add(*row, Text::Describe()));
    text.text = "Name of the thing";
    static_cast<Text&>(add(*row, Text::Describe())).text = "12,345";
    auto& button = add(*row, Button::Describe());
    button.Host().Get<RectTransform>()->width = 100;
    static_cast<Text&>(add(button.Host(), Text::Describe())).text = "받기";
    // The slot points at the first text, the name, so a list replaces "Name of the thing" with its
    // number and leaves "12,345" alone.
    row->Add<BenchSlot>().text = &text;
    return row;
}

// The world stands first because members are built in this order, and the canvas is made as soon
// as its turn comes. The pointers in rows don't own their objects.
struct Screens {
    World world;
    Canvas& canvas = Object::New("Canvas").Add<Canvas>();
    std::vector<Object*> rows;

    // 2000 elements in 33 windows.
    Screens() {
        // A row has 6 elements: itself, the picture, two texts, the button and the button's text.
        // 33 windows of 10 rows make 1980, and the windows themselves bring it to 2013.
        auto row = MakeRow();
        for (int window = 0; window < 33; ++window) {
            auto& column = NewElement<Column>("window", canvas.Host());
            for (int i = 0; i < 10; ++i) rows.push_back(&row->Clone(&column.Host()));
        }
        // The first layout, which has to place everything, is done here so that the benchmarks
        // time only the later ones.
        canvas.Arrange(screen);
    }
};

void UiLayoutUnchanged(benchmark::State& state) {
    Screens screens;
    for (auto _ : state) screens.canvas.Arrange(screen);
    SetBudget(state, 300'000);
}
BENCHMARK(UiLayoutUnchanged);

void UiLayoutAfterHiding(benchmark::State& state) {
    Screens screens;
    bool active = true;
    // Odd passes hide the row and even ones show it again, so each layout meets exactly one
    // change. Row 100 is the first one in the eleventh window.
    for (auto _ : state) {
        screens.rows[100]->SetActive(active = !active);
        screens.canvas.Arrange(screen);
    }
    SetBudget(state, 500'000);
}
BENCHMARK(UiLayoutAfterHiding);

void UiListScrolls(benchmark::State& state) {
    World world;
    Canvas& canvas = Object::New("Canvas").Add<Canvas>();
    auto& list = NewElement<BenchList>("list", canvas.Host());
    list.row = MakeRow();
    std::vector<int> items(1000);
    for (int i = 0; i < 1000; ++i) items[i] = i;
    list.SetItems(items);
    float offset = 0;
    for (auto _ : state) {
        // A pass scrolls 40 units, less than a row's height of 70, so rows enter the view bit by
        // bit. The 1000 rows are at least 70,000 high; starting over at 60,000 keeps the offset
        // well short of the end, where the list could scroll no further. One round takes 1500
        // passes.
        offset = std::fmod(offset + 40, 60000);
        list.ScrollTo({0, offset});
        // The world's frame follows the scrolling and precedes the layout, and all three are
        // counted.
        world.Frame(1.0 / 60);
        canvas.Arrange(screen);
    }
    SetBudget(state, 200'000);
}
BENCHMARK(UiListScrolls);

// Times the clone of a prepared window of 25 rows, 151 elements in all, together with its first
// layout. Building the template stays outside the loop.
void UiScreenOpens(benchmark::State& state) {
    World world;
    Canvas& canvas = Object::New("Canvas").Add<Canvas>();
    auto row = MakeRow();
    auto window = Object::NewTemplate("window");
    window->Add<RectTransform>();
    window->Add<Column>();
    for (int i = 0; i < 25; ++i) row->Clone(window.get());
    for (auto _ : state) {
        Object& shown = window->Clone(&canvas.Host());
        canvas.Arrange(screen);
        state.PauseTiming();
        // Destroying the window and the frame after it aren't timed; they keep the windows of
        // earlier passes from piling up on the canvas and slowing the later layouts.
        shown.Destroy();
        world.Frame(1.0 / 60);
        state.ResumeTiming();
    }
    SetBudget(state, 8'000'000);
}
BENCHMARK(UiScreenOpens);

}  // namespace
