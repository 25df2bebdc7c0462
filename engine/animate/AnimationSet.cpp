/*
 * Turns the text of an animation file into states with tracks and events, and works out a track's
 * value at a given time. ParseAnimation runs a Reader over the lines: a state line opens a state,
 * and the track and event lines behind it go into that last one. States of other files named by
 * "also" are added after the last line. What the reader refuses, such as a track without keys or
 * keys out of order, is what At relies on not meeting.
 */
#include "engine/animate/AnimationSet.h"

#include "engine/reflect/Letters.h"
#include "engine/reflect/Text.h"

Property::Value AnimationTrack::At(float time) const {
    size_t next = 0;
    while (next < keys.size() && keys[next].time <= time) ++next;
    if (next == 0) return keys.front().value;
    if (next == keys.size()) return keys.back().value;
    const Key &from = keys[next - 1], &to = keys[next];
    // The easing belongs to the key that is being approached. The divisor can't be zero, because
    // the reader accepts only keys whose times rise.
    float part = Ease(to.easing, (time - from.time) / (to.time - from.time));
    // A picture stays until the next one's time has come.
    Property::Value value{{}, from.value.sprite};
    for (size_t i = 0; i < value.numbers.size(); ++i) {
        value.numbers[i] = from.value.numbers[i] + (to.value.numbers[i] - from.value.numbers[i]) * part;
    }
    return value;
}

// Gives null for an unknown hash. The pointer leads into this set's own list, so it is good only
// as long as the set lives.
const AnimationState* AnimationSet::Find(int32_t hash) const {
    for (auto& state : mStates) {
        if (state.hash == hash) return &state;
    }
    return nullptr;
}

// ---- Reading ----

namespace {

// Takes text off its front up to the separator, without blanks around it.
std::string_view TakeUntil(std::string_view& text, std::string_view separators) {
    // With "," as the separator, "0 1.5, 2 3" gives "0 1.5" and leaves " 2 3". Without a separator
    // the whole text is taken and nothing is left; the min keeps the cut within its end.
    text = Trimmed(text);
    size_t end = std::min(text.find_first_of(separators), text.size());
    std::string_view part = text.substr(0, end);
    text.remove_prefix(std::min(end + 1, text.size()));
    return Trimmed(part);
}
std::string_view TakeWord(std::string_view& text) {
    return TakeUntil(text, " \t\r");
}

// Each method throws a message without the place; Read adds that.
class Reader {
public:
    // Good for one text, as the states are moved out at the end. Empty lines are counted too, so
    // that the number in an error fits the file.
    std::vector<AnimationState> Read(std::string_view text, const std::string& path) {
        for (int line = 1; !text.empty(); ++line) {
            size_t end = std::min(text.find('\n'), text.size());
            try {
                ReadLine(text.substr(0, end));
            } catch (const std::exception& error) {
                throw std::runtime_error(fmt::format("{}:{}: {}", path, line, error.what()));
            }
            text.remove_prefix(std::min(end + 1, text.size()));
        }
        AddSharedStates();
        if (mStates.empty()) throw std::runtime_error(path + ": there is no state");
        for (auto& state : mStates) {
            // Stable, so events at the same time keep the order in which the file lists them.
            std::stable_sort(state.events.begin(), state.events.end(),
                             [](auto& a, auto& b) { return a.time < b.time; });
        }
        return std::move(mStates);
    }

private:
    void ReadLine(std::string_view line) {
        line = Trimmed(line);
        if (line.empty() || line.starts_with('#')) return;
        std::string_view first = TakeWord(line);
        if (first == "state") return ReadState(line);
        if (first == "also") return ReadShared(Trimmed(line));
        if (mStates.empty()) throw std::runtime_error("a state comes first");
        first == "at" ? ReadEvent(line) : ReadTrack(first, line);
    }

    // The words behind the name may come in any order. ReadLine has already trimmed the end of the
    // line, so the loop doesn't meet an empty word.
    void ReadState(std::string_view line) {
        AnimationState state;
        state.name = TakeWord(line);
        state.hash = StateHash(state.name);
        state.length = 0;
        while (!line.empty()) {
            std::string_view word = TakeWord(line);
            if (word == "loop") {
                state.loops = true;
            } else if (word == "length") {
                state.length = ReadNumber(TakeWord(line));
            } else if (word == "tag") {
                state.tag = TakeWord(line);
            } else if (word == "speed") {
                state.speedParameter = StateHash(TakeWord(line));
            } else {
                throw std::runtime_error(fmt::format("a state has no '{}'", word));
            }
        }
        // The length starts at 0, so a state line that leaves it out is refused here as well.
        if (state.length < 0.001f) throw std::runtime_error("a state needs its length in seconds");
        for (auto& other : mStates) {
            // States are found by hash alone, so two names with the same hash can't stand side by
            // side either.
            if (other.hash == state.hash) throw std::runtime_error(fmt::format("{} is already there", other.name));
        }
        mStates.push_back(std::move(state));
    }

    void ReadShared(std::string_view path) {
        AnimationPtr shared;
        if (!FromText(path, shared) || !shared) throw std::runtime_error(fmt::format("there is no file '{}'", path));
        mShared.push_back(std::move(shared));
    }

    // Runs after all lines are read, so a state of this file wins over a shared one wherever the
    // "also" stands. Among shared files the one named first wins, since each added state counts
    // for the next check.
    void AddSharedStates() {
        for (auto& shared : mShared) {
            for (auto& state : shared->States()) {
                if (!std::ranges::count(mStates, state.hash, &AnimationState::hash)) mStates.push_back(state);
            }
        }
    }

    void ReadEvent(std::string_view line) {
        AnimationEvent event;
        event.time = ReadTime(TakeWord(line));
        event.action = TakeWord(line);
        // The whole rest of the line, so an argument may contain blanks.
        event.argument = Trimmed(line);
        if (event.action.empty()) throw std::runtime_error("an event needs the method that it calls");
        mStates.back().events.push_back(std::move(event));
    }

    void ReadTrack(std::string_view object, std::string_view line) {
        AnimationTrack track;
        // A dot leaves the object's name empty.
        if (object != ".") track.object = object;
        track.property = TakeWord(line);
        while (!line.empty()) {
            std::string_view key = TakeUntil(line, ",");
            ReadKey(track, key);
            size_t count = track.keys.size();
            // Equal times are refused too, because At divides by the distance between two keys.
            if (count > 1 && track.keys[count - 2].time >= track.keys[count - 1].time) {
                throw std::runtime_error(fmt::format("'{}' comes too early", key));
            }
        }
        if (track.keys.empty()) throw std::runtime_error("a track needs an object, a property and keys");
        mStates.back().tracks.push_back(std::move(track));
    }

    // A key is its time, then as many values as the kind of property takes, then an easing if it
    // isn't linear.
    void ReadKey(AnimationTrack& track, std::string_view text) {
        AnimationTrack::Key key{ReadTime(TakeWord(text)), {}, Easing::Linear};
        auto& numbers = key.value.numbers;
        switch (Property::KindOf(track.property)) {
            case Property::Kind::Position:
                numbers[0] = ReadNumber(TakeWord(text));
                numbers[1] = ReadNumber(TakeWord(text));
                break;
            case Property::Kind::Scale: {
                numbers[0] = numbers[1] = ReadNumber(TakeWord(text));
                // The second number is tried on a copy of the rest. "0 2 3" scales by 2 and 3; in
                // "0 2 Linear" the word is no number, so both axes get 2 and the word is left for
                // the easing below. This needs a failed ReadText to leave numbers[1] alone.
                auto rest = text;
                if (ReadText(TakeWord(rest), numbers[1])) text = rest;
                break;
            }
            case Property::Kind::Color: {
                Color color;
                if (!FromText(TakeWord(text), color)) throw std::runtime_error("a colour is written as #RRGGBB");
                numbers = {color.r, color.g, color.b};
                break;
            }
            case Property::Kind::Sprite:
                // A missing one is in the log; the state's events matter more than its looks.
                FromText(TakeWord(text), key.value.sprite);
                break;
            default:
                numbers[0] = ReadNumber(TakeWord(text));
        }
        // Whatever is left must be an easing, so a number too many ends up here and is refused.
        if (text = Trimmed(text); !text.empty()) {
            auto easing = EnumOf<Easing>(text);
            if (!easing) throw std::runtime_error(fmt::format("there is no easing '{}'", text));
            key.easing = *easing;
        }
        track.keys.push_back(std::move(key));
    }

    // Both ends of the state are allowed. It reads the last state's length, so it may be called
    // only once there is a state, which ReadLine sees to.
    float ReadTime(std::string_view word) const {
        float length = mStates.back().length;
        float time = word == "end" ? length : ReadNumber(word);
        if (time < 0 || time > length) throw std::runtime_error(fmt::format("'{}' lies outside the state", word));
        return time;
    }

    static float ReadNumber(std::string_view word) {
        float number = 0;
        // NaN has to be stopped here: its comparisons are false, so it would pass the range check
        // in ReadTime and the one for the length.
        if (!ReadText(word, number) || !std::isfinite(number)) {
            throw std::runtime_error(fmt::format("'{}' is no number", word));
        }
        return number;
    }

    // The last one is the state that is being filled.
    std::vector<AnimationState> mStates;
    std::vector<AnimationPtr> mShared;
};

}  // namespace

// Throws for a text with a mistake or without a state, so the caller doesn't get a null pointer.
AnimationPtr ParseAnimation(std::string_view text, const std::string& path) {
    return std::make_shared<AnimationSet>(path, Reader().Read(text, path));
}
