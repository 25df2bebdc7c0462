// The pictures of a bundle, packed into a few large ones. A page is read when the first of its pictures is asked for.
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
    // Reads the pages of all its pictures now, for whoever has time now and none later. Fine twins wait for their turn.
    void ReadAhead() const;

    // Called after each drawn frame. Fine twins take four times the memory, so their pages stay only while they are drawn,
    // and for this many frames after that.
    static void ForgetIdleTwins(int frames = 1200);
    // The pictures of atlases whose names begin so must never hold up a frame: on a large screen their twins are read
    // together with them, and stay as long as they do.
    static inline std::string_view urgentNames;

    // How the index describes a picture: its place on the page and its edges in pixels.
    struct Entry {
        int page = 0;
        float x = 0, y = 0, w = 0, h = 0;
        float pivotX = 0.5f, pivotY = 0.5f;
        float left = 0, bottom = 0, right = 0, top = 0;
        float pixelsPerUnit = 100;
        // Where its twin of twice the size lies, if it has one.
        int finePage = -1;
        float fineX = 0, fineY = 0;
        RECORD(Entry, page, x, y, w, h, pivotX, pivotY, left, bottom, right, top, pixelsPerUnit, finePage, fineX, fineY)
    };

private:
    struct Page;
    std::function<const Texture*()> TwinOn(std::shared_ptr<Page> page) const;
    // The pages of twins that were read because they were drawn.
    static std::vector<std::weak_ptr<Page>> mTwinPages;

    std::string mName;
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
