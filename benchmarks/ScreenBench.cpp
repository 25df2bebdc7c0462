// Opening a screen of 150 elements, dressed by the theme: when it is read for the first time, and when it is known.
#include "benchmarks/Budget.h"
#include "engine/Engine.h"
#include "engine/asset/TemplateReader.h"
#include "engine/ui/Canvas.h"
#include "tools/ContentBuilder.h"

namespace {

struct Screens {
    Screens() {
        // Built before the engine starts, because the engine is given this same folder as its
        // content.
        ContentBuilder("content", "build/content").Build("theme");
        engine = std::make_unique<Engine>(
            Engine::Options{.content = "build/content",
                            .data = std::filesystem::temp_directory_path() / "screen-benchmark",
                            .window = false});
        canvas = &Object::New("Canvas");
        canvas->Add<Canvas>();
        // Each of the 25 rows has 6 elements: the row, the slot, the column, its two texts and the
        // button. That makes 150, and the window around them is one more.
        text = "<Object style=\"window\" title=\"우편함\">";
        for (int i = 0; i < 25; ++i)
            text += R"(<Row style="row" padding="16 10" spacing="16">
                           <Object style="slot"/>
                           <Column grow="1"><Text text="출석 보상"/><Text style="small" text="7일 남음"/></Column>
                           <Button style="go" text="받기"/>
                       </Row>)";
        text += "</Object>";
        // Its pictures are those of every screen: they were read when the game started.
        Read();
    }
    // Parses the text anew at each call. The caller owns the result, a template that shows nothing
    // until it is cloned onto the canvas.
    std::unique_ptr<Object> Read() const { return TemplateReader::Read("Screen.xml", "Screen", text); }
    std::unique_ptr<Engine> engine;
    Object* canvas;
    std::string text;
};

// Reads within the loop, so parsing is part of each pass, as are the clone, its Destroy and the
// release of the template when the body ends.
void OpenScreenFirst(benchmark::State& state) {
    Screens screens;
    for (auto _ : state) {
        auto screen = screens.Read();
        screen->Clone(screens.canvas).Destroy();
        // The step gives the engine a turn after the Destroy, without game time passing and
        // without being counted.
        state.PauseTiming();
        screens.engine->Step(0);
        state.ResumeTiming();
    }
    SetBudget(state, 8'000'000);
}
BENCHMARK(OpenScreenFirst);

void OpenScreenAgain(benchmark::State& state) {
    Screens screens;
    // Read once, ahead of the loop: what is left to measure is cloning a known template and
    // destroying the clone, for an eighth of the budget above.
    auto screen = screens.Read();
    for (auto _ : state) {
        screen->Clone(screens.canvas).Destroy();
        state.PauseTiming();
        screens.engine->Step(0);
        state.ResumeTiming();
    }
    SetBudget(state, 1'000'000);
}
BENCHMARK(OpenScreenAgain);

}  // namespace
