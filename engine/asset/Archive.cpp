/*
 * Packs files into a zip in memory and reads single files from a zip on disk, both through libzip.
 * The writer collects everything in a sorted map and builds the archive only in Finish; the order,
 * the fixed date and the fixed compression make the bytes repeatable. The reader lists all entries
 * when it opens, checks their number and sizes, and later finds a file by its index in that list.
 * Failures become std::runtime_error, and libzip's handles are released on the way out.
 */
#include "engine/asset/Archive.h"

#include <zip.h>

#include "engine/Common.h"

// Far above any real asset, far below what would exhaust a phone.
static constexpr uint64_t MaxFileSize = 256 << 20;
static constexpr int64_t MaxFiles = 100'000;

// libzip prepares itself at the first opening without a lock of its own: a thread that opens an archive at that moment
// can find it read-only. So only one archive is opened at a time.
static std::mutex openingArchive;

// The text has to be copied before zip_error_fini, which may free the memory it lies in.
static std::string ErrorText(zip_error_t& error) {
    std::string text = zip_error_strerror(&error);
    zip_error_fini(&error);
    return text;
}

void ArchiveWriter::Add(const std::string& name, std::string bytes) {
    // Two files of one name would leave it open which one counts, so the second throws and the
    // first stays.
    if (!mFiles.emplace(name, std::move(bytes)).second) throw std::runtime_error(name + " is packed twice");
}

void ArchiveWriter::Add(const std::string& name, const std::vector<uint8_t>& bytes) {
    Add(name, std::string(bytes.begin(), bytes.end()));
}

std::string ArchiveWriter::Finish() const {
    if (mFiles.empty()) throw std::runtime_error("an archive needs at least one file");
    zip_error_t error;
    zip_error_init(&error);
    zip_source_t* target = zip_source_buffer_create(nullptr, 0, 0, &error);
    zip_t* archive = nullptr;
    if (target) {
        std::lock_guard lock(openingArchive);
        archive = zip_open_from_source(target, ZIP_TRUNCATE, &error);
    }
    if (!archive) {
        // The archive takes over the source only when opening succeeds, so here it is still ours
        // to free. It is null if even its creation failed, which zip_source_free accepts.
        zip_source_free(target);
        throw std::runtime_error("can't start an archive: " + ErrorText(error));
    }
    // Closing the archive drops its reference to the source. This second one keeps the finished
    // bytes readable afterwards, and the unique_ptr gives it back on every path.
    zip_source_keep(target);
    std::unique_ptr<zip_source_t, void (*)(zip_source_t*)> keep(target, zip_source_free);

    auto fail = [&](const std::string& name) {
        // Copies the message first, because it belongs to the archive that the next line destroys.
        std::string why = zip_strerror(archive);
        zip_discard(archive);
        throw std::runtime_error(fmt::format("can't pack {}: {}", name, why));
    };
    for (auto& [name, bytes] : mFiles) {
        // libzip doesn't copy these bytes, and reads them only in zip_close. They lie in mFiles,
        // which this const method leaves unchanged until then.
        zip_source_t* source = zip_source_buffer(archive, bytes.data(), bytes.size(), 0);
        int64_t index = source ? zip_file_add(archive, name.c_str(), source, ZIP_FL_ENC_UTF_8) : -1;
        if (index < 0) {
            // A source that was added belongs to the archive; one that was refused has to be freed
            // here.
            zip_source_free(source);
            fail(name);
        }
        // Pictures and sounds are compressed already.
        bool packed = name.ends_with(".page") || name.ends_with(".png") || name.ends_with(".ogg");
        zip_set_file_compression(archive, index, packed ? ZIP_CM_STORE : ZIP_CM_DEFLATE, packed ? 0 : 9);
        // The first of January 1980: the format's zero, the same in every time zone.
        zip_file_set_dostime(archive, index, 0, 1 << 5 | 1, 0);
    }
    // The compressing and writing happen here. A close that fails leaves the archive open, so fail
    // can still ask for the reason and discard it.
    if (zip_close(archive) < 0) fail("the archive");

    zip_stat_t stat;
    bool known = zip_source_stat(target, &stat) == 0 && (stat.valid & ZIP_STAT_SIZE);
    // An unknown size gives an empty result.
    std::string result(known ? stat.size : 0, '\0');
    if (zip_source_open(target) < 0 || zip_source_read(target, result.data(), result.size()) != int64_t(result.size()))
        throw std::runtime_error("can't read back the packed archive");
    zip_source_close(target);
    return result;
}

// The deleter is zip_discard, which closes without trying to write anything back.
Archive::Archive(const std::string& path) : mPath(path), mZip(nullptr, zip_discard) {
    int code = 0;
    {
        std::lock_guard lock(openingArchive);
        // ZIP_CHECKCONS makes libzip compare the directory with the entries' own headers and
        // refuse the archive if they disagree.
        mZip.reset(zip_open(path.c_str(), ZIP_RDONLY | ZIP_CHECKCONS, &code));
    }
    if (!mZip) {
        zip_error_t error;
        zip_error_init_with_code(&error, code);
        throw std::runtime_error(fmt::format("can't open the archive {}: {}", path, ErrorText(error)));
    }
    int64_t count = zip_get_num_entries(mZip.get(), 0);
    // Checked before the loop, so that a made-up number can't fill the memory with entries.
    if (count > MaxFiles) throw std::runtime_error(fmt::format("{} claims to hold {} files", path, count));
    for (int64_t i = 0; i < count; i++) {
        zip_stat_t stat;
        if (zip_stat_index(mZip.get(), i, 0, &stat) < 0 || !(stat.valid & ZIP_STAT_NAME) ||
            !(stat.valid & ZIP_STAT_SIZE))
            throw std::runtime_error(fmt::format("{} has a damaged list of files", path));
        if (stat.size > MaxFileSize)
            throw std::runtime_error(fmt::format("{}: {} claims {} bytes", path, stat.name, stat.size));
        // If a name occurs twice, the later entry replaces the earlier one.
        mFiles[stat.name] = {uint64_t(i), stat.size};
    }
}

Archive::~Archive() = default;

std::vector<std::string> Archive::Names() const {
    std::vector<std::string> names;
    for (auto& [name, entry] : mFiles) names.push_back(name);
    return names;
}

template <class Bytes>
Bytes Archive::ReadAs(const std::string& name) const {
    auto found = mFiles.find(name);
    if (found == mFiles.end()) throw std::runtime_error(fmt::format("{} holds no {}", mPath, name));
    // Throws in every case, so the code after a call can rely on the check. The open file is
    // closed as the exception passes.
    auto fail = [&](const char* why) {
        throw std::runtime_error(fmt::format("{}: {} is damaged: {}", mPath, name, why));
    };

    std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> file(zip_fopen_index(mZip.get(), found->second.index, 0),
                                                           zip_fclose);
    if (!file) fail(zip_strerror(mZip.get()));
    Bytes bytes;
    // The size comes from the list that the constructor checked, so it is at most MaxFileSize.
    bytes.resize(found->second.size);
    uint64_t done = 0;
    while (done < bytes.size()) {
        // One call may deliver less than was asked for: of 1000 bytes perhaps 600, and the next
        // round asks for the other 400 behind them.
        int64_t count = zip_fread(file.get(), bytes.data() + done, bytes.size() - done);
        if (count < 0) fail(zip_file_strerror(file.get()));
        if (count == 0) fail("it ends too early");
        done += count;
    }
    // The checksum is compared when the end is reached, so that has to be seen.
    char beyond;
    int64_t more = zip_fread(file.get(), &beyond, 1);
    if (more < 0) fail(zip_file_strerror(file.get()));
    if (more > 0) fail("it is longer than its entry says");
    return bytes;
}

std::string Archive::ReadText(const std::string& name) const {
    return ReadAs<std::string>(name);
}

std::vector<uint8_t> Archive::Read(const std::string& name) const {
    return ReadAs<std::vector<uint8_t>>(name);
}
