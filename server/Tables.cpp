/*
 * Sets the table key from one bundle, then has TableMgr read its tables from another.
 */
#include "server/Tables.h"

#include "engine/asset/Archive.h"
#include "game/tables/TableCipher.h"
#include "game/tables/TableMgr.h"

void LoadTables(const std::filesystem::path& content) {
    CryptoMgr::SetPrivateKey(Archive(content / "builtin.bundle").ReadText("TableKey.txt"));
    Archive tables(content / "03_datas_datas_res_bundle.bundle");
    TableMgr::Initialize([&](const std::string& path) -> std::optional<std::string> {
        // The archive names its files without the DATA_PATH prefix. A table that it lacks gives
        // nullopt instead of an error.
        std::string file = path.substr(TableMgr::DATA_PATH.size()) + ".csv";
        if (!tables.Has(file)) return std::nullopt;
        return tables.ReadText(file);
    });
}
