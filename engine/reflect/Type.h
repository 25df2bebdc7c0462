// What the program knows of its own types while it runs. Every class names its fields once (RECORD below, COMPONENT in
// engine/object/Component.h); JSON, tables, templates and the cloning of objects all read that one description. It is a
// plain table of names, offsets and type operations, so that hundreds of classes compile in seconds.
#pragma once

#include <cstddef>
#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <vector>

#include "engine/reflect/Enum.h"
#include "engine/reflect/ForEach.h"

struct ClassInfo;

// A record held by shared pointer. It stays valid for the screens that show it when its list or table is replaced.
template <class T>
using Shared = std::shared_ptr<T>;

// A non-owning reference to a function that works on a value in place. The function may return false to have the value
// discarded.
class Visit {
public:
    template <class F>
    Visit(F&& call)
        : mCall([](void* context, void* value) {
              auto& function = *static_cast<std::remove_reference_t<F>*>(context);
              if constexpr (std::is_void_v<decltype(function(value))>) {
                  function(value);
                  return true;
              } else {
                  return bool(function(value));
              }
          }),
          mContext(const_cast<void*>(static_cast<const void*>(&call))) {}
    bool operator()(void* value) const { return mCall(mContext, value); }
    bool operator()(const void* value) const { return mCall(mContext, const_cast<void*>(value)); }

private:
    bool (*mCall)(void*, void*);
    void* mContext;
};

// The operations of one type. Which of them are set depends on the kind.
struct Type {
    enum class Kind : uint8_t {
        Bool,
        Integer,
        Real,
        Text,
        Enum,
        Value,      // one thing with a text form of its own: a date, a big number, a colour
        Class,      // fields
        List,       //
        Map,        //
        Holder,     // holds one value or none: std::optional, Shared, observable values
        Reference,  // points to a living object
    };

    Kind kind;
    uint8_t size = 0;       // of Integer, Real and Enum, in bytes
    bool isSigned = false;  // of Integer
    bool followed = false;  // of Holder: it is an observable value

    const EnumInfo& (*enumeration)() = nullptr;
    const ClassInfo& (*classInfo)() = nullptr;
    const Type* element = nullptr;  // of List, Map and Holder
    const Type* key = nullptr;      // of Map

    std::string (*format)(const void* value) = nullptr;           // Value
    bool (*parse)(void* value, std::string_view text) = nullptr;  // Value; false leaves it unchanged

    void (*each)(const void* list, Visit visit) = nullptr;  // List
    void (*append)(void* list, Visit fill) = nullptr;       // List: appends an element unless `fill` rejects it
    void (*clear)(void* value) = nullptr;                   // List, Map, Holder, Reference
    void (*eachPair)(const void* map, Visit key, Visit value) = nullptr;  // Map: key and value in turn
    void (*insert)(void* map, Visit fillKey, Visit fillValue) = nullptr;  // Map
    const void* (*held)(const void* holder) = nullptr;                    // Holder: null when it holds none
    void (*hold)(void* holder, Visit fill) = nullptr;                     // Holder: fills what it holds or a new one

    // Reference: points it at the object, or at the component of its type there; false when there is none.
    bool (*refer)(void* reference, void* object) = nullptr;
    // Reference: the object that it points to, or that owns the component it points to; null if none.
    void* (*referred)(const void* reference) = nullptr;
};

template <class T>
struct TypeOf;

template <class T>
inline constexpr Type typeOf = TypeOf<T>::Describe();

struct Field {
    std::string_view name;
    uint32_t offset;
    const Type* type;
    // Set only for the fields of components, which need it for cloning.
    void (*copy)(void* to, const void* from) = nullptr;

    void* In(void* object) const { return static_cast<char*>(object) + offset; }
    const void* In(const void* object) const { return static_cast<const char*>(object) + offset; }
};

// A method that templates, animations and tables call by its name, with an argument written as text.
struct Action {
    std::string_view name;
    void (*call)(void* object, std::string_view argument);
};

// A described class: its fields and actions, those of its bases first. A field that a derived class declares again
// takes the place of the base's.
struct ClassInfo {
    std::string_view name;
    const ClassInfo* base = nullptr;
    std::vector<Field> fields;
    std::vector<Action> actions;

    // The field of exactly this name, or null.
    const Field* Find(std::string_view field) const;
    // The field of this name, exactly or else ignoring case. `hint` is where the last search ended: documents name
    // their fields in order, so the next one is usually found at once.
    const Field* FindAnyCase(std::string_view field, size_t& hint) const;
    const Action* FindAction(std::string_view action) const;
    bool Is(const ClassInfo& other) const { return this == &other || (base && base->Is(other)); }
};

ClassInfo MakeClass(std::string_view name, const ClassInfo* base, ptrdiff_t baseOffset, std::span<const Field> fields,
                    std::span<const Action> actions);

// Joins the fields of a record with their names, given as "first, second".
std::vector<Field> MakeFields(const void* record, std::string_view names, std::span<const void* const> addresses,
                              const Type* const* types);

// ---- Descriptions ----

template <class T>
struct ClassTag {
    using type = T;
};

// Finds the nearest described base class of T by overload resolution: the friend function for T itself is excluded, and
// of the others the nearest base is the best match.
template <class T>
ClassTag<void> DescribedBase(const void*, ClassTag<T>);
template <class T>
using BaseOf = typename decltype(DescribedBase(static_cast<const T*>(nullptr), ClassTag<T>{}))::type;

template <class T>
concept DescribedClass = requires { T::Describe(); };

template <class T>
const ClassInfo* DescribeBase(ptrdiff_t& offset) {
    using Base = BaseOf<T>;
    if constexpr (std::is_void_v<Base>) {
        return nullptr;
    } else {
        // Any non-null address will do to compute the base's offset inside the object.
        auto* object = reinterpret_cast<T*>(uintptr_t(4096));
        offset = reinterpret_cast<char*>(static_cast<Base*>(object)) - reinterpret_cast<char*>(object);
        return &Base::Describe();
    }
}

// Inside a struct: RECORD(Class, field, field, ...) describes it. Both functions are templates so that only the files
// that read or write records pay for their types, not all those that use them.
#define RECORD(Class, ...)                                              \
public:                                                                 \
    DESCRIBE_BASE(Class)                                                \
    template <class = void>                                             \
    static const ClassInfo& Describe() {                                \
        static const ClassInfo info = MakeRecord<Class>(#Class);        \
        return info;                                                    \
    }                                                                   \
    template <class = void>                                             \
    std::vector<Field> DescribeFields() const {                         \
        return FieldsOf(this, #__VA_ARGS__ __VA_OPT__(, ) __VA_ARGS__); \
    }

#define DESCRIBE_BASE(Class)                                          \
    template <class T>                                                \
        requires(!std::is_same_v<T, Class>)                           \
    friend ClassTag<Class> DescribedBase(const Class*, ClassTag<T>) { \
        return {};                                                    \
    }
#define DESCRIBE_FIELDS(Class, ...)                  \
    std::initializer_list<Field> {                   \
        FOR_EACH(DESCRIBE_FIELD, Class, __VA_ARGS__) \
    }
#define DESCRIBE_FIELD(Class, field) \
    {#field, offsetof(Class, field), &typeOf<decltype(Class::field)>, &CopyField<decltype(Class::field)>},

template <class T>
void CopyField(void* to, const void* from) {
    *static_cast<T*>(to) = *static_cast<const T*>(from);
}

template <class... T>
std::vector<Field> FieldsOf(const void* record, std::string_view names, const T&... fields) {
    const void* const addresses[] = {&fields..., nullptr};
    const Type* const types[] = {&typeOf<T>..., nullptr};
    return MakeFields(record, names, {addresses, sizeof...(T)}, types);
}

template <class T>
ClassInfo MakeRecord(std::string_view name) {
    // Only the addresses of the fields are needed, so no record is constructed.
    alignas(T) static const char place[sizeof(T)] = {};
    ptrdiff_t offset = 0;
    const ClassInfo* base = DescribeBase<T>(offset);
    return MakeClass(name, base, offset, reinterpret_cast<const T*>(place)->DescribeFields(), {});
}

// ---- Types ----

template <class T>
    requires std::is_arithmetic_v<T>
struct TypeOf<T> {
    static constexpr Type Describe() {
        Type type{.kind = std::is_same_v<T, bool>       ? Type::Kind::Bool
                          : std::is_floating_point_v<T> ? Type::Kind::Real
                                                        : Type::Kind::Integer};
        type.size = sizeof(T);
        type.isSigned = std::is_signed_v<T>;
        return type;
    }
};

template <DescribedEnum T>
struct TypeOf<T> {
    static constexpr Type Describe() {
        Type type{.kind = Type::Kind::Enum};
        type.size = sizeof(T);
        type.isSigned = true;
        type.enumeration = []() -> const EnumInfo& { return DescribeEnum(T{}); };
        return type;
    }
};

template <>
struct TypeOf<std::string> {
    static constexpr Type Describe() { return {.kind = Type::Kind::Text}; }
};

// The description of a class. A large one that many others hold can declare this for itself beside the class and define
// it in a source file; then only that file compiles all the types inside.
template <class T>
const ClassInfo& ClassOf() {
    return T::Describe();
}

template <DescribedClass T>
struct TypeOf<T> {
    static constexpr Type Describe() {
        Type type{.kind = Type::Kind::Class};
        type.classInfo = &ClassOf<T>;
        return type;
    }
};

// A type with a text form of its own gives `std::string ToText(const T&)` and `bool FromText(std::string_view, T&)`.
template <class T>
concept TextValue = std::is_class_v<T> && requires(T& value, const T& same, std::string_view text) {
    { ToText(same) } -> std::convertible_to<std::string>;
    { FromText(text, value) } -> std::same_as<bool>;
};

template <TextValue T>
    requires(!DescribedClass<T>)
struct TypeOf<T> {
    static constexpr Type Describe() {
        Type type{.kind = Type::Kind::Value};
        type.format = [](const void* value) -> std::string { return ToText(*static_cast<const T*>(value)); };
        type.parse = [](void* value, std::string_view text) { return FromText(text, *static_cast<T*>(value)); };
        return type;
    }
};

template <class List, class T>
constexpr Type ListType() {
    Type type{.kind = Type::Kind::List};
    type.element = &typeOf<T>;
    type.each = [](const void* list, Visit visit) {
        for (auto&& element : *static_cast<const List*>(list)) {
            const T& value = element;
            visit(&value);
        }
    };
    type.append = [](void* list, Visit fill) {
        T element{};
        if (fill(&element)) static_cast<List*>(list)->push_back(std::move(element));
    };
    type.clear = [](void* list) { static_cast<List*>(list)->clear(); };
    return type;
}

template <class T>
struct TypeOf<std::vector<T>> {
    static constexpr Type Describe() { return ListType<std::vector<T>, T>(); }
};

template <class Map, class K, class V>
constexpr Type MapType() {
    Type type{.kind = Type::Kind::Map};
    type.key = &typeOf<K>;
    type.element = &typeOf<V>;
    type.eachPair = [](const void* map, Visit visitKey, Visit visitValue) {
        for (auto& [key, value] : *static_cast<const Map*>(map)) {
            visitKey(&key);
            visitValue(&value);
        }
    };
    type.insert = [](void* map, Visit fillKey, Visit fillValue) {
        K key{};
        fillKey(&key);
        fillValue(&(*static_cast<Map*>(map))[std::move(key)]);
    };
    type.clear = [](void* map) { static_cast<Map*>(map)->clear(); };
    return type;
}

template <class K, class V>
struct TypeOf<std::map<K, V>> {
    static constexpr Type Describe() { return MapType<std::map<K, V>, K, V>(); }
};

template <class K, class V>
struct TypeOf<std::unordered_map<K, V>> {
    static constexpr Type Describe() { return MapType<std::unordered_map<K, V>, K, V>(); }
};

template <class T>
struct TypeOf<std::optional<T>> {
    static constexpr Type Describe() {
        using Holder = std::optional<T>;
        Type type{.kind = Type::Kind::Holder};
        type.element = &typeOf<T>;
        type.held = [](const void* holder) -> const void* {
            auto& value = *static_cast<const Holder*>(holder);
            return value ? &*value : nullptr;
        };
        type.hold = [](void* holder, Visit fill) {
            auto& value = *static_cast<Holder*>(holder);
            if (!value) value.emplace();
            fill(&*value);
        };
        type.clear = [](void* holder) { static_cast<Holder*>(holder)->reset(); };
        return type;
    }
};

// Pictures and other assets are written as their paths; all other shared values as what they hold.
template <class T>
    requires(!TextValue<std::shared_ptr<T>>)
struct TypeOf<std::shared_ptr<T>> {
    static constexpr Type Describe() {
        using Holder = std::shared_ptr<T>;
        Type type{.kind = Type::Kind::Holder};
        type.element = &typeOf<std::remove_const_t<T>>;
        type.held = [](const void* holder) -> const void* { return static_cast<const Holder*>(holder)->get(); };
        type.hold = [](void* holder, Visit fill) {
            auto& value = *static_cast<Holder*>(holder);
            if (!value) value = std::make_shared<T>();
            fill(value.get());
        };
        type.clear = [](void* holder) { static_cast<Holder*>(holder)->reset(); };
        return type;
    }
};
