// Every call of a signed-in player, through the client and the server, with replies that no sound server would send.
#include "game/core/ui/LoadingUIChecker.h"
#include "game/net/ArenaCalls.h"
#include "game/net/ClanCalls.h"
#include "game/net/CollectionCalls.h"
#include "game/net/DailyRefresh.h"
#include "game/net/EventCalls.h"
#include "game/net/GearCalls.h"
#include "game/net/HeroCalls.h"
#include "game/net/MessageCalls.h"
#include "game/net/ProfileCalls.h"
#include "game/net/QuestCalls.h"
#include "game/net/RankCalls.h"
#include "game/net/Reconnect.h"
#include "game/net/RewardCalls.h"
#include "game/net/ShopCalls.h"
#include "game/net/StageCalls.h"
#include "game/net/SummonCalls.h"
#include "game/records/calls/AccountCalls.h"
#include "game/records/calls/MasterCalls.h"
#include "game/userdata/client/UserDataManager.h"
#include "server/Calls.h"
#include "tests/support/SignedInFixture.h"

using namespace Network;

namespace {

// The function is a bare pointer and can't carry state, so whatever a call needs has to stand in
// its arguments.
struct ClientCall {
    const char* text;
    SentCall (*send)();
};

// #call keeps the expression as text for the trace of a failed test, and the lambda puts off the
// call until the test wants it. Commas inside the call's parentheses, as in SendEnterPvp(false,
// 1), don't split the macro's argument.
#define CALL(call)                               \
    ClientCall {                                 \
        #call, []() -> SentCall { return call; } \
    }

// The calls run from top to bottom in one signed-in game. The test ends with a check that the
// server's paths were reached from here or are listed in sentElsewhere, so a new path needs an
// entry in one of the two.
const ClientCall calls[] = {
    CALL(SendGetPvpInfo()),
    CALL(SendRefreshPvpInfo()),
    CALL(SendGetPvpRankInfo(false)),
    CALL(SendOpenPvp(1)),
    CALL(SendEnterPvp(false, 1)),
    CALL(SendLeavePvp(1, false)),
    CALL(SendRefreshLeavePvp()),
    CALL(SendRewardPvpTier(1)),
    CALL(SendRewardPvpRank()),
    CALL(SendWarCryLevelUp()),
    CALL(SendGetMyClanInfo()),
    CALL(OpenOwnClan()),
    CALL(SendGetClanInfo(1)),
    CALL(ShowClan(1)),
    CALL(SendClanList("밤톨")),
    CALL(SendClanCreate("밤톨", "밤톨", eClanState(1), 1, 1)),
    CALL(SendClanRequestJoin(1)),
    CALL(SendRecommendClanJoin()),
    CALL(SendGetClanRequestJoinList()),
    CALL(SendClanRequestJoinCancel(1)),
    CALL(SendClanLeave()),
    CALL(SendGetClanJoinRequestMembers()),
    CALL(SendClanRequestJoinResponse(1, false)),
    CALL(SendKickMember(1)),
    CALL(SendChangeMemberGrade(1, eClanMemberGrade(1))),
    CALL(SendClanStateChange(eClanState(1))),
    CALL(SendClanMarkChange(1, 1)),
    CALL(SendChangeClanNotice("밤톨")),
    CALL(SendChangeClanName("밤톨")),
    CALL(SendClanDissolution()),
    CALL(SendClanRankList(eClanRankType(1), 1, 1, false)),
    CALL(SendMyClanRankList(1, eClanRankType(1), 1, 1, false)),
    CALL(SendClanMemberRankList(eRankDateType(1))),
    CALL(SendRewardClanRank(eClanRankType(1), 1, 1)),
    CALL(SendClearClanDungeon(1)),
    CALL(SendLeaveClanRaid(1, 1, 1)),
    CALL(SendRewardClanDungeon()),
    CALL(SendEnterClanRaid()),
    CALL(SendClanRaidPlayReward()),
    CALL(SendChangePreset(1, ePresetType(1), 1)),
    CALL(SendChangePresetName(1, "밤톨")),
    CALL(SendSetPlayerEquipPreset(1)),
    CALL(SendSetTitlePreset(1)),
    CALL(SendSetRuzazEquipmentPreset(1)),
    CALL(SendSetArtifactPreset(1)),
    CALL(SendSetPuzzlePreset(1)),
    CALL(SendRandomTitleStat(1)),
    CALL(SendTitleStatLock(1, 1, false)),
    CALL(SendOpenArtifact(1)),
    CALL(SendLockArtifact(1)),
    CALL(SendEquipArtifact(1)),
    CALL(SendUnequipArtifact(1)),
    CALL(SendDecompositionArtifact({1})),
    CALL(SendEnableStickerCollect(1, 1)),
    CALL(SendDecompositionSticker()),
    CALL(SendChangeSticker()),
    CALL(SendSpacePoliceLevelUp(1, 1)),
    CALL(SendSpacePoliceReset()),
    CALL(SendEquipPuzzlePiece(1, 1, 1)),
    CALL(SendEnchantPuzzlePiece(1, 1)),
    CALL(SendBreakLimitPuzzlePiece(1)),
    CALL(SendDecomposePuzzlePiece(1, 1)),
    CALL(SendGetFixedTimeEvent()),
    CALL(SendSummonRandomShop(1)),
    CALL(SendAlphabetReward(1)),
    CALL(SendDecomposeAlphabet(eSubTypeResource(1), 1)),
    CALL(SendUseMarbleDice(false, false)),
    CALL(SendReceiveMarbleFinishReward(1)),
    CALL(SendReceiveUseMarbleDiceReward(1)),
    CALL(SendOpenTreasureBox(1, 1)),
    CALL(SendNextTreasureLevel(1)),
    CALL(SendEnterEventZedada(false)),
    CALL(SendUseZedadaCoin(1, 1)),
    CALL(SendEquipEquipment(1, eEquipSlotType(1), ePlayerType(1))),
    CALL(SendEnchantEquipment(1, 1)),
    CALL(SendCombineEquipment(1, eEquipSlotType(1), ePlayerType(1))),
    CALL(SendCombineEquipmentAll(eEquipSlotType(1), ePlayerType(1))),
    CALL(SendEnchantZirev(1, 1)),
    CALL(SendExchangeZirev(1)),
    CALL(SendEnchantRuzaz(1, 1)),
    CALL(SendBreakLimitRuzaz(1)),
    CALL(SendLockRuzaz(1)),
    CALL(SendCombineRuzaz({1})),
    CALL(SendCombineOnceRuzaz({1})),
    CALL(SendCombineAllRuzaz({1})),
    CALL(SendEquipRuzazEquipment(1, 1)),
    CALL(SendUnEquipRuzazEquipment(1)),
    CALL(SendEnchantRuzazEquipment(1)),
    CALL(SendLockRuzazEquipment(1)),
    CALL(SendCombineRuzazEquipment({1})),
    CALL(SendCombineOnceRuzazEquipment({1})),
    CALL(SendCombineAllRuzazEquipment({1})),
    CALL(SendLevelUpPlayer(1, 1)),
    CALL(SendResetLevelPlayer(1)),
    CALL(SendBreakLimitPlayer(1)),
    CALL(SendEquipPlayer({})),
    CALL(SendEnchantPlayerStat(ePlayerType(1), 1)),
    CALL(SendPlayerEnchantCountType(1)),
    CALL(SendLevelUpUser()),
    CALL(SendLevelUpUserStat(1, 1)),
    CALL(SendResetUserStatLevel()),
    CALL(SendUserStatCountType(1)),
    CALL(SendUserBreakLimitLevelUp(ePlayerType(1))),
    CALL(SendUserBreakLimit()),
    CALL(SendLimitStatLevelUp(ePlayerType(1))),
    CALL(SendEquipPlayerIcon(1)),
    CALL(SendUserTotalPower("밤톨")),
    CALL(SendSysnopsis()),
    CALL(SendEndScenario(1)),
    CALL(SendReview()),
    CALL(SendGetMailInfo()),
    CALL(SendOpenMail(1, false)),
    CALL(SendRemoveMail(1, false)),
    CALL(SendMailReward(false)),
    CALL(SendInGameNoticeInfo()),
    CALL(SendInGameNoticeReward(1)),
    CALL(SendCheckChatBannedUser({})),
    CALL(SendChatBannedUser()),
    CALL(SendChatReport(1, "밤톨")),
    CALL(SendSetChatBlockList(1, false)),
    CALL(SendHudUI(1, 1, 1, 1, 1, "밤톨", 1)),
    CALL(SendChangeNick("밤톨")),
    CALL(SendChangeIntroduce("밤톨")),
    CALL(SendTargetUserInfo(1)),
    CALL(SendRegistDeleteAccount()),
    CALL(SendGetQuestInfo()),
    CALL(SendQuestReward(1, 1, false, false)),
    CALL(SendQuestRewardAll(eQuestCategory(1))),
    CALL(SendClientSideQuestUpdate(eQuestActionType(1), 1, 1)),
    CALL(SendClearMainQuest()),
    CALL(SendRankListInfo(eRankType(1), 1, 1)),
    CALL(SendGetTargetUserRankInfo(eRankType(1), 1)),
    CALL(SendUserRankRankInfo(1)),
    CALL(SendGetMyNewbieRankInfo()),
    CALL(SendNewbieRankReward()),
    CALL(SendGetMySpecialRankInfo()),
    CALL(SendSpecialRankReward()),
    CALL(SendGetMySeasonRankInfo()),
    CALL(SendGetMySeasonRankScoreInGroup()),
    CALL(SendGetSeasonRankInfoByTier(eSeasonRankTier(1))),
    CALL(SendAdSeasonRankStage()),
    CALL(SendEnterSeasonRankStage(false, false)),
    CALL(SendLeaveSeasonRankStage(1, 1)),
    CALL(SendSeasonRankPlayReward()),
    CALL(SendEventCheckTimer(eTimerType(1))),
    CALL(SendGetAttendanceInfo()),
    CALL(SendAttendanceReward(1, 1, false, false)),
    CALL(SendGetSeasonPassInfo()),
    CALL(SendSeasonPassReward(1, 1, false)),
    CALL(SendSeasonPassRewardAll(1)),
    CALL(SendRewardHaveResourceEvent(1, 1)),
    CALL(SendStartExpedition(1, {1})),
    CALL(SendRewardExpedition(1, false, false)),
    CALL(SendRewardExpeditionAll(false, false)),
    CALL(SendAutoStartExpeditionAll()),
    CALL(SendReStartExpeditionAll()),
    CALL(SendIdleReward(false)),
    CALL(SendRoulette(false)),
    CALL(SendActiveAdBuff(1, false)),
    CALL(SendGetTodayHottimeBuff()),
    CALL(SendBuyItem(1, 1)),
    CALL(SendCheckBillingBuyLimit("밤톨")),
    CALL(SendFreeInappBilling("밤톨", false)),
    CALL(SendPaymentEventReward(1)),
    CALL(SendRetentionPackageReward("밤톨")),
    CALL(SendBuyRelayPackage(1, 1)),
    CALL(SendChooseChoicePackageReward({})),
    CALL(SendPackagePipmark({})),
    CALL(SendUpdateMonthlyPackageOpenDate()),
    CALL(SendUseCoupon("밤톨")),
    CALL(SendEnterBasicStage(1)),
    CALL(SendRewardBasicStage(1, false)),
    CALL(SendBasicStageDailyRankReward(false, false)),
    CALL(SendEnterContent(eContentType(1))),
    CALL(SendRewardContent(eContentType(1), false, 1, 1, 1, 1)),
    CALL(SendRefreshContentInfos()),
    CALL(SendSweepContent(eContentType(1), 1, false, false)),
    CALL(SendWeeklyRewardGameCenter()),
    CALL(SendOpenContent(1)),
    CALL(SendClearPromotion(1)),
    CALL(SendRefreshPromotionInfo()),
    CALL(SendBuySummon(eSummonType(1), 1, 1, false, false)),
    CALL(SendTutorialBuySummon(eSummonType(1))),
    CALL(SendRewardSummon(eSummonType(1))),
    CALL(SendRewardRateUpSummon(1)),
    CALL(SendChangePlayerCard()),
    CALL(SendMidnightRefresh(0)),
};

// Those of the way into the game, and the lines for the server's log, which the tests of the sign-in send.
const std::set<std::string> sentElsewhere{
    GetMasterServerURLReq::path,
    GetServerConfigReq::path,
    CheckServerMaintenanceReq::path,
    SelectVersionReq::path,
    ServerListReq::path,
    CheckHaveIDReq::path,
    CreateIDReq::path,
    CancelDeleteAccountReq::path,
    ServerLoggingReq::path,
    UnLoginedServerLoggingReq::path,
};

// A success with all the records that it can have, down to a depth, of things that don't exist. `element` stands in every
// list there, or an empty record if it is null.
std::string Hollow(const Type& type, int depth, const char* element) {
    // Ends the recursion for records that hold their own kind. Only a class lowers the depth, so a
    // holder right inside a reply that starts at depth 0 is asked for with -1 and becomes null.
    if (type.kind == Type::Kind::Holder) return depth < 0 ? "null" : Hollow(*type.element, depth, element);
    // An empty `element` is not a null one: "" gives the empty list [], "null" gives [null], and a
    // null pointer goes on to build one record, as in [{}].
    if (type.kind == Type::Kind::List) return "[" + (element ? element : Hollow(*type.element, depth, element)) + "]";
    // Numbers, texts and the like give nothing, which tells the class branch below to leave the
    // member out.
    if (type.kind != Type::Kind::Class) return "";
    std::string json;
    for (auto& field : type.classInfo().fields) {
        // With depth 0 and an empty element, a reply with a number a, a holder b and a list c
        // becomes {"b":null,"c":[]}: a is skipped, and a comma comes only once something has been
        // written.
        std::string value = Hollow(*field.type, depth - 1, element);
        if (!value.empty()) json += fmt::format(R"({}"{}":{})", json.empty() ? "" : ",", field.name, value);
    }
    return "{" + json + "}";
}

// One way to ruin a reply. `spoil` changes the reply in place just before it goes out, and the
// flags tell the test what to expect of the call.
struct Fault {
    const char* name;
    void (*spoil)(HttpServer::Reply&, const Type& reply);
    bool fails = true;          // else it passes for a success, as far as it goes
    bool comesTooLate = false;  // the session has ended meanwhile
};

// The result is a template argument, because `spoil` is a plain function pointer and would not
// take a lambda that captures it.
template <eResult result>
void Refuse(HttpServer::Reply& reply, const Type&) {
    reply.body = ToJson(DefaultRes{result});
}

// Late leaves the reply as it is, since the test itself ends the session. Garbled swaps the
// closing brace for an unfinished member: {"result":0} becomes {"result":0,"result":[}, which
// breaks only after the good members, and none of those may have reached the player. It counts on
// a body that ends in a brace. The last three go from null records and empty lists, over lists of
// null, to lists of one empty record.
const Fault faults[] = {
    {"Refused", Refuse<eResult::invalid_request>},
    {"Busy", Refuse<eResult::tran_error_retry>},
    {"Expired", Refuse<eResult::expired_session_id>},
    {"Late", [](auto&, auto&) {}, true, true},
    {"HungUp", [](auto& reply, auto&) { reply.hangUp = true; }},
    {"Garbled", [](auto& reply, auto&) { reply.body.replace(reply.body.size() - 1, 1, ",\"result\":[}"); }},
    {"NoMembers", [](auto& reply, auto&) { reply.body = R"({"result":0})"; }, false},
    {"NullMembers", [](auto& reply, auto& type) { reply.body = Hollow(type, 0, ""); }, false},
    {"NullElements", [](auto& reply, auto& type) { reply.body = Hollow(type, 9, "null"); }, false},
    {"UnknownThings", [](auto& reply, auto& type) { reply.body = Hollow(type, 9, nullptr); }, false},
};

// googletest finds this through the namespace of Fault and prints the name instead of the struct's
// raw bytes.
void PrintTo(const Fault& fault, std::ostream* out) {
    *out << fault.name;
}

// Plays one fault against a signed-in player. The hooks stay on the server's paths for the whole
// test, and isSpoiling turns them on only while a call is sent and first answered, so that what
// comes before and after gets sound replies.
class HostileRepliesTest : public SignedInFixture, public testing::WithParamInterface<Fault> {
protected:
    void SetUp() override {
        SignedInFixture::SetUp();
        LoadingUIChecker::ActiveLoadingGlobalUIEvent.Add(scope, [this](bool shown) { isLoading = shown; });
        LoadingUIChecker::ActiveLoadingBlurUIEvent.Add(scope, [this](bool shown) { isBlurred = shown; });
        for (auto& path : Calls::Paths()) {
            // The type is looked up once for a path and kept by reference, so what ReplyOf returns
            // has to outlive the hook.
            server.Spoil(path, [this, &type = Calls::ReplyOf(path)](auto& reply) {
                if (isSpoiling) GetParam().spoil(reply, type);
            });
        }
    }

    // What no reply may take from the player by not naming it.
    std::string Standing() {
        // Where a spoilt reply passes for a success, the rest of the player may change, but these
        // values must stay.
        return fmt::format("{} of level {}, tier {}, war cry {}, at stage {}, after story {}", User().nick,
                           int(User().user_lv), int(User().user_tier), int(User().war_cry_lv),
                           User().userStageInfo.clear_stage_id, User().scenario);
    }

    Scope scope;
    bool isLoading = false, isBlurred = false;
    // Atomic, so that the hook may read it on another thread than the test that sets it.
    std::atomic<bool> isSpoiling = false;
};

TEST_P(HostileRepliesTest, EveryCallEndsAndLeavesThePlayerWholeAndTheScreenUncovered) {
    for (auto& call : calls) {
        SCOPED_TRACE(call.text);
        // The calls share one account, and one of them asks for its deletion, which must not carry
        // over to the next. The 2 differs from zero, so a number lost to a reply without it shows
        // in Standing.
        Change([](Caller& caller) {
            caller.account.deletion = nullptr;
            auto& user = caller.user;
            user.user_lv = user.user_tier = user.war_cry_lv = user.userStageInfo.clear_stage_id = user.scenario = 2;
        });
        // Holds on to the object that the call started with, so the checks below still look at it
        // if the session ends and another takes its place.
        auto user = UserDataManager::I().userInfo;
        std::string before = ToJson(*user), standing = Standing();
        LogCapture log;

        isSpoiling = true;
        auto sent = call.send();
        // Comes between the sending and the Settle that takes the reply, which therefore meets a
        // session that is over.
        if (GetParam().comesTooLate) ForceDisconnectPopup("", true);
        Settle();
        isSpoiling = false;
        if (GetParam().fails) {
            // A call that still waits to try again has not succeeded either, so this holds for
            // Busy too.
            EXPECT_FALSE(sent);
            // Compared by hand, because EXPECT_EQ would print both records in full.
            EXPECT_TRUE(ToJson(*user) == before) << "the player has changed";
        }
        if (UserDataManager::I().userInfo == user) EXPECT_EQ(Standing(), standing);

        // Calls that insist get their reply now, and so do those that they have sent.
        for (int waits = 0; waits < 10 && (!sent.IsOver() || isLoading); ++waits) {
            // At most 10 rounds of 10 steps of 0.1, so 10 seconds in all. The wait before a retry
            // runs on game time, which only these steps move on; Settle then lets the reply in.
            for (int frame = 0; frame < 10; ++frame) mEngine->Step(0.1);
            Settle();
        }
        EXPECT_TRUE(sent.IsOver());
        EXPECT_FALSE(isLoading);
        // Reads the flag and clears it, so that a blur left up counts against this call and not
        // the later ones.
        EXPECT_FALSE(std::exchange(isBlurred, false));
        EXPECT_EQ(Errors(log), "");
    }
    for (auto& path : Calls::Paths()) EXPECT_TRUE(server.Count(path) > 0 || sentElsewhere.contains(path)) << path;
}

// The prefix is empty and the suffix is the fault's name, as in /Garbled. googletest wants these
// names unique and without spaces or dashes.
INSTANTIATE_TEST_SUITE_P(, HostileRepliesTest, testing::ValuesIn(faults), [](auto& info) { return info.param.name; });

}  // namespace
