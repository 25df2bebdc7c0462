// A folder of its own for a test, gone afterwards.
#pragma once

#include <stdlib.h>

#include <filesystem>
#include <fstream>
#include <iterator>
#include <string>

// Makes a folder with a unique name below the system's temporary folder, and removes it with all
// it holds when the object goes. The operator `/` gives paths inside it, while the static Read and
// Write take any path.
class TempFolder {
public:
    TempFolder() {
        // mkdtemp puts the real name in place of the six X in this very string, so it is copied to
        // mPath only afterwards.
        std::string name = (std::filesystem::temp_directory_path() / "test-XXXXXX").string();
        if (!mkdtemp(name.data())) throw std::runtime_error("no temporary folder");
        mPath = name;
    }
    ~TempFolder() {
        std::error_code none;
        // With an error code, a folder that can't be removed doesn't throw out of the destructor.
        std::filesystem::remove_all(mPath, none);
    }
    TempFolder(const TempFolder&) = delete;

    std::filesystem::path operator/(const std::string& name) const { return mPath / name; }
    const std::filesystem::path& Path() const { return mPath; }

    // A file that can't be opened reads as an empty text.
    static std::string Read(const std::filesystem::path& file) {
        std::ifstream input(file, std::ios::binary);
        return {std::istreambuf_iterator<char>(input), {}};
    }
    static void Write(const std::filesystem::path& file, std::string_view bytes) {
        std::ofstream(file, std::ios::binary | std::ios::trunc) << bytes;
    }

private:
    std::filesystem::path mPath;
};
