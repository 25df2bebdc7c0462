// A message for the one message box, and the handle through which its opener can change or close it later.
#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "engine/observe/Callback.h"

struct GlobalMsg {
    struct Btn {
        std::string label;
        // Without an action, or when its owner is gone, the button closes the message.
        Callback<> action;
        // The message closes before the action runs. Otherwise that is left to the action.
        bool closes = false;
    };

    std::string desc;
    std::vector<Btn> btns = {};  // up to two
    // Shows a spinner in place of the buttons.
    bool isPending = false;
    // Shown in front of everything else on the global canvas.
    bool isTop = true;
    // Whether the back key and a touch beside the box close it.
    bool isPossibleBackBtnEvent = true;
    // If several callers ask the same question, all of them get the answer. Otherwise only the first does.
    bool isAnswerShared = false;

    // Whether a caller is waiting for the player's answer.
    bool IsQuestion() const;
    // Whether both messages read the same to the player.
    bool SaysSameAs(const GlobalMsg& other) const;
};

// One message, shown or still waiting for its turn. Once that has been closed or has given way to another, the handle
// does nothing; so a late reply or a countdown never touches somebody else's message.
class MsgHandle {
public:
    MsgHandle() = default;

    bool IsOpen() const;
    void Close() const;
    // Changes the text, as a countdown does.
    void SetDesc(const std::string& desc) const;
    // Puts another message in its place, which the handle then stands for.
    void Replace(GlobalMsg msg) const;

private:
    friend class GlobalMsgPopup;
    explicit MsgHandle(int64_t id) : mId(id) {}

    int64_t mId = 0;
};
