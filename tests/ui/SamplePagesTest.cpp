/*
 * Drives two sample pages, HeroPage and ShopPage, as a player would. Start opens the screen in a
 * size and language, puts in the texts and gives the player gold and diamonds; Open then builds a
 * page from its XML and lets 1.5 seconds pass. One test checks both pages in four shapes and three
 * languages, the other holds the level-up button until gold or levels run out.
 */
#include "tests/ui/SamplePages.h"

#include "engine/reflect/Csv.h"
#include "engine/ui/Hand.h"
#include "game/tables/TableMgr.h"
#include "game/tables/TextTables.h"
#include "tests/support/ScreenFixture.h"

namespace {

using testing::IsEmpty;

struct SamplePagesTest : ScreenFixture {
    void Start(int width = 1280, int height = 720, eLocale locale = eLocale::Korean) {
        ScreenFixture::Start(width, height, locale);
        auto texts = FromCsv<tc_localization>(TempFolder::Read("tests/ui/pages/texts.csv"));
        for (auto& row : TableMgr::GetAllList<tc_localization>()) {
            // A row of the pages' own file wins over a loaded row with the same key.
            if (!Exists(texts, [&](auto& own) { return own.KEY == row->KEY; })) texts.push_back(*row);
        }
        TableMgr::Put(std::move(texts));
        Own(eSubTypeResource::gold, 864'200);
        Own(eSubTypeResource::diamond, 3'250);
    }
    template <class Page>
    Page& Open() {
        Object& page = ShowFile(fmt::format("tests/ui/pages/{}.xml", Page::Describe().name));
        Wait(1.5);
        return *page.Get<Page>();
    }
};

struct Shape {
    int width, height;
};
struct SamplePagesInEveryShape : SamplePagesTest, testing::WithParamInterface<Shape> {};

}  // namespace

TEST_P(SamplePagesInEveryShape, HideWhatIsBehindAndFitInEveryLanguage) {
    auto [width, height] = GetParam();
    for (eLocale locale : {eLocale::Korean, eLocale::English, eLocale::ChineseSimplified}) {
        Start(width, height, locale);
        auto& behind = *Show(R"(<Image color="red"/>)").Get<Image>();
        // Compares the page over red with the same page over green: equal pictures mean that it
        // covers everything. Tapping back closes it, so the next page also lies over the coloured
        // image.
        auto look = [&](UIBase& page) {
            behind.color = {1, 0, 0};
            Pixels picture = Photograph(fmt::format("{}-{}x{}-{}", page.Class().name, width, height, NameOf(locale)));
            behind.color = {0, 1, 0};
            EXPECT_TRUE(mEngine->Picture().rgba == picture.rgba) << "something shows through " << page.Class().name;
            EXPECT_THAT(Misfits(page.Host()), IsEmpty()) << NameOf(locale);
            EXPECT_TRUE(Tap("btn_back"));
            EXPECT_FALSE(page.IsActive());
        };
        look(Open<HeroPage>());
        look(Open<ShopPage>());
    }
    EXPECT_THAT(Complaints(), IsEmpty());
}
INSTANTIATE_TEST_SUITE_P(, SamplePagesInEveryShape,
                         testing::Values(Shape{1024, 768}, Shape{1280, 720}, Shape{1680, 720}, Shape{2560, 1440}),
                         [](auto& test) { return fmt::format("{}x{}", test.param.width, test.param.height); });

TEST_F(SamplePagesTest, AHeldLevelUpIsPaidInOneRequestWhenTheGoldOrTheLevelsRunOut) {
    Start();
    auto& page = Open<HeroPage>();
    std::string sent;
    page.send = [&](int levels, BigInteger cost) {
        sent += fmt::format("{} for {}, ", levels, cost);
        page.level += levels;
        Own(page.gold, ResourceInfoExtension::GetAmount(page.gold) - cost);
    };
    EXPECT_TRUE(Tap("btn_levelup"));
    Own(page.gold, 40'000);
    EXPECT_TRUE(Play(Hand::Hold("btn_levelup", 3)));
    EXPECT_FALSE(page.btn_levelup->IsAffordable());
    Own(page.gold, 1'000'000);
    EXPECT_TRUE(Play(Hand::Hold("btn_levelup", 3)));
    EXPECT_TRUE(Tap("btn_levelup"));
    // Each level costs 300 more than the last. From 40,000 the hold buys 12,900 + 13,200 + 13,500
    // = 39,600, and the 400 left pay for no fourth. The next 14 cost 13,800 up to 17,700, together
    // 220,500; the last tap then sends nothing.
    EXPECT_EQ(sent, "1 for 12600, 3 for 39600, 14 for 220500, ");

    EXPECT_TRUE(Tap("StatLine"));
    Wait(0.6);
    Photograph("HeroPage-at-its-maximum");
}
