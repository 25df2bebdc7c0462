/*
 * Shows one cell for each item, cloning the first child when cells run out and vacating those left
 * over.
 */
#include "engine/ui/Repeater.h"

void Repeater::SetCount(int count) {
    size_t shown = size_t(std::max(count, 0));
    for (size_t i = 0; i < shown; ++i) Cell(i).SetActive(true);
    HideFrom(shown);
}

Object& Repeater::Cell(size_t index) {
    auto& cells = Host().Children();
    if (cells.empty()) throw std::logic_error(Path() + " has no child to repeat");
    // Copied at the first call, before Show has filled a cell.
    if (!mPattern) mPattern = cells.front()->CloneTemplate();
    return index < cells.size() ? *cells[index] : mPattern->Clone(&Host());
}

void Repeater::HideFrom(size_t index) {
    for (auto& cells = Host().Children(); index < cells.size(); ++index) ShownItems::Vacate(*cells[index]);
}
