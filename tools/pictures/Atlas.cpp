#include "tools/pictures/Atlas.h"

#include <cstring>

#include "engine/Common.h"

// Pages are unpacked while a frame is drawn, so they are small. A picture that is larger has a page to itself.
static constexpr int LargestPage = 256, LargestTwinPage = 512;
// Around each picture its edge goes on for a pixel, so that it stays solid to its end when it is drawn at odd sizes.
// The free pixels behind that keep neighbours apart in the smaller copies that the renderer makes of a page.
static constexpr int Edge = 1, Gap = 4, Around = 2 * Edge + Gap;

struct Spot {
    int page = 0, x = 0, y = 0;
};

static int PageWidthFor(const std::vector<const Pixels*>& pictures, int largest) {
    int64_t area = 0;
    int widest = 0;
    for (auto* picture : pictures) {
        area += int64_t(picture->width + Around) * (picture->height + Around);
        widest = std::max(widest, picture->width + Around);
    }
    return std::min(std::max(widest, int(std::sqrt(double(area)) * 1.05)), largest);
}

// Rows of pictures, the highest first, on new pages behind those that are there.
static std::vector<Spot> FindSpots(const std::vector<const Pixels*>& pictures, int largest,
                                   std::vector<Pixels>& pages) {
    if (pictures.empty()) return {};
    const int pageWidth = PageWidthFor(pictures, largest);
    std::vector<size_t> order(pictures.size());
    for (size_t i = 0; i < order.size(); i++) order[i] = i;
    std::ranges::stable_sort(order, std::greater(), [&](size_t i) { return pictures[i]->height; });

    std::vector<Spot> spots(pictures.size());
    int page = int(pages.size()), x = 0, y = 0, rowHeight = 0;
    std::vector<Vec2> sizes(1);
    for (size_t i : order) {
        int width = pictures[i]->width + Around, height = pictures[i]->height + Around;
        if (x + width > pageWidth) x = 0, y += rowHeight, rowHeight = 0;
        bool isFull = y + height > largest || std::max(float(width), sizes.back().x) > largest;
        if (isFull && x + y > 0) page++, x = y = rowHeight = 0, sizes.emplace_back();
        spots[i] = {page, x + Edge, y + Edge};
        x += width;
        rowHeight = std::max(rowHeight, height);
        sizes.back() = {std::max(sizes.back().x, float(x)), std::max(sizes.back().y, float(y + rowHeight))};
    }
    for (Vec2 size : sizes) pages.emplace_back(int(size.x), int(size.y));
    return spots;
}

static void Place(const Pixels& picture, Spot spot, Pixels& page) {
    for (int y = -1; y <= picture.height; y++) {
        int from = std::clamp(y, 0, picture.height - 1);
        std::memcpy(page.At(spot.x, spot.y + y), picture.At(0, from), size_t(picture.width) * 4);
        std::memcpy(page.At(spot.x - 1, spot.y + y), picture.At(0, from), 4);
        std::memcpy(page.At(spot.x + picture.width, spot.y + y), picture.At(picture.width - 1, from), 4);
    }
}

Atlas PackAtlas(const std::string& name, const std::vector<const Picture*>& pictures) {
    std::vector<const Pixels*> ordinary, fine;
    for (auto* picture : pictures) {
        ordinary.push_back(&picture->pixels);
        if (picture->fine.width > 0) fine.push_back(&picture->fine);
    }
    Atlas atlas;
    const auto spots = FindSpots(ordinary, LargestPage, atlas.pages);
    const auto fineSpots = FindSpots(fine, LargestTwinPage, atlas.pages);
    auto fineSpot = fineSpots.begin();
    std::string sprites;
    for (size_t i = 0; i < pictures.size(); i++) {
        const Picture& p = *pictures[i];
        Place(p.pixels, spots[i], atlas.pages[spots[i].page]);
        auto [left, bottom, right, top] = p.slice;
        sprites += fmt::format(
            "{}\n\"{}\":{{\"page\":{},\"x\":{},\"y\":{},\"w\":{},\"h\":{},\"pivotX\":{},\"pivotY\":{},"
            "\"left\":{},\"bottom\":{},\"right\":{},\"top\":{},\"pixelsPerUnit\":{}",
            i ? "," : "", p.name, spots[i].page, spots[i].x, spots[i].y, p.pixels.width, p.pixels.height, p.pivot.x,
            p.pivot.y, left, bottom, right, top, p.pixelsPerUnit);
        if (p.fine.width > 0) {
            Spot spot = *fineSpot++;
            Place(p.fine, spot, atlas.pages[spot.page]);
            sprites += fmt::format(R"(,"finePage":{},"fineX":{},"fineY":{})", spot.page, spot.x, spot.y);
        }
        sprites += '}';
    }
    std::string pages;
    for (size_t i = 0; i < atlas.pages.size(); i++) pages += fmt::format("{}\"{}_{}.page\"", i ? "," : "", name, i);
    atlas.index = fmt::format("{{\"pages\":[{}],\n\"sprites\":{{{}\n}}}}\n", pages, sprites);
    return atlas;
}
