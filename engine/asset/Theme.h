// How the elements of all templates look. The file theme/theme.xml names styles:
//
//     <theme below="RectTransform">
//       <style name="Button" with="Image" sprite="theme/button" height="80">
//         <Image sprite="{icon}" width="48" height="48"/>
//         <Text text="{text}" style="bright"/>
//       </style>
//       <style name="danger" sprite="theme/button_red"/>
//       <style name="window" base="panel">
//         <Text text="{title}" style="title"/>
//         <Column margin="20"><Content/></Column>
//       </style>
//
// A style called like a class belongs to all elements of that class and of those derived from it. `style="danger big"`
// adds others; what the element says itself comes last.
//
// The elements inside a style are built into every element that has it. `{title}` stands for the element's attribute of
// that name, and without it the part is left out. <Content/> is where the element's own children go; without it they
// follow the parts. Of several styles the last one that has parts gives them.
//
// `below` names components that pass on: what stands below an object that has one gets one too.
#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>

#include "engine/asset/Markup.h"

class BundleFiles;
struct ClassInfo;
struct ComponentClass;

struct Style {
    Attributes attributes;
    // The element whose children are the parts; empty when there are none.
    pugi::xml_node parts;
    // The attributes that the parts use as {placeholders}, including those of parts that a later style replaced.
    std::set<std::string, std::less<>> asked;

    void Add(const Style& other);
};

class Theme {
public:
    static constexpr const char* file = "theme/theme.xml";

    // Reads the theme among these files; without one, or with a damaged one, nothing has a style.
    explicit Theme(const BundleFiles& files);

    // The style of this name, or null.
    const Style* Find(std::string_view name) const;
    // The style of a class, merged with the styles of its base classes.
    const Style& Of(const ClassInfo& type) const;

    // The file in which the parts of the styles stand.
    const Markup* Source() const { return mSource.get(); }
    const std::vector<const ComponentClass*>& PassedOn() const { return mPassedOn; }

private:
    void Read(pugi::xml_node element);

    std::unique_ptr<Markup> mSource;
    std::map<std::string, Style, std::less<>> mStyles;
    mutable std::map<const ClassInfo*, Style> mOfClasses;
    std::vector<const ComponentClass*> mPassedOn;
};

// Replaces every {word} by the attribute of that name. Returns false if one is missing.
bool FillWords(std::string& text, const Attributes& attributes);
