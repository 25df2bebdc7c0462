/*
 * Sets up the client for single screens, without a login or a patch. Start builds a new engine
 * over the built content, loads the tables and the UI scene and gives the client an empty user;
 * tests then show a screen, step the frames themselves and touch or measure it. End takes this
 * down again, and Start calls it first, so a test may start several times.
 */
#include "tests/support/ScreenFixture.h"

#include "engine/asset/TemplateReader.h"
#include "engine/device/Device.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/TextLayout.h"
#include "engine/reflect/Json.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Hand.h"
#include "game/core/app/TimeManager.h"
#include "game/core/assets/ResourceMgr.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UIManager.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/client/UserDataManager.h"

namespace fs = std::filesystem;

void ScreenFixture::Start(int width, int height, eLocale locale) {
    End();
    mEngine = std::make_unique<Engine>(Engine::Options{.title = "Test",
                                                       .content = "build/content",
                                                       .data = mRoot / "data",
                                                       .window = false,
                                                       .width = width,
                                                       .height = height});
    // As the patch leaves them.
    fs::path downloads = mEngine->device->DataFolder() / "AssetBundles";
    // True only when the folder was made just now, so a restart on the same disk doesn't copy the
    // bundles again.
    if (fs::create_directories(downloads)) {
        for (auto& file : fs::directory_iterator("build/content")) {
            // The copy loses its extension, "ui.bundle" becomes "ui", because bundles are opened
            // by their bare names below.
            if (file.path().extension() == ".bundle") fs::copy_file(file, downloads / file.path().stem());
        }
    }
    // The patch also says which bundles need which; here all that are needed stay open.
    for (auto& [bundle, needed] : FromJson<BundleDependences>(TempFolder::Read("build/content/DependenceInfo.bin"))) {
        // The handles are held until End; a bundle that nobody holds could close while others
        // still need it.
        for (auto& name : needed) mNeeded.push_back(Assets::I().Open(downloads / name));
    }
    constexpr const char* root =
        R"(<AppManager mGlobalMsgPopup="GlobalMsgPopup"><Object template="Prefabs/GlobalUICanvas"/></AppManager>)";
    // The clone is the app's root object. It has to exist before screens are opened.
    TemplateReader::Read("the test", "AppManager", root)->Clone();
    // The tables come out of the bundles, so this must follow the copying above. A table that
    // isn't there is reported as missing, not as empty text.
    TableMgr::Initialize([](const std::string& path) -> std::optional<std::string> {
        auto asset = ResourceMgr::I().Load<TextAsset>(path);
        return asset ? std::optional(asset->text) : std::nullopt;
    });
    LocalizeHelper::SetLocale(locale);
    // A user who owns nothing; Own fills in what a test needs.
    UserDataManager::I().SetUserInfo(std::make_shared<UserInfoClient>());
    TimeManager::I().SetTimeManager(now);
    // Additive, so that the root object made above stays.
    ResourceMgr::I().LoadScene("00_buildscenes_res_bundle_uiscene", "UIScene", LoadMode::Additive);
    Steps(2);
}

// Running touches and open bundles go before the engine they depend on. The tables and the
// translator are static and would otherwise reach into the next test. Does no harm when nothing
// has been started.
void ScreenFixture::End() {
    mPlayer.End();
    mNeeded.clear();
    mEngine.reset();
    TableMgr::Clear();
    Text::translate = nullptr;
}

Object& ScreenFixture::Show(const std::string& xml) {
    auto original = TemplateReader::Read("the test", "Screen", xml);
    // Hangs the screen below the UI scene's middle canvas, so Start must have run.
    return original->Clone(World::I().Find<UIManager>()->Host().Find("mMiddleCanvasTF"));
}

// Sets the amount, doesn't add to it, and keeps a single entry for each currency. Only the
// client's records change.
void ScreenFixture::Own(eSubTypeResource currency, const BigInteger& amount) {
    auto& owned = UserDataManager::I().userInfo->resourceInfos;
    for (auto& entry : owned) {
        if (entry->sub_type == currency) return entry->SetValue(amount);
    }
    auto entry = std::make_shared<ResourceInfoClient>();
    entry->sub_type = currency;
    entry->SetValue(amount);
    owned.push_back(entry);
}

void ScreenFixture::Steps(int frames) {
    // Each frame counts as 1/60 s however long it really takes, so 60 steps are one second of the
    // game.
    for (int i = 0; i < frames; ++i) mEngine->Step(1 / 60.);
}

static Task<> Store(Task<bool> task, std::optional<bool>* result) {
    *result = co_await task;
}

// An empty `done` means that the step is still running, which keeps it apart from a step that
// ended with false. There is no time limit, so a step must end by itself.
bool ScreenFixture::Play(Task<bool> step) {
    std::optional<bool> done;
    mPlayer.Run(Store(std::move(step), &done));
    while (!done) Steps(1);
    return *done;
}

bool ScreenFixture::Tap(const std::string& name) {
    // An element that has just appeared gets its place in this frame.
    Steps(1);
    return Play(Hand::Tap(name));
}

// The element's rectangle in pixels. Only the corner goes through the element's own placing; the
// size is scaled by the canvas alone, so at 2 pixels per unit an area of 100 by 30 becomes 200 by
// 60.
Rect ScreenFixture::OnScreen(const Object& element) {
    auto& canvas = *element.GetAbove<Canvas>();
    Rect area = element.Get<RectTransform>()->Area();
    Vec2 corner = canvas.ToScreen(element.WorldPlace() * Vec2{area.x, area.y});
    return {corner.x, corner.y, area.w * canvas.PixelsPerUnit(), area.h * canvas.PixelsPerUnit()};
}

std::vector<std::string> ScreenFixture::Misfits(const Object& screen) {
    std::vector<std::string> misfits;
    Vec2 display = Engine::I().renderer->Size();
    for (Text* text : screen.GetAllBelow<Text>()) {
        if (text->text.empty()) continue;
        // The display is widened by a pixel on each side, and another pixel may be lost below. On
        // a display 1280 wide, a text from 1200 to 1282 still passes, one to 1283 doesn't.
        Rect area = OnScreen(text->Host()), seen = area.Overlap({-1, -1, display.x + 2, display.y + 2});
        // Below a mask, as in a scrolled list, texts may well lie outside.
        bool isOutside = !text->Host().GetAbove<Mask>() && (seen.w < area.w - 1 || seen.h < area.h - 1);
        // Too wide even at its smallest scale: a width of 200 at 0.5 needs 100 and is cut in a box
        // of 90. Wrapped texts can go on in the next line instead.
        bool isCut = text->ContentWidth() * text->minScale > text->Element().Size().x + 1 && !text->wrap;
        if (isOutside || isCut || !text->Layout().Fits()) misfits.push_back(text->Path() + ": " + text->text);
    }
    return misfits;
}

// Takes in all lines captured so far, also those from before a restart.
std::vector<std::string> ScreenFixture::Complaints() const {
    std::vector<std::string> complaints;
    for (auto& line : mLog.Lines()) {
        if (line.level >= LogLevel::Warning) complaints.push_back(line.text);
    }
    return complaints;
}

Pixels ScreenFixture::Photograph(const std::string& name) {
    Pixels picture = mEngine->Picture();
    auto file = EncodePng(picture);
    fs::create_directories("build/pictures");
    TempFolder::Write("build/pictures/" + name + ".png", std::string(file.begin(), file.end()));
    return picture;
}
