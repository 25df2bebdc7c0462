#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/tables/TableMgr.h"
#include "game/core/ui/UIManager.h"
#include "game/net/NetLinks.h"
#include "game/tables/AdTables.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "tests/support/ScreenFixture.h"

namespace {

using namespace testing;
using enum eRewardMainType;
constexpr auto gold = eSubTypeResource::gold, diamond = eSubTypeResource::diamond;

template <class Record>
Shared<Record> New(Record record) {
    return std::make_shared<Record>(std::move(record));
}

class RewardWidgets : public ScreenFixture {
protected:
    static UserInfoClient& User() { return *UserDataManager::I().userInfo; }
    static UIBase* Top() { return AppManager::I().mUIManager()->GetLastOpenedUI(); }
    static std::vector<std::string> TextsOf(const Object& screen) {
        std::vector<std::string> texts;
        for (Text* text : screen.GetAllBelow<Text>()) {
            if (!text->text.empty()) texts.push_back(text->text);
        }
        return texts;
    }
    static Shared<RewardResult> Haul() {
        auto result = std::make_shared<RewardResult>();
        result->addStackReward.resourceInfos = {New(ResourceInfo{gold, 1'234'567}), New(ResourceInfo{diamond, 50})};
        result->addStackReward.equipmentInfos = {New(EquipmentInfo{1001, 0, 3}), New(EquipmentInfo{1013, 0, 1}),
                                                 New(EquipmentInfo{1002, 0, 2})};
        result->sendMailRewardInfos = {New(RewardInfo{int(resource), int(gold), 7}),
                                       New(RewardInfo{int(player_icon), 1003, 1})};
        return result;
    }
};

TEST_F(RewardWidgets, ResultsAreOrderedByKindThenByWorthWithMailLast) {
    Start();
    std::vector<int> ids;
    for (auto& reward : RewardsToShow(*Haul())) ids.push_back(reward.id);
    EXPECT_THAT(ids, ElementsAre(int(diamond), int(gold), 1013, 1002, 1001, int(gold), 1003));

    NetLinks::ShowRewardResult(nullptr);
    EXPECT_EQ(Top(), nullptr);
    NetLinks::ShowRewardResult(Haul());
    Wait(0.4);
    ASSERT_TRUE(Top());
    EXPECT_THAT(TextsOf(Top()->Host()), IsSupersetOf({"50", "1.23a", "3", "7"}));
    Photograph("reward-result");
    EXPECT_THAT(Complaints(), IsEmpty());
}

TEST_F(RewardWidgets, AResultWithAnAdvertisementLeftIgnoresTheBackKey) {
    Start(1280, 720, eLocale::English);
    constexpr auto purpose = eAdRewardType::expedition_reward;
    int daily = TableMgr::Get<tc_ad_reward>(purpose)->DAILY_COUNT;
    auto many = Haul();
    for (int i = 0; i < 40; ++i) many->addStackReward.equipmentInfos.push_back(New(EquipmentInfo{1001 + i % 14, 0, 1}));
    HeldOrNew<AdInfo>(User(), purpose)->count = daily - 1;
    NetLinks::ShowRewardResultPopup(many, purpose, 0);
    Wait(0.4);
    AppManager::I().CloseUILast();
    ASSERT_TRUE(Top());
    EXPECT_THAT(TextsOf(Top()->Host()), Contains(fmt::format("{} / {}", daily - 1, daily)));
    EXPECT_THAT(Misfits(Top()->Host()), IsEmpty());
    Photograph("reward-result-ad");

    HeldOrNew<AdInfo>(User(), purpose)->count = daily;
    NetLinks::ShowRewardResultPopup(Haul(), purpose, 0);
    AppManager::I().CloseUILast();
    EXPECT_EQ(Top(), nullptr);
}

TEST_F(RewardWidgets, ACurrencyShowsAPreviewUntilThePlayersStateChanges) {
    Start();
    Own(gold, 5000);
    Object& bar = Show(R"(<ResourceSlotInfos subTypeResources="gold;none;diamond"/>)");
    EXPECT_THAT(TextsOf(bar), ElementsAre("5,000", "0"));
    GlobalEvent::SetResourceText(gold, 1200);
    EXPECT_THAT(TextsOf(bar), ElementsAre("1,200", "0"));
    UserState::MarkChanged();  // as by a refusal, which leaves the amount as it was
    Steps(1);
    EXPECT_THAT(TextsOf(bar), ElementsAre("5,000", "0"));
    Own(gold, 4000);
    EXPECT_THAT(TextsOf(bar), ElementsAre("4,000", "0"));
}

TEST_F(RewardWidgets, AnIconShowsWhatThePlayerMadeOfAThing) {
    Start();
    Object& icon = Show(R"(<RewardSlot _defaultRewardSetting="1;2;500"/>)");
    EXPECT_THAT(TextsOf(icon), ElementsAre("500"));
    const std::pair<OwnedItem, std::vector<std::string>> cases[] = {
        {OwnedItem::Of(EquipmentInfo{1001, 12, 4}), {"+12", "4"}},
        {OwnedItem::Of(EquipmentInfo{1001, 0, 0}), {}},
        {OwnedItem::Of(RuzazEquipmentInfo{1001, 3, 9}), {}},
        {OwnedItem::Of(RewardInfo{int(resource), int(gold), -5}), {}},
    };
    for (auto& [item, texts] : cases) {
        icon.Get<RewardSlot>()->SetInfo(item);
        EXPECT_EQ(TextsOf(icon), texts);
    }
    Show(R"(<RewardRow/>)").Get<RewardRow>()->SetItems(*Haul());
    EXPECT_THAT(Complaints(), IsEmpty());
}

}  // namespace
