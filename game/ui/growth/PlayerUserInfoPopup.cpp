/*
 * Opens a popup through a handler registered with NetLinks and fills it with one player's data.
 * SetInfo draws what the given user record already holds, then starts two requests in the scope
 * mRequests, one for ranks and one for the clan, and each writes its own widgets when its reply
 * arrives. The questions asked before a member is kicked or regraded are tied to the same scope.
 * Because the methods read userInfo when they run, the scope has to end before another user is
 * stored.
 */
#include "engine/ui/Button.h"
#include "game/core/ui/UIBase.h"
#include "game/core/ui/UICommonMethod.h"
#include "game/net/ClanCalls.h"
#include "game/net/NetLinks.h"
#include "game/net/RankCalls.h"
#include "game/tables/StageTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/social/clan/ClanMarkSlot.h"
#include "game/ui/widgets/PlayerIcon.h"
#include "game/ui/widgets/Refuse.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/ui/widgets/UIPlayerView.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/ClanExtension.h"
#include "game/userdata/queries/Pictures.h"
#include "game/userdata/queries/PresetInfoExtension.h"
#include "game/userdata/queries/RankInfoExtension.h"

// The profile of any player: the party with its gear, the ranks and the clan. If it is opened from a clan's list of
// members, officers also see the buttons for managing that member. Ranks and clan are loaded when it opens.
class PlayerUserInfoPopup : public UIBase {
    COMPONENT(PlayerUserInfoPopup, txt_nick, txt_level, txt_power, playerIcon, img_promotion, obj_promotion_deactive,
              uiPlayers, playerSlots, weaponSlots, cherishSlots, ruzazSlot, ruzazEquipmentSlots, artifactSlots,
              txt_stage, txt_stage_rank, txt_season_boss_tier, txt_season_boss_rank, obj_loading, obj_refresh,
              obj_clan_info, obj_clan_deactive, obj_clanmark, txt_clan_name, obj_clan, btn_kick,
              btn_change_grade_master, btn_change_grade_sub_master, btn_change_grade_member)
    ACTIONS(PlayerUserInfoPopup, RefreshRankInfo, OnClickClanInfo, OnClickKickClanMember, OnClickChangeMemberGrade)

public:
    void SetInfo(Shared<UserInfoClient> info, Shared<ClanMemberInfo> clanInfo, bool clan);

    void RefreshRankInfo() { mRequests.Run(FetchRanks()); }
    void OnClickClanInfo() { Network::ShowClan(mClanUid); }
    void OnClickKickClanMember();
    void OnClickChangeMemberGrade(eClanMemberGrade grade);

private:
    void OnHide() override;
    void SetPlayerSlot();
    void SetEquipmentSlot();
    void SetRuzazEquipmentSlot();
    void SetArtifactInfo();
    void SetClanMemberInfo(const ClanMemberInfo* shownMember);

    Task<> FetchRanks();
    Task<> FetchClan();
    // For use in messages. Tags in the nickname are not interpreted.
    std::string PlainNick() const { return "<noparse>" + userInfo->nick + "</noparse>"; }

    Ref<Text> txt_nick, txt_level, txt_power;
    Ref<PlayerIcon> playerIcon;
    Ref<Image> img_promotion;
    Ref<Object> obj_promotion_deactive;

    // The four heroes, then the butler.
    std::vector<Ref<UIPlayerView>> uiPlayers;
    // Position decides what a slot shows: playerSlots follow the order of uiPlayers, weaponSlots
    // and cherishSlots go by hero, ruzazEquipmentSlots by equip_idx and artifactSlots by place in
    // the preset's list.
    std::vector<Ref<RewardSlot>> playerSlots, weaponSlots, cherishSlots, ruzazEquipmentSlots, artifactSlots;
    Ref<RewardSlot> ruzazSlot;

    Ref<Text> txt_stage, txt_stage_rank, txt_season_boss_tier, txt_season_boss_rank;
    Ref<Object> obj_loading, obj_refresh;

    Ref<Button> obj_clan_info;
    Ref<ClanMarkSlot> obj_clanmark;
    Ref<Text> txt_clan_name;
    Ref<Object> obj_clan_deactive, obj_clan;
    Ref<Object> btn_kick, btn_change_grade_master, btn_change_grade_sub_master, btn_change_grade_member;

    Shared<UserInfoClient> userInfo;
    // Written by FetchClan before it shows the clan button, so a click on that button finds the
    // uid set.
    int64_t mClanUid = 0;
    // Ended when another profile is shown, so that late replies don't appear on it.
    Scope mRequests;
};

// The slot stays empty if the player doesn't own the item.
template <class Record>
static void Fill(RewardSlot& slot, const UserInfoClient& user, auto key) {
    auto record = FindHeld<Record>(user, key);
    if (!record) return slot.DeactiveAll();
    auto item = OwnedItem::Of(*record);
    item.showsAmount = false;
    slot.SetInfo(item);
}

void PlayerUserInfoPopup::SetInfo(Shared<UserInfoClient> info, Shared<ClanMemberInfo> clanInfo, bool clan) {
    // Has to come before userInfo changes: running fetches and an unanswered kick question belong
    // to the previous player, and the kick reads userInfo->uid only when it is confirmed.
    mRequests.End();
    userInfo = std::move(info);
    if (!userInfo) {
        Refuse("존재하지 않는 유저입니다.");
        return CloseUI();
    }
    txt_nick->text = userInfo->nick;
    txt_level->text = fmt::format("Lv.{}", int(userInfo->user_lv));
    txt_power->text = UICommonMethod::GetResourceUnit(userInfo->total_power);
    playerIcon->SetPlayerIcon(userInfo->uid, userInfo->viewInfo);
    // A tier without a row in the promotion table swaps the icon for the inactive mark; the sprite
    // is loaded only if there is a row to take TIER from.
    auto promotion = TableMgr::Get<tc_promotion>(int(userInfo->user_tier));
    img_promotion->SetActive(bool(promotion));
    obj_promotion_deactive->SetActive(!promotion);
    if (promotion) img_promotion->sprite = LoadIcon("promotion/promotion_icon", promotion->TIER);

    SetPlayerSlot();
    SetEquipmentSlot();
    SetRuzazEquipmentSlot();
    SetArtifactInfo();
    // Without the clan flag the member record is ignored, and a null member hides the buttons for
    // managing.
    SetClanMemberInfo(clan ? clanInfo.get() : nullptr);
    RefreshRankInfo();
    mRequests.Run(FetchClan());
}

void PlayerUserInfoPopup::OnHide() {
    UIBase::OnHide();
    mRequests.End();
}

// ---- The party and its gear ----

void PlayerUserInfoPopup::SetPlayerSlot() {
    auto party = PresetInfoExtension::GetPlayerEquipInfo(*userInfo, -1);
    // The order has to match both the views and ePlayerType(i + 1): index 0 is zoffle with type 1,
    // index 4 is ruzaz with type 5. More than five views or slots would make at() throw.
    std::array tids{party.zoffle, party.dorvik, party.pelmora, party.quillo, party.ruzaz};
    for (size_t i = 0; i < uiPlayers.size(); ++i) uiPlayers[i]->Play(ePlayerType(i + 1), tids.at(i));
    for (size_t i = 0; i < playerSlots.size(); ++i) Fill<PlayerInfo>(*playerSlots[i], *userInfo, tids.at(i));
    Fill<RuzazInfo>(*ruzazSlot, *userInfo, party.ruzaz);
}

void PlayerUserInfoPopup::SetEquipmentSlot() {
    for (size_t i = 0; i < weaponSlots.size(); ++i) {
        // Heroes are counted from 1, so slot 0 asks for type 1. Without an equipment record the
        // key is 0, and the slot is cleared if no item is held under it.
        auto worn = FindHeld<PlayerEquipmentInfo>(*userInfo, ePlayerType(i + 1));
        Fill<EquipmentInfo>(*weaponSlots[i], *userInfo, worn ? worn->weapon : 0);
        Fill<EquipmentInfo>(*cherishSlots.at(i), *userInfo, worn ? worn->cherish : 0);
    }
}

void PlayerUserInfoPopup::SetRuzazEquipmentSlot() {
    // The lists name only worn items, so without this the slots they don't mention would keep the
    // previous player's gear.
    for (auto& slot : ruzazEquipmentSlots) slot->DeactiveAll();
    auto show = [&](const auto& list) {
        for (auto& worn : list) {
            // The cast turns a negative index into a huge one, so this single test rejects both
            // ends: with 6 slots, 5 passes while 6 and -1 are skipped.
            if (size_t(worn->equip_idx) < ruzazEquipmentSlots.size())
                Fill<RuzazEquipmentInfo>(*ruzazEquipmentSlots[size_t(worn->equip_idx)], *userInfo, worn->tid);
        }
    };
    auto preset = FindHeld<RuzazEquipmentPreset>(*userInfo, int(userInfo->userRuzazEquipmentInfo.activePresetID));
    preset ? show(preset->equipInfos) : show(userInfo->equipRuzazEquipmentInfosNew);
}

void PlayerUserInfoPopup::SetArtifactInfo() {
    auto preset = PresetInfoExtension::GetArtifactPresetInfo(*userInfo, -1);
    for (size_t i = 0; i < artifactSlots.size(); ++i) {
        // The preset can be missing or list fewer artifacts than there are slots; with 3 entries,
        // slots 3 and up get key 0.
        bool isListed = preset && i < preset->artifactEquipInfos.size();
        Fill<ArtifactInfo>(*artifactSlots[i], *userInfo, isListed ? preset->artifactEquipInfos[i]->artifact_uid : 0);
    }
}

// ---- Ranks and clan ----

static std::string RankText(const auto& info) {
    // A missing record and rank 0 both count as unranked: rank 12 gives "12위", rank 0 gives "-".
    return info && info->rank != 0 ? LocalizeHelper::Format("{0}위", info->rank) : "-";
}

Task<> PlayerUserInfoPopup::FetchRanks() {
    // Cleared before waiting, so that a failed reload leaves dashes and not the ranks from an
    // earlier load.
    for (auto& label : {txt_stage, txt_stage_rank, txt_season_boss_tier, txt_season_boss_rank}) label->text = "-";
    obj_refresh->SetActive(false);
    obj_loading->SetActive(true);
    auto res = co_await Network::SendUserRankRankInfo(userInfo->uid);
    obj_loading->SetActive(false);
    // The refresh button appears only after a failure and is hidden while loading, so it can't be
    // clicked to start a second request beside this one.
    obj_refresh->SetActive(!res);
    if (!res) co_return;

    // Points below 1 and a missing record both count as 1, so a player with 0 points gets the name
    // for score 1.
    double stage = res->stageRankInfo ? std::max(res->stageRankInfo->point, 1.) : 1;
    txt_stage->text = RankInfoExtension::GetScoreName(eRankType::stage, stage);
    txt_stage_rank->text = RankText(res->stageRankInfo);
    auto tier = RankInfoExtension::GetSeasonRankTierStr(eSeasonRankTier(res->seasonRankTier));
    if (!tier.empty()) txt_season_boss_tier->text = tier;
    txt_season_boss_rank->text = RankText(res->seasonRankInfo);
}

Task<> PlayerUserInfoPopup::FetchClan() {
    // Both stay hidden until the reply, and after a failed one, because neither a clan nor its
    // absence is known then.
    obj_clan_info->SetActive(false);
    obj_clan_deactive->SetActive(false);
    auto res = co_await Network::SendGetMyClanInfo(userInfo->uid);
    if (!res) co_return;
    auto& clan = res->clan_info;
    obj_clan_deactive->SetActive(!clan);
    if (!clan) co_return;
    mClanUid = clan->clan_uid;
    obj_clanmark->SetInfo(clan->clan_icon, clan->clan_frame);
    txt_clan_name->text = clan->clan_name;
    obj_clan_info->SetActive(true);
}

// ---- Leading a clan ----

void PlayerUserInfoPopup::SetClanMemberInfo(const ClanMemberInfo* shownMember) {
    using enum eClanMemberGrade;
    auto& data = UserDataManager::I();
    bool isFellow = shownMember && data.myClanInfo && data.myClanMemberInfo &&
                    data.myClanInfo->clan_uid == shownMember->clan_uid && data.userInfo->uid != userInfo->uid;
    // Anyone who isn't a fellow, the local player's own profile included, is treated as member
    // against member, which turns all the buttons off.
    auto own = isFellow ? data.myClanMemberInfo->member_grade : member;
    auto his = isFellow ? shownMember->member_grade : member;
    // A master viewing a sub_master gets kick, master and member; a sub_master viewing a member
    // gets kick only; a sub_master viewing another sub_master gets nothing.
    bool mayKick = own == master || (own == sub_master && his == member);
    obj_clan->SetActive(mayKick);
    btn_kick->SetActive(mayKick);
    btn_change_grade_master->SetActive(own == master);
    btn_change_grade_sub_master->SetActive(own == master && his == member);
    btn_change_grade_member->SetActive(own == master && his == sub_master);
}

void PlayerUserInfoPopup::OnClickKickClanMember() {
    auto question = LocalizeHelper::Format("<color=#FAD200>{0}</color> 길드원을 추방 하시겠습니까?", PlainNick());
    // Closes without waiting for the reply, and reads the uid only when it runs, which is why it
    // is bound to mRequests.
    auto kick = [this] {
        Network::SendKickMember(userInfo->uid);
        CloseUI();
    };
    AskFirst(question, {mRequests, kick});
}

void PlayerUserInfoPopup::OnClickChangeMemberGrade(eClanMemberGrade grade) {
    auto question =
        grade == eClanMemberGrade::master
            ? LocalizeHelper::Format("<color=#FAD200>{0}</color>님에게 길드장 권한을 위임 하시겠습니까?", PlainNick())
            : LocalizeHelper::Format("<color=#FAD200>{0}</color>님을 <color=#FAD200>{1}</color>으로 변경 하시겠습니까?",
                                     PlainNick(), ClanExtension::GetClanGrade(grade));
    auto change = [this, grade] {
        // Unlike the kick, this closes the popup only after the reply; binding it to mRequests
        // keeps a late one from closing a profile shown since.
        Callback<> close(mRequests, [this] { CloseUI(); });
        Network::SendChangeMemberGrade(userInfo->uid, grade).Then({AppManager::I().here, close});
    };
    AskFirst(question, {mRequests, change});
}

static void ShowProfile(Shared<UserInfoClient> user, Shared<ClanMemberInfo> member, bool clan) {
    constexpr const char* path = "01_Contents/UI/MainUI/RES/Bundle/Prefab/PlayerUserInfoPopup";
    if (auto* popup = AppManager::I().OpenUI<PlayerUserInfoPopup>(path, false, UIRootLayer::Top))
        popup->SetInfo(std::move(user), std::move(member), clan);
}

// Initialised at program start for its side effect: it registers ShowProfile as the handler, so
// callers need only NetLinks.
[[maybe_unused]] static const bool joined = NetLinks::ShowProfile.Answer(ShowProfile);
