/*
 * Builds the tables of fields and actions that describe classes, and searches them by name.
 * MakeFields turns names and addresses into fields with offsets; MakeClass merges a class's own
 * entries into a copy of its base's. The searches return pointers into those vectors, so they hold
 * only while the vectors stay unchanged.
 */
#include "engine/reflect/Type.h"

#include "engine/reflect/Letters.h"

ClassInfo MakeClass(std::string_view name, const ClassInfo* base, ptrdiff_t baseOffset, std::span<const Field> fields,
                    std::span<const Action> actions) {
    ClassInfo info;
    info.name = name;
    info.base = base;
    if (base) {
        info.fields = base->fields;
        info.actions = base->actions;
        // Base offsets count from the base part: a field at 8 in a base at 16 lies at 24 here.
        for (auto& field : info.fields) field.offset += uint32_t(baseOffset);
    }
    auto add = [](auto& list, auto& item) {
        auto known = std::find_if(list.begin(), list.end(), [&](auto& other) { return other.name == item.name; });
        if (known == list.end()) {
            list.push_back(item);
        } else {
            *known = item;
        }
    };
    for (auto& field : fields) add(info.fields, field);
    for (auto& action : actions) add(info.actions, action);
    return info;
}

std::vector<Field> MakeFields(const void* record, std::string_view names, std::span<const void* const> addresses,
                              const Type* const* types) {
    std::vector<Field> fields;
    for (const void* address : addresses) {
        std::string_view name = Trimmed(names.substr(0, names.find(',')));
        // After the last name, npos + 1 wraps to 0 and nothing is removed.
        names.remove_prefix(std::min(names.find(',') + 1, names.size()));
        ptrdiff_t offset = static_cast<const char*>(address) - static_cast<const char*>(record);
        fields.push_back({name, uint32_t(offset), *types++});
    }
    return fields;
}

const Field* ClassInfo::Find(std::string_view field) const {
    for (auto& known : fields) {
        if (known.name == field) return &known;
    }
    return nullptr;
}

const Field* ClassInfo::FindAnyCase(std::string_view field, size_t& hint) const {
    for (size_t step = 0; step < fields.size(); ++step) {
        // The remainder wraps a hint that has passed the last field back to the first.
        size_t index = (hint + step) % fields.size();
        if (fields[index].name == field) {
            hint = index + 1;
            return &fields[index];
        }
    }
    for (auto& known : fields) {
        if (SameIgnoringCase(known.name, field)) return &known;
    }
    return nullptr;
}

const Action* ClassInfo::FindAction(std::string_view action) const {
    for (auto& known : actions) {
        if (known.name == action) return &known;
    }
    return nullptr;
}
