/*
 * Rents copies of a template from a pool and watches which copy comes next. The mode passed to
 * Rent decides what happens when no copy is free: none gives null, autoGen makes another,
 * useOldest takes back the copy that was lent longest ago in that mode. A copy returns by becoming
 * inactive, whoever switched it off. Tests therefore hide copies, their parent or their scene and
 * then rent again.
 */
#include <gmock/gmock.h>

#include "game/core/assets/MonoPoolMgr.h"

using testing::ElementsAre;

namespace {

class TestSpark : public Component {
    COMPONENT(TestSpark)
public:
    int shows = 0;
    void OnShow() override { ++shows; }
};

class MonoPoolTest : public testing::Test {
protected:
    MonoPoolTest() {
        mTemplate->Add<TestSpark>();
        // After one second of game time a shown copy switches itself off.
        mTemplate->Add<ParticleAutoDisable>().DisableTime = 1;
    }
    TestSpark* Rent(eMonoPoolGenType genType) {
        auto* spark = mPools.Rent<TestSpark>("spark", genType);
        // Null is passed on, because several tests expect that nothing is handed out.
        if (spark) spark->SetActive(true);
        return spark;
    }

    // Declared first, so the world exists before the manager is asked for and outlives the
    // template.
    World mWorld;
    MonoPoolMgr& mPools = MonoPoolMgr::I();
    std::unique_ptr<Object> mTemplate = Object::NewTemplate("Spark");
};

}  // namespace

TEST_F(MonoPoolTest, HandsOutWhatItMadeInAdvanceAndThenWhatTheCallerAsksFor) {
    EXPECT_FALSE(Rent(eMonoPoolGenType::autoGen)) << "nobody registered it";
    Object& parent = Object::New("Parent");
    mPools.RegistPool("spark", *mTemplate, 2, &parent);
    // The second registration under a known name changes nothing: there are 2 copies, neither 5
    // nor 7.
    mPools.RegistPool("spark", *mTemplate, 5, &parent);
    EXPECT_EQ(parent.Children().size(), 2u);
    for (auto& copy : parent.Children()) EXPECT_FALSE(copy->IsActive());

    TestSpark* first = Rent(eMonoPoolGenType::none);
    TestSpark* second = Rent(eMonoPoolGenType::none);
    ASSERT_TRUE(first && second && first != second);
    EXPECT_FALSE(Rent(eMonoPoolGenType::none));
    EXPECT_FALSE(Rent(eMonoPoolGenType::useOldest)) << "those weren't lent to be taken back";
    TestSpark* third = Rent(eMonoPoolGenType::autoGen);
    ASSERT_TRUE(third);

    // Hidden with what it stands in, it's free as well.
    parent.SetActive(false);
    // Showing the parent again doesn't bring its copies back, since being hidden had already
    // returned them.
    parent.SetActive(true);
    EXPECT_FALSE(first->IsActive());
    third->SetActive(false);
    // All three are free by now, and the last returned is the first to go out.
    EXPECT_EQ(Rent(eMonoPoolGenType::none), third) << "the last one to come back";
}

TEST_F(MonoPoolTest, TakesBackTheOldestThatIsStillOut) {
    mPools.RegistPool("spark", *mTemplate, 3);
    auto rent = [&] { return Rent(eMonoPoolGenType::useOldest); };
    TestSpark *a = rent(), *b = rent(), *c = rent();
    // Taking back a makes it the newest, so the order from the oldest is now b, c, a.
    EXPECT_EQ(rent(), a);
    EXPECT_TRUE(a->IsActive());

    // Comes back out of turn; the others are still known.
    c->SetActive(false);
    // A free copy goes before any that is out. Then c is the newest and the order is b, a, c, as
    // the next three lines show.
    EXPECT_EQ(rent(), c);
    EXPECT_EQ(rent(), b);
    EXPECT_EQ(rent(), a);
    EXPECT_EQ(rent(), c);
}

TEST_F(MonoPoolTest, ForgetsCopiesThatWentWithTheirScene) {
    mWorld.sceneSource = [](const std::string& name) { return Object::NewTemplate(name); };
    mWorld.LoadScene("First", LoadMode::Single);
    mWorld.Frame(0.1);
    mPools.RegistPool("spark", *mTemplate, 2);
    Rent(eMonoPoolGenType::useOldest);
    mWorld.LoadScene("Second", LoadMode::Single);
    mWorld.Frame(0.1);
    // The registration outlives the copies, of which one was free and one was lent.
    EXPECT_TRUE(mPools.ContainsKey("spark"));
    EXPECT_FALSE(Rent(eMonoPoolGenType::useOldest));
    // The template belongs to no scene, so new copies can still be made from it.
    EXPECT_TRUE(Rent(eMonoPoolGenType::autoGen));
}

TEST_F(MonoPoolTest, ClearingDestroysFreeCopiesAndThoseThatItWouldTakeBack) {
    mPools.RegistPool("spark", *mTemplate, 3);
    // A Ref turns empty when its object is destroyed, which the checks below rely on.
    Ref<TestSpark> kept = Rent(eMonoPoolGenType::none);
    Ref<TestSpark> lent = Rent(eMonoPoolGenType::useOldest);
    Ref<TestSpark> free = Rent(eMonoPoolGenType::none);
    free->SetActive(false);
    mPools.ClearPool();
    mPools.RegistPool("spark", *mTemplate, 1);
    // The frame lets the destruction take effect.
    mWorld.Frame(0.1);
    EXPECT_TRUE(kept && kept->IsActive());
    EXPECT_FALSE(lent);
    EXPECT_FALSE(free);
    EXPECT_TRUE(Rent(eMonoPoolGenType::none));
    // Exactly one copy is to be had, so nothing from the cleared pool has slipped into the new
    // one.
    EXPECT_FALSE(Rent(eMonoPoolGenType::none));
}

TEST_F(MonoPoolTest, EffectsSwitchThemselvesOffByGameTime) {
    mPools.RegistPool("spark", *mTemplate, 1);
    TestSpark* spark = Rent(eMonoPoolGenType::none);
    mWorld.clock.timeScale = 0;
    // Two seconds pass in frames, but none in game time.
    for (int i = 0; i < 20; ++i) mWorld.Frame(0.1);
    EXPECT_TRUE(spark->IsActive());
    mWorld.clock.timeScale = 1;
    for (int i = 0; i < 8; ++i) mWorld.Frame(0.1);
    // Shown again, it begins anew.
    spark->SetActive(false);
    EXPECT_EQ(Rent(eMonoPoolGenType::none), spark);
    // This makes 0.9 s since the copy was shown again; had the earlier 0.8 s counted, it would be
    // off by now. Two more frames make 1.1 s.
    for (int i = 0; i < 9; ++i) mWorld.Frame(0.1);
    EXPECT_TRUE(spark->IsActive());
    for (int i = 0; i < 2; ++i) mWorld.Frame(0.1);
    EXPECT_FALSE(spark->IsActive());
    EXPECT_EQ(Rent(eMonoPoolGenType::none), spark);
}
