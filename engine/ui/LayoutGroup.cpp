/*
 * Works out where the children of an element stand, one axis at a time: Measure says how much they
 * need, and Place divides the size that the element gets. `wanted` includes a child's margins,
 * while `at` and `size` leave them out. A Grid has to be placed along x before it is measured
 * along y, because its number of columns can depend on the width stored there.
 */
#include "engine/ui/LayoutGroup.h"

#include "engine/Common.h"

namespace {
float Pivot(const Anchor& align, int axis) {
    // Along y the children are counted from the top.
    return axis == 0 ? align.pivot.x : 1 - align.pivot.y;
}
bool Stretches(const Anchor& align, int axis) {
    return axis == 0 ? align.min.x != align.max.x : align.min.y != align.max.y;
}
}  // namespace

float LayoutGroup::MeasureAcross(int axis, std::span<const Item> items) const {
    // Stays negative only if no child names a size; an element without children needs just its
    // padding.
    float most = -1;
    for (auto& item : items) most = std::max(most, item.wanted);
    return most < 0 && !items.empty() ? -1 : std::max(most, 0.f) + Before(axis) + After(axis);
}

void LayoutGroup::PlaceAcross(int axis, Item& item, float size) const {
    float room = size - Before(axis) - After(axis) - item.before - item.after;
    float wanted = item.wanted - item.before - item.after;
    // A fixed child keeps its size even when it sticks out, and the pivot divides the excess: 120
    // in a room of 100, centred, begins 10 early.
    bool fills = item.wanted < 0 || (!item.fixed && (Stretches(align, axis) || wanted > room));
    item.size = fills ? std::max(room, 0.f) : wanted;
    item.at = Before(axis) + item.before + (room - item.size) * Pivot(align, axis);
}

float Stack::Measure(int axis, std::span<const Item> items) {
    if (axis != Axis()) return MeasureAcross(axis, items);
    float sum = Before(axis) + After(axis) + spacing * float(std::max<size_t>(items.size(), 1) - 1);
    for (auto& item : items) {
        if (item.wanted < 0 || item.rect->grow > 0) return -1;
        sum += item.wanted;
    }
    return sum;
}

void Stack::Place(int axis, std::span<Item> items, float size) {
    if (items.empty()) return;
    if (axis != Axis()) {
        for (auto& item : items) PlaceAcross(axis, item, size);
        return;
    }
    float left = size - Before(axis) - After(axis) - spacing * float(items.size() - 1);
    float shares = 0, flexible = 0;
    auto share = [](const Item& item) { return item.wanted < 0 ? std::max(item.rect->grow, 1.f) : item.rect->grow; };
    for (auto& item : items) {
        shares += share(item);
        item.size = item.wanted < 0 ? 0 : item.wanted - item.before - item.after;
        left -= item.size + item.before + item.after;
        if (!item.fixed) flexible += item.size;
    }
    // With 90 left, shares of 1 and 2 add 30 and 60. With 20 missing, flexible sizes of 60 and 40
    // are scaled by 0.8 to 48 and 32.
    for (auto& item : items) {
        if (left > 0 && shares > 0) item.size += left * share(item) / shares;
        // Too little room: texts and others that only ask for a size give way.
        if (left < 0 && !item.fixed && flexible > 0) item.size *= std::max(0.f, 1 + left / flexible);
    }
    float at = Before(axis);
    if (left > 0 && shares == 0) at += left * Pivot(align, axis);
    for (auto& item : items) {
        item.at = at + item.before;
        at = item.at + item.size + item.after + spacing;
    }
}

int Grid::Columns(size_t items) const {
    if (columns > 0) return columns;
    if (cellWidth <= 0) return int(std::max<size_t>(items, 1));
    float room = mWidth - padding.Width() + spacing;
    // A line of n cells has n - 1 gaps, hence the spacing added above: 290 between the paddings
    // becomes 300 and takes 3 cells of 90 with gaps of 10. The 0.01 keeps rounding from losing the
    // last one.
    return std::max(1, int((room + 0.01f) / (cellWidth + spacing)));
}

float Grid::CellHeight(std::span<const Item> items) const {
    if (cellHeight >= 0) return cellHeight;
    float most = 0;
    for (auto& item : items) most = std::max(most, item.wanted);
    return most;
}

float Grid::Measure(int axis, std::span<const Item> items) {
    if (axis == 0) {
        if (columns <= 0 || cellWidth < 0) return -1;
        return padding.Width() + float(columns) * (cellWidth + spacing) - spacing;
    }
    int lines = int(items.size() + Columns(items.size()) - 1) / Columns(items.size());
    // Without lines there is no last gap to take back below.
    if (lines == 0) return padding.Height();
    return padding.Height() + float(lines) * (CellHeight(items) + LineSpacing()) - LineSpacing();
}

void Grid::Place(int axis, std::span<Item> items, float size) {
    if (items.empty()) return;
    if (axis == 0) mWidth = size;
    int across = Columns(items.size()), lines = int(items.size() + across - 1) / across;
    int count = axis == 0 ? across : lines;
    float gap = axis == 0 ? spacing : LineSpacing();
    float room = size - Before(axis) - After(axis);
    // Automatic columns share the width without the gaps: a room of 320 with 3 columns and gaps of
    // 10 gives 330 / 3 - 10 = 100 each.
    float cell = axis == 1 ? CellHeight(items) : cellWidth >= 0 ? cellWidth : (room + gap) / float(count) - gap;
    // The full grid is aligned as one block, so an incomplete last line keeps to the columns above
    // it.
    float start = Before(axis) + (room - (cell + gap) * float(count) + gap) * Pivot(align, axis);
    for (size_t i = 0; i < items.size(); ++i) {
        int index = axis == 0 ? int(i) % across : int(i) / across;
        items[i].at = start + float(index) * (cell + gap) + items[i].before;
        items[i].size = cell - items[i].before - items[i].after;
    }
}
