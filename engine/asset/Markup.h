// The XML files of the engine while they are read: elements with their attributes, and where each one stands.
#pragma once

#include <pugixml.hpp>
#include <string>
#include <string_view>
#include <vector>

// A file that was read. Messages about it name its line.
class Markup {
public:
    // Throws std::runtime_error when the text isn't XML.
    Markup(std::string place, std::string text);

    pugi::xml_node Root() const { return mDocument.document_element(); }
    // "01_contents_ui_mail_res_bundle/MailPopup.xml:12", the line of the element or of its attribute.
    std::string Place(pugi::xml_node element, std::string_view attribute = {}) const;

private:
    std::string mPlace, mText;
    pugi::xml_document mDocument;
};

// An attribute of an element, set by the element itself or by one of its styles.
struct Attribute {
    std::string_view name;
    std::string value;
    const Markup* file;
    pugi::xml_node element;

    std::string Place() const { return file->Place(element, name); }
};

class Attributes {
public:
    // Replaces an attribute of the same name. The values of `with` are added to each other instead.
    void Set(Attribute attribute);
    void Add(const Attributes& others);
    // Null when it isn't there.
    const std::string* Find(std::string_view name) const;

    auto begin() const { return mAll.begin(); }
    auto end() const { return mAll.end(); }

private:
    std::vector<Attribute> mAll;
};

// Splits a text at white space.
std::vector<std::string_view> WordsOf(std::string_view text);
