/*
 * Plays the game as a player would, through the same calls that the screens send. Play runs one
 * sitting: it collects and shops, fights once a minute, and at intervals follows the main quest,
 * summons and grows. What to try is judged from the tables, from what is unlocked and from
 * Strength, the stage that his team should win. A refused call usually just means "not now" and
 * ends the loop around it. Replies change the player's data at any time, so methods copy lists
 * before they walk them and look records up again after a call.
 */
#include "tests/week/WeekFixture.h"

#include "game/battle/stats/AttributeController.h"
#include "game/battle/units/Damage.h"
#include "game/core/app/TimeManager.h"
#include "game/net/ArenaCalls.h"
#include "game/net/ClanCalls.h"
#include "game/net/CollectionCalls.h"
#include "game/net/EventCalls.h"
#include "game/net/GearCalls.h"
#include "game/net/HeroCalls.h"
#include "game/net/MessageCalls.h"
#include "game/net/QuestCalls.h"
#include "game/net/RankCalls.h"
#include "game/net/RewardCalls.h"
#include "game/net/ShopCalls.h"
#include "game/net/StageCalls.h"
#include "game/net/SummonCalls.h"
#include "game/tables/CollectionTables.h"
#include "game/tables/ConstTables.h"
#include "game/tables/ContentTables.h"
#include "game/tables/EventTables.h"
#include "game/tables/GearTables.h"
#include "game/tables/HeroTables.h"
#include "game/tables/QuestTables.h"
#include "game/tables/ShopTables.h"
#include "game/tables/StageTables.h"
#include "game/tables/StatTables.h"
#include "game/tables/SummonTables.h"
#include "game/userdata/client/UserDataManager.h"

using namespace Network;
using enum eQuestActionType;

namespace {

constexpr auto heroes = AttributeController::heroes;

// Replies change the player's lists while he goes through them.
template <class List>
auto Copy(const List& list) {
    // Copies the pointers and not the records, so a record in the copy still shows what later
    // replies change in it.
    return std::vector(list.begin(), list.end());
}

// Of the records that fit, the one with the highest id, which is of the highest tier; null without one.
auto Best(const auto& list, auto fits) {
    std::decay_t<decltype(*list.begin())> best;
    for (auto& record : list) {
        if (fits(*record) && (!best || record->tid > best->tid)) best = record;
    }
    return best;
}

constexpr auto any = [](auto&) { return true; };

// What a team of this stage deals to a boss in a minute.
BigInteger DamageAt(int stage) {
    return Row<tc_stage>(stage).MOB_HP * 200;
}

}  // namespace

// ---- What he knows ----

int WeekFixture::MainStep() {
    // Needs a signed-in player who holds the main quest; there is no check for null.
    return FindHeld<QuestInfo>(User(), Const::MAIN_QUEST_GROUP_ID)->step;
}

int WeekFixture::ClearedStage() {
    return User().userStageInfo.clear_stage_id;
}

bool WeekFixture::IsOpen(eLimitContentsType contents) {
    return tc_unlock::IsOpen(contents, User());
}

// The highest stage that the team wins with automatic skills. The two factors come from real fights: teams of the first
// month stop at about 0.35 of a monster's hit points in damage, and 25 of its blows in life.
int WeekFixture::Strength() {
    AttributeController stats(User(), TimeManager::I().GetUnixServerTime());
    std::vector<UnitStat> team;
    for (auto hero : heroes) team.push_back(stats.StatOf(hero, true));
    auto wins = [&](const tc_stage& stage) {
        double damage = 0, life = 0;
        for (auto& hero : team) {
            // Pierce below what the stage needs takes away a share of the damage. Missing defence
            // makes the blows count for more, so it divides the life.
            damage += hero.AverageDamage() * (1 - Damage::Shortfall(hero.pierce, stage.NEED_PIERCE));
            life += hero.maxHp.ToDouble() / (1 + Damage::Shortfall(hero.defence, stage.NEED_DEFENCE));
        }
        // Both limits lie a little above what the fights showed, so the guess is on the careful
        // side. A stage with 1000 hit points and 10 attack needs 400 damage and 300 life.
        return damage >= stage.MOB_HP.ToDouble() * 0.4 && life >= stage.MOB_ATK.ToDouble() * 30;
    };
    // Climbs from stage 1, which is taken as won, and stops at the first one that is too hard or
    // at the end of the table. Stages behind a lost one aren't looked at.
    int stage = 1;
    while (TableMgr::Get<tc_stage>(stage + 1) && wins(Row<tc_stage>(stage + 1))) ++stage;
    return stage;
}

int WeekFixture::Level(eContentType mode) {
    auto record = FindHeld<ContentInfo>(User(), mode);
    // A mode never played has no record and counts as level 0, so its next level is 1.
    return record ? record->level : 0;
}

// With one of so many equal shares of what he has.
int WeekFixture::Affordable(const LevelPrice& price, int level, int shares) {
    // Callers with several things to pay for count `shares` down to 1. It must not reach 0, as it
    // divides.
    return price.Affordable(level, Have(price.Resource()) / shares);
}

// ---- Fights ----

void WeekFixture::Fight() {
    // Goes for the next stage if the team can win it and otherwise repeats one that it can: with
    // 20 cleared and a strength of 18 he fights stage 18.
    int stage = std::min(ClearedStage() + 1, Strength());
    // He enters only when he isn't in this stage already.
    if (stage != User().userStageInfo.cur_stage_id) Try(SendEnterBasicStage(stage));
    Try(SendRewardBasicStage(stage, true));
}

// A level of a mode is as hard as ten stages.
void WeekFixture::FightModes() {
    using enum eContentType;
    using Part = eLimitContentsType;
    int strength = Strength();
    // Modes with levels pass the level as the score; the races below pass damage.
    auto run = [&](eContentType mode, const BigInteger& score) {
        return Try(SendRewardContent(mode, true, 0, score, 0, 0));
    };
    auto hasTicket = [&](eContentType mode) { return Have(Row<tc_content>(mode).SWEEP_COST_TYPE) > 0; };
    for (auto [mode, part] : {std::pair(RazizBankStage, Part::contents_1),
                              {JJMedicineStage, Part::contents_2},
                              {SpacePoliceStage, Part::spacepolice},
                              {PuzzleStage, Part::puzzle},
                              {LimitDungeonZoffle, Part::limit_dungeon}}) {
        // A ticket goes into a new level while one is in reach, else into a sweep. With a strength
        // of 57 he climbs to level 5 and then sweeps. The break matters: a refused call spends no
        // ticket, and the loop would never end.
        while (IsOpen(part) && hasTicket(mode)) {
            if (!(Level(mode) < strength / 10 ? bool(run(mode, Level(mode) + 1))
                                              : bool(Try(SendSweepContent(mode, 1, false, false)))))
                break;
        }
    }
    for (auto [race, part] : {std::pair(ZazodaExpressStage, Part::contents_3), {ZirevBigBossStage, Part::contents_4}}) {
        // A race is run at most three times in one visit, even if more tickets are left.
        for (int i = 0; i < 3 && IsOpen(part) && hasTicket(race); ++i) run(race, DamageAt(strength));
    }
    // This mode asks for no ticket, so only the strength limits it: level 1 comes at 24, level 3
    // at 34.
    while (IsOpen(Part::contents_5) && Level(GameCenterStage) < (strength - 19) / 5) {
        if (!run(GameCenterStage, Level(GameCenterStage) + 1)) break;
    }
    // Null when he already has the last tier.
    auto promotion = TableMgr::Get<tc_promotion>(User().user_tier + 1);
    if (IsOpen(Part::promotion) && promotion && promotion->UNLOCK <= ClearedStage()) {
        Try(SendClearPromotion(promotion->TIER));
    }
}

// ---- The main quest ----

void WeekFixture::FollowMainQuest() {
    // Looked up anew each time, because every reply may change the step and its value.
    auto quest = [&] { return FindHeld<QuestInfo>(User(), Const::MAIN_QUEST_GROUP_ID); };
    // Ends when no row is left for his step.
    while (auto step = tc_quest::Of(*quest())) {
        // Repeats an attempt as long as it brings the value forward. A goal of 30 summons is met
        // in three attempts of 10, while an attempt without effect ends the loop. The -1 lets the
        // first attempt happen at value 0.
        for (int64_t before = -1; !step->IsComplete(quest()->currentValue) && quest()->currentValue > before;) {
            before = quest()->currentValue;
            Attempt(*step);
        }
        if (!step->IsComplete(quest()->currentValue)) return;
        // The reward is what moves him to the next step. If it is refused he must leave, or the
        // same step would come round for ever.
        if (!Try(SendQuestReward(step->GROUP_ID, step->STEP, false, false))) return;
    }
}

void WeekFixture::Attempt(const tc_quest& step) {
    int goal = int(step.GOAL);
    if (step.IsClientSide()) {
        // The client counts these itself, so one report of the whole goal completes the step.
        Try(SendClientSideQuestUpdate(step.ACTION_TYPE, int(step.TARGET), goal));
        return;
    }
    auto enchant = [&](eEquipSlotType slot) {
        auto fits = [&](auto& piece) { return Row<tc_equipment>(piece.tid).SLOT_TYPE == slot; };
        auto pieces = Copy(User().equipmentInfos);
        // Lowest first, so the search finds the least enhanced piece of the slot.
        std::ranges::sort(pieces, {}, &EquipmentInfo::enchant);
        if (auto piece = Find(pieces, [&](auto& held) { return fits(*held); }))
            Try(SendEnchantEquipment(piece->tid, goal));
    };
    auto summon = [&](eSummonType type, int count) {
        // Pays with tickets only if they cover the whole count.
        Try(SendBuySummon(type, 0, count, Have(tc_summon::Ticket(type)) >= count, false));
    };
    switch (step.ACTION_TYPE) {
        case 특정스테이지클리어하기:
            // Fight clears the stages. The value stays as it is, so FollowMainQuest leaves the
            // step for a later minute.
            return;
        case 대화완료하기:
            return void(Try(SendEndScenario(step.STEP)));
        case 특정타입소환하기:
            // The first hero is free.
            if (eSummonType(step.TARGET) == eSummonType::player && Try(SendTutorialBuySummon(eSummonType::player)))
                return;
            return summon(eSummonType(step.TARGET), goal);
        case 아무거나소환하기:
            // Ten at a time whatever the goal is; the loop in FollowMainQuest calls again for the
            // rest.
            return summon(eSummonType::weapon, 10);
        case 무기강화하기:
            return enchant(eEquipSlotType::weapon);
        case 애장품강화하기:
            return enchant(eEquipSlotType::cherish);
        case 캐릭터강화하기:
            // Takes the hero of the lowest level. He must have at least one, as there is no
            // minimum of an empty list; the same holds for the puzzle pieces below.
            return void(
                Try(SendLevelUpPlayer(std::ranges::min(Copy(User().playerInfos), {}, &PlayerInfo::lv)->tid, goal)));
        case 퍼즐조각강화하기:
            return void(Try(SendEnchantPuzzlePiece(
                std::ranges::min(Copy(User().puzzlePieceInfos), {}, &PuzzlePieceInfo::enchant)->tid, goal)));
        case 캐릭터장착하기:
        case 집사장착하기:
            return GrowParty();
        case 칭호재설정:
            return void(Try(SendRandomTitleStat(0)));
        case 탐험보내기:
            // Rewards come first, so that those who are back can be sent out again.
            Try(SendRewardExpeditionAll(false, false));
            return void(Try(SendAutoStartExpeditionAll()));
        case 길드살펴보기:
            return void(Try(OpenOwnClan()));
        case 콘텐츠도전하기:
            // A race is open without a ticket.
            return void(Try(SendRewardContent(eContentType::ZazodaExpressStage, true, 0, DamageAt(Strength()), 0, 0)));
        case 조피수련레벨달성:
        case 도빅수련레벨달성:
        case 펠모라수련레벨달성:
        case 퀼리수련레벨달성:
        case 계정레벨업하기:
        case 계정레벨스탯레벨업하기:
            return Train();
        default:
            // Other goals are met by playing in general, so he does some of everything and sees
            // whether the value moved.
            FightModes();
            Grow();
    }
}

// ---- What each day offers ----

void WeekFixture::Collect() {
    // Mail is removed only after it was opened, so that nothing unread is lost with it.
    if (Try(SendGetMailInfo()) && Try(SendOpenMail(0, true))) Try(SendRemoveMail(0, true));
    for (auto& board : Copy(User().userAttendanceInfos)) {
        if (board->attendance_step)
            Try(SendAttendanceReward(board->attendance_tid, board->reward_step + 1, false, false));
    }
    for (auto& pass : Copy(User().userSeasonPassInfos)) Try(SendSeasonPassRewardAll(pass->pass_tid));
    // One call takes all rewards of a category, however many quests are done. The calls wait until
    // the loop is over, because their replies change the list it walks.
    std::set<eQuestCategory> due;
    for (auto& quest : User().userQuestInfo.questInfos) {
        auto row = tc_quest::Of(*quest);
        if (row && row->IsComplete(quest->currentValue)) due.insert(row->QUEST_CATEGORY);
    }
    for (auto category : due) Try(SendQuestRewardAll(category));
    Try(SendBasicStageDailyRankReward(false, false));
    Try(SendWeeklyRewardGameCenter());
    Try(SendRoulette(false));
    Try(SendActiveAdBuff(1, false));
    // What follows needs the expedition to be open, so new steps that don't need it belong above.
    if (!IsOpen(eLimitContentsType::expedition)) return;
    Try(SendRewardExpeditionAll(false, false));
    Try(SendAutoStartExpeditionAll());
}

// He keeps his diamonds for summons.
void WeekFixture::Shop() {
    for (auto& goods : TableMgr::GetAllList<tc_shop>()) {
        if (goods->COST_RESOURCE_TYPE == eSubTypeResource::diamond || !goods->CanBuy(User().buyLimitInfos)) continue;
        // One piece of each goods in a visit, checked against what is left after the purchases
        // before it.
        if (Have(goods->COST_RESOURCE_TYPE) >= goods->Cost(1)) Try(SendBuyItem(goods->SHOP_TID, 1));
    }
    for (auto& product : TableMgr::GetAllList<tc_shop_billing>()) {
        if (product->IsForMoney() || product->IsSoldOut(User().buyLimitInfos)) continue;
        // The limit is asked for first, and only a permitted product is ordered.
        if (Try(SendCheckBillingBuyLimit(product->PRODUCT_ID))) Try(SendFreeInappBilling(product->PRODUCT_ID, false));
    }
    Try(SendPaymentEventReward(User().billingInfo.payment_event_reward_step + 1));
    // A copy, so step and package still belong together while the call is made. A step equal to
    // the number of packages means that he has them all.
    auto relay = User().relayPackageInfo;
    if (relay.step < std::ssize(relay.packages))
        Try(SendBuyRelayPackage(relay.step, relay.packages[size_t(relay.step)]));
}

void WeekFixture::JoinEvents() {
    Try(SendGetFixedTimeEvent());
    while (Try(SendUseMarbleDice(false, false))) continue;
    while (Try(SendSummonRandomShop(1))) continue;
    // Tries every word and leaves it to the server to refuse those that he can't complete.
    for (auto& word : TableMgr::GetAllList<tc_alphabet_event_reward>()) Try(SendAlphabetReward(word->TID));
    if (Try(SendEnterEventZedada(false))) Try(SendUseZedadaCoin(5, 1));
    // A copy of the hunt as it stands now: the loop goes on with the level and open boxes it began
    // with, whatever the replies change.
    auto hunt = User().userFixedTimeEventInfo.treasureInfo;
    for (int box : Row<tc_treasure_event_reward>(hunt.cur_level).TREASURE) {
        // Boxes that are open already are passed over. The first refusal ends the search.
        if (!std::ranges::count(hunt.open_list, box) && !Try(SendOpenTreasureBox(hunt.cur_level, box))) break;
    }
    Try(SendNextTreasureLevel(hunt.cur_level));
}

void WeekFixture::MeetOthers() {
    auto& data = UserDataManager::I();
    BigInteger damage = DamageAt(Strength());
    // He looks for a clan only if he has none, and skips this whole part if that fails.
    if (IsOpen(eLimitContentsType::clan) && (data.MyClanUid || Try(SendRecommendClanJoin()))) {
        int level = Level(eContentType::ClanDungeonStage) + 1;
        // The same measure as for other modes: level 5 needs a strength of 50.
        if (level <= Strength() / 10) Try(SendClearClanDungeon(level));
        Try(SendRewardClanDungeon());
        // A raid is left, with its damage, only if he was let in.
        if (Try(SendEnterClanRaid())) Try(SendLeaveClanRaid(data.MyClanUid, damage, damage));
        Try(SendClanRaidPlayReward());
        Try(SendRewardClanRank(eClanRankType::week_clan_exp, data.MyClanUid, User().uid));
    }
    if (IsOpen(eLimitContentsType::pvp)) {
        // Fights until the server lets him into no more.
        while (auto fight = Try(SendEnterPvp(false, 0))) {
            auto& opponent = *fight->targetUserInfo;
            // There is no real fight: he wins against those who have cleared fewer stages, and a
            // tie is lost.
            Try(SendLeavePvp(opponent.uid, opponent.userStageInfo.clear_stage_id < ClearedStage()));
        }
        Try(SendRewardPvpTier(User().pvpInfo.higher_tier));
        Try(SendRewardPvpRank());
        Try(SendWarCryLevelUp());
    }
    if (IsOpen(eLimitContentsType::season_rank)) {
        if (Try(SendEnterSeasonRankStage(false, false))) Try(SendLeaveSeasonRankStage(damage, damage));
        Try(SendGetMySeasonRankInfo());
        Try(SendSeasonRankPlayReward());
    }
    Try(SendNewbieRankReward());
    Try(SendSpecialRankReward());
}

// ---- Growth ----

void WeekFixture::Summon() {
    using enum eSummonType;
    using Part = eLimitContentsType;
    std::vector<eSummonType> kinds;
    for (auto [kind, part] : {std::pair(player, Part::summon),
                              {weapon, Part::summon_weapon},
                              {cherish, Part::summon_cherish},
                              {zirev, Part::summon_zirev},
                              {ruzaz, Part::summon_ruzaz},
                              {ruzaz_equipment, Part::summon_ruzaz_equipment}}) {
        if (IsOpen(part)) kinds.push_back(kind);
    }
    // Some diamonds stay for what the main quest asks.
    BigInteger share = kinds.empty() ? 0 : (Have(eSubTypeResource::diamond) - 1000) / std::ssize(kinds);
    // Tickets go first and don't touch the diamonds. Those are split evenly beforehand, so an
    // early kind can't use up all: 7000 diamonds and six kinds leave 1000 for each.
    for (auto kind : kinds) {
        while (Have(tc_summon::Ticket(kind)) >= 10 && Try(SendBuySummon(kind, 0, 10, true, false))) continue;
        BigInteger left = share;
        // As many hundreds as the share pays for, then tens from what is left of it.
        for (int count : {100, 10}) {
            BigInteger cost = tc_summon::Cost(kind, count)->GetValue();
            while (left >= cost && Try(SendBuySummon(kind, 0, count, false, false))) left -= cost;
        }
        auto summons = FindHeld<SummonInfo>(User(), kind);
        // Takes one level's reward in each visit. A kind that is open must have its record here.
        if (summons->level_reward < summons->level) Try(SendRewardSummon(kind));
    }
}

void WeekFixture::Train() {
    while (tc_account_exp::LevelFor(Have(eSubTypeResource::user_exp)) > User().user_lv && Try(SendLevelUpUser()))
        continue;
    // The stats take turns.
    for (int tid = 1 + User().user_lv % 3; tid > 0 && Have(eSubTypeResource::stat_point) > 0; --tid) {
        // The first call that succeeds spends all points, so the starting stat changes with his
        // level: level 5 tries 3, 2, 1, and level 6 only 1. If one is refused, the next lower gets
        // its chance.
        if (MainStep() >= 7) Try(SendLevelUpUserStat(tid, int(Have(eSubTypeResource::stat_point).ToInt64())));
    }
    auto trainings = Copy(User().playerEnchantInfos);
    // The least trained comes first, and those of equal level keep their order.
    std::ranges::stable_sort(trainings, {}, &PlayerEnchantInfo::lv);
    int shares = 4;
    for (auto& training : trainings) {
        auto price = tc_stat_enchant::Price(training->type);
        // The first gets a quarter of the money, the next a third of the rest, and the last all
        // that remains. If a share is too small for one level but the whole sum isn't, he buys
        // one, so that small savings don't lie idle. There must be no more trainings than shares.
        int count = std::max(Affordable(price, training->lv, shares--), std::min(Affordable(price, training->lv), 1));
        if (count) Try(SendEnchantPlayerStat(training->type, count));
    }
}

void WeekFixture::GrowParty() {
    if (!IsOpen(eLimitContentsType::player)) return;
    std::vector<int> cards;
    for (auto hero : heroes) {
        // The best card of this hero. He needs one of each, as the result is used unchecked.
        auto card = Best(User().playerInfos, [&](auto& held) { return held.type == hero; });
        auto& row = Row<tc_player>(card->tid);
        // A card without a further limit gives no number of copies; INT_MAX then keeps the call
        // from being made.
        if (card->count >= row.BreakLimitCopies(card->breaklimit).value_or(INT_MAX)) Try(SendBreakLimitPlayer(row.TID));
        // The shares run 4, 3, 2, 1 with the cards done so far, so each hero gets about the same.
        int count = Affordable(row.Price(card->breaklimit), card->lv, 4 - int(cards.size()));
        if (count) Try(SendLevelUpPlayer(row.TID, count));
        cards.push_back(row.TID);
        for (int i = 0; i < 3 && IsOpen(eLimitContentsType::fitness); ++i) {
            if (!Try(SendUserBreakLimitLevelUp(hero))) break;
        }
    }
    if (IsOpen(eLimitContentsType::fitness)) Try(SendUserBreakLimit());
    auto butler = Best(User().ruzazInfos, any);
    // The cards stand in the order of `heroes`. The butler is sent along even while his part is
    // locked, so one must be held.
    Try(SendEquipPlayer({cards[0], cards[1], cards[2], cards[3], butler->tid}));
    if (!IsOpen(eLimitContentsType::ruzaz)) return;
    int count = Affordable(Row<tc_ruzaz>(butler->tid).Price(), butler->enchant);
    if (count) Try(SendEnchantRuzaz(butler->tid, count));
    Try(SendBreakLimitRuzaz(butler->tid));
}

void WeekFixture::GrowGear() {
    // One share for each of two slots and four heroes. A slot without a piece takes none, which
    // leaves more for the others.
    int shares = 8;
    for (auto slot : {eEquipSlotType::weapon, eEquipSlotType::cherish}) {
        for (auto hero : heroes) {
            auto fits = [&](auto& piece) {
                auto& row = Row<tc_equipment>(piece.tid);
                return row.SLOT_TYPE == slot && row.PLAYER_TYPE == hero;
            };
            // Five copies of one piece are enough to combine. This comes before the choice below,
            // so that a new piece of a higher tier is worn and enhanced at once.
            if (Best(User().equipmentInfos, [&](auto& piece) { return fits(piece) && piece.count >= 5; })) {
                Try(SendCombineEquipmentAll(slot, hero));
            }
            auto piece = Best(User().equipmentInfos, fits);
            if (!piece) continue;
            auto worn = FindHeld<PlayerEquipmentInfo>(User(), hero);
            // A piece fits only one of the two slots, so comparing it with both is enough to see
            // that he doesn't wear it.
            if (worn->weapon != piece->tid && worn->cherish != piece->tid)
                Try(SendEquipEquipment(piece->tid, slot, hero));
            int count = Affordable(Row<tc_equipment>(piece->tid).Price(), piece->enchant, shares--);
            if (count) Try(SendEnchantEquipment(piece->tid, count));
        }
    }
    for (auto& ornament : Copy(User().zirevInfos)) {
        if (ornament->count >= tc_const::Value("enchant_zirev_count")) Try(SendEnchantZirev(ornament->tid, 1000));
    }
    if (auto accessory = Best(User().ruzazEquipmentInfos, any)) {
        // Taken off first, so that it can be put on in place 0 wherever it was.
        Try(SendUnEquipRuzazEquipment(accessory->tid));
        Try(SendEquipRuzazEquipment(accessory->tid, 0));
        Try(SendEnchantRuzazEquipment(accessory->tid));
    }
}

void WeekFixture::GrowCollections() {
    if (!IsOpen(eLimitContentsType::artifact)) return;
    for (auto& artifact : Copy(User().artifactInfos)) {
        // Passes over those that are open already, so only what was opened just now is worn or
        // taken apart.
        if (artifact->open || !Try(SendOpenArtifact(artifact->artifact_uid))) continue;
        // One that can't be worn is broken up instead of kept.
        if (!Try(SendEquipArtifact(artifact->artifact_uid))) Try(SendDecompositionArtifact({artifact->artifact_uid}));
    }
    for (auto& page : TableMgr::GetAllList<tc_sticker_collect>()) {
        for (int tid : page->STICKER) {
            auto sticker = FindHeld<StickerInfo>(User(), tid);
            auto begun = FindHeld<StickerCollectInfo>(User(), page->TID);
            // Skips stickers that he doesn't own and those already on this page. A page not begun
            // has no record and so takes any.
            if (!sticker || !sticker->count || (begun && std::ranges::count(begun->stickers, tid))) continue;
            Try(SendEnableStickerCollect(page->TID, tid));
        }
    }
    for (auto& piece : Copy(User().puzzlePieceInfos)) {
        auto& row = Row<tc_puzzle_piece>(piece->tid);
        // Only new pieces: the first enhancement is what readies a piece for its place, so one
        // that fails it isn't put in.
        if (piece->enchant > 0 || !Try(SendEnchantPuzzlePiece(row.TID, 1))) continue;
        Try(SendEquipPuzzlePiece(row.PUZZLE_TID, row.SLOT, row.TID));
    }
    if (!IsOpen(eLimitContentsType::spacepolice)) return;
    for (auto& row : TableMgr::GetAllList<tc_space_police_stat>()) {
        // Raises each stat of a step until it is refused, so earlier steps and stats get the money
        // first.
        for (int index = 0; index < std::ssize(row->STAT_TYPE); ++index) {
            while (Try(SendSpacePoliceLevelUp(row->STEP, index))) continue;
        }
    }
    while (Try(SendLimitStatLevelUp(ePlayerType::zoffle))) continue;
}

void WeekFixture::Grow() {
    Train();
    GrowParty();
    GrowGear();
    GrowCollections();
}

// ---- A sitting ----

void WeekFixture::Play(int minutes) {
    // Collects and shops before the first fight, so that the first growth can already use it.
    Collect();
    Shop();
    JoinEvents();
    for (int minute = 1; minute <= minutes; ++minute) {
        // Read before the fight, so it is the step this minute began with. The quest is followed
        // in minutes 1, 11, 21 and so on, and in every minute on a step such as 4 or 8.
        int step = MainStep();
        Fight();
        // A step that he can't do now isn't tried again every minute.
        if (minute % 10 == 1 || step % 4 == 0) FollowMainQuest();
        // Summoning and growing happen in minutes 1, 21 and 41, so three times in an hour.
        if (minute % 20 != 1) continue;
        Summon();
        Grow();
    }
    // Reported once for the whole sitting: an hour counts as 1200 monsters and, below, 3600
    // seconds.
    Try(SendClientSideQuestUpdate(몬스터처치하기, 0, 20 * minutes));
    Try(SendClientSideQuestUpdate(플레이타임, 0, 60 * minutes));
    FightModes();
    MeetOthers();
    // Once more, because the fights and meetings may have completed quests and brought mail. The
    // main quest comes last and can use all of it.
    Collect();
    FollowMainQuest();
}
