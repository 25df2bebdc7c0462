/*
 * Lists the operators' notices and opens each one in a detail popup, where its rewards are
 * claimed. The list popup keeps all loaded records sorted, filters them by the chosen tab and
 * gives the result to the adapter, whose slots pass their record on to the detail popup. None of
 * these classes stores whether a notice was read: IsRead looks that up in the user's data at every
 * redraw. Both popups redraw when the user's state changes, which is how a claim becomes visible
 * after its request was sent.
 */
#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/app/GlobalFunces.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UIBase.h"
#include "game/net/MessageCalls.h"
#include "game/ui/widgets/LoadingCover.h"
#include "game/ui/widgets/Refuse.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/StringExtension.h"

static std::string TitleOf(const InGameNoticeInfo& notice) {
    return LocalizeHelper::GetText(StringExtension::InOwnLanguage(notice.localeTitles, notice.title));
}

static std::string LinkOf(const InGameNoticeInfo& notice) {
    return StringExtension::InOwnLanguage(notice.localeLinkURL, notice.linkURL);
}

// Shows only year, month and day, so the hour at which a notice ends isn't visible to the player.
static std::string ExpiryOf(const InGameNoticeInfo& notice) {
    return LocalizeHelper::Format("~{0} 까지", TextPattern::Format("{0:yyyy-MM-dd}", notice.end_date));
}

static bool HasReward(const InGameNoticeInfo& notice) {
    // Only the first entry decides: if its type is none, the notice counts as having no reward,
    // whatever follows. The test for empty must come first, since front() needs an element.
    return !notice.rewardInfos.empty() && notice.rewardInfos.front()->main_type != int(eRewardMainType::none);
}

// The server has one list both for notices that were read and for those whose rewards were claimed.
static bool IsRead(const InGameNoticeInfo& notice) {
    return std::ranges::count(User().userMailInfo.rewarded_notice_uid, notice.uid) > 0;
}

// ---- One notice ----

// The full text of a notice, with its link and its rewards.
class InGameNoticeDetailPopup : public UIBase {
    COMPONENT(InGameNoticeDetailPopup, txt_title, txt_content, txt_expiry, messageScrollView, rewardScrollView,
              obj_received, btn_link, btn_reward, btn_received, btn_ok)
    ACTIONS(InGameNoticeDetailPopup, OnClickLink, OnClickIngameNoticeReward, OnClickOk)

public:
    void OnInit(Shared<InGameNoticeInfo> slotInfo);

    void OnClickLink() { GlobalFunces::OpenUrl(LinkOf(*info)); }
    // Leaves the popup open. The claim button gives way to the received one when RefreshReward
    // finds the uid among the rewarded notices.
    void OnClickIngameNoticeReward() { Network::SendInGameNoticeReward(info->uid); }
    // Marks a notice without rewards as read.
    void OnClickOk();

private:
    void OnShow() override;
    void RefreshReward();

    Ref<Text> txt_title, txt_content, txt_expiry;
    Ref<ScrollView> messageScrollView;
    Ref<RewardGrid> rewardScrollView;
    Ref<Object> obj_received, btn_link, btn_reward, btn_received, btn_ok;

    Shared<InGameNoticeInfo> info;
};

void InGameNoticeDetailPopup::OnShow() {
    UIBase::OnShow();
    // OnInit runs only after OpenUI has returned, so a change of state may arrive while info is
    // still null. RefreshReward checks for that.
    UserState::Changed.Add(shown, [this] { RefreshReward(); });
}

void InGameNoticeDetailPopup::OnInit(Shared<InGameNoticeInfo> slotInfo) {
    info = std::move(slotInfo);
    txt_title->text = TitleOf(*info);
    txt_content->text = LocalizeHelper::GetText(StringExtension::InOwnLanguage(info->localeContents, info->content));
    txt_expiry->text = ExpiryOf(*info);
    messageScrollView->ScrollTo({});
    btn_link->SetActive(!LinkOf(*info).empty());
    rewardScrollView->SetActive(HasReward(*info));
    if (HasReward(*info)) {
        rewardScrollView->SetItems(RewardsToShow(info->rewardInfos));
        rewardScrollView->ScrollToItem(0);
    }
    RefreshReward();
}

void InGameNoticeDetailPopup::RefreshReward() {
    if (!info) return;
    // Exactly one of the three buttons is visible: the claim button for an unread notice with
    // rewards, the received one once it is read, and OK for a notice without rewards. The received
    // mark depends on IsRead alone, so it also appears on a read notice that has no rewards.
    bool hasReward = HasReward(*info), isRead = IsRead(*info);
    obj_received->SetActive(isRead);
    btn_reward->SetActive(hasReward && !isRead);
    btn_received->SetActive(hasReward && isRead);
    btn_ok->SetActive(!hasReward);
}

void InGameNoticeDetailPopup::OnClickOk() {
    // The same request claims rewards, so it must not be sent from here for a notice that has
    // some. A notice already read isn't reported again.
    if (!IsRead(*info) && !HasReward(*info)) Network::SendInGameNoticeReward(info->uid);
    CloseUI();
}

// A notice in the list.
class InGameNoticeSlot : public Component {
    COMPONENT(InGameNoticeSlot, txt_title, txt_expiry, obj_news, obj_reward, obj_read, obj_pipmark)
    ACTIONS(InGameNoticeSlot, OnClickDetail)

public:
    void SetInfo(const Shared<InGameNoticeInfo>& info);

    void OnClickDetail() {
        auto* detail =
            AppManager::I().OpenUI<InGameNoticeDetailPopup>("01_Contents/UI/Notice/RES/Bundle/InGameNoticeDetailPopup");
        if (detail) detail->OnInit(m_slotInfo);
    }

private:
    Ref<Text> txt_title, txt_expiry;
    Ref<Object> obj_news, obj_reward, obj_read, obj_pipmark;
    Shared<InGameNoticeInfo> m_slotInfo;
};

LIST_ADAPTER(NoticeListAdapter, Shared<InGameNoticeInfo>, InGameNoticeSlot);

void InGameNoticeSlot::SetInfo(const Shared<InGameNoticeInfo>& info) {
    // Kept for OnClickDetail, which hands the same record to the detail popup.
    m_slotInfo = info;
    Host().name = fmt::format("notice_{}", info->uid);
    auto tag = LocalizeHelper::GetText(info->notice_type == eNoticeType::notice_event ? "[이벤트]" : "[공지]");
    txt_title->text = fmt::format("<color=green>{}</color> {}", tag, TitleOf(*info));
    txt_expiry->text = ExpiryOf(*info);
    // Two pairs of opposites: either the reward or the news icon, and either the read mark or the
    // badge.
    obj_reward->SetActive(HasReward(*info));
    obj_news->SetActive(!HasReward(*info));
    obj_read->SetActive(IsRead(*info));
    obj_pipmark->SetActive(!IsRead(*info));
}

// ---- The list ----

// Announcements by the operators in two tabs, the newest first. It loads them whenever it is shown and on each new day,
// and closes if that fails.
class InGameNoticePopup : public UIBase {
    COMPONENT(InGameNoticePopup, scrollView, obj_empty)
    ACTIONS(InGameNoticePopup, OnChangeCategory)

public:
    void OnChangeCategory(int index);

private:
    void OnShow() override;
    static Task<> Load(InGameNoticePopup* self);
    void RefreshList();

    Ref<NoticeListAdapter> scrollView;
    Ref<Object> obj_empty;

    // No value until the reply arrives.
    std::optional<Records<InGameNoticeInfo>> noticeInfos;
    eNoticeType category{};
};

void InGameNoticePopup::OnShow() {
    UIBase::OnShow();
    // Drops the list of an earlier showing. Until the reply arrives, RefreshList then shows
    // neither old notices nor the empty message.
    noticeInfos.reset();
    OnChangeCategory(0);
    UserState::Changed.Add(shown, [this] { RefreshList(); });
    // Unlike OnShow, this reload doesn't reset noticeInfos, so the present list stays until the
    // new one replaces it.
    GlobalEvent::MidnightRefreshCallback.Add(shown, [this] { shown.Run(Load(this)); });
    shown.Run(Load(this));
}

Task<> InGameNoticePopup::Load(InGameNoticePopup* self) {
    LoadingCover cover(LoadingUIChecker::ActiveLoadingGlobalUIEvent);
    auto call = co_await Network::SendInGameNoticeInfo();
    cover.Remove();
    if (!call) {
        // This call also runs in the background for the badges, so it shows no error itself.
        if (call.GetOutcome() == Network::Outcome::NoReply) Refuse("공지사항을 불러오지 못했습니다.");
        // Applies to a failed reload at midnight too, even if an older list is on display.
        co_return self->CloseUI();
    }
    self->noticeInfos = call->infos;
    // Sorts by descending uid, so 3, 9, 5 becomes 9, 5, 3. The newest come first as long as later
    // notices get higher uids.
    std::ranges::sort(*self->noticeInfos, std::greater(), &InGameNoticeInfo::uid);
    self->RefreshList();
}

void InGameNoticePopup::OnChangeCategory(int index) {
    // The tab index is used directly as the notice type, so the order of the tabs must match the
    // values of eNoticeType.
    category = eNoticeType(index);
    RefreshList();
    scrollView->ScrollToItem(0);
}

void InGameNoticePopup::RefreshList() {
    // Works on a copy, since the filter would otherwise remove the notices of the other tab from
    // noticeInfos.
    auto listed = noticeInfos.value_or(Records<InGameNoticeInfo>());
    std::erase_if(listed, [&](auto& notice) { return notice->notice_type != category; });
    obj_empty->SetActive(noticeInfos && listed.empty());
    scrollView->SetItems(std::move(listed));
}
