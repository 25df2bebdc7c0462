/*
 * Packs content folders into bundle archives and repacks only those whose sources, palette or
 * packing version changed. Build leads a run: it reads the content tree, has the tables prepared,
 * groups the files into bundles with a hash each and compares the hashes with the stamps of the
 * last run. Stale bundles are drawn and packed in memory, and the output folder is touched only if
 * the error list that the steps share is still empty. The bundles point into the tree, so it must
 * not change once they are found.
 */
#include "tools/ContentBuilder.h"

#include <atomic>
#include <fstream>
#include <mutex>
#include <set>
#include <sstream>
#include <thread>

#include "ToolsVersion.h"
#include "engine/Common.h"
#include "engine/asset/Assets.h"
#include "engine/device/Bytes.h"
#include "tools/BundleMaker.h"
#include "tools/CodeChecks.h"
#include "tools/TableContent.h"
#include "tools/TemplateChecks.h"

namespace fs = std::filesystem;

static constexpr const char* Builtin = "builtin";
// Its words are known in the texts of all folders.
static constexpr const char* PaletteFile = "theme/palette.txt";

// Both a/b and a_b become a_b, which is why FindBundles compares the folders as well.
static std::string WithUnderscores(std::string folder) {
    std::ranges::replace(folder, '/', '_');
    return folder;
}

// A file that can't be opened reads as empty text; ReadStamps relies on this at the first build.
static std::string ReadFile(const fs::path& path) {
    std::ifstream in(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(in), {}};
}

// A file is whole or not there: whoever reads it meanwhile sees the old one.
static void WriteFile(const fs::path& path, const std::string& bytes) {
    fs::path part = path.string() + ".part";
    std::ofstream out(part, std::ios::binary);
    out.write(bytes.data(), std::streamsize(bytes.size()));
    // Closing writes out what is still buffered, so the check after it also notices a disk that
    // filled up at the very end.
    out.close();
    if (!out) throw std::runtime_error("can't write " + part.string());
    fs::rename(part, path);
}

// Runs the jobs on all cores and returns what went wrong, in the order of the jobs.
static std::vector<std::string> RunAll(const std::vector<std::function<void()>>& jobs) {
    // The counter gives each index to just one thread, and each job has its own slot in failures,
    // so no lock is needed.
    std::atomic<size_t> next = 0;
    std::vector<std::string> failures(jobs.size());
    auto work = [&] {
        for (size_t i; (i = next++) < jobs.size();) {
            try {
                jobs[i]();
            } catch (const std::exception& error) {
                failures[i] = error.what();
            }
        }
    };
    {
        // The threads are joined where this block ends; failures may be read only after that.
        std::vector<std::jthread> workers;
        // The number of cores may be reported as 0, hence the max. The calling thread works too,
        // so 8 cores and 3 jobs make 2 extra threads.
        size_t cores = std::max(1u, std::thread::hardware_concurrency());
        for (size_t i = 1; i < std::min(cores, jobs.size()); i++) workers.emplace_back(work);
        work();
    }
    // An empty text marks a job that threw nothing.
    std::erase(failures, "");
    return failures;
}

int ContentBuilder::Build(const std::string& only) {
    mErrors.clear();
    mTree = ContentTree::Read(mContent);
    // Puts the finished tables into the tree in place of their sources. This moves files in
    // memory, so it has to come before FindBundles takes pointers to them.
    PrepareTables(mTree, mErrors);
    FindBundles();
    ReadStamps();
    auto stale = FindStale(only);
    // Even when no content changed: it must also fit the code.
    CheckTemplates(mTree, mErrors);
    for (auto folder : {"game", "server"}) CheckCode(mContent / ".." / folder, mTree, mErrors);
    // With nothing stale this makes nothing, but the lists below are still written, since a folder
    // may have gone.
    auto made = Make(stale);
    if (!mErrors.empty()) return 0;

    fs::create_directories(mOutput);
    for (auto& [name, bytes] : made) {
        WriteFile(mOutput / (name + ".bundle"), bytes);
        // The size is kept so that FindStale can notice a missing or cut-off bundle without
        // reading it.
        mStamps[name] = {mBundles.at(name).stamp, Crc32(bytes), bytes.size()};
    }
    RemoveStrays();
    WriteLists();
    return int(stale.size());
}

void ContentBuilder::FindBundles() {
    mBundles.clear();
    const ContentFile* palette = mTree.Find(PaletteFile);
    for (auto& file : mTree.files) {
        std::string atlas = file.IsBuiltin() ? Builtin : WithUnderscores(file.Folder());
        std::string name = file.Bundle();
        // An existing bundle is left as it is. One that isn't new already holds a file, so
        // files[0] exists in the check below.
        auto [found, isNew] = mBundles.try_emplace(name, Bundle{name, atlas, {}, {}});
        Bundle& bundle = found->second;
        // Only the built-in archive may mix folders, as its files keep their paths. Elsewhere
        // files go by their bare names, and those of two folders could clash.
        if (!isNew && (bundle.atlas != atlas || (bundle.files[0]->Folder() != file.Folder() && !file.IsBuiltin())))
            mErrors.push_back(fmt::format("{}: its folder and that of {} would be the same bundle; rename one",
                                          file.path, bundle.files[0]->path));
        if (isNew && !Assets::IsBundleName(name))
            mErrors.push_back(fmt::format("{}: the names of its folders may have letters, digits and _", file.path));
        bundle.files.push_back(&file);
    }
    for (auto& [name, bundle] : mBundles) {
        // The palette counts as a source of every bundle, so a change to it makes all of them
        // stale. Path and length stand before the bytes of each file, so renaming a file or moving
        // text from one to the next changes the hash too. The tree is sorted, so the same content
        // gives the same hash.
        std::string sources = TOOLS_VERSION;
        if (palette) sources += palette->bytes;
        for (auto* file : bundle.files)
            sources += fmt::format("\n{} {}\n", file->path, file->bytes.size()) + file->bytes;
        bundle.stamp = ToHex(Sha256(sources));
    }
}

std::vector<const ContentBuilder::Bundle*> ContentBuilder::FindStale(const std::string& only) const {
    std::vector<const Bundle*> stale;
    for (auto& [name, bundle] : mBundles) {
        // The slash keeps the folder ui from also taking in ui2. One wanted file is enough, as a
        // bundle is packed whole.
        auto isWanted = [&](auto* file) { return only.empty() || file->path.starts_with(only + "/"); };
        if (std::ranges::none_of(bundle.files, isWanted)) continue;
        auto stamp = mStamps.find(name);
        // With an error code, file_size doesn't throw for a missing file but returns the highest
        // number, which matches no real size, so the bundle counts as stale.
        std::error_code missing;
        if (stamp == mStamps.end() || stamp->second.source != bundle.stamp ||
            fs::file_size(mOutput / (name + ".bundle"), missing) != stamp->second.size)
            stale.push_back(&bundle);
    }
    return stale;
}

// The archives of bundles by name. All pictures of all bundles are drawn side by side: a few folders hold most of them.
std::map<std::string, std::string> ContentBuilder::Make(const std::vector<const Bundle*>& bundles) {
    // Turns an exception into a line of mErrors and goes on, so that one run can report the faults
    // of many files.
    auto attempt = [&](auto action) {
        try {
            action();
        } catch (const std::exception& error) {
            mErrors.push_back(error.what());
        }
    };
    // If the palette is absent or faulty, this empty one stands in for it, and the other files are
    // still looked at.
    SourceText palette(PaletteFile, "");
    if (auto* file = mTree.Find(PaletteFile)) attempt([&] { palette = SourceText(file->path, file->bytes); });

    // A map doesn't move its elements, so references to the makers stay valid while others are
    // added.
    std::map<std::string, BundleMaker> makers;
    std::vector<std::function<void()>> drawing;
    for (auto* bundle : bundles) {
        BundleMaker& maker = makers.try_emplace(bundle->name, bundle->atlas).first->second;
        for (auto* file : bundle->files) attempt([&] { maker.Add(*file, file->PackedName(), palette); });
        for (auto& job : maker.Jobs()) drawing.push_back(std::move(job));
    }
    auto collect = [&](const std::vector<std::string>& errors) {
        mErrors.insert(mErrors.end(), errors.begin(), errors.end());
    };
    collect(RunAll(drawing));
    // Errors of the earlier checks count here too, as Build would drop the archives anyway.
    if (!mErrors.empty()) return {};

    std::map<std::string, std::string> made;
    std::vector<std::function<void()>> packing;
    // The entries of made are created here, on one thread; each job then fills its own string and
    // never touches the map.
    for (auto& [name, maker] : makers)
        packing.push_back([&maker = maker, &bytes = made[name]] { bytes = maker.Pack(); });
    collect(RunAll(packing));
    return made;
}

void ContentBuilder::ReadStamps() {
    mStamps.clear();
    // Without the file the text is empty, so no bundle has a stamp and all of them are stale.
    std::istringstream text(ReadFile(mOutput / ".stamps"));
    Stamp stamp;
    // The name comes last and takes the rest of the line, so it may hold spaces.
    for (std::string name; text >> stamp.source >> stamp.crc >> stamp.size && std::getline(text >> std::ws, name);)
        mStamps[name] = stamp;
}

// Bundles whose folder is gone.
void ContentBuilder::RemoveStrays() {
    // The stamps go first because the files are then judged by them. mBundles holds all bundles
    // even in a build of one folder, so the others keep their stamps.
    std::erase_if(mStamps, [&](auto& stamp) { return !mBundles.contains(stamp.first); });
    // Collected before removing, since it is unspecified how a running directory iterator takes
    // changes to its folder.
    std::vector<fs::path> strays;
    for (auto& entry : fs::directory_iterator(mOutput))
        if (entry.path().extension() == ".bundle" && !mStamps.contains(entry.path().stem().string()))
            strays.push_back(entry.path());
    for (auto& stray : strays) fs::remove(stray);
}

// For each bundle all others that its templates and animations name, directly or through those.
std::map<std::string, std::vector<std::string>> ContentBuilder::Dependences() const {
    // Has entries just for bundles that name another one, so the lists made from it are never
    // empty.
    std::map<std::string, std::set<std::string>> named;
    for (auto& [name, bundle] : mBundles)
        for (auto* file : bundle.files) {
            std::string extension = file->Extension();
            if (extension != ".xml" && extension != ".scene" && extension != ".anim") continue;
            // Whatever looks like a path and leads into a bundle is one.
            constexpr std::string_view ends = "\"'<>;, \t\r\n";
            std::string_view text = file->bytes;
            for (size_t at = 0; (at = text.find_first_not_of(ends, at)) != text.npos;) {
                // At the end of the text find_first_of gives npos, and substr then takes what is
                // left.
                std::string_view value = text.substr(at, text.find_first_of(ends, at) - at);
                at += value.size();
                if (value.find('/') == value.npos) continue;
                std::string other = Assets::BundleNameOf(std::string(value));
                if (other != name && mBundles.contains(other)) named[name].insert(other);
            }
        }
    std::map<std::string, std::vector<std::string>> all;
    for (auto& [name, direct] : named) {
        if (name == Builtin) continue;
        // Counting the bundle itself as reached makes circles end: if a names b, b names c and c
        // names a, then a gets b and c.
        std::set<std::string> reached{name};
        std::vector<std::string> next{name};
        while (!next.empty()) {
            std::string from = next.back();
            next.pop_back();
            if (auto found = named.find(from); found != named.end())
                for (auto& other : found->second)
                    if (reached.insert(other).second) next.push_back(other);
        }
        reached.erase(name);
        all[name] = {reached.begin(), reached.end()};
    }
    return all;
}

void ContentBuilder::WriteLists() const {
    std::string stamps, bundles, dependences;
    // Goes by the stamps, so a bundle that has never been packed, because `only` left it out, is
    // not listed.
    for (auto& [name, stamp] : mStamps) {
        stamps += fmt::format("{} {} {} {}\n", stamp.source, stamp.crc, stamp.size, name);
        // Names go into the JSON unescaped, as FindBundles refuses those that don't pass
        // IsBundleName.
        if (name != Builtin)
            bundles += fmt::format("{}{{\"ABName\":\"{}\",\"CRC\":{},\"UncompressedSize\":{}}}",
                                   bundles.empty() ? "" : ",\n", name, stamp.crc, stamp.size);
    }
    for (auto& [name, needed] : Dependences())
        dependences +=
            fmt::format("{}\"{}\":[\"{}\"]", dependences.empty() ? "" : ",\n", name, fmt::join(needed, "\",\""));
    WriteFile(mOutput / "BundleInfo.json", "[" + bundles + "]\n");
    WriteFile(mOutput / "DependenceInfo.bin", "{" + dependences + "}\n");
    // Comes last: if the run breaks off before this, the old stamps remain and the changed bundles
    // are packed again.
    WriteFile(mOutput / ".stamps", stamps);
}
