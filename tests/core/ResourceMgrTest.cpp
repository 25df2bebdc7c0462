/*
 * Loads assets and scenes through ResourceMgr out of bundles that were published and patched in
 * first, and watches when those bundles close. Each folder of written files ends up in a bundle,
 * and a popup in one refers to a picture and a row in others. Loads are counted: a bundle stays
 * open until its last load is taken back, and so do the bundles that it needs. IsOpen looks from
 * outside, through the engine's own lookup.
 */
#include "game/core/assets/ResourceMgr.h"

#include "engine/asset/SpriteAtlas.h"
#include "tests/support/PatchFixture.h"

namespace {

class TestBadge : public Component {
    COMPONENT(TestBadge, icon, row)
public:
    SpritePtr icon;
    TemplatePtr row;
};

class ResourceMgrTest : public PatchFixture {
protected:
    ResourceMgrTest() {
        Write("builtin/pictures.txt", "no_image = box\nlogo = box");
        // The popup needs two other folders, which is what makes its bundle depend on theirs.
        Write("UI/Mail/MailPopup.xml", "<TestBadge icon=\"Icons/coin\" row=\"UI/Rows/MailRow\"/>");
        Write("UI/Rows/MailRow.xml", "<Object tag=\"row\"/>");
        Write("Icons/pictures.txt", "coin = box\ngem = box");
        Write("Icons/prices.txt", "coin 1");
        Write("Scenes/Town/Town.scene", "<Scene><TestBadge icon=\"Icons/gem\"/></Scene>");
        // Everything has to be written before this, and a test can load from bundles only once the
        // patch is done.
        Publish();
        Start();
        EXPECT_EQ(Patch(), PatchResult::Done);
    }

    // Whether the bundle is open: the engine finds assets in open ones only.
    template <class T>
    bool IsOpen(const std::string& path) {
        return Assets::I().Find<T>(path) != nullptr;
    }
    ResourceMgr& Resources() { return ResourceMgr::I(); }
};

}  // namespace

TEST_F(ResourceMgrTest, LoadsByPathFromBundlesOrFromTheProgram) {
    auto popup = Resources().Load<TestBadge>("UI/Mail/MailPopup");
    ASSERT_TRUE(popup);
    EXPECT_EQ(popup->icon->path, "Icons/coin");
    EXPECT_EQ(popup->row->tag, "row");
    // Asking for the component or for its object leads to the same template.
    EXPECT_EQ(Resources().Load<Object>("UI/Mail/MailPopup").get(), &popup->Host()) << "it isn't read a second time";
    EXPECT_EQ(Resources().Load<TextAsset>("Icons/prices")->text, "coin 1");
    EXPECT_EQ(Resources().Load<Sprite>("Icons/gem")->path, "Icons/gem");
    // With true the path is looked up in the program instead of the bundles.
    EXPECT_EQ(Resources().Load<Sprite>("logo", true)->path, "logo");
    EXPECT_THAT(mLog.Lines(), testing::IsEmpty());

    // A missing picture is replaced by no_image, whether its bundle exists or not; a missing
    // object has no such substitute and gives null.
    EXPECT_EQ(Resources().Load<Sprite>("Icons/none")->path, "no_image");
    EXPECT_EQ(Resources().Load<Sprite>("Nowhere/none")->path, "no_image");
    EXPECT_FALSE(Resources().Load<Object>("UI/Mail/None"));
    // The popup does exist, but only in a bundle.
    EXPECT_FALSE(Resources().Load<Object>("UI/Mail/MailPopup", true));
}

TEST_F(ResourceMgrTest, ABundleClosesAfterItsLastLoadWithAllThatItAloneNeeds) {
    auto popup = Resources().Load<Object>("UI/Mail/MailPopup");
    Resources().Load<Object>("UI/Mail/MailPopup");
    Resources().UnLoadAsset("UI/Mail/MailPopup", true);
    // Two loads less one leave the popup's bundle open, and with it the rows it depends on.
    EXPECT_TRUE(IsOpen<Object>("UI/Rows/MailRow"));

    // Somebody else needs the rows.
    Resources().Load<Object>("UI/Rows/MailRow");
    Resources().UnLoadAsset("UI/Mail/MailPopup", true);
    EXPECT_FALSE(IsOpen<Object>("UI/Mail/MailPopup"));
    // The popup's last load is gone, but the rows have a load of their own.
    EXPECT_TRUE(IsOpen<Object>("UI/Rows/MailRow"));
    EXPECT_TRUE(popup->Get<TestBadge>()->icon->texture) << "who shows it keeps it";

    // With false the load is taken back while the bundle stays open. The next call thus finds a
    // count of zero and doesn't close it; only a new load and its return do.
    Resources().UnLoadAsset("UI/Rows/MailRow", false);
    EXPECT_TRUE(IsOpen<Object>("UI/Rows/MailRow"));
    Resources().UnLoadAsset("UI/Rows/MailRow", true);
    EXPECT_TRUE(IsOpen<Object>("UI/Rows/MailRow")) << "there was no load left to take back";
    Resources().Load<Object>("UI/Rows/MailRow");
    Resources().UnLoadAsset("UI/Rows/MailRow", true);
    EXPECT_FALSE(IsOpen<Object>("UI/Rows/MailRow"));
}

TEST_F(ResourceMgrTest, LoadsScenesFromTheirBundles) {
    Resources().LoadScene("scenes_town", "Town", LoadMode::Additive);
    // The scene is there after a step of the engine, not at once.
    mEngine->Step(0.1);
    ASSERT_TRUE(mEngine->world.Find<TestBadge>());
    EXPECT_EQ(mEngine->world.Find<TestBadge>()->icon->path, "Icons/gem");

    EXPECT_FALSE(Resources().LoadScene("icons", "Town", LoadMode::Single));
    mEngine->Step(0.1);
    EXPECT_TRUE(mLog.Has(LogLevel::Error, "there is no scene Town in the bundle icons"));
    // The refused load was a Single one, yet it hasn't removed the scene that was there.
    EXPECT_TRUE(mEngine->world.Find<TestBadge>());
}
