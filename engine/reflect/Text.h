// One value from a text and back, for table cells, template attributes and arguments of actions. Numbers don't depend
// on the device's language.
#pragma once

#include <string>
#include <string_view>

#include "engine/reflect/Type.h"

// Reads the text as a value of this type; false leaves the value unchanged. White space around numbers is allowed, a
// boolean is true, false, 1 or 0, an enumeration takes a member's name or its number. A list takes its items separated
// by ";" and loses those that don't convert; an empty text gives an empty list.
bool ReadText(const Type& type, void* value, std::string_view text);

// The text that ReadText reads back.
std::string WriteText(const Type& type, const void* value);

template <class T>
bool ReadText(std::string_view text, T& value) {
    return ReadText(typeOf<T>, &value, text);
}

// Type-erased access to integers of any width. Storing fails when the number doesn't fit.
int64_t LoadInteger(const Type& type, const void* value);
bool StoreInteger(const Type& type, void* value, int64_t number);
