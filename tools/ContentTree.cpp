/*
 * Loads the content folder into a sorted list of files and derives from each path the bundle it
 * belongs to and its name there. Read fills and sorts the list, and Find searches it by halves, so
 * whoever adds files must sort again before the next Find.
 */
#include "tools/ContentTree.h"

#include <fstream>

#include "engine/Common.h"
#include "engine/asset/Assets.h"

std::string ContentFile::Folder() const {
    return path.substr(0, path.rfind('/'));
}

std::string ContentFile::Name() const {
    return path.substr(path.rfind('/') + 1);
}

// Cuts only the last extension: a.b.txt gives a.b.
std::string ContentFile::Stem() const {
    std::string name = Name();
    return name.substr(0, name.rfind('.'));
}

std::string ContentFile::Extension() const {
    std::string name = Name();
    size_t dot = name.rfind('.');
    return dot == std::string::npos ? "" : name.substr(dot);
}

bool ContentFile::IsBuiltin() const {
    return path.starts_with("builtin/") || path.starts_with("theme/");
}

std::string ContentFile::Bundle() const {
    return IsBuiltin() ? "builtin" : Assets::BundleNameOf(path);
}

// builtin/ui/a.xml becomes ui/a.xml, theme/palette.txt stays as it is, and shop/a.xml becomes
// a.xml.
std::string ContentFile::PackedName() const {
    if (path.starts_with("builtin/")) return path.substr(8);
    return IsBuiltin() ? path : Name();
}

ContentTree ContentTree::Read(const std::filesystem::path& root) {
    namespace fs = std::filesystem;
    ContentTree tree;
    for (auto it = fs::recursive_directory_iterator(root); it != fs::recursive_directory_iterator(); ++it) {
        if (it->path().filename().string().starts_with('.')) {
            // Skipping the entry alone would still visit what lies in a hidden folder.
            if (it->is_directory()) it.disable_recursion_pending();
            continue;
        }
        if (!it->is_regular_file() || it.depth() == 0) continue;
        ContentFile file{it->path().lexically_relative(root).generic_string(), std::string(it->file_size(), '\0')};
        std::ifstream in(it->path(), std::ios::binary);
        // Fails when the file can't be opened and also when it has become shorter since its size
        // was taken.
        if (!in.read(file.bytes.data(), std::streamsize(file.bytes.size())))
            throw std::runtime_error("can't read " + it->path().string());
        tree.files.push_back(std::move(file));
    }
    std::ranges::sort(tree.files, {}, &ContentFile::path);
    return tree;
}

// The pointer holds only until files changes.
const ContentFile* ContentTree::Find(const std::string& path) const {
    auto found = std::ranges::lower_bound(files, path, {}, &ContentFile::path);
    return found != files.end() && found->path == path ? &*found : nullptr;
}
