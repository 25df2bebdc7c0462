/*
 * Reads and writes values of described types by walking the type description and the JSON side by
 * side. Reading parses the whole document first and then fills the value in place, and errors
 * collect their path on the way out. A type marked as followed switches itself and what lies
 * beneath it to other rules: keys must match exactly and be known, null is refused, and whole
 * numbers may come as true, false or fractions.
 */
#include "engine/reflect/Json.h"

#include <fmt/format.h>
#include <simdjson.h>

#include <cmath>

#include "engine/reflect/JsonValue.h"
#include "engine/reflect/Text.h"

namespace {

void WriteString(std::string_view text, std::string& out) {
    out += '"';
    for (char c : text) {
        switch (c) {
            case '"':
                out += "\\\"";
                break;
            case '\\':
                out += "\\\\";
                break;
            case '\n':
                out += "\\n";
                break;
            case '\r':
                out += "\\r";
                break;
            case '\t':
                out += "\\t";
                break;
            default:
                if (uint8_t(c) < 0x20) {
                    fmt::format_to(std::back_inserter(out), "\\u{:04x}", int(c));
                } else {
                    out += c;
                }
        }
    }
    out += '"';
}

void WriteReal(double number, std::string text, std::string& out) {
    // JSON has no notation for infinity or NaN.
    if (!std::isfinite(number)) {
        out += "null";
        return;
    }
    out += text;
    // Keeps real numbers recognizable as such: 3 becomes 3.0, while 1e20 and 0.5 stay.
    if (text.find_first_of(".e") == text.npos) out += ".0";
}

using Element = simdjson::dom::element;
using ElementType = simdjson::dom::element_type;

[[noreturn]] void Refuse(std::string_view expected) {
    throw JsonError(fmt::format("{} expected", expected));
}

// Runs a nested read and puts the place in front of its error, so that the message reads like a path.
template <class Place, class Read>
void At(const Place& place, Read read) {
    // Each level adds its place in front as the error passes through, so the outermost comes
    // first, as in "items: 2: a number expected".
    try {
        read();
    } catch (const JsonError& error) {
        throw JsonError(fmt::format("{}: {}", place, error.what()));
    }
}

void Read(const Type& type, void* value, Element json, bool followed);

void ReadNumber(const Type& type, void* value, Element json, bool followed) {
    if (type.kind == Type::Kind::Real) {
        double number;
        if (json.get(number)) Refuse("a number");
        if (type.size == 4) {
            *static_cast<float*>(value) = float(number);
        } else {
            *static_cast<double*>(value) = number;
        }
        return;
    }
    // Enumerations take a name or a number; a number goes on to the whole numbers below.
    if (type.kind == Type::Kind::Enum && json.is_string()) {
        if (!ReadText(type, value, json.get_string().value())) Refuse(type.enumeration().name);
        return;
    }
    // Read apart, because the upper half of this range doesn't fit the int64_t used for the
    // others.
    if (type.size == 8 && !type.isSigned) {
        if (json.get(*static_cast<uint64_t*>(value))) Refuse("a whole number of 64 bits without sign");
        return;
    }
    int64_t number = 0;
    // get returns an error code, so true means failure.
    bool read = !json.get(number);
    if (followed && json.is_bool()) {
        number = json.get_bool().value();
        read = true;
    } else if (followed && json.is_double()) {
        // Rounds halves to the even neighbour in the default rounding mode: 2.5 gives 2 and 3.5
        // gives 4.
        double nearest = std::nearbyint(json.get_double().value());
        // 2^63 is the first double above the range of int64_t, and converting it or anything
        // larger would be undefined.
        read = std::abs(nearest) < 0x1p63;
        if (read) number = int64_t(nearest);
    }
    if (!read || !StoreInteger(type, value, number)) {
        Refuse(fmt::format("a whole number of {} bits", type.size * 8));
    }
}

// Fields whose keys don't occur keep the values they had.
void ReadClass(const Type& type, void* value, Element json, bool followed) {
    simdjson::dom::object object;
    if (json.get(object)) Refuse("an object");
    const ClassInfo& info = type.classInfo();
    size_t hint = 0;
    for (auto [key, member] : object) {
        // Without fields no key could match, so the members needn't be walked. Followed types go
        // on, since there each unknown key is an error.
        if (info.fields.empty() && !followed) return;
        const Field* field = followed ? info.Find(key) : info.FindAnyCase(key, hint);
        if (!field && followed) Refuse(fmt::format("no key \"{}\"", key));
        // The path shows the field's declared name, which may differ in case from the key in the
        // text.
        if (field) At(field->name, [&, member = member] { Read(*field->type, field->In(value), member, followed); });
    }
}

void Read(const Type& type, void* value, Element json, bool followed) {
    // Comes before the handling of null, so a nested null is kept as text like anything else.
    if (&type == &typeOf<JsonValue>) {
        static_cast<JsonValue*>(value)->json = simdjson::minify(json);
        return;
    }
    // Passed down by value: it holds for all that is nested here, but not for siblings of this
    // value.
    followed |= type.followed;
    // Outside followed types, null empties what can be empty and leaves a class as it was.
    // Numbers, truth values, enumerations, parsed values and references have no such state and
    // refuse it.
    if (json.is_null()) {
        if (followed) Refuse("a value, not null,");
        switch (type.kind) {
            case Type::Kind::Text:
                static_cast<std::string*>(value)->clear();
                return;
            case Type::Kind::List:
            case Type::Kind::Map:
            case Type::Kind::Holder:
                type.clear(value);
                return;
            case Type::Kind::Class:
                return;
            default:
                Refuse("a value, not null,");
        }
    }
    switch (type.kind) {
        case Type::Kind::Bool:
            if (json.get(*static_cast<bool*>(value))) Refuse("true or false");
            return;
        case Type::Kind::Integer:
        case Type::Kind::Real:
        case Type::Kind::Enum:
            ReadNumber(type, value, json, followed);
            return;
        case Type::Kind::Text: {
            std::string_view text;
            if (json.get(text)) Refuse("a text");
            *static_cast<std::string*>(value) = text;
            return;
        }
        case Type::Kind::Value: {
            std::string_view text;
            std::string number;
            // A type with its own parser also takes a bare number, handed over in its JSON
            // notation: 12 arrives as the text "12".
            if (json.get(text)) {
                if (!json.is_number()) Refuse("a text");
                // The text is only a view, so the string behind it must live until the parsing is
                // done.
                text = number = simdjson::minify(json);
            }
            if (!type.parse(value, text)) Refuse("a readable text");
            return;
        }
        case Type::Kind::Class:
            ReadClass(type, value, json, followed);
            return;
        case Type::Kind::List: {
            simdjson::dom::array array;
            if (json.get(array)) Refuse("a list");
            size_t index = 0;
            for (Element item : array) {
                At(index++, [&] {
                    // A missing record would fail whoever walks the list later.
                    if (item.is_null() && type.element->kind == Type::Kind::Holder) Refuse("a record, not null,");
                    // The new element is filled through the callback, with its index in front of
                    // any error.
                    type.append(value, [&](void* element) { Read(*type.element, element, item, followed); });
                });
            }
            return;
        }
        case Type::Kind::Map: {
            simdjson::dom::object object;
            if (json.get(object)) Refuse("an object");
            for (auto [key, member] : object) {
                // Keys are texts in JSON whatever the map's key type, so they are converted like
                // other texts.
                auto fillKey = [&, key = key](void* into) {
                    if (!ReadText(*type.key, into, key)) Refuse("another key");
                };
                auto fillValue = [&, member = member](void* into) { Read(*type.element, into, member, followed); };
                At(key, [&] { type.insert(value, fillKey, fillValue); });
            }
            return;
        }
        case Type::Kind::Holder:
            // Null never arrives here: it was refused or has cleared the holder above.
            type.hold(value, [&](void* held) { Read(*type.element, held, json, followed); });
            return;
        case Type::Kind::Reference:
            Refuse("no reference to an object");
    }
}

}  // namespace

// Appends to the text without clearing it, so that nested values can write into the same string.
void WriteJson(const Type& type, const void* value, std::string& out) {
    if (&type == &typeOf<JsonValue>) {
        // Already JSON, so it goes in without quotes or escapes.
        out += static_cast<const JsonValue*>(value)->json;
        return;
    }
    switch (type.kind) {
        case Type::Kind::Bool:
        case Type::Kind::Integer:
            out += WriteText(type, value);
            return;
        case Type::Kind::Enum:
            // Written as a number, although the reader takes names as well.
            out += fmt::to_string(LoadInteger(type, value));
            return;
        case Type::Kind::Real:
            // Widening a float serves only the test for finite numbers; the digits come from
            // WriteText, which still sees the original type.
            WriteReal(type.size == 4 ? *static_cast<const float*>(value) : *static_cast<const double*>(value),
                      WriteText(type, value), out);
            return;
        case Type::Kind::Text:
            WriteString(*static_cast<const std::string*>(value), out);
            return;
        case Type::Kind::Value:
            WriteString(type.format(value), out);
            return;
        case Type::Kind::Class: {
            out += '{';
            bool first = true;
            for (auto& field : type.classInfo().fields) {
                if (!first) out += ',';
                first = false;
                WriteString(field.name, out);
                out += ':';
                WriteJson(*field.type, field.In(value), out);
            }
            out += '}';
            return;
        }
        case Type::Kind::List: {
            out += '[';
            bool first = true;
            type.each(value, [&](const void* element) {
                if (!first) out += ',';
                first = false;
                WriteJson(*type.element, element, out);
            });
            out += ']';
            return;
        }
        case Type::Kind::Map: {
            out += '{';
            bool first = true;
            // Called before each value, so the comma between pairs belongs here. Keys of any type
            // end up in quotes, such as "7" for a number.
            auto writeKey = [&](const void* key) {
                if (!first) out += ',';
                first = false;
                WriteString(WriteText(*type.key, key), out);
                out += ':';
            };
            type.eachPair(value, writeKey, [&](const void* member) { WriteJson(*type.element, member, out); });
            out += '}';
            return;
        }
        case Type::Kind::Holder: {
            const void* held = type.held(value);
            if (held) {
                WriteJson(*type.element, held, out);
            } else {
                // Outside followed types this reads back as an empty holder.
                out += "null";
            }
            return;
        }
        case Type::Kind::Reference:
            out += "null";
            return;
    }
}

// The value is filled as the walk goes on, so after a JsonError it may be partly changed.
void ReadJson(const Type& type, void* value, std::string_view json) {
    // The parser keeps its buffers between documents.
    thread_local simdjson::dom::parser parser;
    // Points into the parser's buffers and holds only until the next parse on this thread.
    Element document;
    if (auto error = parser.parse(json.data(), json.size()).get(document)) {
        throw JsonError(simdjson::error_message(error));
    }
    // Refused here because Read would quietly empty a list, map or holder, or leave a class
    // unchanged.
    if (document.is_null()) Refuse("a value, not null,");
    Read(type, value, document, false);
}
