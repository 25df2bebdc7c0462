// Clans: finding and joining one, leading it, its rankings, and what its members fight together. The player's own clan
// is kept in UserDataManager; lists that other players change are fetched again when the matching GlobalEvent is
// raised.
#pragma once

#include "game/net/Sent.h"
#include "game/records/calls/ClanCalls.h"

namespace Network {

// ---- Looking at clans ----

// Fetches a player's clan. With 0 it fetches the player's own, and stores it.
Sent<GetMyClanInfoRes> SendGetMyClanInfo(int64_t target_uid = 0);
// Fetches the player's clan and opens its screen on a tab. A player without a clan gets the clan search.
Sent<GetMyClanInfoRes> OpenOwnClan(int shortcut = 0);
// A reply about the player's own clan updates what is kept of it; if he is no longer a member, the clan is forgotten.
Sent<GetClanInfoRes> SendGetClanInfo(int64_t target_clan_uid);
// Fetches a clan and shows it in a popup.
Sent<GetClanInfoRes> ShowClan(int64_t target_clan_uid);
// Lists the clans with `clanName` in their name. With an empty name, lists clans that accept members.
Sent<ClanListRes> SendClanList(const std::string& clanName);

// ---- Joining and leaving ----

// After a success the caller continues with OpenOwnClan.
Sent<ClanCreateRes> SendClanCreate(const std::string& clanName, const std::string& clanNotice, eClanState state,
                                   int clanIcon, int clanFrame);
// If the player is accepted at once, the clan's screen opens.
Sent<ClanRequestJoinRes> SendClanRequestJoin(int64_t target_clan_uid);
Sent<RecommendClanJoinRes> SendRecommendClanJoin();
Sent<GetClanRequestJoinListRes> SendGetClanRequestJoinList();
Sent<ClanRequestJoinCancelRes> SendClanRequestJoinCancel(int64_t target_clan_uid);
Sent<ClanLeaveRes> SendClanLeave();

// ---- Leading ----

Sent<GetClanJoinRequestMembersRes> SendGetClanJoinRequestMembers();
Sent<ClanRequestJoinResponseRes> SendClanRequestJoinResponse(int64_t target_user_uid, bool accept);
Sent<KickMemberRes> SendKickMember(int64_t target_user_uid);
// The grade `master` hands the clan over.
Sent<ChangeMemberGradeRes> SendChangeMemberGrade(int64_t target_user_uid, eClanMemberGrade grade);
Sent<ClanStateChangeRes> SendClanStateChange(eClanState state);
// The type 0 is the icon, any other the frame.
Sent<ClanMarkChangeRes> SendClanMarkChange(int mark_type, int mark_idx);
Sent<ChangeClanNoticeRes> SendChangeClanNotice(const std::string& notice);
Sent<ChangeClanNameRes> SendChangeClanName(const std::string& changeClanName);
Sent<ClanDissolutionRes> SendClanDissolution();

// ---- Rankings ----

// The rankings of all clans, of one clan's members, and of the player's clan members in the raid.
Sent<ClanRankListRes> SendClanRankList(eClanRankType type, int offset, int num, bool prev);
Sent<MyClanRankListRes> SendMyClanRankList(int64_t clan_uid, eClanRankType type, int offset, int num, bool prev);
Sent<ClanMemberRankListRes> SendClanMemberRankList(eRankDateType type);
Sent<RewardClanRankRes> SendRewardClanRank(eClanRankType type, int64_t clan_uid, int64_t user_uid);

// ---- Dungeon and raid ----

// These two report a fight and open the result popup on success. After any other outcome the caller must return to the
// basic stage.
Sent<ClearClanDungeonRes> SendClearClanDungeon(int level);
Sent<LeaveClanRaidRes> SendLeaveClanRaid(int64_t clan_uid, const BigInteger& curScore, const BigInteger& bestScore);
// Sends the raid's score. If the reply is lost, it waits until the server can be reached, and sends the score again unless
// the server has counted it, because a week has few attempts. Returns false if the server refuses the score, or answers
// other calls but not this one.
Task<bool> ReportClanRaid(int64_t clan_uid, BigInteger curScore, BigInteger bestScore);
Sent<RewardClanDungeonRes> SendRewardClanDungeon();
Sent<EnterClanRaidRes> SendEnterClanRaid();
Sent<ClanRaidPlayRewardRes> SendClanRaidPlayReward();

}  // namespace Network
