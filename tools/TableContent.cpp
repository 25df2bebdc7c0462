#include "tools/TableContent.h"

#include "engine/Common.h"
#include "engine/reflect/Letters.h"
#include "game/core/tables/TableCipher.h"
#include "game/core/tables/TableMgr.h"
#include "tools/SourceText.h"

// Tables that the first screens need.
static bool ShipsWithProgram(std::string_view table) {
    return table == "tc_sound" || table == "tc_localization" || table == "tc_const_string";
}

static bool IsTable(const ContentFile& file) {
    return file.path.starts_with(TableMgr::DATA_PATH) && file.Extension() == ".csv";
}

// The first line of a table's text.
static std::string HeadOf(const ClassInfo& row) {
    std::vector<std::string> names;
    for (auto& field : row.fields) {
        names.push_back(field.type->kind == Type::Kind::Class ? HeadOf(field.type->classInfo())
                                                              : std::string(field.name));
    }
    return fmt::format("{}", fmt::join(names, ","));
}

void PrepareTables(ContentTree& tree, std::vector<std::string>& errors) {
    if (std::ranges::none_of(tree.files, IsTable)) return;
    const ContentFile* key = tree.Find(TableKeyFile);
    if (!key) throw ContentError(TableKeyFile, 0, "the key text of the tables is missing");
    CryptoMgr::SetPrivateKey(Trimmed(key->bytes));

    auto tables = TableMgr::Tables();
    // A table that nobody has written has no rows.
    std::vector<ContentFile> empty;
    for (auto& table : tables) {
        std::string path = fmt::format("{}{}.csv", TableMgr::DATA_PATH, table.name);
        if (!tree.Find(path)) empty.push_back({path, HeadOf(*table.row)});
    }
    tree.files.insert(tree.files.end(), empty.begin(), empty.end());

    std::vector<ContentFile> copies;
    for (auto& file : tree.files) {
        if (!IsTable(file)) continue;
        auto table = std::ranges::find(tables, file.Stem(), &DesignTable::name);
        if (table == tables.end()) {
            errors.push_back(ContentError(file.path, 0, "the game loads no table of this name").what());
            continue;
        }
        if (auto fault = table->check(file.bytes)) {
            errors.push_back(ContentError(file.path, fault->line, fault->what()).what());
        }
        if (ShipsWithProgram(table->name)) copies.push_back({"builtin/" + file.path, file.bytes});
        if (table->isCrypto) file.bytes = CryptoMgr::Encrypt(file.bytes);
    }
    tree.files.insert(tree.files.end(), copies.begin(), copies.end());
    std::ranges::sort(tree.files, {}, &ContentFile::path);
}
