#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/app/TimeManager.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UIBase.h"
#include "game/net/MessageCalls.h"
#include "game/net/NetLinks.h"
#include "game/tables/ConstTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/widgets/AdButton.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/StringExtension.h"

[[maybe_unused]] static const bool joined = NetLinks::OpenMailbox.Answer(
    [] { AppManager::I().OpenUI("01_Contents/UI/Mail/RES/Bundle/MailPopup", false, UIRootLayer::Top); });

// ---- Texts of mails ----

static std::string TitleOf(const MailInfo& mail) {
    return LocalizeHelper::GetText(StringExtension::InOwnLanguage(mail.localeTitles, mail.title));
}

static std::string ContentsOf(const MailInfo& mail) {
    std::string text = StringExtension::InOwnLanguage(mail.localeContents, mail.contents);
    if (!mail.arguments) return LocalizeHelper::GetText(text);
    return LocalizeHelper::Fill(text, std::vector<PatternValue>(mail.arguments->begin(), mail.arguments->end()));
}

static std::string SenderOf(const MailInfo& mail) {
    return LocalizeHelper::GetText("보낸 사람") + ": " + mail.sender_name;
}

static std::string ExpiryOf(const MailInfo& mail) {
    DateTime end(std::chrono::seconds(mail.expire_date));
    bool isEndless = end >= DateTime(2050, 1, 1);
    return LocalizeHelper::GetText("만료 시간") + " : " +
           (isEndless ? LocalizeHelper::GetText("무제한") : LocalizeHelper::Format("{0:MM}월 {0:dd}일 {0:HH:mm}", end));
}

static bool HoldsRewards(const Shared<MailInfo>& mail) {
    return !mail->reward_flag && !mail->rewardInfos.empty();
}

// The server's time when it last listed the mails.
static int64_t listedAt = 0;

// The player's mails, without those that have expired since the server listed them.
static Records<MailInfo> LiveMails() {
    auto mails = UserDataManager::I().userMailInfos;
    int64_t now = TimeManager::I().GetUnixServerTime();
    std::erase_if(mails, [=](auto& mail) { return listedAt < mail->expire_date && mail->expire_date <= now; });
    return mails;
}

// ---- One mail ----

// The full text of a mail, with all its rewards. The buttons close the popup without waiting for the reply. It also closes
// when the mail is gone.
class MailDetailPopup : public UIBase {
    COMPONENT(MailDetailPopup, txt_title, sender_name, contents, messageScrollView, rewardScrollView, btn_open,
              btn_remove, rewarded)
    ACTIONS(MailDetailPopup, SendOpenMail, SendRemoveMail)

public:
    void SetMailInfo(const Shared<MailInfo>& mail);

    void SendOpenMail() {
        Network::SendOpenMail(mUniqueID, false);
        CloseUI();
    }
    void SendRemoveMail() {
        Network::SendRemoveMail(mUniqueID, false);
        CloseUI();
    }

private:
    void OnShow() override;
    void ShowClaim(const Shared<MailInfo>& mail);

    Ref<Text> txt_title, sender_name, contents;
    Ref<ScrollView> messageScrollView;
    Ref<RewardGrid> rewardScrollView;
    Ref<Object> btn_open, btn_remove, rewarded;
    int64_t mUniqueID = 0;
};

void MailDetailPopup::OnShow() {
    UIBase::OnShow();
    UserState::Changed.Add(shown, [this] {
        auto mail = Find(LiveMails(), [this](auto& live) { return live->uniqueID == mUniqueID; });
        mail ? ShowClaim(mail) : CloseUI();
    });
}

void MailDetailPopup::SetMailInfo(const Shared<MailInfo>& mail) {
    mUniqueID = mail->uniqueID;
    txt_title->text = TitleOf(*mail);
    sender_name->text = SenderOf(*mail);
    contents->text = ContentsOf(*mail);
    messageScrollView->ScrollTo({});
    rewardScrollView->SetActive(!mail->rewardInfos.empty());
    rewardScrollView->SetItems(RewardsToShow(mail->rewardInfos));
    rewardScrollView->ScrollToItem(0);
    ShowClaim(mail);
}

void MailDetailPopup::ShowClaim(const Shared<MailInfo>& mail) {
    rewarded->SetActive(mail->reward_flag);
    btn_open->SetActive(HoldsRewards(mail));
    // A mail can't be deleted while it contains rewards.
    btn_remove->SetActive(!HoldsRewards(mail));
}

// A mail in the list, with the first of its rewards.
class MailSlot : public Component {
    COMPONENT(MailSlot, txt_title, sender_name, expire_date, obj_rewarded, rewardSlot, obj_letter, txt_more, btn_reward)
    ACTIONS(MailSlot, ShowMailDetailInfo, OnClickReward)

public:
    void SetInfo(const Shared<MailInfo>& info);

    void ShowMailDetailInfo() {
        // The mailbox itself may be on this layer.
        auto* detail = AppManager::I().OpenUI<MailDetailPopup>("01_Contents/UI/Mail/RES/Bundle/MailDetailPopup", false,
                                                               UIRootLayer::Top);
        if (detail) detail->SetMailInfo(mail);
    }
    void OnClickReward() { Network::SendOpenMail(mail->uniqueID, false); }

private:
    Ref<Text> txt_title, sender_name, expire_date, txt_more;
    Ref<Object> obj_rewarded, obj_letter, btn_reward;
    Ref<RewardSlot> rewardSlot;
    Shared<MailInfo> mail;
};

LIST_ADAPTER(MailListAdapter, Shared<MailInfo>, MailSlot);

void MailSlot::SetInfo(const Shared<MailInfo>& info) {
    mail = info;
    Host().name = fmt::format("mail_{}", mail->uniqueID);
    txt_title->text = TitleOf(*mail);
    sender_name->text = SenderOf(*mail);
    expire_date->text = ExpiryOf(*mail);
    obj_rewarded->SetActive(mail->reward_flag);
    btn_reward->SetActive(HoldsRewards(mail));

    size_t rewards = mail->rewardInfos.size();
    obj_letter->SetActive(rewards == 0);
    rewardSlot->SetActive(rewards > 0);
    txt_more->text = rewards > 1 ? fmt::format("+{}", rewards - 1) : "";
    if (rewards == 0) return;
    auto first = OwnedItem::Of(*mail->rewardInfos.front());
    ItemLook look = first.Look();
    look.isOwned = !mail->reward_flag;
    rewardSlot->SetInfo(first, look);
}

// ---- The mailbox ----

// The mailbox, with unclaimed mails first. Above the list, an advertisement pays diamonds. The mails are loaded
// whenever the popup is shown.
class MailPopup : public UIBase {
    COMPONENT(MailPopup, scrollView, obj_empty, txt_empty, obj_ads, adsRewardSlot, btn_ads, btn_open_all,
              btn_remove_all)
    ACTIONS(MailPopup, SendOpenAllMail, SendRemoveAllMail)

public:
    void SendOpenAllMail() { Network::SendOpenMail(0, true); }
    void SendRemoveAllMail() { Network::SendRemoveMail(0, true); }

private:
    void OnShow() override;
    void Load();
    void Refresh();

    Ref<MailListAdapter> scrollView;
    Ref<Object> obj_empty, obj_ads;
    Ref<Text> txt_empty;
    Ref<RewardSlot> adsRewardSlot;
    Ref<AdButton> btn_ads;
    Ref<Button> btn_open_all, btn_remove_all;

    // The mails as last listed. The list only scrolls back to the top if they have changed, since the popup is redrawn
    // at every change of the player's state, and the running battle causes many.
    std::vector<int64_t> mListed;
    std::optional<Network::SentCall> mLoading;
};

void MailPopup::OnShow() {
    UIBase::OnShow();
    mListed.clear();
    UserState::Changed.Add(shown, [this] { Refresh(); });
    // A new day brings new mails.
    GlobalEvent::MidnightRefreshCallback.Add(shown, [this] { Load(); });
    Load();
}

void MailPopup::Load() {
    mLoading = Network::SendGetMailInfo();
    mLoading->Then([] { listedAt = TimeManager::I().GetUnixServerTime(); });
    Refresh();
    mLoading->Else({shown, [this] { Refresh(); }});
}

void MailPopup::Refresh() {
    auto mails = LiveMails();
    std::ranges::stable_sort(mails, {}, [](auto& mail) { return std::pair(mail->reward_flag, mail->uniqueID); });
    std::vector<int64_t> listed;
    for (auto& mail : mails) listed.push_back(mail->uniqueID);
    scrollView->SetItems(mails);
    if (std::exchange(mListed, listed) != listed) scrollView->ScrollToItem(0);

    // Until the reply arrives, it isn't known whether there are any.
    obj_empty->SetActive(mails.empty() && mLoading->IsOver());
    txt_empty->text = *mLoading ? "우편함이 비어 있습니다." : "우편함을 불러오지 못했습니다.";
    btn_open_all->SetInteractable(std::ranges::any_of(mails, [](auto& mail) { return !mail->reward_flag; }));
    btn_remove_all->SetInteractable(!std::ranges::all_of(mails, HoldsRewards));

    obj_ads->SetActive(btn_ads->SetOffer(eAdRewardType::mail_reward));
    adsRewardSlot->SetInfo(
        Reward{eRewardMainType::resource, int(eSubTypeResource::diamond), tc_const::Value("daily_mail_reward")});
}
