// The small parts that many screens are made of.
#include "engine/ui/Canvas.h"
#include "engine/ui/Input.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/ui/DPadManager.h"
#include "game/core/ui/DisableWaitTime.h"
#include "game/core/ui/LocaleObjects.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/SafeArea.h"
#include "game/core/ui/SpriteAnimation.h"
#include "game/core/ui/UICommonMethod.h"
#include "game/core/ui/UIEffectManager.h"
#include "game/core/ui/UIHyperLink.h"
#include "game/core/ui/UILinks.h"
#include "game/core/ui/UtilHelper.h"
#include "game/core/ui/VersionLabel.h"
#include "game/tables/ConstTables.h"
#include "game/tables/ContentTables.h"
#include "game/ui/widgets/ContentsLock.h"
#include "game/ui/widgets/NeedResourceSlot.h"
#include "game/ui/widgets/UseItemPopup.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "tests/core/UiFixture.h"

namespace {

constexpr auto ticket = eSubTypeResource::ticket_content_type1;

// Starts the interface with the shared widget templates, and offers a signed-in player and a look
// at what a widget writes. The templates are added before Start, as in UiFixture.
struct WidgetTest : UiFixture {
    WidgetTest() {
        for (const char* name :
             {"UseItemPopup.xml", "ItemGauge.xml", "HaveResourceSlot.xml", "NeedResourceSlot.xml", "DPad.xml"})
            AddContent("01_Contents/Global/Common/RES/Bundle/", name, "");
        builtin["Lock.xml"] = R"(
            <Object>
              <Object id="Open"/>
              <ContentsLock name="Lock" type="201" obj_disable_on_acive="Open"><Text id="txt_message"/></ContentsLock>
            </Object>)";
        Start();
    }
    // A widget on the middle layer.
    template <class T>
    T& Place(const std::string& name) {
        // The clone hangs below the canvas that Start loaded, so this works only after it. The
        // step lets the widget go through a frame before a test looks at it.
        auto original = Assets::I().Builtin().Load<Object>(name);
        T* widget = original->Clone(World::I().Find<UIManager>()->Host().Find("mMiddleCanvasTF")).Get<T>();
        Steps(1);
        return *widget;
    }
    // Signs a player in who owns so many tickets.
    Shared<ResourceInfoClient> SignIn(int tickets) {
        // Each call replaces the player. The returned entry is shared with that player, so a test
        // can change the amount later and see whether the widget follows.
        auto user = std::make_shared<UserInfoClient>();
        auto entry = std::make_shared<ResourceInfoClient>();
        entry->sub_type = ticket;
        entry->SetValue(tickets);
        user->resourceInfos.push_back(entry);
        UserDataManager::I().SetUserInfo(user);
        return entry;
    }
    static std::string TextOf(Component& widget, const char* name) {
        for (auto* text : widget.Host().GetAllBelow<Text>()) {
            if (text->Host().name == name) return text->text;
        }
        // A missing text gives a word that no test expects, so a wrong name shows up as a failed
        // comparison and not as a crash.
        return "none";
    }
};

TEST_F(WidgetTest, AFilmOfPicturesEndsAfterItsTimeOrItsLastFrame) {
    auto& object = Object::New("Film", World::I().Find<UIManager>()->Host().Find("mMiddleCanvasTF"));
    // Inactive while it is put together, so that playing begins with all frames in place.
    object.SetActive(false);
    auto& film = object.Add<SpriteAnimation>();
    film._image = &object.Add<Image>();
    for (int i = 0; i < 3; ++i) film._frames.push_back(std::make_shared<Sprite>());
    film._autoPlay = true;
    // Which frame shows after each tenth of a second.
    auto watch = [&] {
        // Switching off and on starts the film from its first frame, which lets the same object be
        // watched twice.
        object.SetActive(false);
        object.SetActive(true);
        std::string seen;
        for (int tenth = 1; tenth <= 14; ++tenth) {
            // A little more than a tenth, so that rounding never leaves a step just short of a
            // change.
            mEngine->Step(0.1001);
            seen += char('0' + std::find(film._frames.begin(), film._frames.end(), film._image->sprite) -
                         film._frames.begin());
        }
        return seen;
    };
    // One digit for each step. Without _stopEndFrame the film starts over after frame 2 and rests
    // on the frame that is up when its time ends, here 1. With it, the film stays on frame 2 the
    // first time it gets there.
    EXPECT_EQ(watch(), "00011220011111");
    film._stopEndFrame = true;
    EXPECT_EQ(watch(), "00011222222222");
}

}  // namespace

TEST_F(WidgetTest, AGaugeChoosesHowMany) {
    auto& gauge = Place<ItemGauge>("ItemGauge");
    struct Case {
        int64_t max, min, current;
        bool defaultMax;
        const char* prefix;
        int value;
        const char* text;
    };
    // A maximum of 0 is raised to 1, and so is the value. With defaultMax the gauge starts full,
    // unless a current value is given: 3 of 5 stays 3. Large amounts are shortened on both sides
    // of the stroke.
    for (auto& [max, min, current, defaultMax, prefix, value, text] :
         {Case{0, 0, 0, false, "", 1, "1 / 1"},
          {500, 10, 0, true, "P", 500, "P : 500 / 500"},
          {5, 0, 3, true, "", 3, "3 / 5"},
          {20'000'001, 0, 0, true, "", 20'000'001, "20.00a / 20.00a"}}) {
        int heard = 0;
        gauge.SetItemGauge(max, min, current, defaultMax, prefix, [&] { ++heard; });
        EXPECT_EQ(gauge.GetCurrentValue(), value);
        EXPECT_EQ(TextOf(gauge, "txt_use_cnt"), text);
        // Setting the gauge reports its value at once, and exactly once.
        EXPECT_EQ(heard, 1);
    }
    gauge.SetItemGauge(3, 0, 0, false, "", {});
    // One tap more than could be needed, even from 0, so the last one must stop at the maximum.
    // The empty callback has to be accepted as well.
    for (int i = 0; i < 4; ++i) EXPECT_TRUE(Tap("btn_plus"));
    EXPECT_EQ(gauge.GetCurrentValue(), 3);
    EXPECT_TRUE(Tap("btn_minus"));
    EXPECT_EQ(TextOf(gauge, "txt_use_cnt"), "2 / 3");
}

TEST_F(WidgetTest, AmountsFollowThePlayerWhoIsSignedIn) {
    // Placed before anyone has signed in, so the slot has to take up the player who comes later.
    auto& have = Place<HaveResourceSlot>("HaveResourceSlot");
    have.ChangeSubType(ticket);
    auto amount = SignIn(0);
    EXPECT_EQ(TextOf(have, "txt_value"), "0");
    amount->SetValue(1'000'000);
    EXPECT_EQ(TextOf(have, "txt_value"), "1.00a");
    SignIn(7);
    // This entry belongs to the player before. The slot must have let go of it, or it would show
    // 8.
    amount->SetValue(8);
    EXPECT_EQ(TextOf(have, "txt_value"), "7");

    auto& need = Place<NeedResourceSlot>("NeedResourceSlot");
    amount = SignIn(999);
    need.ChangeSubType(ticket);
    need.SetNeedResourceSlot(999, 1000);
    // Red is told by its weak green part. At 999 of 1000 the amount is red; exactly 1000 is
    // enough.
    auto isRed = [&] { return need.Host().Find("txt_have_point")->Get<Text>()->color.g < 0.5f; };
    EXPECT_TRUE(isRed());
    amount->SetValue(1000);
    EXPECT_FALSE(isRed());
    EXPECT_EQ(TextOf(need, "txt_have_point"), "1,000");
}

TEST_F(WidgetTest, ASweepNeedsAVisitBeforeAndHasALimit) {
    TableMgr::Put<tc_content>({{eContentType::RazizBankStage, "", "", ticket}});
    // More tickets than one sweep may use, so the maximum of 100 comes from the limit and not from
    // what the player owns.
    SignIn(250);
    auto* popup = UiFixture::Open<UseItemPopup>("UseItemPopup");
    popup->SetInfo(eContentType::RazizBankStage);
    auto* gauge = popup->Host().GetBelow<ItemGauge>();
    EXPECT_EQ(gauge->GetMaxValue(), 100);
    EXPECT_EQ(gauge->GetCurrentValue(), 1);
    EXPECT_TRUE(Tap("btn_minus"));
    EXPECT_EQ(gauge->GetCurrentValue(), 1) << "no sweep of nothing";

    Scope server;
    int sent = 0;
    UILinks::SendSweepContent.Add(server, [&](eContentType, int count, bool, bool) { sent = count; });
    // The player has no entry for this stage yet: the popup closes, but nothing is sent.
    EXPECT_TRUE(Tap("btn_ok"));
    EXPECT_FALSE(popup->IsActive());
    EXPECT_EQ(sent, 0);

    auto been = std::make_shared<ContentInfo>();
    been->type = eContentType::RazizBankStage;
    UserDataManager::I().userInfo->contentInfos.push_back(been);
    // Opened again without SetInfo, so the popup has to remember its stage. The count is back at
    // 1, and one tap on plus makes the 2 that is sent.
    UiFixture::Open("UseItemPopup");
    EXPECT_TRUE(Tap("btn_plus"));
    EXPECT_TRUE(Tap("btn_ok"));
    EXPECT_EQ(sent, 2);
}

TEST_F(WidgetTest, ThePadSteersOnceForEachTimeItIsAskedFor) {
    Place<DPadManager>("DPad");
    Scope hero;
    std::vector<Vec2> moves;
    int ends = 0;
    GlobalEvent::MovePlayer.Add(hero, [&](Vec2 offset, bool isEnd) { isEnd ? void(++ends) : moves.push_back(offset); });
    // Frames pass between press, move and release because the pad is read frame by frame; without
    // them a whole drag could go by unseen.
    auto drag = [&](Vec2 by) {
        Input::I().Press(0, {400, 300});
        Steps(2);
        Input::I().Move(0, Vec2{400, 300} + by);
        Steps(2);
        Input::I().Release(0, Vec2{400, 300} + by);
        Steps(2);
    };
    drag({5, 0});
    EXPECT_TRUE(moves.empty()) << "nobody asked for it yet";
    GlobalEvent::ActiveDPad(true);
    GlobalEvent::PauseDPad(true);
    // While paused a drag moves nothing, and it doesn't use up the request either: after the pause
    // the next drag works without another ActiveDPad.
    drag({5, 0});
    EXPECT_TRUE(moves.empty());
    GlobalEvent::PauseDPad(false);
    drag({5, 0});
    EXPECT_EQ(moves.back(), (Vec2{5, 0}));
    EXPECT_EQ(ends, 1);
    moves.clear();
    drag({5, 0});
    EXPECT_TRUE(moves.empty()) << "it was asked for once";
    GlobalEvent::ActiveDPad(true);
    // The offset is cut to the radius of the ring, so 300 to the right arrives as 100.
    drag({300, 0});
    EXPECT_EQ(moves.back(), (Vec2{100, 0})) << "no further than the ring";

    GlobalEvent::ActiveDPad(true);
    Input::I().Press(0, {400, 300});
    Steps(1);
    // A second finger comes down elsewhere and moves 50 to the right. If the pad listened to it,
    // the offsets would not be 0, 20. The list is emptied before the two frames, so it holds one
    // move for each.
    Input::I().Press(1, {900, 100});
    Input::I().Move(0, {400, 320});
    Input::I().Move(1, {950, 100});
    moves.clear();
    Steps(2);
    EXPECT_EQ(moves, std::vector<Vec2>({{0, 20}, {0, 20}})) << "it follows the finger that began, also while it rests";
    Input::I().Release(0, {400, 320});
    Steps(1);
    EXPECT_EQ(ends, 3) << "and ends with it";
}

TEST_F(WidgetTest, EffectsArePlayedByName) {
    // Without a manager in the scene the call gives null, and screens that want an effect go on
    // without it.
    EXPECT_EQ(UIEffectManager::RentEffectPoolEvent("Spark", nullptr, 1), nullptr);
    Object::New("Effects").Add<UIEffectManager>();
    UIEffectManager::RegistEffectPoolEvent(*Object::NewTemplate("Spark"));
    Ref<Object> screen = &Object::New("Screen");
    for (int i = 0; i < 12; ++i) {
        Object* spark = UIEffectManager::RentEffectPoolEvent("Spark", screen.Get(), 2);
        ASSERT_TRUE(spark && spark->IsActive());
        EXPECT_EQ(spark->Scale().x, 2);
    }
    // Twelve were asked for but ten exist, so the last two calls handed out effects that were
    // already in use.
    EXPECT_EQ(screen->Children().size(), 10u);
    // The effects go down with the screen they hang on. The pool must notice that and make a new
    // one instead of handing out a dead object.
    screen->Destroy();
    Steps(1);
    EXPECT_TRUE(UIEffectManager::RentEffectPoolEvent("Spark", &Object::New("Other"), 1));
}

TEST_F(WidgetTest, HidesAfterItsTimeHoweverOftenItWasShown) {
    auto& note = Object::New("Note");
    // Switched off first, so that waitSecond is set before the time starts to run.
    note.SetActive(false);
    note.Add<DisableWaitTime>().waitSecond = 1;
    note.SetActive(true);
    Wait(0.6);
    note.SetActive(false);
    note.SetActive(true);
    EXPECT_TRUE(note.IsActive());
    // Together 1.1 seconds since it was first shown, but only 0.5 since the second time. It is
    // hidden all the same, so showing it again doesn't start the wait anew.
    Wait(0.5);
    EXPECT_FALSE(note.IsActive());
}

TEST_F(WidgetTest, ShowsTheObjectOfTheLanguageOrOfTheDefaultOne) {
    // No object is listed for this language, so the English one is chosen.
    LocalizeHelper::SetLocale(eLocale::ChineseSimplified);
    Object &korean = Object::New("Korean"), &english = Object::New("English");
    auto original = Object::NewTemplate("Logo");
    original->Add<LocaleSceneObject>().mTargetObjs = {{eLocale::Korean, &korean}, {eLocale::English, &english}};
    // The choice is made when a clone comes to life, not by the template. Both clones switch the
    // same two objects, so the second must also bring back what the first has hidden.
    original->Clone();
    EXPECT_FALSE(korean.IsActive());
    EXPECT_TRUE(english.IsActive());
    LocalizeHelper::SetLocale(eLocale::Korean);
    original->Clone();
    EXPECT_TRUE(korean.IsActive());
    EXPECT_FALSE(english.IsActive());
}

TEST_F(WidgetTest, AContentStaysLockedUntilItHasOpened) {
    bool isLocked = true;
    Scope contents;
    // Both answers are registered before the lock is cloned, because it asks for them as soon as
    // it appears. The number is the type in Lock.xml.
    UILinks::IsContentsLocked.Add(contents, [&](eLimitContentsType type) { return isLocked && int(type) == 201; });
    UILinks::ShowContentsLockMsg.Add(contents, [](eLimitContentsType) { return "stage 3"; });
    auto original = Assets::I().Builtin().Load<Object>("Lock");
    ASSERT_TRUE(original);
    Object& way = original->Clone(World::I().Find<UIManager>()->Host().Find("mMiddleCanvasTF"));
    Object *lock = way.Find("Lock"), *open = way.Find("Open");
    EXPECT_TRUE(lock->IsActive());
    EXPECT_FALSE(open->IsActive());
    EXPECT_EQ(lock->GetBelow<Text>()->text, "stage 3");

    // A change in the player's state makes the lock ask again. While the answer is the same
    // nothing moves; once it differs, lock and open object change places.
    UserState::Changed();
    EXPECT_TRUE(lock->IsActive());
    isLocked = false;
    UserState::Changed();
    EXPECT_FALSE(lock->IsActive());
    EXPECT_TRUE(open->IsActive());
}

TEST_F(WidgetTest, KeepsClearOfNotches) {
    Object& element = Object::New("Bar", World::I().Find<UIManager>()->Host().Find("mMiddleCanvasTF"));
    auto& area = element.Add<SafeArea>();
    auto& rect = *element.Get<RectTransform>();
    auto* canvas = element.GetAbove<Canvas>();
    float unit = canvas->PixelsPerUnit();
    Vec2 screen = canvas->Size() * unit;
    // In pixels, this leaves 30 free on the left, 40 and 80 at the two ends of the height, and
    // nothing on the right. Margins are in canvas units, hence the division. With ApplyPortrait
    // only the height is narrowed, without it only the width.
    Rect safe{30, 40, screen.x - 30, screen.y - 40 - 80};
    area.KeepWithin(safe);
    EXPECT_EQ(rect.margin, Edges(0, 40 / unit, 0, 80 / unit));
    area.ApplyPortrait = false;
    area.KeepWithin(safe);
    EXPECT_EQ(rect.margin, Edges(30 / unit, 0, 0, 0));
}

TEST_F(WidgetTest, TellsMoreOfTheVersionToPlayersThanToTesters) {
    auto& label = Object::New("Version").Add<VersionLabel>();
    // The label writes its text when it is switched on, so it has to be toggled after each change
    // of the deployment.
    auto shown = [&] {
        label.SetActive(false);
        label.SetActive(true);
        return label.Host().Get<Text>()->text;
    };
    EXPECT_EQ(shown(), "v1.0.0(45)_B_Shipping");
    AppVersion::CurDeploy = AppDeploy::QA;
    EXPECT_EQ(shown(), "v1.0.0(45)_QA");
    // The value is shared by the whole program, so it is put back for the tests that run later.
    AppVersion::CurDeploy = AppDeploy::Shipping;
}

TEST_F(WidgetTest, LinksLeadToPlayersItemsAndRewards) {
    auto& text = Object::New("Chat").Add<Text>();
    text.Host().Add<UIHyperLink>();
    Scope opener;
    std::string opened;
    UILinks::SendTargetUserInfo.Add(opener, [&](int64_t uid) { opened = "user " + std::to_string(uid); });
    UILinks::ShowItemInfo.Add(opener, [&](int tid) { opened = "item " + std::to_string(tid); });
    UILinks::ShowRewardInfo.Add(opener, [&](int type, int sub) { opened = fmt::format("reward {} {}", type, sub); });
    // The user id is too large for 32 bits and must arrive whole. A link with a bad number, a
    // missing part or an unknown word opens nothing.
    for (auto& [link, expected] : std::map<std::string, std::string>{{"USERUID:5000000000", "user 5000000000"},
                                                                     {"ITEMTID:12", "item 12"},
                                                                     {"REWARD:1:2", "reward 1 2"},
                                                                     {"ITEMTID:x", ""},
                                                                     {"ITEMTID", ""},
                                                                     {"REWARD:1", ""},
                                                                     {"OTHER:1", ""}}) {
        // Emptied for each link, or a link that does nothing would still show the result of the
        // one before.
        opened.clear();
        text.linkClicked(link);
        EXPECT_EQ(opened, expected) << link;
    }
}

TEST(UICommonMethodTest, WritesNumbers) {
    EXPECT_EQ(UICommonMethod::GetResourceUnit(1'234'567), "1.23a");
    EXPECT_EQ(UICommonMethod::GetThousandCommaText(-1'234'567), "-1,234,567");
    // At most two decimals are written, without zeros at the end. What rounds to nothing loses its
    // minus, so -0.001 is plain 0.
    for (auto& [value, text] : std::map<double, std::string>{
             {1234.567, "1,234.57"}, {0, "0"}, {-0.001, "0"}, {-1234567.5, "-1,234,567.5"}, {100, "100"}, {999, "999"}})
        EXPECT_EQ(UICommonMethod::GetThousandCommaText(value), text);
}

TEST_F(WidgetTest, KnowsWhatTheFontCanWrite) {
    auto& text = Object::New("Name").Add<Text>();
    // The last name ends in a character from a private use range, for which the font has no
    // picture. An empty name has nothing that could be missing and passes.
    for (auto& [name, isValid] :
         std::map<std::string, bool>{{"", true}, {"용사Anna好", true}, {"a\U000FFFFD", false}}) {
        text.text = name;
        EXPECT_EQ(UtilHelper::IsValidateStr(text), isValid) << name;
    }
}
