/*
 * Converts single values to and from text by switching on the kind of their Type. ReadText and
 * WriteText call themselves with the element type for what lists and holders contain. Integers and
 * enumerations pass through int64_t by way of LoadInteger and StoreInteger, except unsigned 64-bit
 * integers, which are parsed and printed directly. Classes, maps and references have no text here:
 * reading them gives false, writing them an empty string.
 */
#include "engine/reflect/Text.h"

#include <fmt/format.h>

#include <charconv>
#include <cstring>
#include <limits>

#include "engine/reflect/Letters.h"

namespace {

template <class Number>
bool ParseNumber(std::string_view text, Number& number) {
    text = Trimmed(text);
    // std::from_chars takes no leading plus, so one is dropped and "+5" reads as 5. "+-5" keeps
    // its plus and fails.
    if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
    Number parsed{};
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), parsed);
    // The number must fill the whole text: for "12px" the end lies at the "p", so it is rejected.
    if (error != std::errc() || end != text.data() + text.size() || text.empty()) return false;
    // "inf" and "nan" are numbers to the library; a size or a price they are not.
    if constexpr (std::is_floating_point_v<Number>) {
        if (!std::isfinite(parsed)) return false;
    }
    number = parsed;
    return true;
}

// Returns true even when items fail: append drops an element whose visitor returns false, so
// "1;x;3" gives the integers 1 and 3.
bool ReadList(const Type& type, void* list, std::string_view text) {
    type.clear(list);
    while (!text.empty()) {
        size_t end = std::min(text.find(';'), text.size());
        std::string_view item = text.substr(0, end);
        // Takes the separator along with the item. The last item has none, and the limit keeps end
        // + 1 within the text.
        text.remove_prefix(std::min(end + 1, text.size()));
        type.append(list, [&](void* element) { return ReadText(*type.element, element, item); });
    }
    return true;
}

}  // namespace

// The size and sign choose the type whose bytes are copied: the byte 0xFF gives -1 when signed and
// 255 when not. An unsigned 64-bit number above the int64_t range would come out negative, so
// WriteText handles those before calling this.
int64_t LoadInteger(const Type& type, const void* value) {
    auto load = [&]<class T>(T number) {
        std::memcpy(&number, value, sizeof number);
        return int64_t(number);
    };
    switch (type.size) {
        case 1:
            return type.isSigned ? load(int8_t()) : load(uint8_t());
        case 2:
            return type.isSigned ? load(int16_t()) : load(uint16_t());
        case 4:
            return type.isSigned ? load(int32_t()) : load(uint32_t());
        default:
            return load(int64_t());
    }
}

bool StoreInteger(const Type& type, void* value, int64_t number) {
    auto store = [&]<class T>(T) {
        // std::in_range compares true values across signedness, so -1 doesn't pass for a large
        // unsigned number. 300 for one unsigned byte returns false before anything is written.
        if (!std::in_range<T>(number)) return false;
        T narrow = T(number);
        std::memcpy(value, &narrow, sizeof narrow);
        return true;
    };
    switch (type.size) {
        case 1:
            return type.isSigned ? store(int8_t()) : store(uint8_t());
        case 2:
            return type.isSigned ? store(int16_t()) : store(uint16_t());
        case 4:
            return type.isSigned ? store(int32_t()) : store(uint32_t());
        default:
            return type.isSigned ? store(int64_t()) : store(uint64_t());
    }
}

bool ReadText(const Type& type, void* value, std::string_view text) {
    switch (type.kind) {
        case Type::Kind::Bool: {
            std::string_view word = Trimmed(text);
            bool yes = word == "1" || SameIgnoringCase(word, "true");
            if (!yes && word != "0" && !SameIgnoringCase(word, "false")) return false;
            *static_cast<bool*>(value) = yes;
            return true;
        }
        case Type::Kind::Integer: {
            // Numbers above the int64_t range would fail on the path below.
            if (type.size == 8 && !type.isSigned) return ParseNumber(text, *static_cast<uint64_t*>(value));
            int64_t number = 0;
            return ParseNumber(text, number) && StoreInteger(type, value, number);
        }
        case Type::Kind::Real:
            return type.size == 4 ? ParseNumber(text, *static_cast<float*>(value))
                                  : ParseNumber(text, *static_cast<double*>(value));
        case Type::Kind::Text:
            *static_cast<std::string*>(value) = text;
            return true;
        case Type::Kind::Enum: {
            std::string_view word = Trimmed(text);
            int64_t number = 0;
            // A number is stored without asking whether a member has it, so the digits that
            // WriteText gives for a nameless value can be read back.
            if (!ParseNumber(word, number)) {
                auto member = type.enumeration().ValueOf(word);
                if (!member) return false;
                number = *member;
            }
            return StoreInteger(type, value, number);
        }
        case Type::Kind::Value:
            return type.parse(value, text);
        case Type::Kind::List:
            return ReadList(type, value, text);
        case Type::Kind::Holder: {
            // An empty text means no value, whatever the element type, and matches what WriteText
            // gives for an empty holder.
            if (text.empty()) {
                type.clear(value);
                return true;
            }
            // hold creates a value when there is none, so the earlier state is noted first. If
            // reading then fails, a value created just for this is removed again, while one that
            // was there stays.
            bool read = false, held = type.held(value);
            type.hold(value, [&](void* inside) { read = ReadText(*type.element, inside, text); });
            if (!read && !held) type.clear(value);
            return read;
        }
        default:
            return false;
    }
}

std::string WriteText(const Type& type, const void* value) {
    switch (type.kind) {
        case Type::Kind::Bool:
            return *static_cast<const bool*>(value) ? "true" : "false";
        case Type::Kind::Integer:
            if (type.size == 8 && !type.isSigned) return fmt::to_string(*static_cast<const uint64_t*>(value));
            return fmt::to_string(LoadInteger(type, value));
        case Type::Kind::Real:
            return type.size == 4 ? fmt::to_string(*static_cast<const float*>(value))
                                  : fmt::to_string(*static_cast<const double*>(value));
        case Type::Kind::Text:
            return *static_cast<const std::string*>(value);
        case Type::Kind::Enum: {
            int64_t number = LoadInteger(type, value);
            std::string_view name = type.enumeration().NameOf(number);
            return name.empty() ? fmt::to_string(number) : std::string(name);
        }
        case Type::Kind::Value:
            return type.format(value);
        case Type::Kind::List: {
            std::string joined;
            bool first = true;
            type.each(value, [&](const void* element) {
                // A flag is needed because joined may still be empty after an empty first item: ""
                // and "a" give ";a".
                if (!first) joined += ';';
                first = false;
                joined += WriteText(*type.element, element);
            });
            return joined;
        }
        case Type::Kind::Holder: {
            const void* held = type.held(value);
            return held ? WriteText(*type.element, held) : std::string();
        }
        default:
            return {};
    }
}
