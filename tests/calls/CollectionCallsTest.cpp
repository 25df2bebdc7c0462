// Presets, titles, artifacts, stickers, the space police and puzzles, through the client and the server.
#include "game/net/CollectionCalls.h"

#include "game/tables/CollectionTables.h"
#include "game/tables/ConstTables.h"
#include "game/tables/StatTables.h"
#include "tests/calls/GrowthFixture.h"

using namespace Network;
using enum eSubTypeResource;

using CollectionCallsTest = GrowthFixture;

// Presets are numbered from 0, and the refusals mark the limits: 4 is still a good number for a
// preset within a kind and 5 is not. Refused calls go through the fixture's comparison of client
// and server too, so a half-made change would show.
TEST_F(CollectionCallsTest, PresetsAreFilledNamedAndSwitched) {
    Ok(SendChangePreset(1, ePresetType::artifact, 4));
    EXPECT_EQ(Find(Mine<MainPreset>(1).infos, [](auto& info) { return info->type == ePresetType::artifact; })->index,
              4);
    Refused(SendChangePreset(5, ePresetType::artifact, 0), eResult::invalid_request);
    Refused(SendChangePreset(0, ePresetType::title, 5), eResult::invalid_request);
    Refused(SendChangePreset(0, ePresetType(9), 0), eResult::invalid_request);

    // Eight characters are the most a name may have, counted as characters and not bytes: this one
    // takes 20 bytes in UTF-8 and passes, while "nine long" with its nine plain letters and space
    // does not. Empty, blank and multi-line names are refused as well.
    Ok(SendChangePresetName(1, "여덟 글자의 팀"));
    for (auto name : {"", "  ", "nine long", "a\nb"}) Refused(SendChangePresetName(1, name), eResult::cant_use_nick);
    EXPECT_EQ(Mine<MainPreset>(1).name, "여덟 글자의 팀");

    // Each kind gets a different number, so that a call which switched the wrong kind would be
    // caught below.
    Ok(SendSetTitlePreset(1));
    Ok(SendSetRuzazEquipmentPreset(2));
    EXPECT_EQ(Ok(SendSetArtifactPreset(3)).equipArtifactPresetInfo->preset_idx, 3);
    Ok(SendSetPuzzlePreset(4));
    Refused(SendSetPuzzlePreset(5), eResult::invalid_request);
    EXPECT_EQ(User().userTitleInfo.activePresetID.Value(), 1);
    EXPECT_EQ(User().userRuzazEquipmentInfo.activePresetID.Value(), 2);
    EXPECT_EQ(User().userArtifactInfo.activePresetID.Value(), 3);
    EXPECT_EQ(User().userPuzzlePieceEquipInfo.activePresetID.Value(), 4);
}

// The price of a roll is the base price times one more than the number of locked lines, so one
// lock makes it 2 * price. Rolls act on preset 0 alone.
TEST_F(CollectionCallsTest, ALockedTitleKeepsItsStatAndMakesTheRollDearer) {
    auto roll = [] { return SendRandomTitleStat(0); };
    auto statOf = [&](size_t line) { return Mine<TitlePreset>(0).statInfos.at(line)->stat_tid; };
    int price = tc_const::Value("title_stat_cost_value");
    Refused(roll(), eResult::invalid_request);
    // The empty change is enough: Edit makes the record when there is none, and owning titles is
    // what lets the roll go through.
    for (int tid : {1, 2}) Edit<TitleInfo>(tid, [](auto&) {});
    // There is no line to lock before the first roll has made some.
    Refused(SendTitleStatLock(0, 1, false), eResult::invalid_request);
    Costs(title_stone, price, roll);
    // The call counts lines from 1 and statInfos from 0, so this locks what statOf(0) reads. The
    // last argument is the state the line is in now: false locks it, true releases it.
    Ok(SendTitleStatLock(0, 1, false));

    // The set starts with the locked stat, so a single change in five rolls would raise its size
    // to 2. The other set must grow beyond 1, which shows that the free line really is rolled
    // again.
    std::set<int> kept{statOf(0)}, rolled;
    for (int i = 0; i < 5; ++i) {
        Costs(title_stone, 2 * price, roll);
        kept.insert(statOf(0));
        rolled.insert(statOf(1));
    }
    EXPECT_EQ(kept.size(), 1);
    EXPECT_GT(rolled.size(), 1);
    EXPECT_TRUE(Mine<TitlePreset>(1).statInfos.empty());

    Ok(SendTitleStatLock(0, 2, false));
    Refused(roll(), eResult::invalid_request);
    Ok(SendTitleStatLock(0, 2, true));
    Costs(title_stone, 2 * price, roll);
}

// The lines are random, so the test opens twenty artifacts and holds each line against the table
// row for its own tier and type.
TEST_F(CollectionCallsTest, AnArtifactGetsItsLinesOnceAndWithinItsTier) {
    Give(eRewardMainType::artifact, 501, 20);
    // The player starts without artifacts, so the new ones get the uids 1 to 20. That is also why
    // 21 is unknown at the end.
    for (int64_t uid = 1; uid <= 20; ++uid) {
        auto lines = Ok(SendOpenArtifact(uid)).artifactInfo->abilityInfos;
        EXPECT_EQ(std::ssize(lines), Row<tc_artifact>(501).OPTION_COUNT);
        for (auto& line : lines) {
            auto& option = Row<tc_artifact_option_value>(line->statTier, line->statType);
            EXPECT_LE(line->statTier, 5);
            EXPECT_TRUE(line->statValue >= option.MIN_VALUE && line->statValue <= option.MAX_VALUE);
            // The count includes the line itself and goes by type alone, whatever the tiers of the
            // other lines.
            auto isSame = [&](auto& other) { return other->statType == line->statType; };
            EXPECT_LE(std::ranges::count_if(lines, isSame), option.MAX_COUNT);
        }
    }
    // Opening an artifact again succeeds but must return the lines it already has. The JSON text
    // is taken beforehand so that whole records can be compared.
    auto before = ToJson(Mine<ArtifactInfo>(1));
    EXPECT_EQ(ToJson(*Ok(SendOpenArtifact(1)).artifactInfo), before);
    Refused(SendOpenArtifact(21), eResult::not_have_artifact);
}

TEST_F(CollectionCallsTest, ThreeOpenArtifactsAreWornAndOnlyFreeOnesBrokenDown) {
    Give(eRewardMainType::artifact, 201, 6);
    // An artifact must be opened before it can be worn.
    Refused(SendEquipArtifact(1), eResult::invalid_request);
    for (int uid : {1, 2, 3, 4}) Ok(SendOpenArtifact(uid));
    for (int uid : {1, 2, 3}) Ok(SendEquipArtifact(uid));
    // Three are worn by now, so this call breaks two rules at once. The answer shows that being
    // worn already is tested before the limit of three.
    Refused(SendEquipArtifact(1), eResult::already_equiped_artifact);
    Refused(SendEquipArtifact(4), eResult::max_equip_artifact_count);
    Refused(SendUnequipArtifact(4), eResult::not_equiped_artifact);
    Ok(SendUnequipArtifact(2));
    // Artifacts 1, 2 and 3 took the places 0, 1 and 2. Taking off 2 frees place 1, and the next
    // artifact fills that gap instead of going to the end.
    EXPECT_EQ(Ok(SendEquipArtifact(4)).equipArtifactPresetInfo->artifactEquipInfos.back()->equip_index, 1);

    // Preset 0 still wears 1, 3 and 4 but is no longer the active one. Breaking down artifact 1
    // must fail all the same, since being worn in any preset protects it.
    Ok(SendSetArtifactPreset(1));
    Ok(SendLockArtifact(6));
    Refused(SendDecompositionArtifact({}), eResult::not_have_artifact);
    // A uid named twice would pay twice for one artifact, so the whole list is refused. The same
    // goes for a list with one bad entry: artifact 2 survives each refusal and is broken down only
    // at the end.
    Refused(SendDecompositionArtifact({2, 2}), eResult::not_have_artifact);
    Refused(SendDecompositionArtifact({2, 1}), eResult::already_equiped_artifact);
    Refused(SendDecompositionArtifact({2, 6}), eResult::invalid_request);
    // Artifact 5 was never opened, which does not keep it from being broken down. Six less two
    // leaves four, and the two rewards are shown in one popup.
    Ok(SendDecompositionArtifact({2, 5}));
    EXPECT_EQ(User().artifactInfos.size(), 4);
    EXPECT_EQ(Have(ruzaz_relic_stone), Row<tc_artifact>(201).DEC_REWARD_VALUE[0] * 2);
    EXPECT_EQ(rewardsShown, 1);
}

// The calls are sent without waiting, so the player can choose another preset while an equip is
// still queued. Each equip has to keep the preset that was active when it was asked for.
TEST_F(CollectionCallsTest, WhatWasPutOnBeforeAChoiceStaysInThePresetOfThen) {
    Give(eRewardMainType::artifact, 201, 2);
    for (int uid : {1, 2}) Ok(SendOpenArtifact(uid));
    // The second one waits for the reply to the first.
    for (int uid : {1, 2}) SendEquipArtifact(uid);
    Ok(SendSetArtifactPreset(1));
    EXPECT_EQ(Mine<EquipArtifactPresetInfo>(0).artifactEquipInfos.size(), 2);
}

TEST_F(CollectionCallsTest, ArtifactsThatFindNoRoomGoToTheMailbox) {
    int room = Row<tc_limit_count>(eLimitType::artifact_inventory).Capacity(0);
    Records<RewardInfo> mailed;
    Change([&](Caller& caller) {
        // Three more than fit: the inventory is filled to the brim, and the rest becomes a single
        // mail reward with the value 3 instead of being lost or failing the grant.
        caller.Grant(RewardInfo{int(eRewardMainType::artifact), 101, room + 3});
        mailed = caller.rewardResult.sendMailRewardInfos;
    });
    EXPECT_EQ(std::ssize(User().artifactInfos), room);
    ASSERT_EQ(mailed.size(), 1);
    EXPECT_EQ(mailed[0]->GetValue(), 3);
}

TEST_F(CollectionCallsTest, OnlyStickersWithoutAPlaceLeftBecomePoints) {
    Give(eRewardMainType::sticker, 1, 3);
    Give(eRewardMainType::sticker, 2, 3);
    // No sticker is in its place yet, so none of the copies is spare, although there are three of
    // each.
    Refused(SendDecompositionSticker(), eResult::not_have_sticker);
    // The first argument is the collection and the second the sticker. Sticker 1 has no place in
    // collection 2, and sticker 3 is not owned.
    Refused(SendEnableStickerCollect(2, 1), eResult::invalid_request);
    Refused(SendEnableStickerCollect(1, 3), eResult::not_have_sticker);
    // Placing the sticker uses one of its three copies. The two left over have nowhere to go, and
    // they are the ones that become points.
    Ok(SendEnableStickerCollect(1, 1));
    Refused(SendEnableStickerCollect(1, 1), eResult::already_enable_sticker);

    Ok(SendDecompositionSticker());
    EXPECT_EQ(Mine<StickerInfo>(1).count, 0);
    EXPECT_EQ(Mine<StickerInfo>(2).count, 3);
    EXPECT_EQ(Have(sticker_point), 2 * tc_const::Value("decomposition_sticker", 1));
    EXPECT_EQ(rewardsShown, 0);

    // Costs sets the points itself, so what was earned above doesn't matter here. It also sends
    // the call twice, and the one popup shows that the refused try opened none.
    auto reply = Costs(sticker_point, tc_const::Value("need_sticker_point"), SendChangeSticker);
    EXPECT_EQ(reply.rewardResult->addStackReward.stickerInfos.size(), 1);
    EXPECT_EQ(rewardsShown, 1);
}

TEST_F(CollectionCallsTest, TheSpacePoliceOpensStepByStepAndAResetReturnsThePoints) {
    auto& row = Row<tc_space_police_stat>(1);
    Refused(SendSpacePoliceReset(), eResult::cant_reset_space_police_stat_level);
    Refused(SendSpacePoliceLevelUp(1, 4), eResult::invalid_request);
    Refused(SendSpacePoliceLevelUp(1, -1), eResult::invalid_request);
    // This has to pay for every level below, as the loop doesn't top it up.
    Set(space_police_point, 1'000'000);
    for (int level = 0; level < row.NEED_LEVEL; ++level) {
        // One level short of NEED_LEVEL the next row must still be closed. It opens only after the
        // last pass of the loop.
        if (level == row.NEED_LEVEL - 1) Refused(SendSpacePoliceLevelUp(2, 0), eResult::need_prev_step_level_up);
        BigInteger left = Have(space_police_point) - *row.Cost(level);
        // The division fills one stat after the other. With a maximum of 10, levels 0 to 9 would
        // go to stat 0 and levels 10 to 19 to stat 1.
        Ok(SendSpacePoliceLevelUp(1, level / row.STAT_MAX_LEVEL[0]));
        EXPECT_EQ(Have(space_police_point), left);
    }
    Refused(SendSpacePoliceLevelUp(1, 0), eResult::max_space_police_stat_level);
    Ok(SendSpacePoliceLevelUp(2, 0));

    Costs(diamond, tc_const::Value("space_police_reset"), SendSpacePoliceReset);
    // The full million comes back, including what the one level of row 2 cost after the loop.
    EXPECT_EQ(Have(space_police_point), 1'000'000);
    EXPECT_TRUE(User().spacePoliceInfo.statInfos.empty());
}

TEST_F(CollectionCallsTest, AFullBoardHasTheTierOfItsLowestPieceAndTheLevelsOfAll) {
    // The tens digit of a piece is its place on the board: 112 / 10 % 10 is 1. So 112, 114 and 111
    // compete for place 1, and the other three fill places 0, 2 and 3.
    for (int tid : {103, 112, 123, 133, 114, 111}) Give(eRewardMainType::puzzle_piece, tid);
    Refused(SendEquipPuzzlePiece(1, 1, 103), eResult::invalid_request);
    Refused(SendEquipPuzzlePiece(2, 0, 103), eResult::invalid_request);
    Refused(SendEquipPuzzlePiece(1, 0, 105), eResult::not_have_puzzle_piece);
    Costs(puzzle_piece_stone, Row<tc_puzzle_piece>(103).Price(0).Cost(0, 2),
          [] { return SendEnchantPuzzlePiece(103, 2); });
    // The reply carries no board while one of the four places is empty.
    for (int tid : {103, 112, 123}) EXPECT_FALSE(Ok(SendEquipPuzzlePiece(1, tid / 10 % 10, tid)).puzzleInfo);
    Refused(SendEquipPuzzlePiece(1, 0, 103), eResult::already_equip_puzzle_piece);

    // Piece 133 fills the board, then 114 replaces 112 and lifts the tier from 2 to 3. When 111
    // takes over from 114 the tier is still expected to be 3.
    for (auto [tid, tier] : {std::pair{133, 2}, {114, 3}, {111, 3}}) {
        Ok(SendEquipPuzzlePiece(1, tid / 10 % 10, tid));
        EXPECT_EQ(Mine<PuzzleInfo>(1).tier, tier) << tid;
    }
    Set(puzzle_piece_stone, 1000);
    Ok(SendEnchantPuzzlePiece(111, 3));
    // The level is the sum of the enchants of the worn pieces: 2 of piece 103 and 3 of piece 111,
    // which was raised while on the board.
    EXPECT_EQ(Mine<PuzzleInfo>(1).lv, 5);
}

TEST_F(CollectionCallsTest, APieceBreaksItsLimitAtItsTopAndItsCopiesBecomeStones) {
    auto& row = Row<tc_puzzle_piece>(101);
    // Enough copies for one break and two more. The two are too few for a second break and are
    // what is broken down at the end.
    Give(eRewardMainType::puzzle_piece, 101, *row.BreakLimitCopies(0) + 2);
    Set(puzzle_piece_stone, 100'000);
    Refused(SendBreakLimitPuzzlePiece(101), eResult::not_enough_enchant_puzzle_piece);
    // Asking for more levels than are left is no error: the enchant stops at the top. Only a call
    // made at the top is refused.
    Ok(SendEnchantPuzzlePiece(101, 999));
    Refused(SendEnchantPuzzlePiece(101, 1), eResult::max_enchant_puzzle_piece);
    Ok(SendBreakLimitPuzzlePiece(101));
    // Each break adds another MAX_ENCHANT levels, so the top doubles after the first one.
    EXPECT_EQ(Ok(SendEnchantPuzzlePiece(101, 999)).puzzlePieceInfo->enchant, 2 * row.MAX_ENCHANT);
    Refused(SendBreakLimitPuzzlePiece(101), eResult::not_enough_puzzle_piece);

    // The leftover stones are cleared so that the final count holds nothing but what the two
    // copies gave.
    Set(puzzle_piece_stone, 0);
    Refused(SendDecomposePuzzlePiece(101, 3), eResult::not_have_puzzle_piece_decompose);
    Refused(SendDecomposePuzzlePiece(101, -1), eResult::invalid_request);
    Ok(SendDecomposePuzzlePiece(101, 2));
    EXPECT_EQ(Have(puzzle_piece_stone), 2 * tc_const::Value("decomposition_puzzle_piece", 1));
}
