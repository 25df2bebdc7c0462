#include "game/core/assets/BundlePatch.h"

#include <set>

#include "engine/Engine.h"
#include "engine/device/Bytes.h"
#include "engine/device/Log.h"
#include "engine/net/Http.h"
#include "engine/reflect/Json.h"

namespace fs = std::filesystem;

namespace {

// Bundles looked at between two frames.
constexpr size_t CHECK_FILE_CYCLE_CNT = 300;

Task<std::string> Send(HttpRequest request) {
    Answer<HttpResult> answer;
    Engine::I().http->Send(request, [answer](HttpResult result) { answer.Set(std::move(result)); });
    HttpResult result = co_await answer.Get();
    if (!result.Ok()) {
        throw std::runtime_error(fmt::format(
            "{}: {}", request.url, result.error.empty() ? fmt::format("status {}", result.status) : result.error));
    }
    co_return result.body;
}

bool IsIntact(const fs::path& file, const ABBuildInfoNode& bundle) {
    try {
        return fs::is_regular_file(file) && Crc32OfFile(file) == bundle.CRC;
    } catch (const std::exception& error) {
        Log::Warning("{}", error.what());
        return false;
    }
}

}  // namespace

BundlePatch::BundlePatch(std::string rootUrl, fs::path folder)
    : mRootUrl(std::move(rootUrl)), mFolder(std::move(folder)) {}

Task<std::string> BundlePatch::Fetch(std::string file) const {
    return Send({.url = mRootUrl + "/" + file});
}

Task<BundleList> BundlePatch::GetBundleInfo() const {
    auto bundles = FromJson<BundleList>(co_await Fetch("BundleInfo.json"));
    // The game has no screens without bundles, and an empty list would empty the folder.
    if (bundles.empty()) throw std::runtime_error("the content network lists no bundles");
    for (auto& bundle : bundles) {
        if (!Assets::IsBundleName(bundle.ABName)) {
            throw std::runtime_error(fmt::format("\"{}\" is no name of a bundle", bundle.ABName));
        }
    }
    co_return bundles;
}

Task<BundleDependences> BundlePatch::GetDependenceInfo() const {
    auto dependences = FromJson<BundleDependences>(co_await Fetch("DependenceInfo.bin"));
    for (auto& [name, needed] : dependences) std::erase_if(needed, std::not_fn(Assets::IsBundleName));
    co_return dependences;
}

Task<BundleList> BundlePatch::CheckFile(BundleList bundles) const {
    std::set<std::string> listed;
    for (auto& bundle : bundles) listed.insert(bundle.ABName);
    fs::create_directories(mFolder);
    std::vector<fs::path> strays;
    for (auto& entry : fs::directory_iterator(mFolder)) {
        if (!listed.contains(entry.path().filename().string())) strays.push_back(entry.path());
    }
    std::error_code ignored;
    for (auto& stray : strays) fs::remove(stray, ignored);

    BundleList missing;
    for (size_t i = 0; i < bundles.size(); ++i) {
        fs::path file = mFolder / bundles[i].ABName;
        if (listed.erase(bundles[i].ABName) && !IsIntact(file, bundles[i])) {
            // Makes room for the download.
            fs::remove(file, ignored);
            missing.push_back(bundles[i]);
        }
        if ((i + 1) % CHECK_FILE_CYCLE_CNT == 0) co_await NextFrame();
    }
    co_return missing;
}

Task<> BundlePatch::Download(ABBuildInfoNode bundle) const {
    fs::path part = mFolder.string() + ".part";
    co_await Send({.url = fmt::format("{}/{}.bundle", mRootUrl, bundle.ABName),
                   .timeout = std::chrono::milliseconds(0),
                   .file = part});
    if (!IsIntact(part, bundle)) throw std::runtime_error(bundle.ABName + " arrived damaged");
    fs::rename(part, mFolder / bundle.ABName);
}
