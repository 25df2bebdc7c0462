/*
 * Packs small bundles into a temporary folder, opens them through Assets and checks the sprites,
 * templates, texts and scenes that come out, along with the faults that were logged. Atlas makes
 * the files of a picture bundle, Pack turns files into a bundle on disk, and Faults lists the log
 * so far. Several tests also draw with a hidden renderer and read the pixels back, because some
 * work, such as unpacking a page, happens only when a picture is drawn.
 */
#include "engine/asset/Assets.h"
#include "engine/asset/PageFile.h"

#include <gmock/gmock.h>

#include "engine/animate/AnimationSet.h"
#include "engine/asset/Archive.h"
#include "engine/device/Log.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Pixels.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/TextBlock.h"
#include "engine/object/World.h"
#include "tests/support/TempFolder.h"

using testing::ElementsAre;

namespace {

class TestPicture : public Component {
    // The fields named here can be set by attributes in templates and scenes, as Shop.xml does
    // with sprite and row.
    COMPONENT(TestPicture, sprite, row)
public:
    SpritePtr sprite;
    TemplatePtr row;
};

class AssetTest : public testing::Test {
protected:
    using Files = std::map<std::string, std::string>;
    std::filesystem::path Pack(const std::string& name, const Files& files) {
        ArchiveWriter archive;
        for (auto& [file, bytes] : files) archive.Add(file, bytes);
        TempFolder::Write(mFolder / name, archive.Finish());
        return mFolder / name;
    }
    // An atlas with one page and these white pictures, 4 pixels each, side by side.
    static Files Atlas(const std::string& name, const std::vector<std::string>& pictures) {
        // For "coin" and "gem" the page is 8 by 4 pixels, with coin at x 0 and gem at x 4. The
        // doubled braces in the formats come out as single ones, and "left" becomes the first
        // border of the sprite.
        std::string sprites;
        for (size_t i = 0; i < pictures.size(); ++i)
            sprites += fmt::format("{}\"{}\":{{\"page\":0,\"x\":{},\"y\":0,\"w\":4,\"h\":4,\"left\":1}}", i ? "," : "",
                                   pictures[i], i * 4);
        Pixels white(int(pictures.size()) * 4, 4);
        std::ranges::fill(white.rgba, 255);
        return {{name + ".atlas", fmt::format("{{\"pages\":[\"{}_0.page\"],\"sprites\":{{{}}}}}", name, sprites)},
                {name + "_0.page", EncodePage(white)}};
    }
    std::vector<std::string> Faults() {
        std::vector<std::string> lines;
        for (auto& line : mLog.Lines()) lines.push_back(line.text);
        return lines;
    }

    TempFolder mFolder;
    LogCapture mLog;
    World mWorld;
    std::unique_ptr<Renderer> mRenderer = Renderer::OpenHidden(100, 25);
    // Members are destroyed in reverse order, so the assets go before the renderer whose pointer
    // they were given. Keep them declared after it.
    Assets mAssets{mRenderer.get()};
};

}  // namespace

TEST_F(AssetTest, PicturesComeFromTheirAtlasAndOutliveTheirBundle) {
    mAssets.OpenBuiltin(Pack("builtin.bundle", Atlas("builtin", {"no_image", "theme/panel"})));
    auto file = Pack("a_icons", Atlas("A_Icons", {"coin", "gem"}));
    auto sprite = [&](const std::string& path) { return mAssets.Find<Sprite>(path); };

    EXPECT_TRUE(sprite("theme/panel")->texture);
    // Nobody can supply the atlas yet, so the sprite is empty. That result must not be remembered,
    // because the same path succeeds below once a handler is there.
    EXPECT_FALSE(sprite("A/Icons/gem"));
    std::shared_ptr<Bundle> asked;
    Scope game;
    // Called when a path needs an atlas that isn't open. The name arrives with an underscore for
    // the slash, A_Icons for A/Icons/gem, and the handler answers with the atlas of the bundle it
    // has just opened.
    mAssets.atlasRequested.Add(game, [&](const std::string& atlas) {
        EXPECT_EQ(atlas, "A_Icons");
        asked = mAssets.Open(file);
        return asked->Atlas();
    });
    SpritePtr gem = sprite("A/Icons/gem");
    ASSERT_TRUE(gem && asked);
    EXPECT_EQ(gem->path, "A/Icons/gem");
    EXPECT_EQ(gem->source, (Rect{4, 0, 4, 4}));
    EXPECT_EQ(gem->border[0], 1);
    EXPECT_EQ(gem->texture, asked->Load<Sprite>("coin")->texture);

    // This gives up the test's hold on the bundle. The sprite must keep its page alone, still 8
    // pixels wide for two pictures.
    asked = nullptr;
    EXPECT_EQ(gem->texture->Width(), 8);
    EXPECT_THAT(Faults(), ElementsAre());
}

TEST_F(AssetTest, BundlesHoldTemplatesTextsAndScenes) {
    auto files = Atlas("A", {"coin"});
    files["Shop.xml"] = "<TestPicture sprite=\"coin\" row=\"ShopRow\"/>";
    files["ShopRow.xml"] = "<Object tag=\"row\"/>";
    files["Items.csv"] = "id\n1\n";
    files["Town.scene"] = "<Scene><TestPicture name=\"Sky\" sprite=\"A/coin\"/><Object name=\"Ground\"/></Scene>";
    auto bundle = mAssets.Open(Pack("a", files));
    ASSERT_TRUE(bundle);
    EXPECT_EQ(bundle->Load<TextAsset>("Items")->text, "id\n1\n");

    auto shop = bundle->Load<TestPicture>("Shop");
    ASSERT_TRUE(shop);
    // Both ways lead to the same object: a template is loaded once and shared, not copied for each
    // caller.
    EXPECT_EQ(&shop->Host(), mAssets.Find<Object>("A/Shop").get());
    EXPECT_TRUE(shop->sprite);
    EXPECT_EQ(shop->row->tag, "row");

    EXPECT_THAT(bundle->Scenes(), ElementsAre("Town"));
    // The world gets the text of a scene through this function, so it has to be set before
    // LoadScene.
    mWorld.sceneSource = [&](const std::string& name) { return mAssets.ReadScene(name); };
    mWorld.LoadScene("Town", LoadMode::Single);
    mWorld.Frame(0.1);
    EXPECT_EQ(mWorld.ActiveScene().Roots().size(), 2u);
    EXPECT_TRUE(mWorld.Find<TestPicture>()->sprite);
    EXPECT_THAT(Faults(), ElementsAre());
}

TEST_F(AssetTest, WhatIsMissingOrDamagedIsOneLine) {
    TempFolder::Write(mFolder / "cut", "PK no more");
    auto files = Atlas("A", {"coin"});
    files["A_0.page"] = "no picture";
    files["Broken.xml"] = "<Object>\n<";
    files["Odd.xml"] = "<Object>\n<TestPicture sprite=\"A/none\"/></Object>";
    auto bundle = mAssets.Open(Pack("a", files));
    // Everything is asked for twice, but each fault may be logged only once. Odd still loads
    // without its sprite, and the damaged page goes unnoticed until the picture is drawn, which is
    // why its line comes last.
    for (int i = 0; i < 2; ++i) {
        EXPECT_FALSE(mAssets.Open(mFolder / "cut"));
        EXPECT_FALSE(bundle->Load<TextAsset>("None"));
        EXPECT_FALSE(bundle->Load<Object>("Broken"));
        EXPECT_TRUE(bundle->Load<Object>("Odd"));
        Painter(*mRenderer, {}).Draw(*bundle->Load<Sprite>("coin"), {});
    }
    EXPECT_THAT(Faults(),
                ElementsAre(testing::HasSubstr("cut"), "a/None: there is no such asset",
                            testing::StartsWith("a/Broken.xml:2: "), "a/Odd.xml:2: there is no asset \"A/none\"",
                            testing::StartsWith("a/A_0.page: ")));
}

TEST_F(AssetTest, PicturesStandInTextsButNotInWhatPlayersWrite) {
    auto icons = mAssets.Open(Pack("icons.bundle", Atlas("Icons", {"gold"})));
    TextBlock text(std::make_shared<Font>());
    TextStyle style{.letters = {.color = {1, 0, 0, 1}, .size = 20}};
    text.Set("가<sprite=Icons/gold>나", style);
    float left = text.Layout().Caret(1).x;
    // The picture counts as one character, between carets 1 and 2. It takes 1.2 times the letter
    // size: 20 * 1.2 = 24.
    EXPECT_FLOAT_EQ(text.Layout().Caret(2).x, left + 24);
    mRenderer->Begin({0, 0, 0, 1});
    text.Draw(*mRenderer, {});
    // The green channel tells them apart: 255 in the white picture, 0 in red letters and on the
    // black ground. Row 12 is the middle of the 25.
    Pixels shown = mRenderer->Capture();
    // The letters are red; the picture keeps its own colour.
    for (int x = 0; x < 100; ++x)
        EXPECT_EQ(shown.At(x, 12)[1], x + 0.5f >= left && x + 0.5f < left + 24 ? 255 : 0) << x;

    // With true as the last argument, tags are not read and stay as plain characters.
    text.Set("<sprite=Icons/gold>", style, {}, {500, 50}, true);
    EXPECT_EQ(text.Layout().Text().characters, U"<sprite=Icons/gold>");
    // A picture that can't be found leaves its tag standing as text and logs a fault, while the
    // tag inside noparse isn't even looked up.
    text.Set("<noparse><sprite=Icons/gold></noparse><sprite=Icons/lead>", style);
    EXPECT_EQ(text.Layout().Text().characters, U"<sprite=Icons/gold><sprite=Icons/lead>");
    EXPECT_THAT(Faults(), ElementsAre("there is no asset \"Icons/lead\""));
}

TEST_F(AssetTest, LargeScreensShowTheFineTwinOfAnEnlargedPicture) {
    // Only the twin has a red pixel, in the lower right corner.
    Pixels twin(12, 9);
    std::ranges::copy(std::array{255, 0, 0, 255}, twin.At(10, 8));
    Files files = Atlas("Icons", {"gold", "gem"});
    files["Icons_1.page"] = EncodePage(twin);
    files["Icons.atlas"] = R"({"pages":["Icons_0.page","Icons_1.page"],
                               "sprites":{"gem":{"x":4,"w":4,"h":4,"finePage":1,"fineX":3,"fineY":1}}})";
    auto icons = mAssets.Open(Pack("icons.bundle", files));
    auto gem = mAssets.Find<Sprite>("Icons/gem");
    icons = nullptr;
    auto showsTwin = [&](int screen, float size) {
        auto renderer = Renderer::OpenHidden(screen, screen);
        renderer->Begin({0, 0, 0, 1});
        // The part is the lower right quarter of the gem, which starts at x 4 on its page. The
        // twin is twice as fine and starts at 3, 1, so its last pixel is 3 + 7, 1 + 7, the red one
        // at 10, 8.
        Painter(*renderer, {}).DrawPart(*gem, {6, 2, 2, 2}, {0, 0, size, size}, {});
        Pixels shown = renderer->Capture();
        const uint8_t* corner = shown.At(int(size) - 1, screen - 1);
        return corner[0] == 255 && corner[1] == 0;
    };
    // The twin needs both a large screen and enlargement: two pixels drawn 4 wide are enlarged,
    // drawn 2 wide they are not.
    EXPECT_FALSE(showsTwin(720, 4));
    EXPECT_FALSE(showsTwin(1080, 2));
    EXPECT_TRUE(showsTwin(1080, 4));
}

TEST_F(AssetTest, PagesAreUnpackedWhenDrawnAndFreedWhenIdle) {
    // Each picture has a page of 64 bytes, and each reading of a page is noted.
    struct NotedFiles : BundleFiles {
        std::vector<std::string> Names() const override { return {}; }
        bool Has(const std::string&) const override { return true; }
        std::string Place(const std::string& name) const override { return name; }
        std::string Read(const std::string& name) const override {
            read += name;
            return Atlas("A", {"white"}).at("A_0.page");
        }
        // Mutable because Read is const but has to note the name.
        mutable std::string read;
    };
    auto files = std::make_shared<NotedFiles>();
    SpriteAtlas atlas({.bytes = R"({"pages":["a","b","c"], "sprites":{"a":{"page":0,"w":4,"h":4},
                                    "b":{"page":1,"w":4,"h":4}, "c":{"page":2,"w":4,"h":4}}})",
                       .files = files});
    // Draws a frame, and tells which pages it has read. There is room for one idle page, for three frames.
    auto frame = [&](const std::string& pictures, float x = 0) {
        mRenderer->Begin({0, 0, 0, 1});
        for (char name : pictures) Painter(*mRenderer, {}).DrawOver(*atlas.Find({name}), {x, 0, 4, 4}, {});
        // The rows of the capture run from the top, so this is the lower left pixel. At x -3 a
        // picture 4 wide still covers it, at -10 it doesn't.
        EXPECT_EQ(mRenderer->Capture().At(0, 24)[0] == 255, !pictures.empty() && std::abs(x) < 4);
        SpriteAtlas::ForgetIdlePages(3, 64);
        return std::exchange(files->read, "");
    };
    EXPECT_EQ(frame("abc", -10), "") << "they are beside the screen";
    EXPECT_EQ(frame("abc", -3), "abc");
    for (int i = 0; i < 5; ++i) EXPECT_EQ(frame("abc"), "") << "what is shown stays, however much it is";
    // After these two frames b has been idle for two and c for one. Together they take 128 bytes
    // where 64 are allowed, so b goes and c stays. Later c is the only idle page and would fit,
    // but four frames are more than the three allowed.
    frame("ac");
    frame("a");
    EXPECT_EQ(frame("abc"), "b") << "the one that was idle longest has made room";
    for (int i = 0; i < 4; ++i) frame("ab");
    EXPECT_EQ(frame("abc"), "c") << "it has been idle too long";
}

TEST(PageFile, ADamagedPageIsRefused) {
    const std::string page = EncodePage(Pixels(3, 2));
    EXPECT_EQ(DecodePage(page).height, 2);
    for (size_t length = 0; length < page.size(); ++length)
        EXPECT_THROW(DecodePage(page.substr(0, length)), std::runtime_error) << length;
    // Narrower and wider than its pixels, without width, and larger than any memory.
    for (auto [at, byte] : {std::pair(0, 2), {0, 4}, {0, 0}, {3, 127}}) {
        std::string changed = page;
        // The page is 3 pixels wide, so a first byte of 2 or 4 contradicts the pixels that follow.
        changed[size_t(at)] = char(byte);
        EXPECT_THROW(DecodePage(changed), std::runtime_error) << at << ": " << byte;
    }
}
