// A player's state on its way from the server to what the screens follow.
#include "engine/reflect/Json.h"
#include "engine/time/Scope.h"
#include "game/records/UserInfoClient.h"
#include "game/records/calls/AccountCalls.h"

namespace {

using Login = LoginRes<UserInfoClient>;

// Throws JsonError if the text doesn't fit the types, so a Login that comes back has been read to
// its end.
Login Read(std::string_view json) {
    return FromJson<Login>(json);
}

TEST(LoginTest, AWholeReplyReachesThePlayersState) {
    // Written as LoginRes<UserInfo> and read back as LoginRes<UserInfoClient>. The two user types
    // are separate, so a field that is named or typed differently in one of them shows up here as
    // a lost value.
    LoginRes<UserInfo> reply;
    reply.unix_server_time = 1'700'000'000;
    reply.seasonRankEndDate = DateTime(2024, 1, 31, 9, 30);
    reply.chatBlockList.push_back(std::make_shared<ChatBlockInfo>(5, "수다쟁이"));
    reply.idleRewardResult = std::make_shared<RewardResult>();
    reply.idleRewardResult->user_lv = 12;

    auto user = reply.user = std::make_shared<UserInfo>();
    user->uid = 9'007'199'254'740'993;  // a double doesn't hold it
    user->nick = "밤톨";
    user->user_lv = 12;
    // 21 digits are more than 64 bits hold, so this passes only if the number is never squeezed
    // into a built-in integer or a double on the way.
    user->total_power = *BigInteger::Parse("123456789012345678901");
    user->resourceInfos.push_back(
        std::make_shared<ResourceInfo>(eSubTypeResource::gold, BigInteger::Parse("1" + std::string(30, '0')).value()));
    user->playerEquipInfo.dorvik = 201;
    user->userTitleInfo.activePresetID = 2;
    user->userTitleInfo.titleInfos.push_back(std::make_shared<TitleInfo>(7));
    user->userStageInfo.clear_stage_id = 33;
    user->artifactInfos.push_back(std::make_shared<ArtifactInfo>(77, 3));
    user->artifactInfos[0]->abilityInfos.push_back(
        std::make_shared<ArtifactAbilityInfo>(0, 4, eUserStatType::pierce, 0.5f));

    Login login = Read(ToJson(reply));
    EXPECT_EQ(login.unix_server_time, 1'700'000'000);
    EXPECT_EQ(login.seasonRankEndDate, DateTime(2024, 1, 31, 9, 30));
    EXPECT_EQ(login.chatBlockList.at(0)->nick, "수다쟁이");
    EXPECT_EQ(login.idleRewardResult->user_lv, 12);
    auto& mine = *login.user;
    EXPECT_EQ(mine.uid, 9'007'199'254'740'993);
    EXPECT_EQ(mine.nick, "밤톨");
    EXPECT_EQ(mine.user_lv, 12);
    EXPECT_EQ(mine.total_power.ToString(), "123456789012345678901");
    EXPECT_EQ(mine.resourceInfos[0]->GetValue().ToString(), "1" + std::string(30, '0'));
    // The client's equipment is reached through Value(), which is null until a record has come,
    // while the plain UserInfo above holds the record itself.
    EXPECT_EQ(mine.playerEquipInfo.Value()->dorvik, 201);
    EXPECT_EQ(mine.userTitleInfo.activePresetID, 2);
    EXPECT_EQ(mine.userTitleInfo.titleInfos.at(0)->tid, 7);
    EXPECT_EQ(mine.userStageInfo.clear_stage_id, 33);
    EXPECT_EQ(mine.artifactInfos[0]->abilityInfos.at(0)->statType, eUserStatType::pierce);
}

TEST(LoginTest, WhatIsMissingKeepsItsDefault) {
    // Mixes the ways in which a value can be absent: null for a text, a record and a list, an
    // object with only some of its fields, and keys left out. USER in capitals is still found, and
    // the unknown key with its nested value is skipped.
    Login login = Read(R"({"result":0,"USER":{"uid":5,"nick":null,"userStageInfo":null,"contentInfos":null,
        "pvpInfo":{"win":3},"user_type":77,"somethingNew":{"a":[1]}}})");
    auto& user = *login.user;
    EXPECT_EQ(user.uid, 5);
    EXPECT_EQ(user.nick, "");
    // Defaults aren't all zero: stage 1, icon 1 and -1 for the mail must survive both a null
    // record and a missing one.
    EXPECT_EQ(user.userStageInfo.cur_stage_id, 1);
    EXPECT_EQ(user.viewInfo.viewPlayerIconTid, 1);
    EXPECT_EQ(user.userMailInfo.max_lock_mail_tid, -1);
    EXPECT_EQ(user.userFixedTimeEventInfo.treasureInfo.cur_level, 1);
    EXPECT_EQ(user.pvpInfo.win, 3);
    EXPECT_EQ(int(user.user_type), 77) << "a kind that this client doesn't know survives";
    EXPECT_EQ(user.playerEquipInfo.Value(), nullptr);
    EXPECT_TRUE(login.chatBlockList.empty());
    EXPECT_EQ(login.idleRewardResult, nullptr);
}

TEST(LoginTest, ARefusedLoginSaysWhy) {
    Login login = Read(R"({"result":-9,"user":null,"banEndDate":"2024-02-01T00:00:00","banned_user_msg":"욕설"})");
    EXPECT_EQ(login.result, eResult::banned_user);
    EXPECT_EQ(login.user, nullptr);
    EXPECT_EQ(login.banEndDate, DateTime(2024, 2, 1));
    // A result code without a name in the enum is kept as the number it is, like the user_type
    // above, instead of failing the whole reply.
    EXPECT_EQ(Read(R"({"result":-12345})").result, eResult(-12345));
}

TEST(LoginTest, ABrokenPlayerIsRefusedWhole) {
    // Where null is harmless for a text, it is refused for a number, for the equipment, for an
    // amount and as an element of a list. 3e9 is refused because it is above 2,147,483,647, the
    // most an int holds, and an amount must be plain digits: neither empty nor with a comma.
    for (std::string_view user : {
             R"({"user_lv":null})",
             R"({"user_lv":"7"})",
             R"({"user_lv":3e9})",
             R"({"playerEquipInfo":null})",
             R"({"playerEquipInfo":{"zoffle":1,"nobody":2}})",
             R"({"userBreakLimitInfo":{"player_infos":[1]}})",
             R"({"resourceInfos":[{"sub_type":2,"strValue":""}]})",
             R"({"resourceInfos":[{"sub_type":2,"strValue":null}]})",
             R"({"resourceInfos":[{"sub_type":2,"strValue":"1,000"}]})",
             R"({"equipmentInfos":[null]})",
         }) {
        // The doubled braces are fmt's way to write one, so each case becomes the value of user in
        // an otherwise empty reply.
        EXPECT_THROW(Read(fmt::format(R"({{"user":{}}})", user)), JsonError) << user;
    }
    // Two mismatches are let through on purpose of the reader: true counts as 1, and a fraction is
    // cut off, so 2.5 becomes 2.
    EXPECT_EQ(Read(R"({"user":{"user_lv":true}})").user->user_lv, 1);
    EXPECT_EQ(Read(R"({"user":{"user_lv":2.5}})").user->user_lv, 2);
}

TEST(LoginTest, RequestsAreWrittenAsTheServerExpects) {
    // The comparison is by text, so the order of the keys counts as well as their spelling. Fields
    // that weren't set are still written: texts as null, and send_master below as false.
    EXPECT_EQ(ToJson(LoginReq{{eAppBuildType::DEV_AOS, "1.0", "0"}, "mina"}),
              R"({"clientVer":{"buildType":1,"lastestVer":"1.0","resourceVer":"0"},"id":"mina","token":null,)"
              R"("autoReconnectKey":null})");
    EXPECT_EQ(ToJson(SelectTargetUserInfoReq{.session_id = "s", .target_user_uid = 3}),
              R"({"send_master":false,"session_id":"s","target_user_uid":3})");
    // The session_id of the inner braces comes before the request's own field, and Korean letters
    // are written as they are, without escapes.
    EXPECT_EQ(ToJson(ChangeNickReq{{"s"}, "밤톨"}), R"({"session_id":"s","change_nick":"밤톨"})");
    EXPECT_EQ(ToJson(ChatReportRes()), R"({"result":0})");
}

TEST(UserInfoClientTest, AnAmountTellsOfEveryChange) {
    Scope scope;
    ResourceInfoClient gold{eSubTypeResource::gold, BigInteger(5)};
    std::vector<std::string> seen;
    gold.observerableValue().Follow(scope, [&](const BigInteger& amount) { seen.push_back(amount.ToString()); });
    // The amount is already 5, so 5 is heard once in all, not twice. The -5 arrives unchanged:
    // this record itself doesn't stop at zero.
    gold.SetValue(5);
    gold.SetValue(-5);
    EXPECT_EQ(seen, (std::vector<std::string>{"5", "-5"}));
}

TEST(UserInfoClientTest, ARecordTakesThePlaceOfItsOlderForm) {
    ObservableRecords<StickerInfo> stickers({std::make_shared<StickerInfo>(1, 1), std::make_shared<StickerInfo>(2, 1)});
    Scope scope;
    std::vector<std::pair<ListChange, int>> changes;
    stickers.changed.Add(scope, [&](ListChange change, int index, auto&) { changes.emplace_back(change, index); });
    for (int tid : {2, 3}) {
        // Sticker 2 is held at index 1 and is replaced there, so followers hear Replace with 1.
        // Sticker 3 matches nothing and goes to the end, heard as Add with 2.
        AddOrReplace(stickers, std::make_shared<StickerInfo>(tid, 9), [&](auto& held) { return held->tid == tid; });
    }
    EXPECT_EQ(changes, (std::vector<std::pair<ListChange, int>>{{ListChange::Replace, 1}, {ListChange::Add, 2}}));
    EXPECT_EQ(Find(stickers, [](auto& held) { return held->tid == 2; })->count, 9);
    EXPECT_EQ(Find(stickers, [](auto& held) { return held->tid == 4; }), nullptr);
}

TEST(FixedTimeEventTest, EveryEventKnowsItsCoin) {
    // A coin of 0 means that there is none. Marble goes from 355 for category 1 to 359 for
    // category 5, and category 6 is past its range. Of these cases only randomSummon with category
    // 2 has a paid coin too, and a type without a name gets neither.
    struct {
        eFixedTimeEventType type;
        int category, coin, paidCoin;
    } cases[] = {
        {eFixedTimeEventType::marble, 1, 355, 0},     {eFixedTimeEventType::marble, 5, 359, 0},
        {eFixedTimeEventType::marble, 6, 0, 0},       {eFixedTimeEventType::randomSummon, 2, 351, 402},
        {eFixedTimeEventType::randomSummon, 0, 0, 0}, {eFixedTimeEventType::alphabet, 9, 700, 0},
        {eFixedTimeEventType::zedadaCard, 1, 800, 0}, {eFixedTimeEventType::treasure, 1, 810, 0},
        {eFixedTimeEventType(50), 1, 0, 0},
    };
    for (auto& [type, category, coin, paidCoin] : cases) {
        FixedTimeEventInfo event{.eventType = type, .shop_category = category};
        EXPECT_EQ(int(event.GetResourceTypeByEventType()), coin) << int(type) << " " << category;
        EXPECT_EQ(int(event.GetPaidResourceTypeByEventType()), paidCoin) << int(type) << " " << category;
    }
}

}  // namespace
