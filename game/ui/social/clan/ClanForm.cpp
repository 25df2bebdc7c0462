/*
 * Carries a choice of emblem in a circle: a cell passes a tap to its picker's event, the listening
 * screen calls Show, and the refilled cells ask the picker whether they are marked.
 */
#include "game/ui/social/clan/ClanForm.h"

#include "game/core/ui/UtilHelper.h"
#include "game/net/ClanCalls.h"
#include "game/tables/TableMgr.h"
#include "game/ui/widgets/Refuse.h"
#include "game/userdata/queries/ClanExtension.h"

void ClanMarkCell::SetInfo(const Shared<const tc_clan_icon>& part) {
    mPart = part;
    Host().name = fmt::format("mark_{}", part->TID);
    img_part->sprite = part->IsFrame() ? ClanExtension::GetClanIconFrameSprite(part->TID)
                                       : ClanExtension::GetClanIconSprite(part->TID);
    obj_select->SetActive(Host().GetAbove<ClanMarkPicker>()->IsShown(*part));
    // A TID of 0 means "none" only for frames; an icon with that TID gets no such sign.
    obj_none->SetActive(part->IsFrame() && part->TID == 0);
}

void ClanMarkCell::OnClickSlot() {
    auto& picker = *Host().GetAbove<ClanMarkPicker>();
    if (!picker.IsShown(*mPart)) picker.picked(*mPart);
}

void ClanMarkPicker::Show(int icon, int frame) {
    // Both numbers must be stored before the refill, because the cells compare themselves with
    // them through IsShown.
    mIcon = icon;
    mFrame = frame;
    clanMark->SetInfo(icon, frame);
    scrollView->Refill();
}

void ClanMarkPicker::OnChangeMark(int type) {
    std::vector<Shared<const tc_clan_icon>> parts;
    for (auto& row : TableMgr::GetAllList<tc_clan_icon>()) {
        if (row->TYPE == type) parts.push_back(row);
    }
    scrollView->SetItems(std::move(parts));
    scrollView->ScrollToItem(0);
}

bool CheckClanNotice(const std::string& notice) {
    // A start of 0 is a match at the very beginning of the text, so only a negative one passes.
    if (UtilHelper::BadWordFilter(notice).start < 0) return true;
    Refuse("공지사항에 부적절한 단어가 포함되어 있습니다.");
    return false;
}

void AskToLeaveClan() {
    AskFirst("길드를 정말 탈퇴 하시겠습니까?", [] { Network::SendClanLeave(); });
}
