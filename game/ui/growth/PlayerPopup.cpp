#include "engine/ui/Toggle.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/assets/SoundManager.h"
#include "game/core/tables/TableMgr.h"
#include "game/core/ui/UIBase.h"
#include "game/core/ui/UICommonMethod.h"
#include "game/net/CollectionCalls.h"
#include "game/net/GearCalls.h"
#include "game/net/HeroCalls.h"
#include "game/tables/HeroTables.h"
#include "game/tables/SkillTables.h"
#include "game/ui/growth/GainLine.h"
#include "game/ui/growth/LevelUpButton.h"
#include "game/ui/growth/PresetBar.h"
#include "game/ui/growth/Refuse.h"
#include "game/ui/growth/SkillInfoSlot.h"
#include "game/ui/growth/ThingSlot.h"
#include "game/ui/growth/UIPlayerView.h"
#include "game/ui/widgets/ProgressBar.h"
#include "game/ui/widgets/ResourceSlot.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/EquipmentInfoExtension.h"
#include "game/userdata/queries/PlayerInfoExtension.h"
#include "game/userdata/queries/PresetInfoExtension.h"
#include "game/userdata/queries/ResourceInfoExtension.h"
#include "game/userdata/queries/UserInfoExtension.h"

namespace {

UserInfoClient& User() {
    return *UserDataManager::I().userInfo;
}

// The tids of a party, in the order of ePlayerType.
std::array<int*, 5> PlacesOf(PlayerEquipInfo& party) {
    return {&party.zoffle, &party.dorvik, &party.pelmora, &party.quillo, &party.ruzaz};
}

int& PlaceOf(PlayerEquipInfo& party, ePlayerType type) {
    return *PlacesOf(party).at(size_t(type) - 1);
}

// The line of a stat that counts from a break limit on.
Gain BreakLimitGain(StatGain now, StatGain next, int needed, int reached) {
    Gain gain = Gain::Of(now, next, LocalizeHelper::Format("초월{0}단계", needed));
    gain.isLocked = reached < needed;
    gain.tip = gain.tag + "<br>" + UserInfoExtension::GetStatNameValue(now.type, now.value);
    return gain;
}

}  // namespace

// ---- What heroes and butlers have in common ----

// The cards that can take one place of the party, and the chosen one: its figure, what it gives, its skills, and the
// buttons to field it and make it grow. All that it keeps is the choice; heroes and butlers say what differs.
class CardPanel : public Component {
    COMPONENT(CardPanel, notOwnedText, scrollView, uiPlayer, effectParent, txt_name, img_breaklimit, txt_breaklimit,
              txt_lv, levels, gains, breakLimitGains, skillInfos, btn_equip, btn_levelup, btn_breaklimit,
              obj_pipmark_breaklimit, btn_reset, btn_combine)
    ACTIONS(CardPanel, RefreshChosen, Choose, OnClickEquip, OnClickBreakLimit)

public:
    // Lists the cards of a place, and chooses the one that holds it.
    void SetInfo(ePlayerType type);
    void Refresh();

    void RefreshChosen();
    void Choose(int tid);
    virtual void OnClickEquip();
    virtual void OnClickBreakLimit() {}

protected:
    // The chosen card as the player has it.
    struct Card {
        Thing thing;
        int level = 0, breaklimit = 0;
        int64_t copies = 0;
        std::optional<int> breakLimitCopies;
        LevelPrice price;
        std::vector<int> skills;

        bool IsOwned() const { return thing.look.isOwned; }
        bool CanBreakLimit() const { return breakLimitCopies && copies >= *breakLimitCopies; }
    };

    virtual std::vector<Thing> Cards() const { return {}; }
    virtual Card Chosen() const { return {}; }
    // What it gives at a level, and would give at the next.
    virtual void ShowGains(const Card&, int /*level*/, int /*next*/) {}
    virtual void OfferMore(const Card&) {}
    void CelebrateWhenDone(const Network::SentCall& breakLimit);

    ePlayerType playerType{};
    int selectTid = 0;
    // Of a hero or of a butler.
    Network::SentCall (*mBuyLevels)(int tid, int count) = nullptr;

    Ref<Text> txt_name;
    Ref<GainList> gains, breakLimitGains;
    Ref<Button> btn_reset, btn_combine;

private:
    int Fielded() const { return PlaceOf(*GlobalEvent::GetPlayerEquipInfo(), playerType); }
    void ShowBreakLimit(const Card& card);
    void ShowSkills(const Card& card);

    std::string notOwnedText;

    Ref<ThingGrid> scrollView;
    Ref<UIPlayerView> uiPlayer;
    Ref<Object> effectParent, obj_pipmark_breaklimit;
    Ref<Text> txt_breaklimit, txt_lv;
    Ref<Image> img_breaklimit;
    Ref<ProgressBar> levels;
    Ref<Repeater> skillInfos;
    Ref<Button> btn_equip;
    Ref<LevelUpButton> btn_levelup;
    Ref<PriceButton> btn_breaklimit;
};

void CardPanel::SetInfo(ePlayerType type) {
    playerType = type;
    auto cards = Cards();
    bool isListed = std::ranges::count(cards, Fielded(), &Thing::key) > 0;
    Choose(isListed ? Fielded() : int(cards.at(0).key));
    scrollView->ScrollToChosen();
}

void CardPanel::Choose(int tid) {
    selectTid = tid;
    Refresh();
    if (!uiPlayer->Play(playerType, tid)) return;
    constexpr int heroVoices = 2'000'000, butlerVoices = 2'100'000;
    SoundManager::I().PlayVOICEOneShot((playerType == ePlayerType::ruzaz ? butlerVoices : heroVoices) + tid);
    PlayEffect(GrowthEffect::FxChangeTitleStat, *effectParent);
}

void CardPanel::Refresh() {
    auto cards = Cards();
    for (auto& card : cards) {
        card.look.isWorn = card.key == Fielded();
        card.look.isNew = card.look.isNew && !card.look.isWorn;
    }
    scrollView->Show(std::move(cards), selectTid);

    Card card = Chosen();
    bool isFielded = selectTid == Fielded();
    txt_name->text = card.thing.item.reward.NameWithTier();
    btn_equip->SetText(!card.IsOwned() ? "미보유" : isFielded ? "선택됨" : "선택");
    btn_equip->SetInteractable(card.IsOwned() && !isFielded);
    ShowBreakLimit(card);
    ShowSkills(card);
    OfferMore(card);
    RefreshChosen();
}

void CardPanel::RefreshChosen() {
    Card card = Chosen();
    int level = btn_levelup->Offer({.key = selectTid,
                                    .price = card.price,
                                    .level = card.level,
                                    .refusal = card.IsOwned() ? "" : notOwnedText,
                                    .buy = std::bind_front(mBuyLevels, selectTid)});
    int top = card.price.Top();
    txt_lv->text = fmt::format("Lv.{} / {}", level, top);
    levels->SetValue(level, top);
    ShowGains(card, level, level < top ? level + 1 : level);
}

void CardPanel::ShowBreakLimit(const Card& card) {
    img_breaklimit->SetActive(card.breaklimit > 0);
    if (card.breaklimit > 0) img_breaklimit->sprite = PlayerInfoExtension::GetPlayerBreakLimitSprite(card.breaklimit);
    txt_breaklimit->text = LocalizeHelper::Format("초월{0}단계", card.breaklimit);
    obj_pipmark_breaklimit->SetActive(card.CanBreakLimit());
    btn_breaklimit->SetPriceText(card.breakLimitCopies ? CopiesText(card.copies, *card.breakLimitCopies) : "MAX");
    btn_breaklimit->SetInteractable(card.IsOwned());
    btn_breaklimit->selected = card.CanBreakLimit();
}

void CardPanel::ShowSkills(const Card& card) {
    std::vector<Shared<const tc_skill>> skills;
    for (int tid : card.skills) {
        if (auto skill = TableMgr::Get<tc_skill>(tid)) skills.push_back(skill);
    }
    skillInfos->Show<SkillInfoSlot>(skills, [](SkillInfoSlot& slot, auto& skill) { slot.SetInfo(*skill); });
}

void CardPanel::OnClickEquip() {
    GlobalEvent::EquipPlayer(playerType, selectTid);
    uiPlayer->Greet();
    PlayEffect(GrowthEffect::FxEnchantSuccess, *effectParent);
}

void CardPanel::CelebrateWhenDone(const Network::SentCall& breakLimit) {
    auto celebrate = [this] {
        uiPlayer->Greet();
        PlayEffect(GrowthEffect::FxPlayerBreakLimit, *effectParent, SOUND::breaklimit);
    };
    breakLimit.Then({shown, celebrate});
}

// ---- Heroes ----

// The cards of one hero. Their levels can be given back, and each break limit raises the top.
class PlayerInfoPopup : public CardPanel {
    COMPONENT(PlayerInfoPopup)
    ACTIONS(PlayerInfoPopup, OnClickResetLevel)

public:
    PlayerInfoPopup() {
        mBuyLevels = [](int tid, int count) -> Network::SentCall { return Network::SendLevelUpPlayer(tid, count); };
    }
    void OnClickBreakLimit() override;
    void OnClickResetLevel() { shown.Run(ResetLevel(selectTid, txt_name->text)); }

private:
    Shared<const tc_player> Row() const { return TableMgr::Get<tc_player>(selectTid); }
    std::vector<Thing> Cards() const override;
    Card Chosen() const override;
    void ShowGains(const Card& card, int level, int next) override;
    void OfferMore(const Card& card) override { btn_reset->SetActive(card.level > 0 && card.level < card.price.Top()); }
    static Task<> ResetLevel(int tid, std::string name);
};

std::vector<Thing> PlayerInfoPopup::Cards() const {
    std::vector<Thing> cards;
    for (auto& row : TableMgr::GetAllList<tc_player>()) {
        if (row->TYPE == playerType) cards.push_back(Thing::Of(*row));
    }
    return cards;
}

CardPanel::Card PlayerInfoPopup::Chosen() const {
    auto row = Row();
    auto held = FindHeld<PlayerInfo>(User(), selectTid);
    PlayerInfo hero = held ? *held : PlayerInfo();
    return {.thing = Thing::Of(*row),
            .level = hero.lv,
            .breaklimit = hero.breaklimit,
            .copies = hero.count,
            .breakLimitCopies = row->BreakLimitCopies(hero.breaklimit),
            .price = row->Price(hero.breaklimit),
            .skills = row->ACTIVE_SKILL_TID};
}

void PlayerInfoPopup::ShowGains(const Card& card, int level, int next) {
    auto row = Row();
    auto base = [&](eUserStatType stat, auto value) {
        auto at = [&](int lv) { return UICommonMethod::GetResourceUnit(std::invoke(value, *row, lv, card.breaklimit)); };
        return Gain{.icon = UserInfoExtension::GetStatIcon(stat),
                    .name = UserInfoExtension::GetStatName(stat),
                    .now = at(level),
                    .next = next > level ? at(next) : ""};
    };
    gains->SetItems({base(eUserStatType::attack, &tc_player::Attack), base(eUserStatType::hp, &tc_player::Hp)});

    std::vector<Gain> lines;
    for (size_t i = 0; i < row->HAVE_STAT_TYPE.size(); ++i) {
        lines.push_back(BreakLimitGain(row->HaveStat(i, level, card.breaklimit), row->HaveStat(i, next, card.breaklimit),
                                       row->UNLOCK_HAVE_STAT.at(i), card.breaklimit));
    }
    breakLimitGains->SetItems(lines);
}

void PlayerInfoPopup::OnClickBreakLimit() {
    Card card = Chosen();
    if (!card.breakLimitCopies) return Refuse("최대 초월입니다.");
    // Who lacks copies may still have the card that stands for any.
    if (!card.CanBreakLimit() && ResourceInfoExtension::IsNotEnoughResource(eSubTypeResource::player_card, 1)) return;
    CelebrateWhenDone(Network::SendBreakLimitPlayer(selectTid));
}

Task<> PlayerInfoPopup::ResetLevel(int tid, std::string name) {
    auto question = LocalizeHelper::Format(
        "<color=green>{0}</color> 레벨을 초기화 하겠습니까?<br>레벨업에 사용된 재화가 전부 반환됩니다.<br>"
        "<color=red>최대 레벨인경우 초기화를 할 수 없습니다.</color>",
        name);
    if (co_await AppManager::I().Confirm(question, "예", "아니오")) Network::SendResetLevelPlayer(tid);
}

// ---- Butlers ----

// All butlers. Spare ones pay for break limits, or are combined.
class RuzazInfoPopup : public CardPanel {
    COMPONENT(RuzazInfoPopup)
    ACTIONS(RuzazInfoPopup, OnClickCombine)

public:
    RuzazInfoPopup() {
        mBuyLevels = [](int tid, int count) -> Network::SentCall { return Network::SendEnchantRuzaz(tid, count); };
    }
    void OnClickEquip() override;
    void OnClickBreakLimit() override;
    void OnClickCombine() { AppManager::I().OpenUITop("01_Contents/UI/Player/RES/Bundle/RuzazCombinePopup"); }

private:
    Shared<const tc_ruzaz> Row() const { return TableMgr::Get<tc_ruzaz>(selectTid); }
    std::vector<Thing> Cards() const override { return Thing::OfAll(TableMgr::GetAllList<tc_ruzaz>()); }
    Card Chosen() const override;
    void ShowGains(const Card& card, int level, int next) override;
    void OfferMore(const Card&) override { btn_combine->SetActive(true); }
};

CardPanel::Card RuzazInfoPopup::Chosen() const {
    auto row = Row();
    auto held = FindHeld<RuzazInfo>(User(), selectTid);
    RuzazInfo butler = held ? *held : RuzazInfo();
    return {.thing = Thing::Of(*row),
            .level = butler.enchant,
            .breaklimit = butler.breaklimit,
            .copies = butler.count,
            .breakLimitCopies = row->BreakLimitCopies(butler.breaklimit),
            .price = row->Price(),
            .skills = row->SKILL};
}

void RuzazInfoPopup::ShowGains(const Card& card, int level, int next) {
    auto row = Row();
    gains->SetItems({Gain::Of(row->Stat(level), row->Stat(next), "보유 효과")});
    std::vector<Gain> lines;
    for (size_t i = 0; i < row->BREAKLIMIT_STAT_TYPE.size(); ++i) {
        StatGain stat{eUserStatType(row->BREAKLIMIT_STAT_TYPE[i]), row->BREAKLIMIT_STAT_VALUE.at(i)};
        lines.push_back(BreakLimitGain(stat, stat, int(i) + 1, card.breaklimit));
    }
    breakLimitGains->SetItems(lines);
}

void RuzazInfoPopup::OnClickEquip() {
    if (!GlobalEvent::IsPossibleChangeContent()) return Refuse("콘텐츠 진행중에는 불가능합니다.");
    CardPanel::OnClickEquip();
}

void RuzazInfoPopup::OnClickBreakLimit() {
    Card card = Chosen();
    if (!card.breakLimitCopies) return Refuse("최대 초월입니다.");
    if (!card.CanBreakLimit()) return Refuse("집사가 부족합니다.");
    CelebrateWhenDone(Network::SendBreakLimitRuzaz(selectTid));
}

// ---- The screen ----

// Where the player puts the party together: a tab for each hero and one for the butler. It works on a copy of the party
// and tells the server once, when it closes, so that the fight behind it starts anew only once.
class PlayerPopup : public UIBase {
    COMPONENT(PlayerPopup, obj_tab, img_tab, presets, resourceSlot, playerInfo, ruzazInfo, obj_lock_preset)
    ACTIONS(PlayerPopup, OnChangeCategory, Shortcut)

public:
    void OnChangeCategory(int category);
    // The tabs count from 0 here.
    void Shortcut(int tab) { OnChangeCategory(tab + 1); }
    void CloseUI() override;

private:
    void OnShow() override;
    void OnHide() override;
    void Refresh();
    void LoadPreset(int preset);
    void ShowCategory();
    CardPanel& Panel() const { return curCategory == ePlayerType::ruzaz ? *ruzazInfo : *playerInfo; }
    Network::SentCall ChangePreset(int preset);
    void StoreParty();

    std::vector<Ref<Button>> obj_tab;
    std::vector<Ref<Image>> img_tab;
    Ref<PresetBar> presets;
    Ref<ResourceSlotInfos> resourceSlot;
    Ref<CardPanel> playerInfo, ruzazInfo;
    Ref<Object> obj_lock_preset;

    ePlayerType curCategory = ePlayerType::zoffle;
    // The party that is being put together, and the preset that it came from.
    Shared<PlayerEquipInfo> curInfo = std::make_shared<PlayerEquipInfo>();
    int changePresetID = 0;
    std::optional<Network::SentCall> mPresetChange;
};

void PlayerPopup::OnShow() {
    UIBase::OnShow();
    // The heroes speak here, and the fight would drown them out.
    SoundManager::I().SetPossibleSkillVoice(false);
    UserState::Changed.Add(shown, [this] { Refresh(); });
    GlobalEvent::GetPlayerEquipInfo.Add(shown, [this] { return curInfo; });
    GlobalEvent::EquipPlayer.Add(shown, [this](ePlayerType type, int tid) {
        PlaceOf(*curInfo, type) = tid;
        Refresh();
    });
    curCategory = ePlayerType::zoffle;
    LoadPreset(User().userPlayerEquipInfo.activePresetID);
}

void PlayerPopup::OnHide() {
    UIBase::OnHide();
    if (SoundManager::Exists()) SoundManager::I().SetPossibleSkillVoice(true);
}

void PlayerPopup::LoadPreset(int preset) {
    changePresetID = preset;
    curInfo = std::make_shared<PlayerEquipInfo>(PresetInfoExtension::GetPlayerEquipInfoFromPreset(User(), preset));
    if (IsActive()) ShowCategory();
}

void PlayerPopup::OnChangeCategory(int category) {
    if (category < 1 || category > std::ssize(obj_tab) || ePlayerType(category) == curCategory) return;
    curCategory = ePlayerType(category);
    ShowCategory();
}

void PlayerPopup::ShowCategory() {
    bool isButler = curCategory == ePlayerType::ruzaz;
    playerInfo->SetActive(!isButler);
    ruzazInfo->SetActive(isButler);
    resourceSlot->SetInfo({isButler ? eSubTypeResource::ruzaz_stone : eSubTypeResource::player_stone});
    Panel().SetInfo(curCategory);
    Refresh();
}

void PlayerPopup::Refresh() {
    for (size_t i = 0; i < obj_tab.size(); ++i) {
        auto type = ePlayerType(i + 1);
        int tid = PlaceOf(*curInfo, type);
        obj_tab[i]->selected = type == curCategory;
        img_tab[i]->sprite = type == ePlayerType::ruzaz ? EquipmentInfoExtension::GetRuzazIconSprite(tid)
                                                        : PlayerInfoExtension::GetPlayerIconSprite(tid);
    }
    presets->Offer(int(User().userPlayerEquipInfo.presets.size()), changePresetID,
                   [this](int preset) { return ChangePreset(preset); });
    Panel().Refresh();
}

Network::SentCall PlayerPopup::ChangePreset(int preset) {
    auto call = Network::SendSetPlayerEquipPreset(preset);
    mPresetChange = call;
    obj_lock_preset->SetActive(true);
    Callback<> unlock(this, [this] { obj_lock_preset->SetActive(false); });
    return call.Then({this, [this, call] { LoadPreset(call->activePresetID); }}).Then(unlock).Else(unlock);
}

void PlayerPopup::CloseUI() {
    bool wasOpen = IsActive();
    UIBase::CloseUI();
    if (!wasOpen) return;
    Callback<> store(this, &PlayerPopup::StoreParty);
    // The server puts the party into the preset that it has as the active one, which may just be changing.
    if (mPresetChange && !mPresetChange->IsOver()) {
        mPresetChange->Then(store).Else(store);
    } else {
        store();
    }
}

void PlayerPopup::StoreParty() {
    auto stored = PresetInfoExtension::GetPlayerEquipInfo(User(), -1);
    bool isSame = std::ranges::equal(PlacesOf(stored), PlacesOf(*curInfo), [](int* a, int* b) { return *a == *b; });
    if (isSame && changePresetID == User().userPlayerEquipInfo.activePresetID) return;
    auto call = Network::SendEquipPlayer(*curInfo);
    call.Then([call, preset = changePresetID] {
        User().userPlayerEquipInfo.activePresetID = call->playerEquipPreset ? call->playerEquipPreset->idx : preset;
        GlobalEvent::RefreshBasicStagePresetInfo();
        GlobalEvent::ChangeContent(eContentType::BasicStage, User().userStageInfo.cur_stage_id, true, true);
    });
}
