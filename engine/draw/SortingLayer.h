// A drawing layer of the world, referred to by name. Layers are drawn from back to front. The game sets their names
// once, at its start.
#pragma once

#include <string>
#include <string_view>
#include <vector>

struct SortingLayer {
    int number = 0;  // from back to front

    bool operator==(const SortingLayer&) const = default;

    // All layers from back to front. Objects stand in the first one unless told otherwise.
    static void Name(std::vector<std::string> names);
};

std::string ToText(const SortingLayer& layer);
bool FromText(std::string_view name, SortingLayer& layer);
