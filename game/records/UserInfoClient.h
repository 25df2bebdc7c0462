// The client's version of UserInfo, in which the fields that screens, badges and stats depend on are observable.
#pragma once

#include "engine/observe/Observable.h"
#include "game/records/UserInfo.h"

template <class T>
using ObservableRecords = ObservableList<Shared<T>>;

// None of these records derives from the one that it replaces: nobody can read that one's unused fields by mistake.

// An observable amount of a resource.
struct ResourceInfoClient {
    eSubTypeResource sub_type{};
    Observable<BigInteger> strValue;

    const BigInteger& GetValue() const { return strValue; }
    void SetValue(BigInteger value) { strValue = std::move(value); }
    // Read-only access to the amount, for observers.
    const Observable<BigInteger>& observerableValue() const { return strValue; }

    RECORD(ResourceInfoClient, sub_type, strValue)
};

struct SpacePoliceInfoClient {
    ObservableRecords<SpacePoliceStepInfo> stepInfos;
    ObservableRecords<SpacePoliceStatInfo> statInfos;
    RECORD(SpacePoliceInfoClient, stepInfos, statInfos)
};

// ---- Presets ----

template <class Preset>
struct PresetsClient {
    Observable<int> activePresetID;
    ObservableRecords<Preset> presets;
    RECORD(PresetsClient, activePresetID, presets)
};

using UserArtifactInfoClient = PresetsClient<EquipArtifactPresetInfo>;
using UserRuzazEquipmentInfoClient = PresetsClient<RuzazEquipmentPreset>;
using UserPlayerEquipInfoClient = PresetsClient<PlayerEquipPreset>;
using UserPuzzlePieceEquipInfoClient = PresetsClient<EquipPuzzlePiecePresetInfo>;

struct UserTitleInfoClient : PresetsClient<TitlePreset> {
    Records<TitleInfo> titleInfos;
    RECORD(UserTitleInfoClient, titleInfos)
};

// ---- The player ----

// What only this client knows of the player. It is kept when the server's record is fetched again.
struct UserLocalState {
    ObservableRecords<BuffInfo> buffInfos;  // buffs from skills; the stage counts them down
    bool IsBossBasicStage = false;          // no other content may be entered meanwhile
    bool haveMail = false;
    int64_t totalPowerTime = 0;
    int64_t now_login_date = 0;  // by the device's clock
    bool today_login = false;    // this login was the first of the day
    bool IsCreate = false;       // the account was just created
};

struct UserInfoClient : UserInfoCommon, UserLocalState {
    Observable<int> user_lv;
    Observable<int> user_tier;
    Observable<int> war_cry_lv;

    ObservableRecords<ResourceInfoClient> resourceInfos;
    ObservableRecords<EquipmentInfo> equipmentInfos;
    ObservableRecords<RuzazEquipmentInfo> ruzazEquipmentInfos;
    ObservableRecords<EquipRuzazEquipmentInfo> equipRuzazEquipmentInfosNew;
    ObservableRecords<ZirevInfo> zirevInfos;
    ObservableRecords<RuzazInfo> ruzazInfos;

    Observable<Shared<PlayerEquipInfo>> playerEquipInfo;
    ObservableRecords<PlayerInfo> playerInfos;
    ObservableRecords<PlayerEnchantInfo> playerEnchantInfos;
    ObservableRecords<PlayerEquipmentInfo> playerEquipmentInfos;

    ObservableRecords<StickerInfo> stickerInfos;
    ObservableRecords<StickerCollectInfo> stickerCollectInfos;
    SpacePoliceInfoClient spacePoliceInfo;
    ObservableRecords<PuzzleInfo> puzzleInfos;
    ObservableRecords<PuzzlePieceInfo> puzzlePieceInfos;
    ObservableRecords<LimitStatInfo> limitStatInfos;
    ObservableRecords<UserStatInfo> userStatInfos;
    Observable<Shared<UserBreakLimitInfo>> userBreakLimitInfo;

    UserPlayerEquipInfoClient userPlayerEquipInfo;
    UserTitleInfoClient userTitleInfo;
    UserArtifactInfoClient userArtifactInfo;
    UserRuzazEquipmentInfoClient userRuzazEquipmentInfo;
    UserPuzzlePieceEquipInfoClient userPuzzlePieceEquipInfo;
    ObservableRecords<ArtifactInfo> artifactInfos;
    ObservableRecords<EquipArtifactPresetInfo> equipArtifactPresetInfos;
    ObservableRecords<PlayerIconInfo> playerIconInfos;

    UserSimpleInfo GetUserSimpleInfo() const { return {uid, nick, user_lv, total_power}; }

    RECORD(UserInfoClient, user_lv, user_tier, war_cry_lv, resourceInfos, equipmentInfos, ruzazEquipmentInfos,
           equipRuzazEquipmentInfosNew, zirevInfos, ruzazInfos, playerEquipInfo, playerInfos, playerEnchantInfos,
           playerEquipmentInfos, stickerInfos, stickerCollectInfos, spacePoliceInfo, puzzleInfos, puzzlePieceInfos,
           limitStatInfos, userStatInfos, userBreakLimitInfo, userPlayerEquipInfo, userTitleInfo, userArtifactInfo,
           userRuzazEquipmentInfo, userPuzzlePieceEquipInfo, artifactInfos, equipArtifactPresetInfos, playerIconInfos)
};

template <>
const ClassInfo& ClassOf<UserInfoClient>();
