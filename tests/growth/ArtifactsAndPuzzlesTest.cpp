/*
 * Plays through the artifact and puzzle screens by pressing buttons by name, against the server
 * that the fixture provides. A test first sets up what the player owns, then opens the inventory
 * at a tab and checks texts, dots and grids, or the user's data itself. Network calls and Change
 * are followed by the screen's own work, so Settle, Wait or Steps must run before the result is
 * read.
 */
#include "engine/ui/Button.h"
#include "game/core/app/AppManager.h"
#include "game/net/CollectionCalls.h"
#include "game/tables/CollectionTables.h"
#include "game/userdata/client/UserState.h"
#include "tests/support/GrowthScreenFixture.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

constexpr auto piece = eRewardMainType::puzzle_piece;
constexpr auto sugar = eSubTypeResource::puzzle_piece_stone;
// The numbers that the inventory's Shortcut takes. The last leads to a popup of its own, not to a
// tab.
constexpr int artifactTab = 3, puzzleTab = 5, decomposition = 30001;

class Collections : public GrowthScreenFixture {
protected:
    // Returns the inventory even when the shortcut opens another popup above it; look up that one
    // with Shown.
    Object& OpenAt(int shortcut) {
        Object& screen = Open("01_Contents/UI/Inventory/RES/Bundle/InventoryPopup");
        screen.Call("Shortcut", std::to_string(shortcut));
        Wait(0.3);
        return screen;
    }
    // They get the uids 1, 2, ...
    void GiveArtifacts(const std::vector<int>& tids) {
        Change([&](Caller& caller) {
            for (int tid : tids) caller.Grant(RewardInfo{int(eRewardMainType::artifact), tid, 1});
        });
    }
    // Opens first, since an unopened artifact cannot be worn, and settles in between so that the
    // second request finds it opened.
    void Wear(int64_t uid) {
        Network::SendOpenArtifact(uid);
        Settle();
        Network::SendEquipArtifact(uid);
        Settle();
    }
    // The uids in a grid, as one reads them.
    std::vector<int> UidsIn(const std::string& grid) {
        auto cells = Shown(grid)->GetAllBelow<Button>();
        // Upper rows come first, as y grows upwards, and then from left to right. Rounding y keeps
        // cells of one row together when their heights differ by a fraction.
        std::ranges::sort(cells, {}, [](Button* cell) {
            Rect place = OnScreen(cell->Host());
            return std::pair(-std::lround(place.y), place.x);
        });
        std::vector<int> uids;
        for (Button* cell : cells) uids.push_back(std::stoi(cell->argument));
        return uids;
    }
    bool HasDot(const std::string& cell, const std::string& dot) { return Shown(cell)->Find(dot)->IsActive(); }
};

}  // namespace

// ---- Artifacts ----

TEST_F(Collections, AnArtifactIsOpenedThenWornAndTakenOff) {
    GiveArtifacts({301});
    OpenAt(artifactTab);
    Press("artifact_301");
    // Tried before it is opened, so a message comes up instead of the artifact being put on.
    Press("btn_equip");
    EXPECT_THAT(TextOf(), HasSubstr("확인후 장착이"));
    Press("btn_open");
    EXPECT_FALSE(Shown("stat_slots")) << "the lines wait for the end of the animation";
    Wait(1);
    EXPECT_THAT(TextOf("stat_slots"), HasSubstr("+"));

    Press("btn_equip");
    EXPECT_FALSE(Shown("obj_detail"));
    // The worn one has left the grid's count. It shows up again under preset 1, since it is worn
    // in preset 0 alone.
    EXPECT_THAT(TextOf("txt_have_count"), HasSubstr(" 0/"));
    Press("preset_1");
    EXPECT_TRUE(Shown("artifact_301"));
    Press("preset_0");
    Press("slot_0");
    Press("btn_unequip");
    EXPECT_TRUE(Shown("obj_none_worn"));
}

TEST_F(Collections, NoArtifactCanBeTouchedWhileThePresetChanges) {
    GiveArtifacts({301});
    OpenAt(artifactTab);
    std::atomic<bool> isHeld = true;
    // Holds back the answer until the test lets go. The wait blocks the thread it runs on, so the
    // server must be answering on another one than the test's.
    server.Spoil("api/v1/Item/SetArtifactPreset", [&](auto&) { isHeld.wait(true); });
    Shown("preset_1")->Get<Button>()->Click();
    // A single step and no Settle, because the answer is still held.
    Steps(1);
    EXPECT_FALSE(CanTouch("artifact_301"));
    // The waiting side sleeps until it is notified and sees another value, so both lines are
    // needed, and before Settle.
    isHeld = false;
    isHeld.notify_all();
    Settle();
    EXPECT_TRUE(CanTouch("artifact_301"));
}

TEST_F(Collections, WornArtifactsAreSummedAndAFourthFindsNoPlace) {
    GiveArtifacts({101, 101, 102, 103});
    for (int uid : {1, 2, 3}) Wear(uid);
    // Clears the abilities that the artifacts got, so the totals are the same in every run. The
    // third one, uid 3, then gets a known 1.5.
    Change([](Caller& caller) {
        for (auto& artifact : caller.user.artifactInfos) artifact->abilityInfos.clear();
        caller.user.artifactInfos[2]->abilityInfos = {
            std::make_shared<ArtifactAbilityInfo>(ArtifactAbilityInfo{0, 1, eUserStatType::attack_i, 1.5f})};
    });
    OpenAt(artifactTab);
    // The pattern has to match the whole text and allows no other plus sign, so there are exactly
    // two totals.
    EXPECT_THAT(TextOf("totals"), testing::MatchesRegex("[^+]*\\+9\\.5%[^+]*\\+8%[^+]*"));
    Press("artifact_103");
    Press("btn_equip");
    EXPECT_THAT(TextOf(), HasSubstr("빈 스톤 슬롯이"));
    // The three requests are those from Wear: the fourth was turned down before anything was sent.
    EXPECT_EQ(server.Count(EquipArtifactReq::path), 3);
}

TEST_F(Collections, LockedArtifactsComeFirstInEveryOrder) {
    // By uid: 1 is 103, 2 is 302, 3 is 201, 4 is 302 and 5 is 301. The locked one, uid 1, would
    // otherwise come last in the three orders below.
    GiveArtifacts({103, 302, 201, 302, 301});
    OpenAt(artifactTab);
    Press("artifact_103");
    Press("btn_lock");
    // After the locked one come the higher hundreds, then the lower tid, and of the two 302 the
    // newer.
    EXPECT_THAT(UidsIn("artifactScrollView"), ElementsAre(1, 5, 4, 2, 3));
    Press("btn_sort_1");
    // Newest first, by falling uid.
    EXPECT_THAT(UidsIn("artifactScrollView"), ElementsAre(1, 5, 4, 3, 2));
    Press("btn_sort_2");
    // Here the last digit leads: 301 and 201 before the two 302. Ties go to the higher hundreds
    // and then to the newer.
    EXPECT_THAT(UidsIn("artifactScrollView"), ElementsAre(1, 5, 3, 4, 2));
}

TEST_F(Collections, OnlyPickedSparesAreDecomposed) {
    GiveArtifacts({101, 102, 103, 201, 301});
    Wear(1);
    Network::SendLockArtifact(2);
    // Goes over to another preset, so uid 1 is no longer worn in the current one. It must be kept
    // from the grid all the same, as must the locked uid 2.
    Network::SendSetArtifactPreset(1);
    Settle();
    OpenAt(decomposition);
    EXPECT_THAT(UidsIn("gridAdapter"), ElementsAre(3, 4, 5));
    // The second press on artifact_301 takes it out again, which leaves 103 and 201.
    for (auto cell : {"artifact_103", "artifact_301", "artifact_201", "artifact_301"}) Press(cell);
    // Forces a redraw, which must not lose what is picked.
    UserState::MarkChanged();
    Steps(2);
    EXPECT_EQ(TextOf("rewardSlots"), "30");

    Press("btn_decompose");
    Press("obj_close");
    EXPECT_EQ(Have(eSubTypeResource::ruzaz_relic_stone), 30);
    EXPECT_THAT(UidsIn("gridAdapter"), ElementsAre(5));
    EXPECT_TRUE(Shown("obj_deactive_lastest"));
    // The picks are gone with the artifacts, so nothing is promised any more.
    EXPECT_EQ(TextOf("rewardSlots"), "");
}

// ---- Puzzles ----

TEST_F(Collections, AFullBoardGivesItsStat) {
    // A tid tells its place: 221 is a piece for board 2, slot 2. These four fill the whole of
    // board 2.
    for (int tid : {201, 211, 221, 231}) Give(piece, tid);
    OpenAt(puzzleTab);
    EXPECT_FALSE(HasDot("puzzle_1", "objPipmark"));
    EXPECT_TRUE(HasDot("puzzle_2", "objPipmark"));
    Press("puzzle_2");
    for (auto slot : {"slot_0", "slot_1", "slot_2", "slot_3"}) {
        // Checked before each piece goes in, so even three of four give no stat yet.
        EXPECT_EQ(TextOf("txt_stat"), "없음");
        EXPECT_TRUE(HasDot(slot, "obj_pipmark"));
        Press(slot);
        Press("btn_equip");
        EXPECT_FALSE(HasDot(slot, "obj_pipmark"));
    }
    EXPECT_THAT(TextOf("txt_stat"), HasSubstr("8%"));

    Press("btn_prev");
    Press("btn_prev");
    EXPECT_EQ(TextOf("txt_name"), "Lv.0 달 달고나");
    Press("btn_boards");
    EXPECT_FALSE(HasDot("puzzle_2", "objPipmark"));
    Press("preset_1");
    // Pieces are placed per preset. In this one the board is still empty, so the same four can be
    // placed again.
    EXPECT_TRUE(HasDot("puzzle_2", "objPipmark"));
}

TEST_F(Collections, AnEmptySlotOffersTheBestPieceThatThePlayerOwns) {
    for (int tid : {102, 104}) Give(piece, tid);
    OpenAt(puzzleTab);
    // Equips straight after the slot, with no piece picked, so the screen has to choose between
    // 102 and 104 by itself.
    for (auto step : {"puzzle_1", "slot_0", "btn_equip"}) Press(step);
    auto& placed = FindHeld<EquipPuzzlePiecePresetInfo>(User(), 0)->equipPuzzlePieceInfos;
    ASSERT_EQ(placed.size(), 1u);
    EXPECT_EQ(placed[0]->piecce_tid, 104);
}

TEST_F(Collections, APieceIsEnchantedToItsLimitAndBeyond) {
    auto row = TableMgr::Get<tc_puzzle_piece>(101);
    int top = row->MAX_ENCHANT;
    // Looks the piece up anew at every call and returns a copy, so it shows the state at that
    // moment.
    auto owned = [&] { return *FindHeld<PuzzlePieceInfo>(User(), 101); };
    // The copies for the first limit break and two more, which are left over for the decomposition
    // at the end.
    Give(piece, 101, int(*row->BreakLimitCopies(0)) + 2);
    // One short of the price of all levels, so the hold below must stop one level before the top.
    Set(sugar, row->Price(0).Cost(0, top) - 1);
    OpenAt(puzzleTab);
    Press("puzzle_1");
    Press("slot_0");
    Press("piece_102");
    Press("btn_enchant");
    EXPECT_THAT(TextOf(), HasSubstr("보유하지 않은"));

    Press("piece_101");
    Hold("btn_enchant", 0.5f + 0.1f * float(top));
    EXPECT_EQ(owned().enchant, top - 1) << "a hold up to the top buys what can be paid";
    AppManager::I().CloseAllUI();
    // Exactly the price of the last level. Nothing is left after it, so at the end the player has
    // just what the decomposition paid.
    Set(sugar, row->Price(0).Cost(top - 1));
    OpenAt(puzzleTab);
    for (auto step : {"puzzle_1", "slot_0", "btn_enchant", "btn_breaklimit"}) Press(step);
    // The break raises the limit by as many levels again: with a top of 10 it would read Lv.10/20.
    EXPECT_EQ(TextOf("txt_lv"), fmt::format("Lv.{}/{}", top, 2 * top));

    // Minus goes below one, and confirming must then be refused. The two presses on plus pick both
    // spare copies.
    for (auto step : {"btn_decompose", "btn_minus", "btn_confirm"}) Press(step);
    EXPECT_THAT(TextOf(), HasSubstr("최소 1개 이상"));
    for (auto step : {"btn_plus", "btn_plus"}) Press(step);
    // Read before confirming, to be compared with what is really paid.
    auto promised = TextOf("rewardSlot");
    Press("btn_confirm");
    EXPECT_EQ(owned().count, 0);
    EXPECT_EQ(Have(sugar).ToString(), promised);
}

TEST_F(Collections, TheyFitInEveryLanguageAndShape) {
    auto look = [&](const std::string& name, int tab, const std::vector<std::string>& steps,
                    const std::string& screen) {
        // The way to the screen is handed over as a function, so it can be walked again from the
        // start. It returns the screen named, which may be a popup above the inventory.
        LookAt(name, [&]() -> Object& {
            OpenAt(tab);
            for (auto& step : steps) Press(step);
            return *Shown(screen);
        });
    };
    // Comes before anything is given, as it looks at the empty state.
    look("artifacts-none", artifactTab, {}, "InventoryPopup");
    OwnEverything();
    GiveArtifacts({701, 702, 603, 101, 202, 303, 401, 502, 503, 601, 102, 103, 201, 301, 302, 402, 403, 703});
    for (int uid : {1, 2}) Wear(uid);
    for (int tid : {105, 114, 125, 133, 201, 232}) {
        // Splits the tid into board, slot and piece: 114 goes to board 1, slot 1, and 232 to board
        // 2, slot 3.
        Network::SendEquipPuzzlePiece(tid / 100, tid / 10 % 10, tid);
        Settle();
    }
    look("artifacts", artifactTab, {"slot_0"}, "InventoryPopup");
    look("artifact-ranges", artifactTab, {"btn_info"}, "ArtifactStatInfoPopup");
    look("artifact-decomposition", decomposition, {"artifact_603"}, "ArtifactDecompositionPopup");
    look("puzzles", puzzleTab, {}, "InventoryPopup");
    look("puzzle-pieces", puzzleTab, {"puzzle_1", "slot_1"}, "InventoryPopup");
    look("puzzle-tiers", puzzleTab, {"puzzle_1", "btn_set_stats"}, "StickerStatPopup");
    look("puzzle-decomposition", puzzleTab, {"puzzle_1", "slot_1", "btn_decompose"}, "DecomposePiecePopup");
}
