#include "game/ui/progress/GuidePath.h"

#include <sstream>

#include "engine/ui/Canvas.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiLayout.h"
#include "game/ui/widgets/ItemSlot.h"
#include "game/ui/widgets/PriceButton.h"

// Whether a toggle or tab is selected. No value for other elements.
static std::optional<bool> IsChosen(const Object& element) {
    if (auto* toggle = element.Get<Toggle>()) return toggle->on;
    auto* control = element.Get<Control>();
    return control && element.name.starts_with("tab_") ? std::optional(control->selected) : std::nullopt;
}

Vec2 MiddleOf(const Object& element) {
    Rect area = element.Get<RectTransform>()->Area();
    return element.GetAbove<Canvas>()->ToScreen(element.WorldPlace() * Vec2{area.x + area.w / 2, area.y + area.h / 2});
}

GuidePath::GuidePath(std::string text) : mText(std::move(text)) {
    std::istringstream steps(mText);
    for (std::string step; std::getline(steps, step, '>');) {
        std::string first, second;
        std::istringstream(step) >> first >> second;
        auto& added = mSteps.emplace_back(second.empty() ? Step{} : Step{first});
        std::istringstream names(second.empty() ? first : second);
        for (std::string name; std::getline(names, name, '|');) added.names.push_back(name);
    }
}

bool GuidePath::IsTouchable(const Object& element) {
    Object* hit = Hand::At(MiddleOf(element));
    return hit && hit->IsWithin(element);
}

Object* GuidePath::Touchable(const std::string& name) {
    for (Object* element : Hand::Shown(name)) {
        if (IsTouchable(*element)) return element;
    }
    return nullptr;
}

bool GuidePath::IsOfUse(const Object& element) {
    auto* control = element.Get<Control>();
    auto* price = element.Get<PriceButton>();
    if ((control && !control->interactable) || (price && !price->IsAffordable())) return false;
    // A button is greyed with what stands around it, and what isn't owned inside its cell.
    bool isCell = element.Get<ItemSlot>() != nullptr;
    auto* look = isCell ? element.GetBelow<CanvasGroup>() : element.GetAbove<CanvasGroup>();
    return !look || !look->grey;
}

// Where all are of no use, this is the first that can be touched.
static Object* FirstOfUse(const std::vector<std::string>& names) {
    Object* first = nullptr;
    for (auto& name : names) {
        Object* element = GuidePath::Touchable(name);
        if (element && GuidePath::IsOfUse(*element)) return element;
        first = first ? first : element;
    }
    return first;
}

void GuidePath::NoteClick(Object& button) {
    auto isCalled = [&](auto& name) { return Hand::IsCalled(button, name); };
    auto step = std::ranges::find_if(mSteps, [&](auto& step) { return std::ranges::any_of(step.names, isCalled); });
    if (step == mSteps.end()) {
        auto isBeside = [&](auto& place) { return place.Get() == button.Parent(); };
        mPlaces.erase(std::ranges::find_if(mPlaces, isBeside), mPlaces.end());
        return;
    }
    // Other screens may have buttons of the same name. So a click on a later step only counts if the arrow was pointing
    // there.
    size_t index = size_t(step - mSteps.begin());
    if (index > mPlaces.size() && &*step != mOffered) return;
    mPlaces.resize(index);
    mPlaces.push_back(button.Parent());
}

GuidePath::Next GuidePath::Find() {
    // A step that names its screen can be the first one, however that screen was opened.
    auto namesScreen = [](auto& step) { return step.names.at(0).find('/') != std::string::npos; };
    size_t entry = size_t(std::ranges::find_if(mSteps, namesScreen) - mSteps.begin());
    size_t passed = std::max(mPlaces.size(), entry < mSteps.size() ? entry : 0);
    Next next;
    for (size_t i = 0; i < mSteps.size(); ++i) {
        Object* element = FirstOfUse(mSteps[i].names);
        if (!element) {
            if (!next.element) next.step = &mSteps[i];
            if (i >= passed) break;
            continue;
        }
        auto isChosen = i + 1 < mSteps.size() ? IsChosen(*element) : false;
        if (isChosen == true) {
            passed = std::max(passed, i + 1);
            next = {};
            continue;
        }
        // A button that was already clicked is only suggested again if none of the following steps can be touched.
        next = {&mSteps[i], element};
        if (isChosen == false || i >= mPlaces.size()) break;
    }
    mOffered = next.step;
    return next;
}

bool GuidePath::IsSwitchedOn() const {
    return !mSteps.empty() && std::ranges::any_of(Hand::Shown(mSteps.back().names.at(0)), [](Object* element) {
        auto* toggle = element->Get<Toggle>();
        return toggle && toggle->on;
    });
}
