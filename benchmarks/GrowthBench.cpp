// The dearest screens of growth before a player who owns everything: opening one for the first time, opening it again,
// and drawing it anew after his state has changed. Each figure is the whole frame in which that happens, without pixels.
#include <fstream>

#include "benchmarks/Budget.h"
#include "benchmarks/RichPlayer.h"
#include "engine/Engine.h"
#include "engine/asset/TemplateReader.h"
#include "engine/device/Device.h"
#include "engine/reflect/Json.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/TimeManager.h"
#include "game/core/assets/ResourceMgr.h"
#include "game/core/tables/TableMgr.h"
#include "game/core/ui/UIBase.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"

namespace {

namespace fs = std::filesystem;

struct Page {
    const char* name;
    const char* screen;
    int tab;
};
constexpr Page pages[] = {
    {"butlers", "Player/RES/Bundle/PlayerPopup", 4},         {"weapons", "Inventory/RES/Bundle/InventoryPopup", 0},
    {"artifacts", "Inventory/RES/Bundle/InventoryPopup", 3}, {"account", "Growth/RES/Bundle/GrowthPopup", 1},
    {"promotion", "Growth/RES/Bundle/GrowthPopup", 2},
};

// The client after its patch and login, without a battle.
class Client {
public:
    Client() : mEngine({.content = "build/content", .data = "build/bench-data", .window = false}) {
        // Other benchmarks leave their tables behind.
        TableMgr::Clear();
        fs::path downloads = Download();
        for (auto& [bundle, needed] : FromJson<BundleDependences>(ReadDependences())) {
            for (auto& name : needed) mNeeded.push_back(Assets::I().Open(downloads / name));
        }
        constexpr const char* root =
            R"(<AppManager mGlobalMsgPopup="GlobalMsgPopup"><Object template="Prefabs/GlobalUICanvas"/></AppManager>)";
        TemplateReader::Read("the benchmark", "AppManager", root)->Clone();
        TableMgr::Initialize([](const std::string& path) -> std::optional<std::string> {
            auto asset = ResourceMgr::I().Load<TextAsset>(path);
            return asset ? std::optional(asset->text) : std::nullopt;
        });
        auto user = std::make_shared<UserInfoClient>();
        MakeRich(*user);
        UserDataManager::I().SetUserInfo(user);
        TimeManager::I().SetTimeManager(1714564800);
        ResourceMgr::I().LoadScene("00_buildscenes_res_bundle_uiscene", "UIScene", LoadMode::Additive);
        Settle();
    }

    ~Client() { TableMgr::Clear(); }

    void Open(const Page& page) {
        mScreen = AppManager::I().OpenUI(std::string("01_Contents/UI/") + page.screen);
        mScreen->Host().Call("Shortcut", std::to_string(page.tab));
        Frame();
    }
    void Close() {
        mScreen->CloseUI();
        Settle();
    }
    void Frame() { mEngine.Step(1 / 60.); }
    // Until nothing fades any more.
    void Settle() {
        for (int frame = 0; frame < 30; ++frame) Frame();
    }

private:
    static std::string ReadDependences() {
        std::ifstream file("build/content/DependenceInfo.bin");
        return {std::istreambuf_iterator<char>(file), {}};
    }
    // Puts the bundles where the patch leaves them.
    fs::path Download() {
        fs::path folder = mEngine.device->DataFolder() / "AssetBundles";
        fs::create_directories(folder);
        for (auto& file : fs::directory_iterator("build/content")) {
            if (file.path().extension() == ".bundle")
                fs::copy_file(file, folder / file.path().stem(), fs::copy_options::update_existing);
        }
        return folder;
    }

    Engine mEngine;
    std::vector<std::shared_ptr<Bundle>> mNeeded;
    UIBase* mScreen = nullptr;
};

void OpenFirst(benchmark::State& state, Page page) {
    std::optional<Client> client;
    for (auto _ : state) {
        state.PauseTiming();
        client.emplace();
        state.ResumeTiming();
        client->Open(page);
    }
    SetBudget(state, 8'000'000);
}

void OpenAgain(benchmark::State& state, Page page) {
    Client client;
    client.Open(page);
    for (auto _ : state) {
        state.PauseTiming();
        client.Close();
        state.ResumeTiming();
        client.Open(page);
    }
    SetBudget(state, 1'000'000);
}

void Redraw(benchmark::State& state, Page page) {
    Client client;
    client.Open(page);
    client.Settle();
    for (auto _ : state) {
        UserState::MarkChanged();
        client.Frame();
    }
    SetBudget(state, 1'000'000);
}

[[maybe_unused]] const bool registered = [] {
    for (auto& page : pages) {
        auto add = [&](const char* what, auto measure) {
            return benchmark::RegisterBenchmark(fmt::format("Growth/{}/{}", page.name, what).c_str(), measure, page);
        };
        // Starting a client and letting a screen fade take far longer than what is measured.
        add("OpenFirst", OpenFirst)->Iterations(5);
        add("OpenAgain", OpenAgain)->Iterations(100);
        add("Redraw", Redraw);
    }
    return true;
}();

}  // namespace
