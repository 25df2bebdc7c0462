#include "engine/asset/SpriteAtlas.h"

#include "engine/asset/Assets.h"
#include "engine/draw/LargeScreen.h"
#include "engine/draw/Pixels.h"
#include "engine/draw/Renderer.h"
#include "engine/reflect/Json.h"

namespace {

struct Index {
    std::vector<std::string> pages;
    std::map<std::string, SpriteAtlas::Entry> sprites;
    RECORD(Index, pages, sprites)
};

}  // namespace

// Sprites share the pages of their fine twins, which may be needed only after the bundle was closed.
struct SpriteAtlas::Page {
    std::string file;
    std::shared_ptr<const BundleFiles> files;
    std::shared_ptr<Texture> texture;
    bool read = false;
    int idleFrames = 0;

    const std::shared_ptr<Texture>& Get() {
        Renderer* renderer = Assets::I().renderer;
        if (read || !renderer) return texture;
        read = true;
        try {
            std::string bytes = files->Read(file);
            texture =
                renderer->CreateTexture(DecodePicture({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()}));
        } catch (const std::exception& error) {
            Assets::I().Report(fmt::format("{}: {}", files->Place(file), error.what()));
        }
        return texture;
    }
};

std::vector<std::weak_ptr<SpriteAtlas::Page>> SpriteAtlas::mTwinPages;

void SpriteAtlas::ForgetIdleTwins(int frames) {
    std::erase_if(mTwinPages, [&](const std::weak_ptr<Page>& known) {
        auto page = known.lock();
        if (page && page->idleFrames++ < frames) return false;
        if (page) page->texture = nullptr, page->read = false;
        return true;
    });
}

SpriteAtlas::SpriteAtlas(const AssetFile& file) : mName(file.name) {
    Index index;
    try {
        index = FromJson<Index>(file.bytes);
    } catch (const JsonError& error) {
        throw std::runtime_error(fmt::format("{}: {}", file.place, error.what()));
    }
    for (auto& page : index.pages) mPages.push_back(std::make_shared<Page>(Page{page, file.files}));
    for (auto& [name, entry] : index.sprites) {
        if (entry.page < 0 || std::max(entry.page, entry.finePage) >= int(mPages.size()))
            throw std::runtime_error(fmt::format("{}: \"{}\" lies on no page", file.place, name));
        if (entry.w < 0 || entry.h < 0 || entry.pixelsPerUnit <= 0)
            throw std::runtime_error(fmt::format("{}: \"{}\" has an impossible size", file.place, name));
    }
    mEntries = std::move(index.sprites);
}

std::function<const Texture*()> SpriteAtlas::TwinOn(std::shared_ptr<Page> page) const {
    Renderer* renderer = Assets::I().renderer;
    bool isUrgent = !urgentNames.empty() && mName.starts_with(urgentNames);
    if (isUrgent && renderer && IsLargeScreen(renderer->Size())) page->Get();
    return [page] {
        if (!page->read) mTwinPages.push_back(page);
        page->idleFrames = 0;
        return page->Get().get();
    };
}

void SpriteAtlas::ReadAhead() const {
    for (auto& [name, entry] : mEntries) mPages[size_t(entry.page)]->Get();
}

SpritePtr SpriteAtlas::Find(const std::string& path) const {
    auto found = mEntries.find(path);
    if (found == mEntries.end()) found = mEntries.find(path.substr(path.rfind('/') + 1));
    if (found == mEntries.end()) return nullptr;

    SpritePtr& known = mSprites[found->first];
    if (!known) {
        const Entry& e = found->second;
        auto sprite = std::make_shared<Sprite>();
        sprite->path = path;
        sprite->texture = mPages[size_t(e.page)]->Get();
        sprite->source = {e.x, e.y, e.w, e.h};
        sprite->pivot = {e.pivotX, e.pivotY};
        sprite->pixelsPerUnit = e.pixelsPerUnit;
        sprite->border[0] = e.left, sprite->border[1] = e.bottom, sprite->border[2] = e.right,
        sprite->border[3] = e.top;
        if (e.finePage >= 0) sprite->fineTexture = TwinOn(mPages[size_t(e.finePage)]);
        sprite->fineCorner = {e.fineX, e.fineY};
        known = sprite;
    }
    return known;
}
