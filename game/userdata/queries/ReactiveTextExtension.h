// Lets a label show an observable value, at once and after every change, for as long as a scope lasts.
//
//     ReactiveTextExtension::SubscribeToText(shown, user->user_lv, txt_level);
#pragma once

#include "engine/observe/Observable.h"
#include "engine/ui/Text.h"

namespace ReactiveTextExtension {

// `selector` makes the text of a value.
template <class T>
void SubscribeToText(const Scope& owner, const Observable<T>& source, Ref<Text> label, auto selector) {
    source.Follow(owner, [label, selector](const T& value) {
        if (label) label->text = selector(value);
    });
}

template <class T>
void SubscribeToText(const Scope& owner, const Observable<T>& source, Ref<Text> label) {
    SubscribeToText(owner, source, label, [](const T& value) {
        if constexpr (requires { ToText(value); }) {
            return ToText(value);
        } else {
            return fmt::to_string(value);
        }
    });
}

}  // namespace ReactiveTextExtension
