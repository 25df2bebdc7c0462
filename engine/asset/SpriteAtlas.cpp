#include "engine/asset/SpriteAtlas.h"

#include "engine/asset/Assets.h"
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

SpriteAtlas::SpriteAtlas(const AssetFile& file) : mFiles(file.files) {
    Index index;
    try {
        index = FromJson<Index>(file.bytes);
    } catch (const JsonError& error) {
        throw std::runtime_error(fmt::format("{}: {}", file.place, error.what()));
    }
    for (auto& page : index.pages) mPages.push_back({page, nullptr});
    for (auto& [name, entry] : index.sprites) {
        if (entry.page < 0 || entry.page >= int(mPages.size()))
            throw std::runtime_error(fmt::format("{}: \"{}\" lies on no page", file.place, name));
        if (entry.w < 0 || entry.h < 0 || entry.pixelsPerUnit <= 0)
            throw std::runtime_error(fmt::format("{}: \"{}\" has an impossible size", file.place, name));
    }
    mEntries = std::move(index.sprites);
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
        sprite->texture = TextureOf(mPages[size_t(e.page)]);
        sprite->source = {e.x, e.y, e.w, e.h};
        sprite->pivot = {e.pivotX, e.pivotY};
        sprite->pixelsPerUnit = e.pixelsPerUnit;
        sprite->border[0] = e.left, sprite->border[1] = e.bottom, sprite->border[2] = e.right,
        sprite->border[3] = e.top;
        known = sprite;
    }
    return known;
}

std::shared_ptr<Texture> SpriteAtlas::TextureOf(Page& page) const {
    Renderer* renderer = Assets::I().renderer;
    if (page.read || !renderer) return page.texture;
    page.read = true;
    try {
        std::string bytes = mFiles->Read(page.file);
        page.texture =
            renderer->CreateTexture(DecodePicture({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()}));
    } catch (const std::exception& error) {
        Assets::I().Report(fmt::format("{}: {}", mFiles->Place(page.file), error.what()));
    }
    return page.texture;
}
