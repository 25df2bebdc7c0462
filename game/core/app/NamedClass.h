// Plain classes that a design table names, such as the skills: the battle makes them by that name. A class joins with a
// line in its source file:
//
//     NAMED_CLASS(SkillBase, DorvikShotgunSkill)
//
//     if (auto make = NamedClasses<SkillBase>::Find(row->NAME_CLASS)) skill = make();
#pragma once

#include <map>
#include <memory>
#include <string_view>

template <class Base>
class NamedClasses {
public:
    using Maker = std::shared_ptr<Base> (*)();

    // The factory of the class with this name; null if there is none.
    static Maker Find(std::string_view name) {
        auto found = All().find(name);
        return found == All().end() ? nullptr : found->second;
    }
    static bool Add(std::string_view name, Maker maker) { return All().emplace(name, maker).second; }

private:
    static std::map<std::string_view, Maker>& All() {
        static std::map<std::string_view, Maker> makers;
        return makers;
    }
};

#define NAMED_CLASS(Base, Class)                       \
    [[maybe_unused]] static const bool joined##Class = \
        NamedClasses<Base>::Add(#Class, []() -> std::shared_ptr<Base> { return std::make_shared<Class>(); });
