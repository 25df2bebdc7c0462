/*
 * Lets the player pick a card for each place in the party, level it and raise its break limit.
 * PlayerPopup keeps the category and the preset shown, and passes the category to CardPanel, which
 * keeps the chosen card. The panel builds a HeroCard or ButlerCard from the tables and the user
 * data whenever it draws or acts, so the drawing code needs few cases for the two kinds. Clicks
 * send requests, and a change in the user data leads back through PlayerPopup's Refresh to the
 * panel. On closing, the running fight is given the party.
 */
#include "game/core/app/GlobalEvent.h"
#include "game/core/assets/SoundManager.h"
#include "game/core/ui/ToggleCategory.h"
#include "game/core/ui/UIBase.h"
#include "game/core/ui/UICommonMethod.h"
#include "game/net/CollectionCalls.h"
#include "game/net/GearCalls.h"
#include "game/net/HeroCalls.h"
#include "game/net/NetLinks.h"
#include "game/net/Session.h"
#include "game/tables/HeroTables.h"
#include "game/tables/SkillTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/growth/GainLine.h"
#include "game/ui/growth/SkillInfoSlot.h"
#include "game/ui/widgets/ContentsLock.h"
#include "game/ui/widgets/ContentsManager.h"
#include "game/ui/widgets/LevelUpButton.h"
#include "game/ui/widgets/PresetBar.h"
#include "game/ui/widgets/ProgressBar.h"
#include "game/ui/widgets/Refuse.h"
#include "game/ui/widgets/ResourceSlot.h"
#include "game/ui/widgets/ThingSlot.h"
#include "game/ui/widgets/UIPlayerView.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/EquipmentInfoExtension.h"
#include "game/userdata/queries/PlayerInfoExtension.h"
#include "game/userdata/queries/PresetInfoExtension.h"
#include "game/userdata/queries/ResourceInfoExtension.h"
#include "game/userdata/queries/RewardInfoExtension.h"
#include "game/userdata/queries/UserInfoExtension.h"

static constexpr const char* combineScreen = "01_Contents/UI/Player/RES/Bundle/RuzazCombinePopup";

namespace {

// The tid of a party's card of this type.
int& PlaceOf(PlayerEquipInfo& party, ePlayerType type) {
    // Types count from 1, so dorvik, with value 2, takes array place 1. A type of 0 wraps to a
    // huge index and makes at() throw. The array is temporary, but the reference points into
    // party, which must outlive it.
    return *std::array{&party.zoffle, &party.dorvik, &party.pelmora, &party.quillo, &party.ruzaz}.at(size_t(type) - 1);
}

PlayerEquipInfo ActiveParty() {
    // The result is a copy, so callers can change a place in it without touching the stored party.
    return PresetInfoExtension::GetPlayerEquipInfo(User(), -1);
}

// A stat that is only active from a certain break limit on.
Gain BreakLimitGain(StatGain now, StatGain next, int needed, int reached) {
    Gain gain = Gain::Of(now, next, LocalizeHelper::Format("초월{0}단계", needed));
    // A stat that needs limit 3 is locked at 2 and open from 3 on.
    gain.isLocked = reached < needed;
    gain.tip = gain.tag + "<br>" + UserInfoExtension::GetStatNameValue(now.type, now.value);
    return gain;
}

// One of the player's cards. Derived classes contain the rules of growth for heroes and butlers.
struct Card {
    Thing thing;
    // These keep their zeros when the player doesn't hold the card, so such a card is still drawn,
    // at level 0.
    int level = 0, breaklimit = 0;
    int64_t copies = 0;
    // The copies needed for the next break limit; none after the last.
    std::optional<int> breakLimitCopies;
    SpritePtr copyPicture;
    // For heroes this depends on the break limit as well, so it goes stale once the limit rises.
    LevelPrice price;
    std::vector<int> skills;
    // The first is passed to the level button as its refusal while the card isn't owned. The
    // second stays empty for butlers.
    std::string notOwnedText, lastLevelWarning;

    virtual ~Card() = default;
    bool IsOwned() const { return thing.look.isOwned; }
    // Having exactly the needed number is enough. After the last limit there is no number, and the
    // answer is false however many copies are held.
    bool CanBreakLimit() const { return breakLimitCopies && copies >= *breakLimitCopies; }

    // The stats now and after the next step: those of the levels, and those of the break limits.
    virtual std::vector<Gain> Gains(int at, int next) const = 0;
    // The arguments are levels, not break limits: the limit reached is taken from the card itself.
    virtual std::vector<Gain> BreakLimitGains(int at, int next) const = 0;
    virtual Network::SentCall BuyLevels(int count) const = 0;
    // If the player lacks copies, shows a message and sends nothing.
    virtual std::optional<Network::SentCall> BreakLimit() const = 0;
};

class HeroCard : public Card {
public:
    // The id must have a row in the table, because the constructor reads the row without checking
    // for null.
    explicit HeroCard(int id) : mRow(TableMgr::Get<tc_player>(id)) {
        if (auto held = FindHeld<PlayerInfo>(User(), id))
            std::tie(level, breaklimit, copies) = std::tie(held->lv, held->breaklimit, held->count);
        thing = Thing::Of(*mRow);
        breakLimitCopies = mRow->BreakLimitCopies(breaklimit);
        copyPicture = RewardInfoExtension::GetCardIconSprite(id);
        // The price follows the current break limit, and with it the top level that the panel
        // shows.
        price = mRow->Price(breaklimit);
        skills = mRow->ACTIVE_SKILL_TID;
        notOwnedText = "보유하지 않은 쿠뮬라입니다.";
        lastLevelWarning = "최대 레벨이 되면 레벨을 초기화할 수 없습니다.";
    }

    std::vector<Gain> Gains(int at, int next) const override {
        auto line = [](eUserStatType stat, int64_t now, int64_t then) {
            return Gain{.icon = UserInfoExtension::GetStatIcon(stat),
                        .name = UserInfoExtension::GetStatName(stat),
                        .now = UICommonMethod::GetResourceUnit(now),
                        .next = then != now ? UICommonMethod::GetResourceUnit(then) : ""};
        };
        // Both columns use the current break limit, so the difference shown comes from the level
        // alone.
        return {line(eUserStatType::attack, mRow->Attack(at, breaklimit), mRow->Attack(next, breaklimit)),
                line(eUserStatType::hp, mRow->Hp(at, breaklimit), mRow->Hp(next, breaklimit))};
    }

    std::vector<Gain> BreakLimitGains(int at, int next) const override {
        std::vector<Gain> lines;
        // UNLOCK_HAVE_STAT holds the limit needed for the stat at the same index; at() throws if
        // that list is shorter.
        for (size_t i = 0; i < mRow->HAVE_STAT_TYPE.size(); ++i) {
            lines.push_back(BreakLimitGain(mRow->HaveStat(i, at, breaklimit), mRow->HaveStat(i, next, breaklimit),
                                           mRow->UNLOCK_HAVE_STAT.at(i), breaklimit));
        }
        return lines;
    }

    Network::SentCall BuyLevels(int count) const override { return Network::SendLevelUpPlayer(mRow->TID, count); }

    // Three cases: with enough copies the request goes out without a look at the universal cards;
    // with too few it still goes out if the resource check passes; otherwise nothing is sent.
    std::optional<Network::SentCall> BreakLimit() const override {
        // The server decides whether universal cards can replace the missing copies.
        if (!CanBreakLimit() && ResourceInfoExtension::IsNotEnoughResource(eSubTypeResource::player_card, 1)) return {};
        return Network::SendBreakLimitPlayer(mRow->TID);
    }

private:
    Shared<const tc_player> mRow;
};

// Differs from a hero in that the enchant field serves as the level, the price ignores the break
// limit, and missing copies can't be replaced.
class ButlerCard : public Card {
public:
    explicit ButlerCard(int id) : mRow(TableMgr::Get<tc_ruzaz>(id)) {
        if (auto held = FindHeld<RuzazInfo>(User(), id))
            std::tie(level, breaklimit, copies) = std::tie(held->enchant, held->breaklimit, held->count);
        thing = Thing::Of(*mRow);
        breakLimitCopies = mRow->BreakLimitCopies(breaklimit);
        // The copies are of the butler himself, so his own icon stands beside their number.
        copyPicture = thing.look.icon;
        price = mRow->Price();
        skills = mRow->SKILL;
        notOwnedText = "보유하지 않은 집사입니다.";
    }

    std::vector<Gain> Gains(int at, int next) const override {
        return {Gain::Of(mRow->Stat(at), mRow->Stat(next), "보유 효과")};
    }

    std::vector<Gain> BreakLimitGains(int, int) const override {
        std::vector<Gain> lines;
        for (size_t i = 0; i < mRow->BREAKLIMIT_STAT_TYPE.size(); ++i) {
            StatGain stat{eUserStatType(mRow->BREAKLIMIT_STAT_TYPE[i]), mRow->BREAKLIMIT_STAT_VALUE.at(i)};
            // These stats don't grow with the level, so the same stat is passed twice and no next
            // value appears. The entry at index 0 needs limit 1, the next one limit 2.
            lines.push_back(BreakLimitGain(stat, stat, int(i) + 1, breaklimit));
        }
        return lines;
    }

    Network::SentCall BuyLevels(int count) const override { return Network::SendEnchantRuzaz(mRow->TID, count); }

    std::optional<Network::SentCall> BreakLimit() const override {
        // Unlike with heroes, too few copies end here with a message, and the server isn't asked.
        if (CanBreakLimit()) return Network::SendBreakLimitRuzaz(mRow->TID);
        Refuse("집사가 부족합니다.");
        return {};
    }

private:
    Shared<const tc_ruzaz> mRow;
};

}  // namespace

// ---- The page of a place in the party ----

// Lists the cards for one place of the party. For the chosen card it shows the figure, stats and skills, with buttons
// to use it in the party and to level it. It only stores which card is chosen; everything else is read from the
// player's state.
class CardPanel : public Component {
    COMPONENT(CardPanel, scrollView, uiPlayer, effectParent, txt_name, img_breaklimit, txt_breaklimit, txt_lv, levels,
              gains, breakLimitGains, skillInfos, btn_equip, btn_levelup, btn_breaklimit, obj_pipmark_breaklimit,
              btn_reset, btn_combine)
    ACTIONS(CardPanel, RefreshChosen, Choose, OnClickEquip, OnClickBreakLimit, OnClickResetLevel, OnClickCombine)

public:
    // Lists the cards for a place, and chooses the one in the party.
    void SetInfo(ePlayerType type);
    // Redraws the whole panel, list included. RefreshChosen covers only what follows from the
    // level: the level button, the text, the bar and the gains.
    void Refresh();

    void RefreshChosen();
    void Choose(int tid);
    void OnClickEquip();
    void OnClickBreakLimit();
    void OnClickResetLevel();
    void OnClickCombine() { AppManager::I().OpenUITop(combineScreen); }

private:
    void OnShow() override;
    void ChooseFirst();
    bool IsButler() const { return playerType == ePlayerType::ruzaz; }
    int Fielded() const {
        // The party needs a name here, because PlaceOf returns a reference into it.
        PlayerEquipInfo party = ActiveParty();
        return PlaceOf(party, playerType);
    }
    std::vector<Thing> Cards() const;
    std::shared_ptr<const Card> Chosen() const;
    void ShowBreakLimit(const Card& card);
    void ShowSkills(const Card& card);

    Ref<ThingGrid> scrollView;
    Ref<UIPlayerView> uiPlayer;
    Ref<Object> effectParent, obj_pipmark_breaklimit;
    Ref<Text> txt_name, txt_breaklimit, txt_lv;
    Ref<Image> img_breaklimit;
    Ref<ProgressBar> levels;
    Ref<GainList> gains, breakLimitGains;
    Ref<Repeater> skillInfos;
    Ref<Button> btn_equip, btn_reset, btn_combine;
    Ref<LevelUpButton> btn_levelup;
    Ref<PriceButton> btn_breaklimit;

    ePlayerType playerType{};
    // May be a card that isn't owned or isn't in the party. Changing it sends nothing; only
    // OnClickEquip puts it in the party.
    int selectTid = 0;
};

std::vector<Thing> CardPanel::Cards() const {
    // Butlers share one list, while hero cards are filtered by the type of the place.
    if (IsButler()) return Thing::OfAll(TableMgr::GetAllList<tc_ruzaz>());
    std::vector<Thing> cards;
    for (auto& row : TableMgr::GetAllList<tc_player>()) {
        if (row->TYPE == playerType) cards.push_back(Thing::Of(*row));
    }
    return cards;
}

// Builds a new card on every call, so level, limit and copies are as current as the user data. A
// card kept across a change would show and offer old values.
std::shared_ptr<const Card> CardPanel::Chosen() const {
    if (IsButler()) return std::make_shared<ButlerCard>(selectTid);
    return std::make_shared<HeroCard>(selectTid);
}

void CardPanel::OnShow() {
    NetLinks::ShowCombinedOne.Add(shown, [this](eRewardMainType kind, int) {
        // Other kinds of things can be combined too, and their results leave the choice alone.
        if (kind == eRewardMainType::ruzaz) ChooseFirst();
    });
    NetLinks::ShowCombinedRuzazList.Add(shown, [this](auto&&...) { ChooseFirst(); });
}

// After combining, unless the player has left the screen for that and chosen for himself.
void CardPanel::ChooseFirst() {
    auto* combining = AppManager::I().GetOpenUI(combineScreen);
    if (combining && combining->IsActive()) Choose(int(Cards().at(0).key));
}

void CardPanel::SetInfo(ePlayerType type) {
    playerType = type;
    auto cards = Cards();
    bool isListed = std::ranges::count(cards, Fielded(), &Thing::key) > 0;
    // Falls back to the first card if the party's card isn't among those of this place. The list
    // must not be empty, since at(0) would throw.
    Choose(isListed ? Fielded() : int(cards.at(0).key));
    // Comes after Choose, which fills the list and marks the card to scroll to.
    scrollView->ScrollToChosen();
}

void CardPanel::Choose(int tid) {
    selectTid = tid;
    Refresh();
    // The panel is already redrawn at this point; the voice and the effect follow only if Play
    // returns true.
    if (!uiPlayer->Play(playerType, tid)) return;
    constexpr int heroVoices = 2'000'000, butlerVoices = 2'100'000;
    // The card's number is added to the base of its kind: 1001 gives 2001001 for a hero and
    // 2101001 for a butler.
    SoundManager::I().PlayVOICEOneShot((IsButler() ? butlerVoices : heroVoices) + tid);
    PlayEffect(GrowthEffect::FxChangeTitleStat, *effectParent);
}

void CardPanel::Refresh() {
    scrollView->Show(Cards(), selectTid);
    auto card = Chosen();
    bool isFielded = selectTid == Fielded();
    txt_name->text = card->thing.item.reward.NameWithTier();
    // Not being owned is tested first, so a card that isn't owned never reads as selectable.
    btn_equip->SetText(!card->IsOwned() ? "미보유" : isFielded ? "선택됨" : "선택");
    btn_equip->SetInteractable(card->IsOwned() && !isFielded);
    ShowBreakLimit(*card);
    ShowSkills(*card);
    // With a top level of 100 the button shows from 1 to 99: at 0 there is nothing to reset, and
    // at the top a reset isn't allowed. Butlers have none.
    btn_reset->SetActive(!IsButler() && card->level > 0 && card->level < card->price.Top());
    btn_combine->SetActive(IsButler());
    // Comes last and builds a second card of its own, since it must also work when called alone.
    RefreshChosen();
}

void CardPanel::RefreshChosen() {
    auto card = Chosen();
    // The callback holds a shared pointer to the card, which keeps it alive after this method
    // returns. As in training, what follows uses the returned level instead of the stored one.
    int level = btn_levelup->Offer({.key = selectTid,
                                    .price = card->price,
                                    .level = card->level,
                                    .refusal = card->IsOwned() ? "" : card->notOwnedText,
                                    .lastWarning = card->lastLevelWarning,
                                    .buy = [card](int count) { return card->BuyLevels(count); }});
    int top = card->price.Top();
    txt_lv->text = fmt::format("Lv.{} / {}", level, top);
    levels->SetValue(level, top, selectTid);
    // At the top the next level equals the current one, so the gains show no next value.
    int next = level < top ? level + 1 : level;
    gains->SetItems(card->Gains(level, next));
    breakLimitGains->SetItems(card->BreakLimitGains(level, next));
}

void CardPanel::ShowBreakLimit(const Card& card) {
    img_breaklimit->sprite = PlayerInfoExtension::GetPlayerBreakLimitSprite(card.breaklimit);
    txt_breaklimit->text = LocalizeHelper::Format("초월{0}단계", card.breaklimit);
    obj_pipmark_breaklimit->SetActive(card.CanBreakLimit());
    if (card.breakLimitCopies) {
        btn_breaklimit->SetPriceText(CopiesText(card.copies, *card.breakLimitCopies), card.copyPicture);
    } else {
        btn_breaklimit->SetPriceText("MAX");
    }
    // Stays clickable without enough copies, since the click is what shows the reason or lets the
    // server use universal cards. Only the highlight and the dot depend on the copies.
    btn_breaklimit->SetInteractable(card.IsOwned());
    btn_breaklimit->selected = card.CanBreakLimit();
}

void CardPanel::ShowSkills(const Card& card) {
    std::vector<Shared<const tc_skill>> skills;
    for (int tid : card.skills) {
        // A number without a row in the skill table is skipped, so the slots never receive a null
        // skill.
        if (auto skill = TableMgr::Get<tc_skill>(tid)) skills.push_back(skill);
    }
    skillInfos->Show<SkillInfoSlot>(skills, [](SkillInfoSlot& slot, auto& skill) { slot.SetInfo(*skill); });
}

void CardPanel::OnClickEquip() {
    // Only butlers are held back during content; heroes can be swapped at any time.
    if (IsButler() && !GlobalEvent::IsPossibleChangeContent()) return Refuse("콘텐츠 진행중에는 불가능합니다.");
    PlayerEquipInfo party = ActiveParty();
    // Changes one place in a copy and sends the whole party. The button and icons change only when
    // the user data does.
    PlaceOf(party, playerType) = selectTid;
    auto celebrate = [this] {
        uiPlayer->Greet();
        PlayEffect(GrowthEffect::FxEnchantSuccess, *effectParent);
    };
    Network::SendEquipPlayer(party).Then({shown, celebrate});
}

void CardPanel::OnClickBreakLimit() {
    auto card = Chosen();
    // Must come before BreakLimit: past the last limit CanBreakLimit is false too, and a butler
    // would be refused for lack of copies instead.
    if (!card->breakLimitCopies) return Refuse("최대 초월입니다.");
    auto celebrate = [this] {
        uiPlayer->Greet();
        PlayEffect(GrowthEffect::FxPlayerBreakLimit, *effectParent, SOUND::breaklimit);
    };
    // If the card refused, there is no call, and so nothing to celebrate.
    if (auto call = card->BreakLimit()) call->Then({shown, celebrate});
}

void CardPanel::OnClickResetLevel() {
    auto question = LocalizeHelper::Format(
        "<color=green>{0}</color> 레벨을 초기화 하겠습니까?<br>레벨업에 사용된 재화가 전부 반환됩니다.<br>"
        "<color=red>최대 레벨인경우 초기화를 할 수 없습니다.</color>",
        txt_name->text);
    // The number is copied when the question is asked, so a later choice can't change which card
    // is reset.
    AskFirst(question, [tid = selectTid] { Network::SendResetLevelPlayer(tid); });
}

// ---- The screen ----

// The party screen, with a tab for each hero and one for the butler. Each choice is stored at once, in the active preset.
// The running fight takes the party over when the screen closes, so that it restarts only once.
class PlayerPopup : public UIBase {
    COMPONENT(PlayerPopup, obj_root_tab, img_tab, presets, resourceSlot, panel, obj_lock_ruzaz)
    ACTIONS(PlayerPopup, OnChangeCategory, Shortcut)

public:
    void OnChangeCategory(int category);
    // Tabs are counted from 0, categories from 1.
    void Shortcut(int tab);
    void CloseUI() override;

private:
    void OnCreate() override { obj_lock_ruzaz->SetType(eLimitContentsType::ruzaz); }
    void OnShow() override;
    void OnHide() override;
    void Refresh();
    void ShowCategory();

    Ref<ToggleController> obj_root_tab;
    std::vector<Ref<Image>> img_tab;
    Ref<PresetBar> presets;
    Ref<ResourceSlotInfos> resourceSlot;
    Ref<CardPanel> panel;
    Ref<ContentsLock> obj_lock_ruzaz;

    ePlayerType curCategory = ePlayerType::zoffle;
    // The preset that is shown.
    int curPresetID = 0;
};

void PlayerPopup::OnShow() {
    UIBase::OnShow();
    // The heroes speak on this screen, so the voices of the fight are switched off.
    SoundManager::I().SetPossibleSkillVoice(false);
    UserState::Changed.Add(shown, [this] { Refresh(); });
    curCategory = ePlayerType::zoffle;
    // Set before drawing, so that a preset left from an earlier visit isn't taken for a switch.
    curPresetID = User().userPlayerEquipInfo.activePresetID;
    ShowCategory();
}

void PlayerPopup::OnHide() {
    UIBase::OnHide();
    // Checks that the manager still exists before touching it, as the screen may be hidden during
    // shutdown.
    if (SoundManager::Exists()) SoundManager::I().SetPossibleSkillVoice(true);
}

void PlayerPopup::Shortcut(int tab) {
    if (tab < 0 || tab >= std::ssize(img_tab)) return;
    // Tab 4 becomes category 5, the butler. If he is still locked, the lock's message appears and
    // the tab stays as it is.
    bool isButler = ePlayerType(tab + 1) == ePlayerType::ruzaz;
    if (isButler && !ContentsManager::CheckContentsOpen(eLimitContentsType::ruzaz))
        return obj_lock_ruzaz->ShowContentsLockMsg();
    obj_root_tab->ToggleChanged(tab);
}

void PlayerPopup::OnChangeCategory(int category) {
    // Drawing the same category again would replace the player's choice with the card in the
    // party.
    if (ePlayerType(category) == curCategory) return;
    curCategory = ePlayerType(category);
    ShowCategory();
}

void PlayerPopup::ShowCategory() {
    bool isButler = curCategory == ePlayerType::ruzaz;
    resourceSlot->SetInfo({isButler ? eSubTypeResource::ruzaz_stone : eSubTypeResource::player_stone});
    // Chooses the party's card for the category, so it must run before Refresh, which only redraws
    // the existing choice.
    panel->SetInfo(curCategory);
    Refresh();
}

void PlayerPopup::Refresh() {
    int active = User().userPlayerEquipInfo.activePresetID;
    // The new number is stored before the comparison. When the preset goes from 1 to 2, this call
    // leaves for ShowCategory, whose own Refresh then finds 2 equal to 2 and carries on, so the
    // recursion ends after one step.
    if (std::exchange(curPresetID, active) != active) return ShowCategory();
    PlayerEquipInfo party = ActiveParty();
    for (size_t i = 0; i < img_tab.size(); ++i) {
        auto type = ePlayerType(i + 1);
        int tid = PlaceOf(party, type);
        img_tab[i]->sprite = type == ePlayerType::ruzaz ? EquipmentInfoExtension::GetRuzazIconSprite(tid)
                                                        : PlayerInfoExtension::GetPlayerIconSprite(tid);
    }
    presets->Offer(User().userPlayerEquipInfo, Network::SendSetPlayerEquipPreset);
    panel->Refresh();
}

// Tells the fight of the party once it is known for certain which preset is active.
static Task<> FieldParty() {
    // While a preset change is pending, the active party could still be the old one, and the fight
    // would restart with it.
    co_await Until([] { return !Network::IsPresetChanging(); });
    GlobalEvent::RefreshBasicStagePresetInfo();
}

void PlayerPopup::CloseUI() {
    // Read before the base class closes the screen. Closing a screen that isn't open therefore
    // doesn't restart the fight.
    bool wasOpen = IsActive();
    UIBase::CloseUI();
    // Runs among the session's calls and not the screen's, since it may have to wait after the
    // screen has closed.
    if (wasOpen) Session::I().calls.Run(FieldParty());
}
