// What the records shared with the server have in common. A record is a plain struct whose field names are the keys of
// its JSON, spelled as the server spells them. Times in whole numbers are seconds since 1970, a `tid` is the key of the
// thing's row in its design table.
#pragma once

#include "engine/reflect/Type.h"

// Records that a screen may go on showing while the list around them changes.
template <class T>
using Records = std::vector<Shared<T>>;

// The index of the first element that meets the condition, or -1.
int FindIndex(const auto& list, auto condition) {
    int index = 0;
    for (auto& element : list) {
        if (condition(element)) return index;
        ++index;
    }
    return -1;
}

// The first such element; an empty one when there is none.
auto Find(const auto& list, auto condition) {
    int index = FindIndex(list, condition);
    return index < 0 ? std::decay_t<decltype(list[0])>() : list[size_t(index)];
}

bool Exists(const auto& list, auto condition) {
    return FindIndex(list, condition) >= 0;
}

// Replaces the first element that meets the condition, or else appends `element`.
void AddOrReplace(auto& list, auto element, auto condition) {
    int index = FindIndex(list, condition);
    if (index < 0) {
        list.push_back(std::move(element));
    } else if constexpr (requires { list.Replace(0, element); }) {
        list.Replace(size_t(index), std::move(element));
    } else {
        list[size_t(index)] = std::move(element);
    }
}
