/*
 * Fills the level bar and the purchase buttons for one kind of summon, and sends the purchase when
 * a button is tapped. The buttons remember the kind and the rate-up id from SetInfo, so a later
 * tap buys what was last drawn. Amounts and progress are read when SetInfo runs, so it has to be
 * called again after the player's resources change.
 */
#include "game/ui/shop/SummonSlot.h"

#include "engine/ui/UiLayout.h"
#include "game/net/SummonCalls.h"
#include "game/tables/SummonTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/widgets/Refuse.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/ResourceInfoExtension.h"
#include "game/userdata/queries/SummonInfoExtension.h"
#include "game/util/Extensions.h"

SummonKind SummonKind::Of(eSummonType type) {
    // The position of an entry is the numeric value of its eSummonType, so a new kind must be
    // added at the same place in both.
    static const SummonKind kinds[] = {
        {"무기", "무기 뽑기", "무기 뽑기 결과"},
        {"애장품", "애장품 뽑기", "애장품 뽑기 결과"},
        {"구루트 장식", "구루트 장식 뽑기", "구루트 장식 뽑기 결과"},
        {"집사", "집사 뽑기", "집사 뽑기 결과"},
        {"장신구", "장신구 뽑기", "장신구 뽑기 결과"},
        {"쿠뮬라", "쿠뮬라 뽑기", "쿠뮬라 뽑기 결과"},
        {"확률 업 쿠뮬라", "", "확률 업 쿠뮬라 뽑기 결과"},
        {"확률 업 집사", "", "확률 업 집사 뽑기 결과"},
    };
    return IsValidIndex(kinds, int(type)) ? kinds[int(type)] : SummonKind{};
}

SummonInfo SummonProgress(eSummonType type) {
    type = SummonInfoExtension::GetSummonInfoType(type);
    auto held = FindHeld<SummonInfo>(User(), type);
    // A player without a record for this kind gets the default values, with only the type filled
    // in.
    return held ? *held : SummonInfo{.type = type};
}

std::vector<eSubTypeResource> SummonCurrencies(eSummonType type) {
    std::vector currencies{eSubTypeResource::diamond, tc_summon::Ticket(type)};
    if (type == eSummonType::ruzaz) currencies.push_back(eSubTypeResource::ruzaz_stone);
    return currencies;
}

void SummonLevelBar::SetInfo(eSummonType type) {
    SummonInfo progress = SummonProgress(type);
    auto level = TableMgr::Get<tc_summon>(type, progress.level);
    // A level without a table row counts as the top one. This also keeps SetValue below from
    // reading COUNT through a null row.
    bool isTop = !level || level->IsLastLevel();
    txt_cur_lv->text = fmt::format("Lv.{}", progress.level);
    gauge->form = isTop ? "MAX" : "{0}/{1}";
    gauge->SetValue(progress.count, isTop ? 0 : level->COUNT, int(type));
}

void SummonCostSlot::SetInfo(eSummonType kind, int rateUpTid) {
    type = kind;
    mRateUpTid = rateUpTid;
    if (btn_ads) {
        bool isOffered = (*btn_ads)->SetOffer(SummonInfoExtension::GetAdRewardType(kind), rateUpTid);
        Host().Get<CanvasGroup>()->grey = !isOffered;
    }
    // A slot that lacks either price button, such as one with only an ad, is finished here.
    if (!obj_cost || !obj_ticket) return;
    for (auto& button : {*obj_cost, *obj_ticket}) button->SetText(LocalizeHelper::Format("{0}회", Count()));
    if (auto cost = tc_summon::Cost(kind, Count())) (*obj_cost)->SetCost(cost->sub_type, cost->GetValue());
    (*obj_ticket)->SetCost(tc_summon::Ticket(kind), Count());
    (*obj_ticket)->SetActive(ResourceInfoExtension::GetAmount(tc_summon::Ticket(kind)) >= Count());
}

void SummonCostSlot::OnClickSummon() {
    auto cost = tc_summon::Cost(type, Count());
    if (!cost) return Refuse("데이터 에러");
    if (ResourceInfoExtension::IsNotEnoughResource(cost->sub_type, cost->GetValue())) return;
    Network::SendBuySummon(type, mRateUpTid, Count(), false, false);
}

void SummonCostSlot::OnClickTicketSummon() {
    Network::SendBuySummon(type, mRateUpTid, Count(), true, false);
}

void SummonButtons::SetInfo(eSummonType kind, int rateUpTid) {
    for (auto& slot : summonCostSlot) slot->SetInfo(kind, rateUpTid);
}
