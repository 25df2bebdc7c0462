/*
 * Checks how objects and their components live in a world: the order of their hooks, cloning,
 * calls by name, scene loading, places within a parent, and destruction. Speakers append a word
 * for each hook to one shared string. A test changes objects or runs a frame, then compares
 * Said(), which also empties the string, so each comparison covers just what happened since the
 * last one.
 */
#include <gtest/gtest.h>

#include "engine/device/Log.h"
#include "engine/object/World.h"

// Shared by the speakers of a test and emptied by the fixture's constructor, so that no words
// carry over from the test before.
static std::string said;

// Says which of its hooks run.
class Speaker : public Component {
    COMPONENT(Speaker, word, other, others)
    ACTIONS(Speaker, Say, Shout, Break)

public:
    std::string word = "?";
    Ref<Speaker> other;
    std::vector<Ref<Object>> others;

    void Say(std::string text) { said += text; }
    void Shout(int times) { said += std::string(times, '!'); }
    void Break() { throw std::runtime_error("broken"); }

    // Each hook leaves the speaker's word and a letter: c for created, s for shown, a capital S
    // for started, then u, h and d for updated, hidden and destroyed.
    void OnCreate() override { said += word + "c "; }
    void OnShow() override { said += word + "s "; }
    void OnStart() override { said += word + "S "; }
    void OnUpdate() override { said += word + "u "; }
    void OnHide() override { said += word + "h "; }
    void OnDestroyed() override { said += word + "d "; }
};

class LoudSpeaker : public Speaker {
    COMPONENT(LoudSpeaker, volume)
public:
    int volume = 0;
};

struct ObjectTest : testing::Test {
    World world;
    ObjectTest() { said.clear(); }

    static Speaker& AddSpeaker(Object& object, std::string word) {
        // On an active object the hooks would run inside Add, while the word is still "?". The
        // object stays hidden until the caller shows it.
        object.SetActive(false);
        auto& speaker = object.Add<Speaker>();
        speaker.word = std::move(word);
        return speaker;
    }
    std::string Said() { return std::exchange(said, {}); }
};

TEST_F(ObjectTest, RunsHooksInOrderInsideTheCall) {
    Object& parent = Object::New("Parent");
    Object& child = Object::New("Child", &parent);
    AddSpeaker(child, "b");
    child.SetActive(true);
    EXPECT_EQ(Said(), "bc bs ");
    child.SetActive(false);
    AddSpeaker(parent, "a");
    // AddSpeaker has just hidden the parent, so showing the child beneath it runs nothing. The "bh
    // " comes from hiding the child before that.
    child.SetActive(true);
    EXPECT_EQ(Said(), "bh ");
    // The parent goes first, and the child is shown again but not created a second time.
    parent.SetActive(true);
    EXPECT_EQ(Said(), "ac as bs ");
    // Every OnStart comes before the first OnUpdate.
    world.Frame(0.1);
    EXPECT_EQ(Said(), "aS bS au bu ");
    Ref<Object> ref = &child;
    // Destruction waits for the end of the next frame: until then the reference holds, and the
    // child still gets its update.
    child.Destroy();
    EXPECT_TRUE(ref);
    world.Frame(0.1);
    EXPECT_EQ(Said(), "au bu bh bd ");
    EXPECT_FALSE(ref);
    EXPECT_THROW(ref->SetActive(true), EmptyRef);
    EXPECT_TRUE(parent.Children().empty());
}

TEST_F(ObjectTest, ClonesALiveObjectWithItsInnerReferences) {
    Object& outside = Object::New("Outside");
    Object& original = Object::New("Original");
    Object& child = Object::New("Child", &original);
    auto& speaker = AddSpeaker(original, "a");
    speaker.other = &AddSpeaker(child, "b");
    speaker.others = {&child, &outside};
    // Both speakers sit on hidden objects and the copy is hidden too, so no hook runs. References
    // to objects inside the original are turned to their copies, while the one to "Outside" stays
    // as it is.
    Object& copy = original.Clone();
    auto* twin = copy.Get<Speaker>();
    EXPECT_EQ(twin->word, "a");
    EXPECT_EQ(&twin->other->Host(), copy.Find("Child"));
    EXPECT_EQ(twin->others.at(0), copy.Find("Child"));
    EXPECT_EQ(twin->others.at(1), &outside);
    EXPECT_EQ(Said(), "");
}

TEST_F(ObjectTest, CallsActionsByNameAndLogsWhatFails) {
    LogCapture log;
    Object& object = Object::New("Radio");
    object.Add<LoudSpeaker>();
    // Drops what the hooks said when the component was added to an active object.
    Said();
    EXPECT_TRUE(object.Call("Say", "hello"));
    EXPECT_TRUE(object.Call("Shout", "3"));
    EXPECT_FALSE(object.Call("Sing"));
    EXPECT_EQ(Said(), "hello!!!");
    // "x" is no number for Shout's int, and Break throws. Both end up in the log instead of
    // reaching the caller.
    object.Call("Shout", "x");
    object.Call("Break");
    EXPECT_TRUE(log.Has(LogLevel::Error, "Kept/Radio:LoudSpeaker: an action can't take 'x'"));
    EXPECT_TRUE(log.Has(LogLevel::Error, "Kept/Radio:LoudSpeaker.Break: broken"));
    auto* type = Component::FindClass("LoudSpeaker");
    ASSERT_TRUE(type);
    EXPECT_TRUE(type->Find("word") && type->Find("volume") && type->Is(Speaker::Describe()));
    EXPECT_EQ(Component::FindClass("Nobody"), nullptr);
}

TEST_F(ObjectTest, LoadsScenesAndKeepsWhatSurvives) {
    LogCapture log;
    world.sceneSource = [](const std::string& name) -> std::unique_ptr<Object> {
        if (name == "Missing") return nullptr;
        auto scene = Object::NewTemplate(name);
        // Nothing runs on a template when the component is added, so the word is set before
        // OnCreate: "Ac", not "?c".
        Object::New("Root" + name, scene.get()).Add<Speaker>().word = name;
        return scene;
    };
    Scope scope;
    world.sceneLoaded.Add(scope, [](Scene& scene, LoadMode) { said += "[" + scene.name + "] "; });
    Object& kept = Object::New("Manager");
    // Only asks for the scene; the next frame brings it in, after its updates. That is why "AS Au"
    // comes before "Bc Bs" further down.
    world.LoadScene("A", LoadMode::Single);
    EXPECT_EQ(Said(), "");
    world.Frame(0.1);
    EXPECT_EQ(Said(), "Ac As [A] ");
    world.LoadScene("B", LoadMode::Additive);
    world.Frame(0.1);
    EXPECT_EQ(Said(), "AS Au Bc Bs [B] ");
    EXPECT_EQ(world.ActiveScene().name, "A");
    world.Find<Speaker>()->Host().KeepThroughLoads();
    // The failed load is logged and doesn't hold up the one behind it. B's object goes before C's
    // is created, while A's was told to stay.
    world.LoadScene("Missing", LoadMode::Single);
    world.LoadScene("C", LoadMode::Single);
    world.Frame(0.1);
    EXPECT_EQ(Said(), "BS Au Bu Bh Bd Cc Cs [C] ");
    EXPECT_TRUE(log.Has(LogLevel::Error, "Missing"));
    EXPECT_EQ(world.Scenes().size(), 2u);
    EXPECT_EQ(kept.GetScene()->name, "Kept");
}

TEST_F(ObjectTest, PlacesChildrenAndMirrorsThem) {
    Object& parent = Object::New("Parent");
    Object& child = Object::New("Child", &parent);
    parent.SetPosition({10, 5});
    parent.SetScale({2, 2, 1});
    child.SetPosition({3, 1});
    // The parent's scale applies to the child's position: 10 + 2 * 3 = 16 and 5 + 2 * 1 = 7. Half
    // a turn about the y axis then mirrors x: 10 - 6 = 4.
    EXPECT_EQ(child.WorldPosition(), (Vec2{16, 7}));
    parent.SetAngles({0, 180, 0});
    EXPECT_NEAR(child.WorldPosition().x, 4, 1e-4);
    child.SetAngles({0, 0, 30});
    Affine before = child.WorldPlace();
    // Leaving the parent keeps the place in the world, so the child's own scale takes over the
    // parent's 2.
    child.SetParent(nullptr);
    for (auto part : {&Affine::a, &Affine::b, &Affine::c, &Affine::d, &Affine::x, &Affine::y}) {
        EXPECT_NEAR(child.WorldPlace().*part, before.*part, 1e-4);
    }
    EXPECT_NEAR(child.Scale().x, 2, 1e-4);
    EXPECT_THROW(parent.SetParent(&Object::New("Grandchild", &parent)), std::logic_error);
}

// Does what a test asks of it when it is hidden and when it goes.
class LastWill : public Component {
    COMPONENT(LastWill)
public:
    std::function<void()> onHide, onDestroyed;
    void OnHide() override {
        // Calling an empty std::function would throw, and tests often set just one of the two.
        if (onHide) onHide();
    }
    void OnDestroyed() override {
        if (onDestroyed) onDestroyed();
    }
};

TEST_F(ObjectTest, LastHooksMayShowMoveAndDestroy) {
    Object& parent = Object::New("Parent");
    auto& will = parent.Add<LastWill>();
    Object& pooled = Object::New("Pooled", &parent);
    for (auto [object, word] : {std::pair(&parent, "a"), {&pooled, "b"}, {&Object::New("Last", &parent), "c"}}) {
        AddSpeaker(*object, word);
        object->SetActive(true);
    }
    Said();
    will.onHide = [&] { parent.SetActive(true); };
    // LastWill was added before the speaker, so this runs ahead of "ad". Moving out saves the
    // pooled object, which is shown again as "bs", but the parent can't be revived, nor destroyed
    // twice.
    will.onDestroyed = [&] {
        pooled.SetParent(nullptr);
        parent.SetActive(false);
        parent.SetActive(true);
        parent.Destroy();
    };
    parent.Destroy();
    world.Frame(0);
    EXPECT_EQ(Said(), "aS bS cS au bu cu ah bh ch bs ad cd ");
    EXPECT_EQ(pooled.Parent(), nullptr);

    Object& place = Object::New("Place");
    Object& guest = Object::New("Guest", &place);
    guest.Add<LastWill>().onDestroyed = [&] {
        // Hiding and showing the parent must not show the guest again while it goes: "gh gd"
        // appears once, with no "gs" after it.
        place.SetActive(false);
        place.SetActive(true);
    };
    AddSpeaker(guest, "g");
    guest.SetActive(true);
    guest.Destroy();
    pooled.Destroy();
    world.Frame(0);
    EXPECT_EQ(Said(), "gc gs gS bu gu gh gd bh bd ");
}

TEST_F(ObjectTest, TemplatesDontMoveAlone) {
    auto root = Object::NewTemplate("Root");
    Object& child = Object::New("Child", root.get());
    EXPECT_THROW(root->SetParent(&Object::New("Place")), std::logic_error);
    EXPECT_THROW(child.SetParent(nullptr), std::logic_error);
    // A template's child may leave it only for a parent in the world; there it becomes active.
    child.SetParent(&Object::New("Place"));
    EXPECT_TRUE(child.IsActive());
}
