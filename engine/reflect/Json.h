// Records as JSON. Keys are the field names in their declared order; reading matches a key exactly or else ignoring
// case, keeps the default of a field whose key is missing and skips keys that name no field. Enumerations travel as
// numbers, values with a text form of their own as strings, an absent value as null. What an Observable holds is read
// by rules of its own: every key must be known and every value present, while a whole number may come as any number or
// as a boolean.
#pragma once

#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/reflect/Type.h"

// A text that isn't JSON, or a value that its field can't take; the message names the field.
struct JsonError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

void WriteJson(const Type& type, const void* value, std::string& out);
void ReadJson(const Type& type, void* value, std::string_view json);

template <class T>
std::string ToJson(const T& value) {
    std::string out;
    WriteJson(typeOf<T>, &value, out);
    return out;
}

// Reads into a new value. Throws JsonError.
template <class T>
T FromJson(std::string_view json) {
    T value{};
    ReadJson(typeOf<T>, &value, json);
    return value;
}
