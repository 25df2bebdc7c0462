// Calls actions of the components above when its object is shown and hidden. No template has one yet.
#pragma once

#include "engine/object/Object.h"

class CallFuncOnEnable : public Component {
    COMPONENT(CallFuncOnEnable, onEnableFunc, onDisableFunc)

public:
    std::string onEnableFunc, onDisableFunc;

private:
    void OnShow() override { Call(onEnableFunc); }
    void OnHide() override { Call(onDisableFunc); }
    void Call(const std::string& action) {
        if (!action.empty()) Host().CallAbove(action);
    }
};
