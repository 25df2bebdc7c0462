#include "engine/ui/Text.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/StringExtension.h"

// Types its text letter by letter whenever it is shown. "<#nick>" is replaced by the player's name.
class TypingEffectOnEnable : public Component {
    COMPONENT(TypingEffectOnEnable, txt_, start_delay, typing_time)

private:
    void OnShow() override;
    void OnHide() override { txt_->text = mSource; }
    Task<> Type(std::string text);

    Ref<Text> txt_;
    // Seconds before the first letter, and for each letter.
    float start_delay = 0, typing_time = 0.01f;
    std::string mSource;
};

// The position after the letter or tag that begins at `at`.
static size_t EndOfLetter(const std::string& text, size_t at) {
    if (size_t close = text[at] == '<' ? text.find('>', at) : text.npos; close != text.npos) return close + 1;
    do ++at;
    while (at < text.size() && (text[at] & 0xC0) == 0x80);
    return at;
}

void TypingEffectOnEnable::OnShow() {
    mSource = std::exchange(txt_->text, "");
    txt_->localize = false;
    std::string text = LocalizeHelper::GetText(mSource);
    while (text.find("<br><br>") != text.npos) text = StringExtension::Replaced(text, "<br><br>", "<br>");
    if (auto user = UserDataManager::I().userInfo)
        text = StringExtension::Replaced(text, "<#nick>", "<noparse>" + user->nick + "</noparse>");
    shown.Run(Type(text));
}

Task<> TypingEffectOnEnable::Type(std::string text) {
    co_await Delay(start_delay * 1000);
    for (size_t end = 0; end < text.size();) {
        end = EndOfLetter(text, end);
        txt_->text = text.substr(0, end);
        co_await Delay(typing_time * 1000);
    }
}
