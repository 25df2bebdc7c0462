/*
 * Plays a text definition as a stereo sound. ReadPart turns each part between + signs into an
 * instrument with its notes, PlayNote computes one note as mono samples, and PlaySound mixes these
 * into left and right. A second pair of channels collects what each part sends to the room, from
 * which AddRoom makes the echo. The result is then brought to the wanted loudness and, unless it
 * loops, trimmed at the end. Noise is seeded by a running count, so a definition gets the same
 * noise each time.
 */
#include "tools/sounds/Sound.h"

#include <numbers>
#include <random>

#include "engine/Common.h"

static constexpr double Rate = Sound::Rate;
static constexpr double Pi = std::numbers::pi;
static constexpr double LongestSound = 120;  // seconds

namespace {

// The notes of a chord are separate entries with the same start.
struct Note {
    double start, length;  // beats
    double hertz;
};

// One instrument and what it plays.
struct Part {
    enum Wave { Sine, Triangle, Square, Saw, String, Bell, Noise } wave = Sine;
    // In seconds. With a fade above 0 a note rings for that long, whatever length is written.
    double attack = 0.004, fade = 0, release = 0.06;
    // `slide` is in semitones over the whole note, `low` is the cutoff of a low-pass filter in
    // hertz, `wide` is the distance of two detuned voices in cents, and `tremble` is in hertz. 0
    // turns each of them off.
    double slide = 0, low = 0, wide = 0, tremble = 0;
    // `pan` goes from -1 (left) to 1 (right); `room` is the share sent to the echo.
    double loud = 1, pan = 0, room = 0;
    // `step` is the length of notes that name none. It is read while the notes are, so a change
    // counts only for those after it; the other settings hold for the whole part, wherever they
    // stand.
    double step = 1, wait = 0;  // beats
    int repeat = 1;
    // The length of all notes and rests so far, and so the start of the next one.
    double beats = 0;
    std::vector<Note> notes;
};

struct Options {
    double tempo = 120, loud = 0.8;
    bool loop = false;
};

}  // namespace

static Options ReadOptions(Words& words) {
    Options options;
    while (!words.AtEnd()) {
        if (words.Skip("tempo"))
            options.tempo = words.Number("tempo");
        else if (words.Skip("loud"))
            options.loud = words.Number("loud");
        else if (words.Skip("loop"))
            options.loop = true;
        else
            words.Fail(fmt::format("\"{}\" is no option of a sound", words.Peek()));
    }
    if (options.tempo < 10 || options.tempo > 3000) words.Fail("tempo must be from 10 to 3000 beats a minute");
    options.loud = std::clamp(options.loud, 0., 1.);
    return options;
}

// `F#3` in hertz; 0 for anything else.
static double Hertz(std::string_view name) {
    static constexpr int Steps[] = {9, 11, 0, 2, 4, 5, 7};  // of A to G above C
    if (name.size() < 2 || name[0] < 'A' || name[0] > 'G') return 0;
    // May leave the octave, which the formula below allows: Cb4 has step -1 and sounds as B3.
    int step = Steps[name[0] - 'A'];
    name.remove_prefix(1);
    if (name[0] == '#')
        step++, name.remove_prefix(1);
    else if (name[0] == 'b')
        step--, name.remove_prefix(1);
    // Exactly one digit has to remain, which also catches a name that ends after its sign.
    if (name.size() != 1 || name[0] < '0' || name[0] > '9') return 0;
    // A4 has step 9, so the exponent is 0 and the result 440; C4 gives -9/12 and about 261.6.
    return 440 * std::exp2(((name[0] - '4') * 12 + step - 9) / 12.);
}

// Reads a word like `C4,E4*2`, two notes together for two beats. A lone dot is a rest: it adds no
// note but still moves the time on.
static void ReadNote(Words& words, Part& part) {
    std::string word = words.Take("a note");
    double length = part.step;
    std::string names = word.substr(0, word.find('*'));
    if (names.size() < word.size()) {
        Words number = words.With({word.substr(names.size() + 1)});
        length = number.Number("the length of a note");
        if (length <= 0) words.Fail(fmt::format("\"{}\" has no length", word));
    }
    // The <= lets an empty name after a last comma reach Hertz, so `C4,` is refused instead of
    // passing as C4.
    for (size_t at = 0; names != "." && at <= names.size();) {
        size_t end = std::min(names.find(',', at), names.size());
        double hertz = Hertz(std::string_view(names).substr(at, end - at));
        if (hertz == 0) words.Fail(fmt::format("\"{}\" is neither a note nor anything done to a layer", word));
        part.notes.push_back({part.beats, length, hertz});
        at = end + 1;
    }
    part.beats += length;
    if (part.beats > 10'000) words.Fail("a note is too long");
}

static Part ReadPart(Words& words) {
    static const std::map<std::string_view, Part::Wave> waves{
        {"sine", Part::Sine},     {"triangle", Part::Triangle}, {"square", Part::Square}, {"saw", Part::Saw},
        {"string", Part::String}, {"bell", Part::Bell},         {"noise", Part::Noise}};
    // Each word sets the field it points to, so a new number needs only a field and an entry here.
    static const std::map<std::string_view, double Part::*> numbers{
        {"attack", &Part::attack}, {"fade", &Part::fade}, {"release", &Part::release}, {"slide", &Part::slide},
        {"low", &Part::low},       {"wide", &Part::wide}, {"tremble", &Part::tremble}, {"loud", &Part::loud},
        {"pan", &Part::pan},       {"room", &Part::room}, {"wait", &Part::wait},       {"step", &Part::step}};

    Part part;
    std::string name = words.Take("a wave");
    auto wave = waves.find(name);
    if (wave == waves.end())
        words.Fail(fmt::format("\"{}\" is no wave; there are {}", name,
                               "sine, triangle, square, saw, string, bell and noise"));
    part.wave = wave->second;
    while (!words.AtEnd() && words.Peek() != "+") {
        if (auto number = numbers.find(words.Peek()); number != numbers.end()) {
            std::string what = words.Take("");
            part.*number->second = words.Number(what);
        } else if (words.Skip("repeat")) {
            part.repeat = std::clamp(int(words.Number("repeat")), 1, 1000);
        } else if (words.Skip("|")) {
            // Bar lines are only for the reader.
            continue;
        } else {
            ReadNote(words, part);
        }
    }
    // Rests alone don't count as something to play.
    if (part.notes.empty()) words.Fail(fmt::format("{} has no notes to play", name));
    return part;
}

// Softens the corner of a saw or square wave, which would else whistle at pitches that nobody wrote.
static double Corner(double phase, double step) {
    // Phase and step are in turns. Within one sample of the jump this runs from -1 right after it
    // to 0, and below from 0 to 1 right before it. Subtracted from a saw, which jumps from 1 to
    // -1, it makes both sides meet at 0.
    if (phase < step) return phase /= step, phase + phase - phase * phase - 1;
    if (phase > 1 - step) return phase = (phase - 1) / step, phase * phase + phase + phase + 1;
    return 0;
}

// The samples of one note, for as long as it is heard.
static std::vector<float> PlayNote(const Part& part, double hertz, double seconds, uint32_t seed) {
    double heard = part.fade > 0 ? std::max(part.fade, 0.01) : seconds;
    // The release comes on top of the note's length, so notes overlap the ones after them.
    std::vector<float> samples(size_t((heard + part.release) * Rate));
    // The generator treats seed 0 like seed 1, so without the + 1 the first two voices would share
    // their noise.
    std::minstd_rand random(seed + 1);
    // The generator gives 1 to 2147483646; dividing by half its modulus and taking 1 away leaves
    // values between -1 and 1.
    auto noise = [&] { return random() / 1073741823.5 - 1; };

    // A plucked string: noise that runs in a circle and loses its edge.
    std::vector<double> string;
    double plucked = 0, last = 0;
    size_t at = 0;
    if (part.wave == Part::String) {
        // One round of the circle is one period of the pitch, with at least two places so that
        // neighbours differ.
        string.resize(std::max<size_t>(2, size_t(Rate / hertz)));
        for (double& value : string) value = noise();
        // Averaging neighbours twice dulls the pluck before it starts.
        for (int pass = 0; pass < 2; pass++)
            for (size_t i = 0; i < string.size(); i++) string[i] = (string[i] + string[(i + 1) % string.size()]) / 2;
    }
    const double open = 1 - std::exp(-2 * Pi * part.low / Rate);
    // What changes slowly is worked out only now and then.
    constexpr size_t Slow = 32;
    // The factor for one sample. After `fade` seconds exp(-5) is left, about 0.7 %.
    const double fading = part.fade > 0 ? std::exp(-5 / part.fade / Rate) : 1;
    double phase = 0, step = 0, bright = 0, faded = 1, smooth = 0, smoother = 0;
    for (size_t i = 0; i < samples.size(); i++) {
        double time = i / Rate;
        if (i % Slow == 0) {
            // The slide is complete when the release begins and then holds: 12 ends an octave
            // higher, -12 an octave lower.
            double pitch = hertz * std::exp2(part.slide / 12 * std::min(1., time / heard));
            if (part.tremble > 0) pitch *= 1 + 0.006 * std::sin(2 * Pi * part.tremble * time);
            step = pitch / Rate;
            // Strength of the bell's overtones, which die away faster than the tone itself.
            bright = 1.6 * std::exp(-6 * time / heard);
        }
        phase += step;
        if (phase >= 2) phase -= 2;  // two turns, since a bell's overtone takes half turns
        const double turn = phase >= 1 ? phase - 1 : phase;
        double value = 0;
        switch (part.wave) {
            case Part::Sine:
                value = std::sin(2 * Pi * turn);
                break;
            case Part::Triangle:
                value = 1 - 4 * std::abs(turn - 0.5);
                break;
            case Part::Saw:
                value = (2 * turn - 1 - Corner(turn, step)) * 0.6;
                break;
            case Part::Square: {
                // The square also jumps down in its middle; this is the phase counted from there,
                // so that Corner can soften that jump too.
                double half = turn < 0.5 ? turn + 0.5 : turn - 0.5;
                value = ((turn < 0.5 ? 1 : -1) + Corner(turn, step) - Corner(half, step)) * 0.5;
                break;
            }
            case Part::Bell:
                // The inner sine runs at 3.5 times the pitch. Over the two turns of `phase` that
                // makes seven whole ones, so nothing jumps where it wraps.
                value = 0.8 * std::sin(2 * Pi * phase + bright * std::sin(7 * Pi * phase));
                value += 0.2 * std::sin(4 * Pi * phase);
                break;
            case Part::String:
                // The circle has a whole number of places; it turns a little slower or faster to hit the pitch.
                for (plucked += step * (string.size() + 0.5); plucked >= 1; plucked--) {
                    last = string[at];
                    size_t next = (at + 1) % string.size();
                    // Averaging delays by half a place, hence the 0.5 added to the circle's size
                    // above. The factor is slightly below a half, so each round loses at least 0.4
                    // %, and high notes with their short circles fade sooner.
                    string[at] = (string[at] + string[next]) * 0.498;
                    at = next;
                }
                // `plucked` is the way already gone towards the next place, so the value lies
                // between the two.
                value = (last + (string[at] - last) * plucked) * 1.4;
                break;
            case Part::Noise:
                value = noise();
                break;
        }
        if (part.low > 0) {
            // Two equal filters in a row cut the highs twice as steeply as one.
            smooth += (value - smooth) * open;
            smoother += (smooth - smoother) * open;
            value = smoother;
        }
        // The lower bound avoids a division by 0 and keeps a short ramp against clicks.
        double level = std::min(1., time / std::max(part.attack, 0.0005));
        level *= faded;
        faded *= fading;
        // The last part always reaches silence: a cut would click.
        level *= std::clamp((samples.size() - i) / (Rate * std::max(part.release, 0.002)), 0., 1.);
        samples[i] = float(value * level * part.loud);
    }
    return samples;
}

// Many walls that answer a little later each, so that notes don't stop as if cut off.
static void AddRoom(std::vector<float>& sound, const std::vector<float>& send, int side, bool loop) {
    std::vector<float> echo(sound.size());
    for (double delay : {0.0297, 0.0371, 0.0411, 0.0437}) {
        // The right side gets slightly longer lines, so that the two echoes differ and the room
        // sounds wide.
        std::vector<float> line(size_t(delay * Rate) + side * 23);
        size_t at = 0;
        float soft = 0;
        // A loop is gone through twice: its start hears the echo of its end.
        for (int pass = loop ? 0 : 1; pass < 2; pass++)
            for (size_t i = 0; i < sound.size(); i++) {
                float heard = line[at];
                soft += (heard - soft) * 0.6f;
                // What comes back is quieter by 0.78 and has passed the smoothing above, so the
                // echo dies out and loses its highs first.
                line[at] = send[i] + soft * 0.78f;
                at = (at + 1) % line.size();
                if (pass == 1) echo[i] += heard * 0.25f;
            }
    }
    for (int length : {221, 75}) {
        std::vector<float> line(length + side * 23);
        size_t at = 0;
        // Twice here too: a line that starts empty would make a loop click where it begins again.
        for (int pass = loop ? 0 : 1; pass < 2; pass++)
            for (float& value : echo) {
                // An all-pass: it smears the echo in time but leaves the loudness of each
                // frequency as it is.
                float heard = line[at], in = value + heard * 0.5f;
                line[at] = in;
                // Written only in the last pass, since the first one must leave the input
                // unchanged for the second.
                if (pass == 1) value = heard - in * 0.5f;
                at = (at + 1) % line.size();
            }
    }
    for (size_t i = 0; i < sound.size(); i++) sound[i] += echo[i];
}

Sound PlaySound(Definition definition) {
    Options options = ReadOptions(definition.options);
    std::vector<Part> parts;
    do parts.push_back(ReadPart(definition.body));
    while (definition.body.Skip("+"));

    const double beat = 60 / options.tempo;
    double end = 0, tail = 0;
    for (auto& part : parts) {
        // At tempo 120 a beat lasts 0.5 s, so a part of 8 beats with wait 2 and repeat 4 ends at
        // (2 + 32) * 0.5 = 17 s.
        end = std::max(end, (part.wait + part.beats * part.repeat) * beat);
        tail = std::max(tail, part.fade + part.release + (part.room > 0 ? 0.8 : 0));
    }
    if (end + tail > LongestSound)
        definition.body.Fail(fmt::format("a sound can't last longer than {} s", LongestSound));
    // A loop gets no tail, or it would pause before starting again; what rings on is added to its
    // start instead.
    const size_t length = size_t((end + (options.loop ? 0 : tail)) * Rate);

    Sound sound{std::vector<float>(length), std::vector<float>(length)};
    // Copied while still silent, just for the size.
    Sound send = sound;
    uint32_t seed = 0;
    for (auto& part : parts)
        for (int round = 0; round < part.repeat; round++)
            for (auto& note : part.notes) {
                // Worked out from the beats each time, so rounding doesn't add up over many
                // repeats.
                size_t start = size_t((part.wait + round * part.beats + note.start) * beat * Rate);
                for (int voice = 0; voice < (part.wide > 0 ? 2 : 1); voice++) {
                    // Two voices lie half of `wide` below and above the pitch, and half a step to
                    // the left and right: wide 10 gives -5 and 5 cents.
                    double apart = part.wide > 0 ? (voice ? 0.5 : -0.5) : 0;
                    auto samples =
                        PlayNote(part, note.hertz * std::exp2(apart * part.wide / 1200), note.length * beat, seed++);
                    // Angles from 0 (left only) to a quarter turn (right only). The middle gives
                    // about 0.707 to both sides, so the power stays equal wherever a note is
                    // placed.
                    double pan = std::clamp(part.pan + apart, -1., 1.) * Pi / 4 + Pi / 4;
                    float toLeft = float(std::cos(pan)), toRight = float(std::sin(pan));
                    for (size_t i = 0; i < samples.size(); i++) {
                        size_t at = start + i;
                        if (at >= length) {
                            if (!options.loop) break;
                            // A long note may go round a short loop several times.
                            at %= length;
                        }
                        sound.left[at] += samples[i] * toLeft;
                        sound.right[at] += samples[i] * toRight;
                        send.left[at] += samples[i] * toLeft * float(part.room);
                        send.right[at] += samples[i] * toRight * float(part.room);
                    }
                }
            }
    AddRoom(sound.left, send.left, 0, options.loop);
    AddRoom(sound.right, send.right, 1, options.loop);

    // Not 0, so that silence can be divided by it.
    float peak = 1e-6f;
    for (auto* side : {&sound.left, &sound.right})
        for (float value : *side) peak = std::max(peak, std::abs(value));
    // Both sides share one peak, which keeps their balance. The loudest sample always ends at
    // `options.loud`, so the `loud` of a part only counts against other parts.
    for (auto* side : {&sound.left, &sound.right})
        for (float& value : *side) value *= float(options.loud) / peak;

    // What nobody hears any more.
    size_t last = length;
    // A loop keeps its full length, or it would lose the beat. At least one sample stays.
    while (!options.loop && last > 1 && std::abs(sound.left[last - 1]) + std::abs(sound.right[last - 1]) < 0.001f)
        last--;
    sound.left.resize(last);
    sound.right.resize(last);
    return sound;
}
