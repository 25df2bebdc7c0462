/*
 * Reads the index of an atlas and hands out its sprites, while the images behind them are unpacked
 * only when they are needed. A Page stands in as the texture: ToDraw unpacks it on first use and
 * enters it in mUnpacked, a list that all atlases share. ForgetIdlePages, meant to run once at the
 * end of each frame, drops the textures of pages not drawn lately; the next ToDraw unpacks them
 * again.
 */
#include "engine/asset/SpriteAtlas.h"

#include "engine/asset/Assets.h"
#include "engine/asset/PageFile.h"
#include "engine/draw/Renderer.h"
#include "engine/reflect/Json.h"

namespace {

struct Index {
    std::vector<std::string> pages;
    std::map<std::string, SpriteAtlas::Entry> sprites;
    RECORD(Index, pages, sprites)
};

}  // namespace

// Sprites share their pages, which may be drawn long after the bundle was closed.
class SpriteAtlas::Page : public Texture, public std::enable_shared_from_this<Page> {
public:
    Page(std::string file, std::shared_ptr<const BundleFiles> files)
        : mFile(std::move(file)), mFiles(std::move(files)) {}

    int Width() const override { return ToDraw() ? mTexture->Width() : 0; }
    int Height() const override { return ToDraw() ? mTexture->Height() : 0; }
    void Update(int, int, const Pixels&) override { throw std::logic_error("a page of an atlas can't be changed"); }
    const Texture* ToDraw() const override {
        // The end of this frame raises it to 0, which doesn't count as idle yet. Width and Height
        // come through here too, so asking for the size also keeps a page in use.
        idleFrames = -1;
        // A damaged page is not tried again and stays null. Without a renderer nothing is marked,
        // so a later call tries anew.
        if (!mTexture && !mIsDamaged) Unpack();
        return mTexture.get();
    }

    bool IsUnpacked() const { return mTexture != nullptr; }
    size_t Bytes() const { return mBytes; }
    void Forget() const { mTexture = nullptr; }

    // How many frames have ended since the one that drew it last.
    mutable int idleFrames = 0;

private:
    void Unpack() const {
        Renderer* renderer = Assets::I().renderer;
        if (!renderer) return;
        try {
            Pixels pixels = DecodePage(mFiles->Read(mFile));
            mBytes = pixels.rgba.size();
            mTexture = renderer->CreateTexture(pixels);
            // Entered only once the texture exists. ForgetIdlePages removes the entry of each page
            // it empties; if one stayed, unpacking again would list the page twice and its idle
            // frames would count double.
            mUnpacked.push_back(weak_from_this());
        } catch (const std::exception& error) {
            mIsDamaged = true;
            Assets::I().Report(fmt::format("{}: {}", mFiles->Place(mFile), error.what()));
        }
    }

    std::string mFile;
    std::shared_ptr<const BundleFiles> mFiles;
    mutable std::shared_ptr<Texture> mTexture;
    mutable size_t mBytes = 0;
    mutable bool mIsDamaged = false;
};

std::vector<std::weak_ptr<const SpriteAtlas::Page>> SpriteAtlas::mUnpacked;

void SpriteAtlas::ForgetIdlePages(int frames, size_t spareBytes) {
    std::vector<const Page*> idle;
    for (auto& known : mUnpacked) {
        if (auto page = known.lock(); page && ++page->idleFrames > 0) idle.push_back(page.get());
    }
    // The pages drawn most recently come first and use up the spare bytes, so the longest idle go.
    // With 100 spare bytes and three idle pages of 40, the sums are 40, 80 and 120, and only the
    // third is dropped for its size.
    std::ranges::stable_sort(idle, {}, &Page::idleFrames);
    size_t bytes = 0;
    for (const Page* page : idle) {
        bytes += page->Bytes();
        if (page->idleFrames > frames || bytes > spareBytes) page->Forget();
    }
    std::erase_if(mUnpacked, [](auto& known) { return known.expired() || !known.lock()->IsUnpacked(); });
}

SpriteAtlas::SpriteAtlas(const AssetFile& file) {
    Index index;
    try {
        index = FromJson<Index>(file.bytes);
    } catch (const JsonError& error) {
        throw std::runtime_error(fmt::format("{}: {}", file.place, error.what()));
    }
    for (auto& page : index.pages) mPages.push_back(std::make_shared<Page>(page, file.files));
    for (auto& [name, entry] : index.sprites) {
        // Each sprite needs a page, but a negative finePage means that it has no finer picture.
        // With two pages, 1 and -1 pass while 0 and 2 fail. Find relies on this when it indexes
        // mPages.
        if (entry.page < 0 || std::max(entry.page, entry.finePage) >= int(mPages.size()))
            throw std::runtime_error(fmt::format("{}: \"{}\" lies on no page", file.place, name));
        if (entry.w < 0 || entry.h < 0 || entry.pixelsPerUnit <= 0)
            throw std::runtime_error(fmt::format("{}: \"{}\" has an impossible size", file.place, name));
    }
    mEntries = std::move(index.sprites);
}

SpritePtr SpriteAtlas::Find(const std::string& path) const {
    auto found = mEntries.find(path);
    // A path that isn't in the index is tried by its last part: "icons/coin" as "coin". Both share
    // one Sprite, whose path is the one asked for first.
    if (found == mEntries.end()) found = mEntries.find(path.substr(path.rfind('/') + 1));
    if (found == mEntries.end()) return nullptr;

    SpritePtr& known = mSprites[found->first];
    if (!known) {
        const Entry& e = found->second;
        auto sprite = std::make_shared<Sprite>();
        sprite->path = path;
        if (Assets::I().renderer) sprite->texture = mPages[size_t(e.page)];
        sprite->source = {e.x, e.y, e.w, e.h};
        sprite->pivot = {e.pivotX, e.pivotY};
        sprite->pixelsPerUnit = e.pixelsPerUnit;
        sprite->border[0] = e.left, sprite->border[1] = e.bottom, sprite->border[2] = e.right,
        sprite->border[3] = e.top;
        // The function holds the page itself, so it works after the atlas is gone, and the finer
        // page is unpacked only when it is called.
        if (e.finePage >= 0) sprite->fineTexture = [page = mPages[size_t(e.finePage)]] { return page->ToDraw(); };
        sprite->fineCorner = {e.fineX, e.fineY};
        known = sprite;
    }
    return known;
}
