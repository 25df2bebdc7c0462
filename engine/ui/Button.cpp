#include "engine/ui/Button.h"

void Button::SetText(const std::string& text) {
    if (!label) label = Host().GetBelow<Text>(true);
    label->text = text;
}

void Button::Click() {
    if (!interactable) return;
    Ref<Button> self = this;
    clicked(*this);
    // A handler may have hidden or disabled it, but what was clicked was clicked.
    if (self) onClick();
    if (self) CallAction(click, argument);
}
