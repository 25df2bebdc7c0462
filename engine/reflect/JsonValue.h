// A JSON value of any kind, kept as text until the caller knows its type. A list of these is an array of mixed values,
// such as [0,"hi",{"uid":5}].
#pragma once

#include "engine/reflect/Json.h"

struct JsonValue {
    std::string json = "null";
    RECORD(JsonValue, json)

    template <class T>
    static JsonValue Of(const T& value) {
        return {ToJson(value)};
    }
    // Throws JsonError when the value is of another kind.
    template <class T>
    T As() const {
        return FromJson<T>(json);
    }
};
