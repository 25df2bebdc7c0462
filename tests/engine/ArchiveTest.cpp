/*
 * Packs entries with ArchiveWriter, writes the bytes to a file and opens it as an Archive to see
 * what comes back. One test checks names and contents, the other cuts and alters the file.
 */
#include "engine/asset/Archive.h"

#include <gmock/gmock.h>

#include "tests/support/TempFolder.h"

static Archive OpenBytes(const std::string& bytes) {
    // The folder is static, so it lasts until the program ends, and each call writes over the file
    // of the call before.
    static TempFolder folder;
    TempFolder::Write(folder / "file.bundle", bytes);
    return Archive(folder / "file.bundle");
}

TEST(Archive, GivesBackWhatWasPackedAndTheSameBytesInAnyOrder) {
    ArchiveWriter one, other;
    one.Add("b/표.csv", "id,name\n1,검\n");
    one.Add("a.png", std::vector<uint8_t>{0, 255, 1});
    one.Add("empty", "");
    other.Add("empty", "");
    other.Add("a.png", std::vector<uint8_t>{0, 255, 1});
    other.Add("b/표.csv", "id,name\n1,검\n");
    EXPECT_EQ(one.Finish(), other.Finish());
    // The refused Add leaves the writer usable: Finish below still yields the three entries, with
    // "empty" as it was.
    EXPECT_THROW(one.Add("empty", "again"), std::runtime_error);

    Archive archive = OpenBytes(one.Finish());
    EXPECT_THAT(archive.Names(), testing::ElementsAre("a.png", "b/표.csv", "empty"));
    EXPECT_EQ(archive.ReadText("b/표.csv"), "id,name\n1,검\n");
    EXPECT_EQ(archive.Read("a.png"), (std::vector<uint8_t>{0, 255, 1}));
    EXPECT_EQ(archive.ReadText("empty"), "");
    EXPECT_THROW(archive.Read("c"), std::runtime_error);
}

// Whatever happened to a downloaded file: it is read as it was packed or refused, byte by byte.
TEST(Archive, RefusesDamagedFiles) {
    ArchiveWriter writer;
    std::string text;
    for (int i = 0; i < 12; i++) text += fmt::format("row {}\n", i * i);
    writer.Add("packed.csv", text);
    writer.Add("stored.png", text);
    const std::string whole = writer.Finish();

    // Opens and reads in one go, so damage may be noticed at either step.
    auto readAll = [](const std::string& bytes) {
        Archive archive = OpenBytes(bytes);
        std::string all;
        for (auto& name : archive.Names()) all += archive.ReadText(name);
        return all;
    };
    ASSERT_EQ(readAll(whole), text + text);
    EXPECT_THROW(Archive("/nowhere.bundle"), std::runtime_error);
    for (size_t length = 0; length < whole.size(); length += 7)
        EXPECT_THROW(readAll(whole.substr(0, length)), std::runtime_error) << "cut off at " << length;
    for (size_t at = 0; at < whole.size(); at++) {
        std::string damaged = whole;
        // XOR with a value other than 0 changes the byte in any case. Unchanged contents or a
        // runtime_error pass; another kind of exception fails the test.
        damaged[at] ^= 0x55;
        try {
            EXPECT_EQ(readAll(damaged), text + text) << "changed at " << at;
        } catch (const std::runtime_error&) {
        }
    }
}
