// What the game remembers on this device between runs: small values by key, in one JSON file that a person can read.
//
// Reading and changing happen in memory. The file is replaced as a whole, so that a crash at any moment leaves either
// the old or the new one, and the one before stays beside it. A damaged file is put aside for rescue, and the last good
// one takes its place.
#pragma once

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <variant>

class Settings {
public:
    // Loads the file if there is one; its folder is created when needed. An empty path keeps everything in memory.
    explicit Settings(std::filesystem::path file);
    // Saves what has changed.
    ~Settings();
    Settings(const Settings&) = delete;

    // The stored value, or the fallback if there is none of this type.
    std::int64_t GetInt(std::string_view key, std::int64_t fallback = 0) const;
    double GetFloat(std::string_view key, double fallback = 0) const;
    std::string GetString(std::string_view key, std::string_view fallback = "") const;

    void SetInt(std::string_view key, std::int64_t value);
    // Throws on infinity and not-a-number.
    void SetFloat(std::string_view key, double value);
    // The value may hold arbitrary bytes.
    void SetString(std::string_view key, std::string_view value);

    bool Has(std::string_view key) const { return mValues.contains(key); }
    void Delete(std::string_view key);
    void DeleteAll();

    // Writes changes to disk now. False, with a line in the log, if that fails: they stay in memory for the next try.
    bool Save();

    // Call once a frame. Writes changes at most once a second.
    void Flush();

private:
    using Value = std::variant<std::int64_t, double, std::string>;
    using Values = std::map<std::string, Value, std::less<>>;

    void Set(std::string_view key, Value value);
    void Load();
    void ReadFile(const std::filesystem::path& file);
    void PutAside(const std::filesystem::path& damaged, const std::string& reason);
    void WriteFile(const std::string& text);
    void KeepLast();
    std::string ToJson() const;
    std::filesystem::path Beside(const std::string& ending) const;

    std::filesystem::path mFile;
    Values mValues;

    bool mChanged = false;
    std::chrono::steady_clock::time_point mLastTry;
    std::string mLastFailure;  // logged once, not every second
};
