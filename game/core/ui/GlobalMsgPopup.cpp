#include "game/core/ui/GlobalMsgPopup.h"

#include "engine/draw/Utf8.h"
#include "game/core/app/AppManager.h"
#include "game/core/ui/LocalizeHelper.h"

// The size that the message box leaves for its text on the lowest screen, and a limit on characters that is never
// reached there.
static constexpr Vec2 textRoom{664, 440};
static constexpr size_t maxCharacters = 2000;

// ---- Opening ----

bool GlobalMsgPopup::IsAsking() const {
    return IsActive() && !mIsAnswered && mShown.msg.IsQuestion();
}

bool GlobalMsgPopup::IsAskedAlready(const GlobalMsg& question) const {
    auto asksIt = [&](const Entry& entry) { return entry.msg.IsQuestion() && entry.msg.SaysSameAs(question); };
    return (IsAsking() && asksIt(mShown)) || std::ranges::any_of(mWaiting, asksIt);
}

MsgHandle GlobalMsgPopup::Open(GlobalMsg msg) {
    bool isQuestion = msg.IsQuestion();
    if (isQuestion && !msg.isAnswerShared && IsAskedAlready(msg)) return {};
    MsgHandle handle(++mLastId);
    mWaiting.push_back({mLastId, std::move(msg), isQuestion});
    if (!IsAsking()) ShowNext();
    return handle;
}

void GlobalMsgPopup::ShowNext() {
    std::erase_if(mWaiting, [](auto& waiting) { return waiting.wasQuestion && !waiting.msg.IsQuestion(); });
    if (mWaiting.empty()) return;
    mShown = std::move(mWaiting.front());
    mWaiting.pop_front();
    Show();
}

void GlobalMsgPopup::Show() {
    const GlobalMsg& msg = mShown.msg;
    mIsAnswered = false;
    ShowText(msg.desc);
    isPossibleBackBtnEvent = msg.isPossibleBackBtnEvent;
    btn_bg_close->SetInteractable(isPossibleBackBtnEvent);
    mPendingObj->SetActive(msg.isPending);
    mBtnRootObj->SetActive(!msg.btns.empty());
    Ref<Button> buttons[] = {mBtn1, mBtn2};
    for (size_t i = 0; i < std::size(buttons); ++i) {
        bool isUsed = i < msg.btns.size();
        buttons[i]->SetActive(isUsed);
        if (isUsed) buttons[i]->SetText(msg.btns[i].label);
    }

    if (msg.isTop) SetAsLastSibling();
    SetActive(true);
    // If the box was already open, this moves it above screens that were opened since.
    AppManager::I().PushOpenStack(*this);
}

// Messages from the server may have any length. If the text is too long for the box, its end is cut off.
void GlobalMsgPopup::ShowText(const std::string& desc) {
    std::u32string characters = FromUtf8(LocalizeHelper::GetText(desc));
    auto fits = [this] { return mMsg->ContentHeight(textRoom.x) <= textRoom.y; };
    mMsg->text = desc;
    if (characters.size() <= maxCharacters && fits()) return;
    do {
        characters.resize(std::min(characters.size() * 9 / 10, maxCharacters));
        mMsg->text = ToUtf8(characters) + "...";
    } while (!characters.empty() && !fits());
}

// ---- One message ----

MsgHandle GlobalMsgPopup::Last() const {
    return MsgHandle(IsAsking() && !mWaiting.empty() ? mWaiting.back().id : mShown.id);
}

GlobalMsgPopup::Entry* GlobalMsgPopup::Find(int64_t id) {
    if (IsActive() && mShown.id == id) return &mShown;
    auto waiting = std::ranges::find(mWaiting, id, &Entry::id);
    return waiting == mWaiting.end() ? nullptr : &*waiting;
}

void GlobalMsgPopup::Close(int64_t id) {
    if (Find(id) == &mShown) return SetActive(false);
    std::erase_if(mWaiting, [id](auto& waiting) { return waiting.id == id; });
}

void GlobalMsgPopup::SetDesc(int64_t id, const std::string& desc) {
    Entry* entry = Find(id);
    if (entry) entry->msg.desc = desc;
    if (entry == &mShown) ShowText(desc);
}

void GlobalMsgPopup::Replace(int64_t id, GlobalMsg msg) {
    Entry* entry = Find(id);
    if (!entry) return;
    entry->wasQuestion = msg.IsQuestion();
    entry->msg = std::move(msg);
    if (entry == &mShown) Show();
}

// ---- Closing ----

void GlobalMsgPopup::Clear() {
    mWaiting.clear();
    SetActive(false);
}

std::vector<Callback<>> GlobalMsgPopup::TakeSharers(size_t btn) {
    auto shares = [&](const Entry& entry) { return entry.msg.isAnswerShared && entry.msg.SaysSameAs(mShown.msg); };
    std::vector<Callback<>> actions;
    for (auto& waiting : mWaiting) {
        if (shares(waiting)) actions.push_back(waiting.msg.btns[btn].action);
    }
    std::erase_if(mWaiting, shares);
    return actions;
}

void GlobalMsgPopup::OnClickBtn(int index) {
    mIsAnswered = true;
    // This is a copy, since the action may open another message.
    GlobalMsg::Btn btn = mShown.msg.btns.at(size_t(index));
    auto sharers = TakeSharers(size_t(index));
    if (btn.closes || !btn.action) SetActive(false);
    btn.action();
    for (auto& action : sharers) action();
}

void GlobalMsgPopup::OnHide() {
    UIBase::OnHide();
    if (!mWaiting.empty()) life.Run(ShowWaiting(this));
}

// Waits a frame, so that code which has closed a message can open another before the waiting ones.
Task<> GlobalMsgPopup::ShowWaiting(GlobalMsgPopup* self) {
    co_await NextFrame();
    if (!self->IsActive()) self->ShowNext();
}
