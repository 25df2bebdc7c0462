/*
 * Runs the download of asset bundles against a local server and checks the files on disk, the
 * reported steps and the server's request counts. The fixture publishes three bundles with one
 * text each, starts the game and answers the download question from a flag. The tests then change
 * the served list, a reply or the local files and run the patch, often several times on the same
 * folder, so request counts add up within a test. The last test uses the real message box and a
 * server of its own.
 */
#include <sys/resource.h>

#include <csignal>

#include "engine/asset/Archive.h"
#include "engine/device/Bytes.h"
#include "engine/reflect/Json.h"
#include "game/core/assets/BundlePatch.h"
#include "game/core/ui/GlobalMsgPopup.h"
#include "tests/core/UiFixture.h"
#include "tests/support/PatchFixture.h"

namespace fs = std::filesystem;
using testing::ElementsAre;

namespace {

// Writes down each progress call as one line, so that a test can compare the whole sequence.
class TestPatchDisplay : public PatchProgress {
    COMPONENT(TestPatchDisplay)
public:
    void RefleshUI(int curCnt, int maxCnt, const std::string& msg) override {
        told.push_back(fmt::format("{}/{} {}", curCnt, maxCnt, msg));
    }
    std::vector<std::string> told;
};

class BundlePatchTest : public PatchFixture {
protected:
    BundlePatchTest() {
        // Each bundle holds its own name as text, which lets Content() spell out which of them can
        // be read.
        for (std::string name : {"a", "b", "c"}) Write(name + "/" + name + ".txt", name);
        Publish();
        Start();
        ResourceMgr::I().askDownload = [this](int64_t size) { return Answer(this, size); };
    }
    // Replies one frame later, so the patch really has to wait. The fixture comes in as a
    // parameter because a coroutine keeps its parameters across co_await, while the captures of a
    // lambda live only as long as the lambda.
    static Task<bool> Answer(BundlePatchTest* self, int64_t size) {
        self->mAsked.push_back(size);
        co_await NextFrame();
        co_return self->mAgrees;
    }
    fs::path Local(const std::string& name) { return mRoot / "data/AssetBundles" / name; }
    std::string Published(const std::string& name) { return TempFolder::Read(mRoot / "out" / (name + ".bundle")); }
    // The texts of the bundles that the game can read.
    std::string Content() {
        std::string all;
        for (std::string name : {"a", "b", "c"}) {
            auto text = ResourceMgr::I().Load<TextAsset>(name + "/" + name);
            // The dash keeps the place of an unreadable bundle: "A-c" means that b is the one
            // missing.
            all += text ? text->text : "-";
        }
        return all;
    }
    // Replaces the list alone; the bundles and their replies on the server stay as they are.
    void List(const BundleList& bundles) { mServer.Serve("/BundleInfo.json", {.body = ToJson(bundles)}); }

    std::vector<int64_t> mAsked;
    bool mAgrees = true;
};

}  // namespace

TEST_F(BundlePatchTest, DownloadsWhatIsMissingAndNothingElse) {
    auto& display = Object::New("Display").Add<TestPatchDisplay>();
    EXPECT_EQ(Patch(&display), PatchResult::Done);
    EXPECT_EQ(Content(), "abc");
    EXPECT_THAT(mSteps, ElementsAre(PatchResult::Start, PatchResult::CheckFile, PatchResult::StartInstall,
                                    PatchResult::FinshInstall, PatchResult::Done));
    // One question for the whole download, with the sizes of the three bundles added up.
    EXPECT_THAT(mAsked, ElementsAre(Published("a").size() + Published("b").size() + Published("c").size()));
    EXPECT_THAT(display.told,
                ElementsAre("1/3 포탈 생성 중 (1 / 3)", "2/3 포탈 생성 중 (2 / 3)", "3/3 포탈 생성 중 (3 / 3)"));
    EXPECT_FALSE(display.IsActive());

    // Nothing to do.
    Start();
    EXPECT_EQ(Patch(), PatchResult::Done);
    // With nothing missing, both install steps are skipped.
    EXPECT_THAT(mSteps, ElementsAre(PatchResult::Start, PatchResult::CheckFile, PatchResult::Done));
    EXPECT_EQ(Content(), "abc");

    // While the game runs one changes on the server, one goes there, one is damaged here.
    ArchiveWriter changed;
    changed.Add("a.txt", "A");
    mServer.Serve("/a.bundle", {.body = changed.Finish()});
    // b is no longer listed, so its local file has to go, as does the stray one below.
    List({{"a", Crc32(changed.Finish()), 1}, {"c", Crc32(Published("c")), 1}});
    // Without its first byte the file no longer matches its CRC, so c must be fetched again.
    TempFolder::Write(Local("c"), Published("c").substr(1));
    TempFolder::Write(Local("stray"), "x");
    fs::remove(Local("a"));
    // A folder that isn't empty stands where the file belongs. Neither a plain remove nor a rename
    // over it would succeed, so the patch has to clear the whole tree.
    fs::create_directories(Local("a") / "in the place of a file");
    EXPECT_EQ(Patch(), PatchResult::Done);
    EXPECT_EQ(Content(), "A-c");
    EXPECT_FALSE(fs::exists(Local("b")));
    EXPECT_FALSE(fs::exists(Local("stray")));
    // The counts include the first run: a and c were fetched twice, b once.
    EXPECT_EQ(mServer.Count("/a.bundle"), 2);
    EXPECT_EQ(mServer.Count("/b.bundle"), 1);
    EXPECT_EQ(mServer.Count("/c.bundle"), 2);
}

TEST_F(BundlePatchTest, MissingBundlesCountWhateverTheirSizes) {
    // A size of 0 doesn't mean that there is nothing to fetch. Both bundles are missing, so both
    // are downloaded, and the question names 0 + 1 = 1.
    List({{"a", Crc32(Published("a")), 0}, {"b", Crc32(Published("b")), 1}});
    EXPECT_EQ(Patch(), PatchResult::Done);
    EXPECT_THAT(mAsked, ElementsAre(1));
    EXPECT_EQ(Content(), "ab-");
}

TEST_F(BundlePatchTest, AnythingButAWholeBundleIsAFailureAndTheNextRunGoesOn) {
    const std::pair<const char*, HttpServer::Reply> cases[] = {
        {"missing", {.status = 404, .body = "no such file"}},
        {"damaged", {.body = "PK"}},
        {"cut short", {.body = Published("b"), .cutBodyAt = 20}},
        {"no answer", {.hangUp = true}},
        {"far longer than listed", {.body = std::string(2 << 20, 'x')}},
    };
    for (auto& [name, reply] : cases) {
        SCOPED_TRACE(name);
        mServer.Serve("/b.bundle", reply);
        EXPECT_EQ(Patch(), PatchResult::FailInstall);
        // A fault of the server or the connection must not be blamed on the disk.
        EXPECT_FALSE(ResourceMgr::I().IsDiskAtFault());
        EXPECT_EQ(mSteps.back(), PatchResult::FailInstall);
        EXPECT_TRUE(fs::exists(Local("a")));
        EXPECT_FALSE(fs::exists(Local("b")));
    }
    // a came in with the first case and was kept through the other four. c was never asked for,
    // because the patch stops at the first bundle that fails, and b comes before it.
    EXPECT_EQ(mServer.Count("/a.bundle"), 1);
    EXPECT_EQ(mServer.Count("/c.bundle"), 0);
    EXPECT_EQ(std::distance(fs::directory_iterator(mRoot / "data/AssetBundles"), {}), 1) << "nothing half is left";
    EXPECT_TRUE(fs::is_empty(mRoot / "data/AssetBundles.parts"));
    EXPECT_TRUE(mLog.Has(LogLevel::Error, "the answer is longer than"));

    mServer.Serve("/b.bundle", {.body = Published("b")});
    EXPECT_EQ(Patch(), PatchResult::Done);
    EXPECT_EQ(Content(), "abc");
}

TEST_F(BundlePatchTest, AListThatCantBeTrueChangesNothing) {
    EXPECT_EQ(Patch(), PatchResult::Done);
    // An empty array is valid JSON, yet following it would delete all three bundles. Names that
    // are empty or contain a path could reach outside the bundle's own file, and nothing can be
    // added to the last size without overflow. Each list has to be refused as a whole before a
    // local file is touched.
    const char* lists[] = {
        "",
        "[]",
        "<html>",
        R"([{"ABName":"../settings.json","CRC":1,"UncompressedSize":5}])",
        R"([{"ABName":"a/b","CRC":1,"UncompressedSize":5}])",
        R"([{"ABName":"","CRC":1,"UncompressedSize":5}])",
        R"([{"ABName":"a","CRC":1,"UncompressedSize":9223372036854775807}])",
    };
    for (auto list : lists) {
        SCOPED_TRACE(list);
        mServer.Serve("/BundleInfo.json", {.body = list});
        EXPECT_EQ(Patch(), PatchResult::FailInstall);
        EXPECT_EQ(Content(), "abc");
    }
    mServer.Stop();
    EXPECT_EQ(Patch(), PatchResult::FailInstall);
    EXPECT_EQ(Content(), "abc");
    EXPECT_TRUE(mLog.Has(LogLevel::Error, "the patch failed: "));
}

TEST_F(BundlePatchTest, WithoutTheListOfDependencesScreensWouldMissTheirPictures) {
    // The bundles themselves are still served; the failure of this one file is enough to fail the
    // patch.
    mServer.Serve("/DependenceInfo.bin", {.status = 500});
    EXPECT_EQ(Patch(), PatchResult::FailInstall);
}

TEST_F(BundlePatchTest, AFullDiskFailsAndLeavesWhatIsThere) {
    // Random bytes hardly compress, so this bundle stays above the limit of 50,000 bytes set
    // below, while a fits under it.
    Write("b/b.txt", std::string(RandomBytes(100'000)));
    Publish();
    Start();
    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    // By default this signal ends the process when a file outgrows the limit. Ignored, it lets the
    // write fail with an error that the patch can report.
    auto handler = std::signal(SIGXFSZ, SIG_IGN);
    // Only the soft limit is lowered. An ordinary process can't raise its hard limit again, so the
    // rest of the test run would stay bound by it.
    rlimit tight{50'000, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &tight);
    EXPECT_EQ(Patch(), PatchResult::FailInstall);
    setrlimit(RLIMIT_FSIZE, &before);
    std::signal(SIGXFSZ, handler);
    EXPECT_TRUE(ResourceMgr::I().IsDiskAtFault());
    EXPECT_TRUE(fs::exists(Local("a")));
    EXPECT_FALSE(fs::exists(Local("b")));

    EXPECT_EQ(Patch(), PatchResult::Done);
}

TEST_F(BundlePatchTest, ABusyServerIsAskedAgain) {
    // Requests 1, 3, 5 and so on get a 503, the ones between pass. The counter is shared so that
    // copies of the callback go on with the same count.
    mServer.Spoil([attempts = std::make_shared<int>()](HttpServer::Reply& reply) {
        if (++*attempts % 2) reply = {.status = 503};
    });
    EXPECT_EQ(Patch(), PatchResult::Done);
}

TEST_F(BundlePatchTest, TwoGamesOnOneFolderDontMixTheirDownloads) {
    fs::path abandoned = mRoot / "data/AssetBundles.parts/abandoned";
    fs::create_directories(abandoned.parent_path());
    TempFolder::Write(abandoned, "x");
    // The age marks the file as left behind, not as the running download of another game. It is
    // set after the writing, which would renew the time.
    fs::last_write_time(abandoned, fs::file_time_type::clock::now() - std::chrono::hours(1));

    // Captures nothing and takes its arguments by value, so they live in the coroutine while it is
    // suspended.
    auto game = [](BundlePatch patch, ABBuildInfoNode bundle, int* running) -> Task<> {
        // Both names are listed, so neither game takes the other's bundle for a stray file and
        // removes it.
        co_await patch.CheckFile({{"a"}, {"b"}});
        EXPECT_NO_THROW(co_await patch.Download(bundle));
        --*running;
    };
    Scope games;
    int running = 2;
    for (char letter : {'a', 'b'}) {
        std::string name(1, letter), bytes(40'000, letter);
        // The pause stretches the transfers so that the two downloads overlap.
        mServer.Serve("/" + name + ".bundle", {.body = bytes, .pause = std::chrono::milliseconds(5)});
        games.Run(game({mServer.Url(""), Local("").parent_path()}, {name, Crc32(bytes), 40'000}, &running));
    }
    while (running) mEngine->RunStepped(1 / 60.);
    EXPECT_EQ(TempFolder::Read(Local("a")), std::string(40'000, 'a'));
    EXPECT_EQ(TempFolder::Read(Local("b")), std::string(40'000, 'b'));
    EXPECT_FALSE(fs::exists(abandoned));
}

TEST_F(BundlePatchTest, WhoDeclinesLeavesTheGame) {
    mAgrees = false;
    // Declining is reported as Max, not as FailInstall, and the game quits without fetching
    // anything.
    EXPECT_EQ(Patch(), PatchResult::Max);
    EXPECT_TRUE(mEngine->HasQuit());
    EXPECT_EQ(mServer.Count("/a.bundle"), 0);
}

using PatchQuestionTest = UiFixture;

TEST_F(PatchQuestionTest, TheMessageBoxAsksBeforeADownload) {
    FileServer server;
    ArchiveWriter bundle;
    bundle.Add("a.txt", "a");
    server.Serve("/a.bundle", {.body = bundle.Finish()});
    // The question quotes the size from the list, not that of the served file: 1536 / 1024 is the
    // 1.5 KB looked for below.
    server.Serve("/BundleInfo.json", {.body = ToJson(BundleList{{"a", Crc32(bundle.Finish()), 1536}})});
    server.Serve("/DependenceInfo.bin", {.body = "{}"});
    Start();
    ResourceMgr::I().cdnRootUrl = server.Url("");
    auto isAsked = [] {
        auto* box = World::I().Find<GlobalMsgPopup>();
        return box && box->Host().Find("Window")->GetBelow<Text>()->text.find("1.5 KB") != std::string::npos;
    };
    auto patch = [](PatchResult* result) -> Task<> { *result = co_await ResourceMgr::I().RunPatch({}, {}); };

    // Declared before the scope because the coroutine writes to it through a pointer. It starts as
    // Max so that an unfinished patch can't pass for a finished one.
    PatchResult result = PatchResult::Max;
    Scope scene;
    scene.Run(patch(&result));
    mEngine->RunStepped(1);
    ASSERT_TRUE(isAsked());
    // A whole second has passed with the question open, and still nothing is fetched before the
    // tap.
    EXPECT_EQ(server.Count("/a.bundle"), 0);
    EXPECT_TRUE(Tap("mBtn1"));
    mEngine->RunStepped(1);
    EXPECT_EQ(result, PatchResult::Done);
    EXPECT_FALSE(isAsked());
}
