/*
 * Brings a local folder in line with lists fetched over HTTP. The list from GetBundleInfo goes
 * into CheckFile, which cleans the folder and returns what is missing, and each of those entries
 * goes into Download. All requests pass through Send, which repeats them on server errors and
 * turns failures into exceptions. IsIntact compares checksums both for files already in the folder
 * and for new downloads, so the two can't disagree about what is valid.
 */
#include "game/core/assets/BundlePatch.h"

#include <set>

#include "engine/Engine.h"
#include "engine/device/Bytes.h"
#include "engine/device/Log.h"
#include "engine/net/Http.h"
#include "engine/reflect/Json.h"

namespace fs = std::filesystem;

namespace {

// The number of bundles checked in one frame.
constexpr size_t CHECK_FILE_CYCLE_CNT = 300;

// How often a request is sent if the server reports an error, and the milliseconds between.
constexpr int attempts = 3;
constexpr double retryDelay = 1000;

// The limits are 16 MiB for a list and 4 GiB for a bundle. The cast has to come before the shift,
// because 4 << 30 doesn't fit into a 32-bit int.
constexpr int64_t longestList = 16 << 20, longestBundle = int64_t(4) << 30;
// Some lists give the size of a bundle's contents, and the archive is slightly larger.
constexpr int64_t archiveOverhead = 1 << 20;
constexpr size_t versionDigits = 16;

// Turns the callback of the HTTP client into something to await. The callback holds its own copy
// of the answer, through which the result reaches this coroutine.
Task<HttpResult> SendOnce(HttpRequest request) {
    Answer<HttpResult> answer;
    Engine::I().http->Send(std::move(request), [answer](HttpResult result) { answer.Set(std::move(result)); });
    co_return co_await answer.Get();
}

Task<std::string> Send(HttpRequest request) {
    HttpResult result = co_await SendOnce(request);
    // The loop runs for attempt 1 and 2, so a server that keeps answering 503 gets three requests
    // with a second between them. A 404 isn't repeated and leads straight to the exception below.
    for (int attempt = 1; attempt < attempts && result.status >= 500; ++attempt) {
        co_await RealDelay(retryDelay);
        result = co_await SendOnce(request);
    }
    // Has to come before the general check, since ResourceMgr recognizes a disk failure by this
    // exception type.
    if (result.isDiskAtFault) throw fs::filesystem_error(result.error, std::make_error_code(std::errc::io_error));
    if (!result.Ok()) {
        throw std::runtime_error(fmt::format(
            "{}: {}", request.url, result.error.empty() ? fmt::format("status {}", result.status) : result.error));
    }
    co_return result.body;
}

// Only versions that are checksums can be verified. Other servers use counters or names.
bool IsChecksum(std::string_view version) {
    // This is the form that VersionOf produces: 16 lowercase hex digits. A counter such as 42
    // fails by its length, and a checksum in capitals is taken for a name.
    return version.size() == versionDigits && version.find_first_not_of("0123456789abcdef") == version.npos;
}

// Deletes partial downloads that a killed game has left. Files written recently may belong to another running game.
void RemoveAbandonedParts(const fs::path& folder) {
    std::error_code ignored;
    auto longAgo = fs::file_time_type::clock::now() - std::chrono::minutes(5);
    // Before the first download this folder doesn't exist. With an error code the iterator is then
    // at its end at once, instead of throwing.
    for (auto& part : fs::directory_iterator(folder, ignored)) {
        if (part.last_write_time(ignored) < longAgo) fs::remove_all(part.path(), ignored);
    }
}

// A missing or unreadable file counts as not intact, so it leads to a new download and doesn't end
// the patch.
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
    return Send({.url = mRootUrl + "/" + file, .maxBytes = longestList});
}

std::string BundlePatch::VersionOf(std::string_view bundleInfo) {
    // Keeps the first 16 of the 64 hex digits of the SHA-256.
    return ToHex(Sha256(bundleInfo)).substr(0, versionDigits);
}

Task<BundleList> BundlePatch::GetBundleInfo(std::string serverVersion) const {
    std::string list = co_await Fetch("BundleInfo.json");
    // The checksum is taken of the text as it arrived. The same list written out again from the
    // parsed records could differ in spacing and fail.
    if (IsChecksum(serverVersion) && VersionOf(list) != serverVersion) {
        throw std::runtime_error("the list of bundles is not that of the version " + serverVersion);
    }
    auto bundles = FromJson<BundleList>(list);
    // An empty list is an error: the game can't run without bundles, and all downloaded ones would be deleted.
    if (bundles.empty()) throw std::runtime_error("the content network lists no bundles");
    for (auto& bundle : bundles) {
        // The name becomes part of a path and of an address. One bad entry refuses the whole list,
        // before CheckFile deletes anything because of it.
        if (!Assets::IsBundleName(bundle.ABName)) {
            throw std::runtime_error(fmt::format("\"{}\" is no name of a bundle", bundle.ABName));
        }
        if (bundle.UncompressedSize < 0 || bundle.UncompressedSize > longestBundle) {
            throw std::runtime_error(fmt::format("{} is listed with {} bytes", bundle.ABName, bundle.UncompressedSize));
        }
    }
    co_return bundles;
}

Task<BundleDependences> BundlePatch::GetDependenceInfo() const {
    auto dependences = FromJson<BundleDependences>(co_await Fetch("DependenceInfo.bin"));
    // Here bad names are only dropped. AssetBundleService joins the needed names to its folder,
    // while it uses the keys just for lookup.
    for (auto& [name, needed] : dependences) std::erase_if(needed, std::not_fn(Assets::IsBundleName));
    co_return dependences;
}

Task<BundleList> BundlePatch::CheckFile(BundleList bundles) const {
    std::set<std::string> listed;
    for (auto& bundle : bundles) listed.insert(bundle.ABName);
    fs::create_directories(mFolder);
    // The strays are collected first, because it is unspecified whether an iterator notices
    // entries that are deleted during its walk.
    std::vector<fs::path> strays;
    for (auto& entry : fs::directory_iterator(mFolder)) {
        if (!listed.contains(entry.path().filename().string())) strays.push_back(entry.path());
    }
    std::error_code ignored;
    for (auto& stray : strays) fs::remove_all(stray, ignored);
    RemoveAbandonedParts(PartFolder());

    BundleList missing;
    for (size_t i = 0; i < bundles.size(); ++i) {
        fs::path file = mFolder / bundles[i].ABName;
        // erase returns 1 for the first entry of a name and 0 for a repeated one, so a bundle that
        // is listed twice is checked and returned at most once.
        if (listed.erase(bundles[i].ABName) && !IsIntact(file, bundles[i])) {
            // Frees the disk space for the new version.
            fs::remove_all(file, ignored);
            missing.push_back(bundles[i]);
        }
        // Keeps the game responsive: 700 bundles take three frames, with waits after the 300th and
        // the 600th.
        if ((i + 1) % CHECK_FILE_CYCLE_CNT == 0) co_await NextFrame();
    }
    co_return missing;
}

Task<> BundlePatch::Download(ABBuildInfoNode bundle) const {
    fs::path part = PartFolder() / ToHex(RandomBytes(8));
    // A bundle listed with 5 MiB may arrive with up to 6 MiB; the limit follows the list, not what
    // the server announces.
    co_await Send({.url = fmt::format("{}/{}.bundle", mRootUrl, bundle.ABName),
                   .timeout = std::chrono::milliseconds(0),
                   .maxBytes = bundle.UncompressedSize + archiveOverhead,
                   .file = part});
    if (!IsIntact(part, bundle)) {
        fs::remove(part);
        throw std::runtime_error(bundle.ABName + " arrived damaged");
    }
    // The parts lie in a folder next to this one, normally on the same volume, so the file appears
    // under its final name only when complete.
    fs::rename(part, mFolder / bundle.ABName);
}
