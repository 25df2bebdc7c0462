/*
 * Finds sprites, animations, templates and scenes by path, among the built-in bundle and the
 * bundles opened since. A path with folders also names its bundle, so BundleNameOf leads from the
 * path to the entry in mOpen. That table holds bundles weakly: whoever opened one decides how long
 * it lives, and lookups pass over those that are gone. Faults in assets are mostly reported once
 * and answered with null instead of being thrown. The text conversions at the end use the one
 * running Assets, which therefore has to exist before anything is read.
 */
#include "engine/asset/Assets.h"

#include "engine/animate/AnimationSet.h"
#include "engine/asset/Archive.h"
#include "engine/asset/Theme.h"
#include "engine/device/Log.h"
#include "engine/reflect/Letters.h"

namespace {

// Set by the constructor and cleared by the destructor; I() throws while it is null.
Assets* running = nullptr;

class ArchiveFiles : public BundleFiles {
public:
    ArchiveFiles(const std::filesystem::path& file, std::string name)
        : mArchive(file.string()), mName(std::move(name)) {}
    std::vector<std::string> Names() const override { return mArchive.Names(); }
    bool Has(const std::string& name) const override { return mArchive.Has(name); }
    std::string Read(const std::string& name) const override { return mArchive.ReadText(name); }
    std::string Place(const std::string& name) const override { return mName + "/" + name; }

private:
    Archive mArchive;
    std::string mName;
};

// What there is before the program's own archive was opened.
class NoFiles : public BundleFiles {
public:
    std::vector<std::string> Names() const override { return {}; }
    bool Has(const std::string&) const override { return false; }
    std::string Read(const std::string& name) const override { throw std::runtime_error(name + " is missing"); }
    std::string Place(const std::string& name) const override { return name; }
};

}  // namespace

Assets::Assets(Renderer* renderer) : renderer(renderer) {
    running = this;
    // Gives mBuiltin and mTheme a value from the start, so that lookups needn't test the built-in
    // bundle for null.
    OpenBuiltin(std::make_shared<NoFiles>());
}

Assets::~Assets() {
    running = nullptr;
}

Assets& Assets::I() {
    if (!running) throw std::logic_error("no assets are there");
    return *running;
}

// ---- Packs ----

void Assets::OpenBuiltin(const std::filesystem::path& file) {
    try {
        // An archive that can't be opened throws before anything is replaced, so the theme and
        // bundle from before stay in use.
        OpenBuiltin(std::make_shared<ArchiveFiles>(file, "builtin"));
    } catch (const std::exception& error) {
        Report(error.what());
    }
}

void Assets::OpenBuiltin(std::shared_ptr<const BundleFiles> files) {
    // The theme is read first, because the next line moves the files into the bundle.
    mTheme = std::make_unique<Theme>(*files);
    mBuiltin = std::make_shared<Bundle>("builtin", std::move(files));
}

std::shared_ptr<Bundle> Assets::Open(const std::filesystem::path& file) {
    // Bundles from the content network are stored without an extension.
    std::string name = file.extension() == ".bundle" ? file.stem().string() : file.filename().string();
    // A bundle that somebody still holds is shared, not read again. An entry whose bundle is gone
    // falls through, and the Open below replaces it.
    if (auto open = mOpen.find(name); open != mOpen.end()) {
        if (auto bundle = open->second.lock()) return bundle;
    }
    try {
        return Open(name, std::make_shared<ArchiveFiles>(file, name));
    } catch (const std::exception& error) {
        Report(error.what());
        return nullptr;
    }
}

std::shared_ptr<Bundle> Assets::Open(const std::string& name, std::shared_ptr<const BundleFiles> files) {
    auto bundle = std::make_shared<Bundle>(name, std::move(files));
    // Kept only as a weak reference; the returned pointer is what keeps the bundle open.
    mOpen[name] = bundle;
    return bundle;
}

static std::string FolderWithUnderscores(const std::string& path) {
    size_t slash = path.rfind('/');
    // "Units/Boss/idle" gives "Units_Boss". Without a slash the whole path counts as the folder.
    std::string folder = path.substr(0, slash == std::string::npos ? path.size() : slash);
    std::ranges::replace(folder, '/', '_');
    return folder;
}

std::string Assets::BundleNameOf(const std::string& path) {
    // A path without folders is returned as it is, capitals included; "Units/Boss/idle" becomes
    // "units_boss".
    if (path.find('/') == std::string::npos) return path;
    std::string name = FolderWithUnderscores(path);
    std::ranges::transform(name, name.begin(), LowerLetter);
    return name;
}

bool Assets::IsBundleName(std::string_view name) {
    // Exactly the characters that a lowered folder name of plain letters, digits and underscores
    // has: "units_boss" passes, "Units" and an empty name don't.
    auto isAllowed = [](char c) { return (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9') || c == '_'; };
    return !name.empty() && std::ranges::all_of(name, isAllowed);
}

// ---- Assets by path ----

Bundle* Assets::Holding(const std::string& path, std::string& name, Knows knows) {
    size_t slash = path.rfind('/');
    // The caller gets the name to ask the bundle for: the full path for the nearby and the
    // built-in bundle, but only the last part for one found by its folder.
    name = path;
    Bundle* near = Reading::CurrentBundle();
    // A bare name means the bundle that is being read just now before it means the built-in one.
    if (near && slash == std::string::npos && knows(*near, path)) return near;
    if (knows(*mBuiltin, path)) return mBuiltin.get();
    if (slash == std::string::npos) return nullptr;
    name = path.substr(slash + 1);
    auto open = mOpen.find(BundleNameOf(path));
    auto bundle = open == mOpen.end() ? nullptr : open->second.lock();
    // Whoever opened it holds it on.
    return bundle && knows(*bundle, name) ? bundle.get() : nullptr;
}

SpritePtr Assets::FindSprite(const std::string& path) {
    auto in = [&](Bundle& bundle) {
        auto atlas = bundle.Atlas();
        return atlas ? atlas->Find(path) : nullptr;
    };
    if (path.find('/') == std::string::npos) {
        // The same order as in Holding: the bundle being read, then the built-in one.
        Bundle* near = Reading::CurrentBundle();
        SpritePtr sprite = near ? in(*near) : nullptr;
        return sprite ? sprite : in(*mBuiltin);
    }
    if (auto sprite = in(*mBuiltin)) return sprite;
    if (auto open = mOpen.find(BundleNameOf(path)); open != mOpen.end()) {
        // An open bundle has the last word: if its atlas lacks the sprite, the result is null and
        // atlasRequested isn't asked.
        if (auto bundle = open->second.lock()) return in(*bundle);
    }
    // The folder keeps its capitals here, unlike in a bundle's name.
    auto atlas = atlasRequested(FolderWithUnderscores(path));
    return atlas ? atlas->Find(path) : nullptr;
}

std::unique_ptr<Object> Assets::ReadScene(const std::string& name) {
    auto from = [&](Bundle& bundle) -> std::unique_ptr<Object> {
        for (auto& file : bundle.SceneFiles()) {
            // Compares the last part of the path only. Without a slash, rfind gives npos, and
            // adding 1 wraps to 0, so the whole name is compared.
            if (file.substr(file.rfind('/') + 1) != name + ".scene") continue;
            auto scene = bundle.Load<Object>(file);
            // The caller gets a copy of its own, and the loaded template stays as it was. If
            // loading fails, the search goes on with the next bundle.
            return scene ? scene->CloneTemplate() : nullptr;
        }
        return nullptr;
    };
    if (auto scene = from(*mBuiltin)) return scene;
    for (auto& [key, open] : mOpen) {
        auto bundle = open.lock();
        if (!bundle) continue;
        if (auto scene = from(*bundle)) return scene;
    }
    return nullptr;
}

// ---- Faults ----

void Assets::Report(const std::string& line) {
    // Each text is told once, however often the same fault recurs.
    if (!mReported.insert(line).second) return;
    reporter ? reporter(line) : Log::Error("{}", line);
}

void Assets::ReportMissing(std::string_view path) {
    // While something is being read, its place goes in front, so that the line tells where the
    // path was written.
    Report(fmt::format("{}there is no asset \"{}\"", mReading ? mReading->place() + ": " : "", path));
}

// ---- As texts ----

std::string ToText(const SpritePtr& sprite) {
    return sprite ? sprite->path : std::string();
}

// A path that leads nowhere is told of here and gives null.
template <class T>
static bool FindByText(std::string_view path, std::shared_ptr<const T>& asset) {
    // An empty path means no asset on purpose and isn't reported.
    asset = path.empty() ? nullptr : Assets::I().Find<T>(std::string(path));
    if (!asset && !path.empty()) Assets::I().ReportMissing(path);
    // True even when nothing was found: the fault has been reported, and the field is left null.
    return true;
}

bool FromText(std::string_view path, SpritePtr& sprite) {
    return FindByText(path, sprite);
}

std::string ToText(const AnimationPtr& animation) {
    return animation ? animation->path : std::string();
}
bool FromText(std::string_view path, AnimationPtr& animation) {
    return FindByText(path, animation);
}

// A template is written as its name, where sprites and animations have a path; null becomes an
// empty text, which FromText turns back into null.
std::string ToText(const TemplatePtr& object) {
    return object ? object->name : std::string();
}
bool FromText(std::string_view path, TemplatePtr& object) {
    return FindByText(path, object);
}
