/*
 * Keeps one constant row per content and turns a content number into that row, and the row into a
 * new controller. The small functions above the table fill in what similar modes share, so that a
 * row only states its differences; whatever neither sets keeps the default from ContentMode. The
 * rows exist as long as the program, so a run may hold on to its row by address. Places and
 * screens are plain data here: the scene reads them when it builds a content or leaves it.
 */
#include "game/battle/scene/ContentMode.h"

#include "game/battle/scene/StageCtrlBase.h"

namespace {

using enum eContentType;
using enum SOUND;
using Cast = ContentMode::Cast;
using Header = ContentMode::Header;
using Screen = ContentMode::Screen;

// clang-format off
constexpr EntryPlaces
    field     {{{1.5f, -98.18f}, {-5.26f, -95.51f}, {-4.36f, -98.58f}, {0.26f, -95.45f}, {-1.76f, -97.66f}}},
    vault     {{{15, -97}, {7.2f, -97.6f}, {11, -93.6f}, {10.8f, -99.5f}, {13.8f, -99.7f}}},
    defence   {{{4.8f, -97.2f}, {4.6f, -94.2f}, {9, -93.7f}, {9.2f, -96.8f}, {12.8f, -95.3f}}},
    express   {{{-4.7f, -96.3f}, {13.5f, -96.8f}, {15.9f, -93.7f}, {-7, -94}, {-9.6f, -99}}},
    lair      {{{-12, -108}, {12, -108}, {17.5f, -108}, {-17.5f, -108}, {-14.8f, -107}}},
    center    {{{8.6f, -97}, {-8.6f, -97.6f}, {0.2f, -93.7f}, {8.6f, -101}, {12.4f, -100}}},
    gate      {{{-12, -99}, {-12, -99}, {-12, -99}, {-12, -99}, {-11, -99}}},
    arena     {{{-9.47f, -104.4f}, {-8.97f, -97.1f}, {-16.27f, -102}, {-15.67f, -97.5f}, {-12.46f, -101}}},
    cardTable {{{}, {}, {}, {}, {0, -113}}};

// The argument is the content's own number. StageCtrlBase::Reopen turns it into text and passes it
// to the named action.
constexpr Screen ContentTab(eContentType type) {
    return {"01_Contents/UI/Content/RES/Bundle/ContentPopup", "SetLastOpenContent", int(type)};
}
// ClanTab(5) makes Reopen call "Shortcut" with "5" on the clan popup.
constexpr Screen ClanTab(int tab) {
    return {"01_Contents/UI/Clan/RES/Bundle/MyClanPopup", "Shortcut", tab};
}

// A mode on the content screen that uses the ordinary map.
constexpr ContentMode Dungeon(eContentType type, std::string_view controller, EntryPlaces places, SOUND music,
                              Header header = Header::NextLevel) {
    // The map, the zoom and the camera stay at their defaults: map 0, zoom 2, tracking on.
    // Designated initializers follow the order in which ContentMode declares its members, so a new
    // column belongs at the matching place here.
    return {.type = type, .controller = controller, .places = places, .music = music, .header = header,
            .banner = int(type), .screen = ContentTab(type)};
}
constexpr ContentMode LimitDungeon(eContentType type, ePlayerType hero) {
    // These modes share one controller and differ in type and hero. The first four places of
    // `gate` may coincide because a single hero takes part.
    return {.type = type, .controller = "LimitDungeonStageCtrl", .hero = hero, .places = gate, .mapType = 3,
            .music = BGM_Content_6, .banner = int(type), .screen = ContentTab(type)};
}
constexpr ContentMode BigBoss(eContentType type, std::string_view controller, EntryPlaces places, SOUND music,
                              int banner, Screen screen, std::string_view title = {}) {
    // The title decides the header: with "승급전" it is Header::Title, without one it is
    // LevelFromOne. The camera doesn't follow the hero in these fights.
    return {.type = type, .controller = controller, .places = places, .mapType = 1, .tracking = false, .music = music,
            .header = title.empty() ? Header::LevelFromOne : Header::Title, .title = title, .banner = banner,
            .screen = screen};
}
// The player has paid for the entry, so the mode can't be left before its end.
constexpr ContentMode WithoutExit(ContentMode mode) {
    // `mode` is a copy, so this can wrap another helper within the constant table. StageCtrlBase
    // reads the flag twice: to show the exit button, and to refuse ExitContent.
    mode.canExit = false;
    return mode;
}

// The order of the rows doesn't matter, but each type may stand here only once, since the search
// stops at the first match. A row without a banner starts its fight without the wait of the intro,
// and one without a screen, such as PvpStage, reopens nothing afterwards.
constexpr ContentMode modes[] = {
    {.type = BasicStage, .controller = "BasicStageCtrl", .places = field, .zoom = ContentMode::PLAYERS_ZOOM,
     .header = Header::Stage, .canExit = false},
    {.type = RazizBankStage, .controller = "RazizBankStageCtrl", .places = vault, .zoom = 1, .music = BGM_Content_1,
     .banner = 1, .screen = ContentTab(RazizBankStage)},
    Dungeon(JJMedicineStage, "JJMedicineStageCtrl", defence, BGM_Content_2),
    Dungeon(ZazodaExpressStage, "ZazodaExpressStageCtrl", express, BGM_Content_3, Header::LevelFromOne),
    Dungeon(SpacePoliceStage, "SpacePoliceStageCtrl", defence, BGM_Content_4),
    Dungeon(GameCenterStage, "GameCenterStageCtrl", center, BGM_GameCenter, Header::EnteredLevel),
    {.type = PuzzleStage, .controller = "PuzzleStageCtrl", .places = field, .music = BGM_Content_5,
     .header = Header::LevelFromEntered, .screen = ContentTab(PuzzleStage)},
    {.type = ClanDungeonStage, .controller = "ClanDungeonStageCtrl", .places = vault, .music = BGM_ClanDungeon,
     .banner = 51, .screen = ClanTab(1)},
    LimitDungeon(LimitDungeonZoffle, ePlayerType::zoffle),
    LimitDungeon(LimitDungeonDorvik, ePlayerType::dorvik),
    LimitDungeon(LimitDungeonPelmora, ePlayerType::pelmora),
    LimitDungeon(LimitDungeonQuillo, ePlayerType::quillo),
    BigBoss(ZirevBigBossStage, "ZirevBigBossStageCtrl", lair, BGM_Boss_Zirev, 4, ContentTab(ZirevBigBossStage)),
    BigBoss(PromotionBigBossStage, "PromotionBigBossStageCtrl", lair, BGM_Boss_Promotion, 100,
            {"01_Contents/UI/Growth/RES/Bundle/GrowthPopup", "Shortcut", 2}, "승급전"),
    WithoutExit(BigBoss(SeasonRankBigBossStage, "SeasonRankBigBossStageCtrl", lair, BGM_Boss_SeasonRank, 0,
                        {"01_Contents/UI/SeasonRank/RES/Bundle/SeasonRankPopup"})),
    WithoutExit(BigBoss(ClanRaidBigBossStage, "ClanRaidStageCtrl", lair, BGM_ClanRaid, 500, ClanTab(5), "길드 레이드")),
    {.type = PvpStage, .controller = "PvpStageCtrl", .fsmType = eFSMType::Pvp, .places = arena,
     .header = Header::Arena, .canExit = false},
    {.type = RoguelikeStage, .controller = "RoguelikeStageCtrl", .cast = Cast::Nobody, .places = field,
     .music = BGM_GameCenter, .header = Header::Nameless, .canExit = false, .screen = ContentTab(RoguelikeStage)},
    {.type = EventZedadaCardStage, .controller = "EventZedadaCardStageCtrl", .cast = Cast::Butler,
     .fsmType = eFSMType::EventRuzaz, .places = cardTable, .mapType = 2, .music = BGM_EventZedada,
     .header = Header::Cards, .banner = 900, .canExit = false,
     .screen = {"01_Contents/UI/FixedTimeEvent/RES/Bundle/FixedTimeEventPopup", "Shortcut", 3}},
};
// clang-format on

}  // namespace

const ContentMode& ContentMode::Of(eContentType type) {
    // Only the `type` column is compared. The result points into the table itself, so the
    // reference that is returned stays valid.
    auto* mode = std::ranges::find(modes, type, &ContentMode::type);
    if (mode == std::end(modes)) throw std::runtime_error(fmt::format("there is no content {}", int(type)));
    return *mode;
}

// The name is looked up when the mode is entered, so a misspelt one compiles and shows up only
// then. BuildContent calls this before it changes anything, and its callers catch the exception
// and go back to the basic stage.
Shared<StageCtrlBase> ContentMode::NewRun() const {
    auto make = NamedClasses<StageCtrlBase>::Find(controller);
    if (!make) throw std::runtime_error(fmt::format("there is no class {}", controller));
    return make();
}
