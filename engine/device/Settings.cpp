/*
 * Keeps typed values in a sorted map and mirrors them to a JSON file. The constructor loads the
 * file, or else the ".last" copy; setters change only the map and raise mChanged, which Flush()
 * and the destructor turn into a Save(). Saving builds the whole text, writes it to a new file and
 * renames that into place. An empty mFile means that nothing is written, whether the caller asked
 * for it or a damaged file couldn't be moved.
 */
#include "engine/device/Settings.h"

#include <fmt/format.h>
#include <simdjson.h>
#include <unistd.h>

#include <cmath>

#include "engine/device/Bytes.h"
#include "engine/device/Files.h"
#include "engine/device/Log.h"
#include "engine/reflect/Json.h"

namespace fs = std::filesystem;

namespace {

// Bytes that are no UTF-8 can't stand in JSON: they are kept as {"base64": "..."}.
constexpr std::string_view kBytesKey = "base64";

void AppendJson(std::string& json, std::int64_t value) {
    json += std::to_string(value);
}

// 3.0 is formatted as "3" and stored as "3.0", while "0.5" and "1e+30" stay as they are. Without
// this, GetFloat() would find an integer after a restart and return its fallback.
void AppendJson(std::string& json, double value) {
    auto text = fmt::format("{}", value);
    json += text;
    // Without a point or an exponent it would come back as a whole number.
    if (text.find_first_of(".e") == std::string::npos) json += ".0";
}

// A string of the single byte 0xFF becomes {"base64": "/w=="}.
void AppendJson(std::string& json, const std::string& value) {
    json +=
        simdjson::validate_utf8(value) ? ToJson(value) : fmt::format("{{\"{}\": \"{}\"}}", kBytesKey, ToBase64(value));
}

// Integers are tested first because simdjson hands out a whole number as a double too. An object
// can only be wrapped bytes. Anything else, such as true, null or an array, throws, and Load()
// then treats the whole file as damaged.
std::variant<std::int64_t, double, std::string> FromJson(simdjson::dom::element element) {
    if (element.is_int64()) return element.get_int64().value();
    if (element.is_double()) return element.get_double().value();
    if (element.is_object()) return FromBase64(element[kBytesKey].get_string().value());
    return std::string(element.get_string().value());
}

}  // namespace

Settings::Settings(fs::path file) : mFile(std::move(file)) {
    if (mFile.empty()) return;
    // Makes later saves independent of the working directory, and gives a bare file name the
    // parent folder that WriteFile() needs.
    mFile = fs::absolute(mFile);
    Load();
}

Settings::~Settings() {
    Save();
}

std::int64_t Settings::GetInt(std::string_view key, std::int64_t fallback) const {
    auto found = mValues.find(key);
    auto* value = found == mValues.end() ? nullptr : std::get_if<std::int64_t>(&found->second);
    return value ? *value : fallback;
}

double Settings::GetFloat(std::string_view key, double fallback) const {
    auto found = mValues.find(key);
    auto* value = found == mValues.end() ? nullptr : std::get_if<double>(&found->second);
    return value ? *value : fallback;
}

std::string Settings::GetString(std::string_view key, std::string_view fallback) const {
    auto found = mValues.find(key);
    auto* value = found == mValues.end() ? nullptr : std::get_if<std::string>(&found->second);
    return value ? *value : std::string(fallback);
}

void Settings::SetInt(std::string_view key, std::int64_t value) {
    Set(key, value);
}

void Settings::SetFloat(std::string_view key, double value) {
    // JSON can't express these values.
    if (!std::isfinite(value)) throw std::invalid_argument(fmt::format("setting {} is no finite number", key));
    Set(key, value);
}

void Settings::SetString(std::string_view key, std::string_view value) {
    Set(key, std::string(value));
}

// Setting an equal value again causes no write, so callers may do it every frame. The type counts
// as well: 3 and 3.0 differ.
void Settings::Set(std::string_view key, Value value) {
    // Only values have the base64 form; a key is written as plain text.
    if (!simdjson::validate_utf8(key)) throw std::invalid_argument("the key of a setting is no UTF-8 text");
    auto found = mValues.find(key);
    if (found != mValues.end() && found->second == value) return;
    mValues.insert_or_assign(std::string(key), std::move(value));
    mChanged = true;
}

void Settings::Delete(std::string_view key) {
    auto found = mValues.find(key);
    if (found == mValues.end()) return;
    mValues.erase(found);
    mChanged = true;
}

void Settings::DeleteAll() {
    if (mValues.empty()) return;
    mValues.clear();
    mChanged = true;
}

bool Settings::Save() {
    if (!mChanged || mFile.empty()) return true;
    try {
        WriteFile(ToJson());
        // Reached only if WriteFile() didn't throw, so after a failure the next Flush() tries
        // again. Clearing mLastFailure lets the same error be logged anew if it returns later.
        mChanged = false;
        mLastFailure.clear();
    } catch (const std::exception& error) {
        if (mLastFailure != error.what()) Log::Error("settings are not saved to {}: {}", mFile.string(), error.what());
        mLastFailure = error.what();
    }
    // Counted from its end: a slow disk would otherwise get no rest.
    mLastTry = std::chrono::steady_clock::now();
    return !mChanged;
}

void Settings::Flush() {
    // If a save ends at 10.0 s, the next one starts at 11.0 s at the earliest, also after a
    // failure.
    if (mChanged && std::chrono::steady_clock::now() - mLastTry >= std::chrono::seconds(1)) Save();
}

void Settings::Load() {
    std::error_code none;
    if (fs::exists(mFile, none)) {
        try {
            ReadFile(mFile);
            return;
        } catch (const std::exception& error) {
            PutAside(mFile, error.what());
        }
    }
    // Reached if the main file is missing or was put aside. With no copy either, the settings
    // start empty.
    auto last = Beside(".last");
    if (!fs::exists(last, none)) return;
    try {
        ReadFile(last);
        // Nothing differs from the copy, but the main file is gone: this makes the next save write
        // it again.
        mChanged = true;
        Log::Warning("settings go on with {}", last.string());
    } catch (const std::exception& error) {
        PutAside(last, error.what());
    }
}

void Settings::ReadFile(const fs::path& file) {
    simdjson::dom::parser parser;
    // Filled apart from mValues, so that a file that fails halfway leaves nothing behind when
    // Load() turns to the copy. Of duplicate keys the first one wins.
    Values values;
    simdjson::dom::object stored = parser.load(file.string());
    for (auto [key, value] : stored) values.emplace(key, FromJson(value));
    mValues = std::move(values);
}

void Settings::PutAside(const fs::path& damaged, const std::string& reason) {
    fs::path aside;
    int number = 1;
    // Takes the first free number, so that earlier damaged files are kept: after .damaged-1 and
    // .damaged-2 comes .damaged-3.
    do {
        aside = Beside(fmt::format(".damaged-{}", number++));
    } while (fs::exists(aside));
    std::error_code failure;
    fs::rename(damaged, aside, failure);
    if (failure) {
        Log::Error("settings file {} is damaged ({}) and can't be moved ({}): this run saves nothing", damaged.string(),
                   reason, failure.message());
        // Without a path Save() does nothing, so the damaged file can't be overwritten and remains
        // for rescue.
        mFile.clear();
        return;
    }
    Log::Error("settings file {} is damaged ({}); it is kept as {}", damaged.string(), reason, aside.string());
}

std::string Settings::ToJson() const {
    std::string json = "{";
    for (const auto& [key, value] : mValues) {
        // Only the opening brace is there before the first entry, which therefore gets no comma.
        // One entry "volume" of 3 gives the lines {, "volume": 3 and }.
        json += json.size() > 1 ? ",\n  " : "\n  ";
        // The :: is needed because this method hides the free function of the same name.
        json += ::ToJson(key);
        json += ": ";
        std::visit([&](const auto& plain) { AppendJson(json, plain); }, value);
    }
    return json + "\n}\n";
}

void Settings::WriteFile(const std::string& text) {
    fs::create_directories(mFile.parent_path());
    // On a drive without locks two games may share the file: each writes beside it under names of its own.
    auto fresh = Beside(fmt::format(".new-{}", getpid()));
    std::error_code none;
    try {
        // The order matters: the new text is on disk before any name changes, the old file gets
        // its second name, and only then does the rename replace it in one step. If a step throws,
        // the new file is removed and the main file still holds the old text.
        WriteThrough(fresh, text);
        KeepLast();
        fs::rename(fresh, mFile);
        // What is written only once, as the device's id, needs a second copy too.
        if (!fs::exists(Beside(".last"))) WriteThrough(Beside(".last"), text);
    } catch (...) {
        fs::remove(fresh, none);
        throw;
    }
    SyncFolder(mFile.parent_path());
}

void Settings::KeepLast() {
    auto copy = Beside(fmt::format(".last-{}", getpid()));
    std::error_code failure;
    // A link costs no copying, and the old content lives on under it once the main name is
    // replaced. Drives without hard links get a real copy. Either is made under a private name
    // first, so that ".last" changes in one step. A failure here doesn't stop the save.
    fs::create_hard_link(mFile, copy, failure);
    if (failure) fs::copy_file(mFile, copy, fs::copy_options::overwrite_existing, failure);
    // Where there is no file yet, an older copy must stay.
    if (!failure) fs::rename(copy, Beside(".last"), failure);
}

fs::path Settings::Beside(const std::string& ending) const {
    // Appends to the full name: "settings.json" gives "settings.json.last". Staying in the same
    // folder lets the renames work, as they can't cross file systems.
    return mFile.string() + ending;
}
