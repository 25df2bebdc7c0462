/*
 * Checks where banners, news and advice come to lie on the display, in windows of one height and
 * three widths. Elements are turned into pixel rectangles, and each shown FreePlace note is
 * compared with the rectangles it reports as occupied. Further tests hold the notes against the
 * heroes' places in the field, and check that a screen opened in front leaves a banner where it
 * was.
 */
#include "engine/Steps.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/FreePlace.h"
#include "engine/ui/Hand.h"
#include "game/core/app/AppManager.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UIBase.h"
#include "game/records/Quests.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/util/Const.h"
#include "tests/support/BattleFixture.h"

using testing::IsEmpty;

namespace {

// What appears by itself over the fight or over a screen, in windows of several shapes.
class NotesTest : public BattleFixture, public testing::WithParamInterface<std::pair<int, int>> {
protected:
    void SetUp() override {
        // The size is unpacked before the base's SetUp runs, so that it is in place when the
        // battle is set up.
        std::tie(width, height) = GetParam();
        BattleFixture::SetUp();
        LocalizeHelper::SetLocale(eLocale::English);
        // Everything is unlocked, so the lobby is as full as it can be.
        HeldOrNew<QuestInfo>(MyTeam().User(), Const::MAIN_QUEST_GROUP_ID)->step = 1000;
        // The quest step was written directly into the record, so the change has to be announced.
        UserState::MarkChanged();
        OpenField();
        // Until the first wave's banner has gone.
        Wait(1.5);
    }

    // Where an element lies on the display, in pixels.
    static Rect OnDisplay(const Canvas& canvas, const Object& element) {
        Rect area = element.Get<RectTransform>()->Area();
        float unit = canvas.PixelsPerUnit();
        // The area is relative to the element's own position and measured in canvas units. At 2
        // pixels per unit, an area of {-50, -10, 100, 20} around the pixel (300, 200) becomes
        // {200, 180, 200, 40}.
        Vec2 corner = canvas.ToScreen(element.WorldPosition()) + Vec2{area.x, area.y} * unit;
        return {corner.x, corner.y, area.w * unit, area.h * unit};
    }

    static Rect Displayed(const char* name) {
        // at throws when no such element is shown, which fails the test.
        Object* element = Hand::Shown(name).at(0);
        return OnDisplay(*element->GetAbove<Canvas>(), *element);
    }

    // The shown notes that lie over something to read or to tap.
    static std::vector<std::string> InTheWay() {
        std::vector<std::string> names;
        for (Canvas* canvas : Canvas::Shown()) {
            for (auto* note : canvas->Host().GetAllBelow<FreePlace>()) {
                for (Rect other : note->Occupied()) {
                    Rect both = other.Overlap(OnDisplay(*canvas, note->Host()));
                    // An overlap of up to one pixel either way is let pass, so edges that merely
                    // touch don't count. The break names each note once.
                    if (both.w > 1 && both.h > 1) {
                        names.push_back(note->Host().name);
                        break;
                    }
                }
            }
        }
        return names;
    }

    // The window's size is part of the picture's name, so the three shapes don't overwrite each
    // other.
    void Look(const std::string& name) {
        Wait(0.4);
        std::filesystem::create_directories("build/pictures");
        SavePicture(fmt::format("build/pictures/notes-{}-{}x{}.png", name, width, height));
        EXPECT_THAT(InTheWay(), IsEmpty()) << name;
    }

    static void ShowGain() {
        AppManager::I().OpenPowerInfoFlowUI("881.36b", "12.50b", true);
        AppManager::I().CompleteMainQuest();
    }
    static void ShowShortage() { AppManager::I().OpenGlobalFlowUI("재화가 부족합니다.", 0.5f); }
};

TEST_P(NotesTest, ANoteCoversNothingThatIsReadOrTapped) {
    const std::pair<const char*, std::function<void()>> banners[] = {
        {"wave", [] { GlobalEvent::OpenStageWaveInfoFlowUI(3); }},
        {"boss", [] { GlobalEvent::OpenStageWaveInfoFlowUI(0); }},
        {"clear", [] { GlobalEvent::OpenStageClearFlowUI(); }},
        {"first-clear", [] { GlobalEvent::OpenStageFirstClearFlowUI(); }},
        {"news", [] { AppManager::I().OpenRollingMsgUI("서버 점검 안내"); }},
        {"gain", ShowGain},
        {"shortage", ShowShortage},
        {"defeat", [] { GlobalEvent::OpenStageFailedUI(true); }},
    };
    // The notes follow each other after only 0.4, so a later one may have to find room beside one
    // still shown.
    for (auto& [name, show] : banners) {
        show();
        Look(name);
    }
    // It would cover the heroes if it made way for the lobby's menu.
    Rect advice = Displayed("stageFailedPopup");
    // The handler is called directly, once to open the menu and once more to close it; the advice
    // must not shift in between.
    Hand::Shown("btn_menu").at(0)->CallAbove("OnClickMenu");
    Look("defeat-menu");
    EXPECT_EQ(Displayed("stageFailedPopup"), advice);
    Hand::Shown("btn_menu").at(0)->CallAbove("OnClickMenu");
    GlobalEvent::OpenStageFailedUI(false);

    for (const char* screen :
         {"Summon/RES/Bundle/SummonPopup", "Player/RES/Bundle/PlayerPopup", "Inventory/RES/Bundle/InventoryPopup",
          "Content/RES/Bundle/ContentPopup", "Shop/RES/Bundle/ShopPopup", "Mail/RES/Bundle/MailPopup"}) {
        auto* opened = AppManager::I().OpenUI(std::string("01_Contents/UI/") + screen);
        ASSERT_TRUE(opened) << screen;
        Wait(0.5);
        std::string name = opened->Host().name;
        ShowGain();
        Look(name + "-gain");
        // Gives the gain notes time to go, so that the shortage is judged by itself.
        Wait(2.5);
        ShowShortage();
        Look(name + "-shortage");
        AppManager::I().CloseAllUI();
        Wait(2);
    }
}

TEST_P(NotesTest, HeroesWhoFightOnAreNotCovered) {
    // From the shoes to the hit points, around the place where he stands.
    constexpr Vec2 low{-1, 0.2f}, high{1, 4};
    const MapInfo& field = Scene().mapInfo;
    for (float y : {field.min.y, field.max.y}) {
        float x = 7;
        // Four heroes come to stand at x = 3, -1, -5 and -9, first along the lower edge of the
        // field and then along the upper.
        for (Player* hero : MyTeam().Heroes()) hero->Host().SetWorldPosition({x -= 4, y});
        GlobalEvent::OpenStageFailedUI(true);
        GlobalEvent::OpenStageWaveInfoFlowUI(0);
        Wait(0.4);
        for (const char* name : {"stageFailedPopup", "stageWavePopup"}) {
            Rect covered = Displayed(name);
            for (Player* hero : MyTeam().Heroes()) {
                // Both corners are projected separately, so the box follows the camera's scale.
                Vec2 corner = Camera::Main()->WorldToScreen(hero->Pos() + low),
                     size = Camera::Main()->WorldToScreen(hero->Pos() + high) - corner;
                Rect both = covered.Overlap({corner.x, corner.y, size.x, size.y});
                EXPECT_FALSE(both.w > 0 && both.h > 0) << name << " " << hero->Pos().x << " " << y;
            }
        }
    }
}

TEST_P(NotesTest, AScreenInFrontOfANoteDoesNotMoveIt) {
    GlobalEvent::OpenStageWaveInfoFlowUI(3);
    Wait(0.3);
    Object* banner = Hand::Shown("stageWavePopup").at(0);
    Vec2 before = banner->WorldPosition();
    ASSERT_TRUE(AppManager::I().OpenUI("01_Contents/UI/Mail/RES/Bundle/MailPopup"));
    // Only 0.7 has passed since the banner opened, so it is still up when its place is compared.
    Wait(0.4);
    EXPECT_EQ(banner->WorldPosition(), before);
}

// The shapes are 4:3, 16:9 and 7:3.
INSTANTIATE_TEST_SUITE_P(Shapes, NotesTest,
                         testing::Values(std::pair{960, 720}, std::pair{1280, 720}, std::pair{1680, 720}));

}  // namespace
