// Builds a tree of objects from a template, the XML text of a screen, a unit or a scene:
//
//     <MailPopup style="window" title="우편함">
//       <List id="listAdapter" row="MailSlot"/>
//       <Text id="text_empty" text="받을 수 있는 보상이 없습니다."/>
//       <Button id="btn_all" text="모두 받기" click="OnClickAll"/>
//     </MailPopup>
//
// An element is an object with the component of that class; <Object> has none, and `with` adds others. Attributes fill
// the fields of these components (the first one that has the field takes it; "Class.field" tells them apart) or else
// the object's own: name, tag, active, position, turn and scale. The text inside an element is its attribute `text`.
//
// `id` names the object and fills the reference of that name in the nearest component above that has one. A list takes
// every element of that id, a map those with a `key`. An attribute that fills a reference names the id of another
// element, the nearest one, or "." for the object itself.
//
// template="MailSlot" stands for another template with changes. How elements look is said in Theme.h.
//
// A fault is reported with its file and line; everything else is still built.
#pragma once

#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/asset/Markup.h"
#include "engine/asset/Theme.h"
#include "engine/object/Object.h"

class TemplateReader {
public:
    // Reads the text of a template; `place` names it in messages, `name` is that of the object. Throws
    // std::runtime_error when the text isn't XML.
    static std::unique_ptr<Object> Read(const std::string& place, const std::string& name, std::string text);

private:
    // The context shared by elements that stand together in a template or a style.
    struct Surroundings {
        const Markup* file;
        // Inside a style: its parts, the element that has it with all its attributes, the object made for that, and where
        // the element's own children stand.
        pugi::xml_node parts;
        const Attributes* given = nullptr;
        Object* styled = nullptr;
        pugi::xml_node content;
        const Surroundings* outer = nullptr;
        bool* contentPlaced = nullptr;
    };
    // A reference that is resolved once all elements have been built.
    struct Link {
        Component* component;
        const Field* field;
        const Attribute attribute;
    };

    explicit TemplateReader(const Markup& file);
    std::unique_ptr<Object> ReadRoot(const std::string& name);
    void ReadChildren(pugi::xml_node element, Object& parent, const Surroundings& around);
    void ReadElement(pugi::xml_node element, Object& parent, const Surroundings& around);
    // The template that the element includes, or null.
    std::shared_ptr<const Object> Included(const Attributes& own) const;
    bool ReadAttributes(pugi::xml_node element, const Surroundings& around, Attributes& own) const;
    void Build(Object& object, pugi::xml_node element, const Attributes& own, const Surroundings& around);

    Style StyleOf(const ComponentClass* type, const Attributes& own) const;
    void AddComponents(Object& object, const ComponentClass* type, const Attributes& attributes);
    // Both return false if the object, or its components, have nothing of this name.
    bool Apply(Object& object, const Attribute& attribute);
    bool ApplyToComponent(Object& object, const Attribute& attribute);
    void FillReferences(Object& object, const Attributes& own, const Object* top);
    void Join(const Link& link);
    std::string PlaceOf(pugi::xml_node element, const Surroundings& around) const;

    const Theme& mTheme;
    const Markup& mFile;
    std::vector<Link> mLinks;
    std::vector<std::pair<Object*, std::string>> mInspected;
    const Attribute* mCurrent = nullptr;  // the one that is being applied
    int mDepth = 0;
};
