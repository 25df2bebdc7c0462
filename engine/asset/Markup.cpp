#include "engine/asset/Markup.h"

Markup::Markup(std::string place, std::string text) : mPlace(std::move(place)), mText(std::move(text)) {
    auto result = mDocument.load_buffer(mText.data(), mText.size());
    if (result) return;
    auto line = std::count(mText.begin(), mText.begin() + result.offset, '\n') + 1;
    throw std::runtime_error(fmt::format("{}:{}: {}", mPlace, line, result.description()));
}

std::string Markup::Place(pugi::xml_node element, std::string_view attribute) const {
    size_t at = size_t(std::max<ptrdiff_t>(element.offset_debug(), 0));
    if (!attribute.empty()) {
        size_t end = mText.find('>', at), found = mText.find(attribute, at);
        if (found < end) at = found;
    }
    return fmt::format("{}:{}", mPlace, std::count(mText.begin(), mText.begin() + ptrdiff_t(at), '\n') + 1);
}

void Attributes::Set(Attribute attribute) {
    for (auto& old : mAll) {
        if (old.name != attribute.name) continue;
        if (attribute.name == "with") attribute.value = old.value + " " + attribute.value;
        old = std::move(attribute);
        return;
    }
    mAll.push_back(std::move(attribute));
}

void Attributes::Add(const Attributes& others) {
    for (auto& attribute : others) Set(attribute);
}

const std::string* Attributes::Find(std::string_view name) const {
    for (auto& attribute : mAll) {
        if (attribute.name == name) return &attribute.value;
    }
    return nullptr;
}

std::vector<std::string_view> WordsOf(std::string_view text) {
    std::vector<std::string_view> words;
    for (size_t at = 0; (at = text.find_first_not_of(" \t\r\n", at)) != text.npos;) {
        size_t end = std::min(text.find_first_of(" \t\r\n", at), text.size());
        words.push_back(text.substr(at, end - at));
        at = end;
    }
    return words;
}
