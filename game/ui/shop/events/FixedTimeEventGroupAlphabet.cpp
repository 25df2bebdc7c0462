/*
 * Builds the page of the letter event from the event tables and the player's resources.
 * RefreshGroup hands the words of the event to one list and the owned letters to another, whose
 * slots draw themselves and send the claim or the exchange when tapped. The slots don't change any
 * amounts themselves: new counts appear when the base class calls RefreshGroup again after a
 * change of state.
 */
#include "game/net/EventCalls.h"
#include "game/tables/EventTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/shop/QuantityPopup.h"
#include "game/ui/shop/events/FixedTimeEventGroup.h"
#include "game/ui/widgets/Refuse.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/ResourceInfoExtension.h"

using AlphabetWord = Shared<const tc_alphabet_event_reward>;
using ResourceInfoExtension::GetAmount;

// Letters are numbered from 1 for A.
static eSubTypeResource Letter(int number) {
    // Relies on the letters following the coin in the enum without gaps, in alphabetical order.
    // Letter(3) is C, while Letter(0) would be the coin itself.
    return eSubTypeResource(int(eSubTypeResource::fixed_time_event_alphabet_coin) + number);
}

// One or two words, and the reward for collecting their letters. The server decides whether it can be claimed.
class AlphabetEventSlot : public Component {
    COMPONENT(AlphabetEventSlot, alphabetLine1, alphabetLine2, rewards, txt_count, btn_reward)
    ACTIONS(AlphabetEventSlot, OnClickReward)

public:
    void SetInfo(const AlphabetWord& row);
    void OnClickReward() { Network::SendAlphabetReward(tc->TID); }

private:
    void ShowWord(Repeater& line, std::vector<int> word);

    Ref<Repeater> alphabetLine1, alphabetLine2;
    Ref<RewardRow> rewards;
    Ref<Text> txt_count;
    Ref<Button> btn_reward;
    // Set by SetInfo, which must run before ShowWord or OnClickReward reads the row.
    AlphabetWord tc;
};

LIST_ADAPTER(AlphabetEventListAdapter, AlphabetWord, AlphabetEventSlot);

void AlphabetEventSlot::SetInfo(const AlphabetWord& row) {
    tc = row;
    Host().name = fmt::format("word_{}", tc->TID);
    ShowWord(*alphabetLine1, tc->WORDS_1);
    ShowWord(*alphabetLine2, tc->WORDS_2);
    rewards->SetItems(tc->Rewards());

    auto& claims = User().userFixedTimeEventInfo.alphabetInfo;
    // Without a positive BUY_TYPE there is no limit to count towards, so the text is hidden.
    txt_count->SetActive(tc->BUY_TYPE > 0);
    txt_count->text = fmt::format("{}/{}", tc->Claimed(claims), tc->BUY_TYPE);
    // Having each letter once isn't enough: if a letter is needed twice and the player owns one,
    // the row isn't complete.
    bool isSpelled =
        std::ranges::all_of(tc->Letters(), [](auto& need) { return GetAmount(need.first) >= need.second; });
    btn_reward->selected = isSpelled && !tc->IsUsedUp(claims);
    btn_reward->SetText(tc->IsUsedUp(claims) ? "수령 완료" : "받기");
}

// A letter is grey until the player has enough of it for both words.
void AlphabetEventSlot::ShowWord(Repeater& line, std::vector<int> word) {
    // Entries of zero or below stand for no letter. A row with a single word thus ends up with an
    // empty second list, and its line is hidden.
    std::erase_if(word, [](int number) { return number <= 0; });
    line.SetActive(!word.empty());
    // These are the needs of the whole row, not of this line. A letter that occurs once in each
    // word shows "1/2" and stays grey in both lines while the player owns one.
    auto needed = tc->Letters();
    line.Show<RewardSlot>(word, [&](RewardSlot& slot, int number) {
        OwnedItem letter{{eRewardMainType::resource, int(Letter(number)), GetAmount(Letter(number))}};
        ItemLook look = letter.Look();
        look.isOwned = letter.reward.amount >= needed[Letter(number)];
        look.countText = TextPattern::Format("{0}/{1}", letter.reward.amount, needed[Letter(number)]);
        slot.SetInfo(letter, look);
    });
}

// A letter that the player owns. A tap asks how many copies to exchange for coins.
class AlphabetSlot : public Component {
    COMPONENT(AlphabetSlot, slot, txt_count)
    ACTIONS(AlphabetSlot, OnClick)

public:
    void SetInfo(eSubTypeResource letter) {
        resType = letter;
        Host().name = fmt::format("letter_{}", int(letter));
        slot->SetInfo(Reward{eRewardMainType::resource, int(letter)});
        txt_count->text = TextPattern::Format("{0}", GetAmount(letter));
    }
    void OnClick();

private:
    Ref<RewardSlot> slot;
    Ref<Text> txt_count;
    eSubTypeResource resType{};
};

LIST_ADAPTER(AlphabetGridAdapter, eSubTypeResource, AlphabetSlot);

void AlphabetSlot::OnClick() {
    if (!FindFixedTimeEvent(eFixedTimeEventType::alphabet)) return Refuse("종료된 이벤트 입니다.");
    // The popup works with an int count, so a larger amount is capped: 3,000,000,000 becomes
    // 2,147,483,647. The letter is captured by value, here and in confirm, so the popup keeps
    // asking about the tapped letter even if this slot is given another one meanwhile.
    auto owned = [letter = resType] { return std::min<BigInteger>(GetAmount(letter), INT_MAX).ToInt64(); };
    QuantityPopup::Ask({.title = "알파벳 분해",
                        .item = {eRewardMainType::resource, int(resType), 1},
                        .most = owned,
                        .buttonText = "분해",
                        .confirm = [letter = resType](int count) { Network::SendDecomposeAlphabet(letter, count); }});
}

// The letter event: words to complete, spare letters to exchange for coins, and a shop that takes these coins.
class FixedTimeEventGroupAlphabet : public FixedTimeEventGroup {
    COMPONENT(FixedTimeEventGroupAlphabet, scrollView, letters, obj_no_letters)

private:
    void RefreshGroup(const FixedTimeEventInfo& event) override;

    Ref<AlphabetEventListAdapter> scrollView;
    Ref<AlphabetGridAdapter> letters;
    Ref<Object> obj_no_letters;
};

void FixedTimeEventGroupAlphabet::RefreshGroup(const FixedTimeEventInfo& event) {
    ShowCurrencies({event.GetResourceTypeByEventType()});
    std::vector<AlphabetWord> words;
    for (auto& row : TableMgr::GetAllList<tc_alphabet_event_reward>()) {
        // The table holds the words of several events, and shop_category picks those of this one.
        if (row->CATEGORY == event.shop_category) words.push_back(row);
    }
    scrollView->SetItems(std::move(words));

    std::vector<eSubTypeResource> owned;
    // Starts at 1 to leave out the coin, and needs fixed_time_event_alphabet_z to be the last
    // letter of the unbroken range.
    for (int number = 1; Letter(number) <= eSubTypeResource::fixed_time_event_alphabet_z; ++number) {
        if (GetAmount(Letter(number)) > 0) owned.push_back(Letter(number));
    }
    // Has to come before SetItems, which takes over the contents of the list.
    obj_no_letters->SetActive(owned.empty());
    letters->SetItems(std::move(owned));
}
