/*
 * Reads the KEY of each tc_localization row once, then tells for a text whether it holds a Hangul
 * syllable and has no such row.
 */
#include "tools/Translations.h"

#include "engine/Common.h"
#include "engine/draw/Utf8.h"
#include "game/tables/TableMgr.h"
#include "game/tables/TextTables.h"

Translations::Translations(const ContentTree& tree) {
    auto* file = tree.Find(std::string(TableMgr::DATA_PATH) + "tc_localization.csv");
    if (!file) return;
    try {
        std::set<std::string> texts;
        for (auto& row : FromCsv<tc_localization>(file->bytes)) texts.insert(row.KEY);
        // Set only once the whole table has parsed: without a table, or with a broken one, FaultOf
        // finds no fault.
        mTexts = std::move(texts);
    } catch (const CsvError&) {
        // Told of when the tables are packed.
    }
}

std::string Translations::FaultOf(const std::string& text) const {
    auto isKorean = [](char32_t letter) { return letter >= U'가' && letter <= U'힣'; };
    if (!mTexts || mTexts->contains(text) || std::ranges::none_of(FromUtf8(text), isKorean)) return "";
    return fmt::format("tc_localization has no line for \"{}\"", text);
}
