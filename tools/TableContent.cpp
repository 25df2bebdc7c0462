/*
 * Turns the table sources in the content tree into the tables that the game loads. PrepareTables
 * reads the CSV files into one sheet per table, checks the sheets against each other, and then
 * replaces the sources in the tree with one finished CSV each, encrypted where the table asks for
 * it. Most faults are gathered in the error list, but a missing key text throws.
 */
#include "tools/TableContent.h"

#include "engine/Common.h"
#include "engine/device/Log.h"
#include "engine/reflect/Letters.h"
#include "game/tables/TableCipher.h"
#include "game/tables/TableMgr.h"
#include "game/util/TextPattern.h"
#include "tools/BattleChecks.h"
#include "tools/SourceText.h"
#include "tools/tables/Relations.h"

static const std::string CurvesFile = std::string(TableMgr::DATA_PATH) + "curves.txt";

// Tables that the first screens need.
static bool ShipsWithProgram(std::string_view table) {
    return table == "tc_sound" || table == "tc_localization" || table == "tc_const_string";
}

static bool IsSource(const ContentFile& file) {
    return file.path.starts_with(TableMgr::DATA_PATH) && file.Extension() == ".csv";
}

static Sheets ReadSheets(const ContentTree& tree, std::vector<std::string>& errors) {
    Curves curves;
    if (auto* file = tree.Find(CurvesFile)) curves = Curves(file->path, file->bytes);
    Sheets sheets;
    // Each table gets a sheet even if no file belongs to it, so PrepareTables finds one for every
    // table.
    for (auto& table : TableMgr::Tables()) sheets.emplace(table.name, *table.row);
    for (auto& file : tree.files) {
        if (!IsSource(file)) continue;
        std::string_view name = std::string_view(file.path).substr(TableMgr::DATA_PATH.size());
        // The name ends at the first dot or slash, so tc_sound.csv and tc_sound/effects.csv both
        // add to tc_sound.
        auto sheet = sheets.find(name.substr(0, name.find_first_of("./")));
        if (sheet == sheets.end()) {
            errors.push_back(ContentError(file.path, 0, "the game loads no table of this name").what());
        } else {
            sheet->second.Read(file, curves, errors);
        }
    }
    return sheets;
}

// Each subject lists the texts that it uses, so the common ones come more than once. The first translation holds.
static void DropRepeatedTexts(Sheet& texts) {
    // Holds copies, because erase_if moves the rows while it runs.
    std::map<std::string, Sheet::Row> known;
    std::erase_if(texts.rows, [&](const Sheet::Row& row) {
        auto [first, isNew] = known.try_emplace(row.cells[0], row);
        auto& [place, cells] = first->second;
        if (cells != row.cells) {
            Log::Warning("{}", row.place.Says(fmt::format("{}:{} translates it otherwise", place.file, place.line)));
        }
        return !isNew;
    });
}

// A translation may change the order of the values, but neither which ones it shows nor their forms.
static void ComparePlaceholders(const Sheet& texts, std::vector<std::string>& errors) {
    size_t source = texts.IndexOf("KOREAN");
    for (auto& [place, cells] : texts.rows) {
        auto korean = TextPattern::Placeholders(cells[source]);
        // Starts with the Korean text itself, so that a broken placeholder there is reported too.
        // In that case the other languages are checked only for broken ones of their own.
        for (size_t column = source; column < cells.size(); ++column) {
            auto found = TextPattern::Placeholders(cells[column]);
            if (found && (!korean || found == korean)) continue;
            const char* fault = found ? "its placeholders aren't those of the Korean text" : "a placeholder is broken";
            errors.push_back(place.Says(fmt::format("{}: {}", texts.columns[column].name, fault)));
        }
    }
}

void PrepareTables(ContentTree& tree, std::vector<std::string>& errors) {
    // Content without tables needs no key and stays as it is.
    if (std::ranges::none_of(tree.files, IsSource)) return;
    const ContentFile* key = tree.Find(TableKeyFile);
    if (!key) throw ContentError(TableKeyFile, 0, "the key text of the tables is missing");
    CryptoMgr::SetPrivateKey(Trimmed(key->bytes));

    Sheets sheets = ReadSheets(tree, errors);
    // Runs before the comparison, so a dropped repeat isn't reported a second time.
    DropRepeatedTexts(sheets.at("tc_localization"));
    ComparePlaceholders(sheets.at("tc_localization"), errors);
    CheckRelations(sheets, tree, errors);
    CheckBattleTables(sheets, errors);

    // Has to happen before the finished tables are added: their paths look like those of sources
    // and would be removed as well.
    std::erase_if(tree.files, [](auto& file) { return IsSource(file) || file.path == CurvesFile; });
    for (auto& table : TableMgr::Tables()) {
        const Sheet& sheet = sheets.find(table.name)->second;
        std::string path = fmt::format("{}{}.csv", TableMgr::DATA_PATH, table.name), csv = sheet.Csv();
        // Checks the plain text, before any encryption, and leads the fault from its line in the
        // joined CSV back to the source file.
        if (auto fault = table.check(csv)) errors.push_back(sheet.RowAtLine(fault->line).place.Says(fault->what()));
        // These tables are in the tree twice, once for the built-in archive and once for the
        // download.
        if (ShipsWithProgram(table.name)) tree.files.push_back({"builtin/" + path, csv});
        tree.files.push_back({path, table.isCrypto ? CryptoMgr::Encrypt(csv) : csv});
    }
    // Find and the hashes of the bundles rely on this order.
    std::ranges::sort(tree.files, {}, &ContentFile::path);
}
