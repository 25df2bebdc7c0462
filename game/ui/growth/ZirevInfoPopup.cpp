/*
 * Draws the board of ornaments and the popup in which one of them is enchanted or exchanged.
 * ZirevInfoPopup gives each table row to a ZirevSlot, whose click opens ZirevDetailPopup and
 * passes the row on through SetInfo. The popup stores only that row and reads level and copies
 * anew through Owned, on which its texts, buttons and checks rest. Page and popup both redraw when
 * UserState::Changed reports a change.
 */
#include <cmath>

#include "game/core/ui/UIBase.h"
#include "game/core/ui/UICommonMethod.h"
#include "game/net/GearCalls.h"
#include "game/tables/ConstTables.h"
#include "game/tables/GearTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/growth/GainLine.h"
#include "game/ui/widgets/LevelUpButton.h"
#include "game/ui/widgets/ProgressBar.h"
#include "game/ui/widgets/Refuse.h"
#include "game/ui/widgets/ThingSlot.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/EquipmentInfoExtension.h"
#include "game/userdata/queries/ResourceInfoExtension.h"

// ---- One ornament ----

// Details of an ornament, which is enchanted with its own copies, one attempt at a time or many at once. At the highest
// level, the remaining copies can be exchanged. Arrows lead to the other ornaments.
class ZirevDetailPopup : public UIBase {
    COMPONENT(ZirevDetailPopup, rewardSlot, txt_name, txt_lv, txt_prob, levels, gains, btn_enchant, btn_enchant_all,
              btn_exchange, img_exchange, txt_exchange, obj_pipmark_enchant)
    ACTIONS(ZirevDetailPopup, Refresh, OnClickEnchantAll, OnClickExchange, OnClickNext)

public:
    void SetInfo(Shared<const tc_zirev> row);
    void Refresh();
    void OnClickEnchantAll();
    void OnClickExchange();
    void OnClickNext(bool isPrev);

private:
    // The number of attempts that the button for many attempts asks for; it isn't reduced to what
    // the copies allow.
    static constexpr int mostTries = 1000;

    void OnShow() override;
    // Level 0 without copies if the player doesn't own the ornament.
    ZirevInfo Owned() const;
    // Why no attempt is possible; empty if one is.
    std::string Obstacle() const;
    Network::SentCall Enchant(int tries);

    Ref<ThingSlot> rewardSlot;
    Ref<Text> txt_name, txt_lv, txt_prob, txt_exchange;
    Ref<Image> img_exchange;
    Ref<ProgressBar> levels;
    Ref<GainList> gains;
    Ref<LevelUpButton> btn_enchant;
    Ref<Button> btn_enchant_all, btn_exchange;
    Ref<Object> obj_pipmark_enchant;

    // Null until SetInfo. Refresh accepts that, but Owned, Obstacle and the click handlers need a
    // row.
    Shared<const tc_zirev> tcZirev;
};

static int CopiesOfATry() {
    return tc_const::Value("enchant_zirev_count");
}

ZirevInfo ZirevDetailPopup::Owned() const {
    auto owned = FindHeld<ZirevInfo>(User(), tcZirev->TID);
    return owned ? *owned : ZirevInfo{};
}

std::string ZirevDetailPopup::Obstacle() const {
    // The level is checked first, so at the highest level the player reads this reason even if he
    // has no copies either.
    if (Owned().enchant >= tcZirev->MAX_LEVEL) return "최대 강화입니다.";
    // Exactly the copies of one attempt are enough: if it takes 5, a count of 5 passes and 4 is
    // refused.
    return Owned().count < CopiesOfATry() ? "강화 가능한 구루트 장식이 없습니다." : "";
}

void ZirevDetailPopup::OnShow() {
    UIBase::OnShow();
    UserState::Changed.Add(shown, [this] { Refresh(); });
}

void ZirevDetailPopup::SetInfo(Shared<const tc_zirev> row) {
    tcZirev = std::move(row);
    Refresh();
}

void ZirevDetailPopup::Refresh() {
    // The popup listens for changes from OnShow on, but gets its row only after it was opened, so
    // a change may come before there is anything to draw.
    if (!tcZirev) return;
    // Unpacked by position, so this depends on the order of the fields in ZirevInfo.
    auto [tid, level, copies] = Owned();
    int top = tcZirev->MAX_LEVEL;
    Thing thing = Thing::Of(*tcZirev);
    thing.look.isReady = false;
    rewardSlot->SetInfo(thing);
    txt_name->text = thing.item.reward.NameWithTier();
    txt_lv->text = EquipmentInfoExtension::GetEnchantText(level, top);
    levels->SetValue(level, top);
    // At the highest level there is no next one, so both stats are the same: with a top of 10,
    // level 10 is compared with itself.
    gains->SetItems({Gain::Of(tcZirev->Stat(level), tcZirev->Stat(std::min(level + 1, top)), "보유 효과")});

    txt_prob->SetActive(level < top);
    // Chance counts in hundredths of a percent, and halves round to the even number by default:
    // 2550 gives 25.5 and shows 26, while 2450 gives 24.5 and shows 24.
    txt_prob->text = LocalizeHelper::Format("성공 확률 {0}%", int(std::nearbyint(tcZirev->Chance(level) / 100.)));
    // The price names no resource, because the cost is in copies: priceText shows it and Obstacle
    // checks it. The purchase ignores the count it is given and makes one attempt.
    btn_enchant->Offer({.key = tcZirev->TID,
                        .price = {eSubTypeResource::none, {{.end = top}}},
                        .level = level,
                        .refusal = Obstacle(),
                        .priceText = CopiesText(copies, CopiesOfATry()),
                        .pricePicture = thing.look.icon,
                        .buy = [this](int) { return Enchant(1); }});
    btn_enchant_all->SetActive(level < top);
    // Decided by the copies: 999 show the first label, 1000 the second.
    btn_enchant_all->SetText(copies < mostTries ? "일괄 강화" : "1000회 강화");
    btn_enchant_all->selected = Obstacle().empty();
    obj_pipmark_enchant->SetActive(Obstacle().empty());
    // Takes over where the enchant-all button disappears. At the highest level without copies,
    // neither is shown.
    btn_exchange->SetActive(level >= top && copies > 0);
    img_exchange->sprite = ResourceInfoExtension::GetResourceSprite(eSubTypeResource::diamond);
    txt_exchange->text = "+" + UICommonMethod::GetResourceUnit(tcZirev->ExchangeValue(copies));
}

// Checks nothing itself. Both ways here go through Obstacle first, as the refusal of btn_enchant
// or in OnClickEnchantAll.
Network::SentCall ZirevDetailPopup::Enchant(int tries) {
    auto call = Network::SendEnchantZirev(tcZirev->TID, tries);
    auto showLuck = [this, call] {
        if (call->isSuccess)
            return PlayEffect(GrowthEffect::FxEnchantSuccess, rewardSlot->Host(), SOUND::enchant_success);
        PlayEffect(GrowthEffect::FxEnchantFailed, rewardSlot->Host(), SOUND::enchant_failed);
    };
    return call.Then({shown, showLuck});
}

void ZirevDetailPopup::OnClickEnchantAll() {
    if (auto obstacle = Obstacle(); !obstacle.empty()) return Refuse(obstacle);
    Enchant(mostTries);
}

void ZirevDetailPopup::OnClickExchange() {
    // Only the level is checked, since Refresh hides the button when no copies are left.
    if (Owned().enchant < tcZirev->MAX_LEVEL) return Refuse("최대 강화한 구루트 장식만 교환이 가능합니다.");
    Network::SendExchangeZirev(tcZirev->TID);
}

void ZirevDetailPopup::OnClickNext(bool isPrev) {
    auto all = TableMgr::GetAllList<tc_zirev>();
    // Neighbours are found by TID, and a missing number counts as the end of the list. With TIDs 1
    // to 10, going on from 10 finds no 11 and shows the first row; going back from 1 shows the
    // last.
    auto next = TableMgr::Get<tc_zirev>(tcZirev->TID + (isPrev ? -1 : 1));
    SetInfo(next ? next : all[isPrev ? all.size() - 1 : 0]);
}

// ---- The page ----

// An ornament's card on the board.
class ZirevSlot : public Component {
    COMPONENT(ZirevSlot, slot, txt_name, txt_stat, txt_value)
    ACTIONS(ZirevSlot, OpenDetail)

public:
    void SetInfo(Shared<const tc_zirev> row);
    void OpenDetail();

private:
    Ref<ThingSlot> slot;
    Ref<Text> txt_name, txt_stat, txt_value;
    Shared<const tc_zirev> tc;
};

void ZirevSlot::SetInfo(Shared<const tc_zirev> row) {
    tc = std::move(row);
    Thing thing = Thing::Of(*tc);
    // Without an enchant level, the card shows the stat of level 0.
    Gain gain = Gain::Of(tc->Stat(thing.item.enchant.value_or(0)));
    Host().name = thing.name;
    slot->SetInfo(thing);
    txt_name->text = tc->NAME;
    txt_stat->text = gain.name;
    txt_value->text = gain.now;
    // Greys the whole group around the value, not just the text.
    txt_value->Host().GetAbove<CanvasGroup>()->grey = !thing.look.isOwned;
}

void ZirevSlot::OpenDetail() {
    auto* detail = AppManager::I().OpenUI<ZirevDetailPopup>("01_Contents/UI/Inventory/RES/Bundle/ZirevDetailPopup");
    if (detail) detail->SetInfo(tc);
}

// The ornament page of the inventory, with a card for every ornament, owned or not.
class ZirevInfoPopup : public Component {
    COMPONENT(ZirevInfoPopup, board)

private:
    void OnShow() override;
    void Refresh();

    Ref<Repeater> board;
};

void ZirevInfoPopup::OnShow() {
    UserState::Changed.Add(shown, [this] { Refresh(); });
    // Fills the board for this showing without waiting for a change.
    Refresh();
}

void ZirevInfoPopup::Refresh() {
    board->Show<ZirevSlot>(TableMgr::GetAllList<tc_zirev>(), [](ZirevSlot& slot, auto& row) { slot.SetInfo(row); });
}
