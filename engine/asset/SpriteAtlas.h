// The pictures of a bundle, packed onto small pages. A page is unpacked when one of its pictures is drawn, and its
// pixels are freed again when it has not been drawn for a while. So memory holds little more than what the screen shows,
// and no frame unpacks more than that.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/asset/Bundle.h"
#include "engine/draw/Sprite.h"

class SpriteAtlas {
public:
    // Reads the index, as the content builder writes it; throws std::runtime_error.
    explicit SpriteAtlas(const AssetFile& index);

    // The picture of this asset path, or null. The atlas of a folder knows the last part of the path, the built-in one
    // the whole path.
    SpritePtr Find(const std::string& path) const;

    // Called after each drawn frame. Frees the pages that have not been drawn for more than `frames` frames. Of the
    // other pages that this frame didn't draw, the most recently drawn stay, up to `spareBytes` of pixels.
    static void ForgetIdlePages(int frames = 1200, size_t spareBytes = 24 << 20);

    // How the index describes a picture: its place on the page and its edges in pixels.
    struct Entry {
        int page = 0;
        float x = 0, y = 0, w = 0, h = 0;
        float pivotX = 0.5f, pivotY = 0.5f;
        float left = 0, bottom = 0, right = 0, top = 0;
        float pixelsPerUnit = 100;
        // Where the double-resolution version of the picture lies, if there is one.
        int finePage = -1;
        float fineX = 0, fineY = 0;
        RECORD(Entry, page, x, y, w, h, pivotX, pivotY, left, bottom, right, top, pixelsPerUnit, finePage, fineX, fineY)
    };

private:
    class Page;
    // The pages of all atlases that are unpacked now.
    static std::vector<std::weak_ptr<const Page>> mUnpacked;

    std::map<std::string, Entry> mEntries;
    std::vector<std::shared_ptr<Page>> mPages;
    mutable std::map<std::string, SpritePtr> mSprites;
};

template <>
struct AssetForm<SpriteAtlas> {
    static constexpr std::string_view extensions[] = {".atlas"};
    static constexpr bool kept = true;
    static std::shared_ptr<const SpriteAtlas> Read(const AssetFile& file) {
        return std::make_shared<SpriteAtlas>(file);
    }
};
