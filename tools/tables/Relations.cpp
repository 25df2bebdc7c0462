/*
 * Turns the rule lines of the tables into functions that look at one row and say what is wrong
 * with it, and runs them over the rows of their sheet. A rule is taken apart before a row is seen,
 * so that a senseless rule is told of at its own line and a bad row at the row's. One Relations
 * serves all sheets and keeps the column values and asset paths that it has gathered. The checks
 * hold references and views into the sheets, the rule's text and that object, so these must
 * outlive them.
 */
#include "tools/tables/Relations.h"

#include "engine/Common.h"
#include "engine/reflect/Letters.h"
#include "game/util/Enums.h"
#include "tools/SourceText.h"
#include "tools/tables/Pieces.h"

namespace {

using Values = std::set<std::string, std::less<>>;
using RuleWords = std::vector<std::string_view>;
// Says what is wrong with a row; nothing when it keeps the rule.
using RowCheck = std::function<std::string(const Sheet::Row&)>;

// Where the things of each kind of reward are listed.
constexpr std::pair<eRewardMainType, std::string_view> rewardIds[] = {
    {eRewardMainType::equipment, "tc_equipment.TID"},
    {eRewardMainType::zirev, "tc_zirev.TID"},
    {eRewardMainType::ruzaz, "tc_ruzaz.TID"},
    {eRewardMainType::artifact, "tc_artifact.TID"},
    {eRewardMainType::player_icon, "tc_player_icon.TID"},
    {eRewardMainType::player, "tc_player.TID"},
    {eRewardMainType::ruzaz_equipment, "tc_ruzaz_equipment.TID"},
    {eRewardMainType::sticker, "tc_sticker.TID"},
    {eRewardMainType::puzzle_piece, "tc_puzzle_piece.TID"},
    {eRewardMainType::random_box, "tc_randombox.BOX_TID"},
    {eRewardMainType::desc, "tc_reward_desc.TID"},
};

// The items of a list, or the one value of another cell; none of an empty one.
std::vector<std::string_view> Items(const Sheet& sheet, const Sheet::Row& row, size_t column) {
    // The items are views into the row's cell. Empty pieces stay, so "1;;2" has three items, while
    // an empty cell has none and thereby passes checks that go item by item.
    const std::string& cell = row.cells[column];
    if (cell.empty()) return {};
    return sheet.columns[column].type->kind == Type::Kind::List ? Pieces(cell, ';')
                                                                : std::vector<std::string_view>{cell};
}

// Takes `word` and all behind it off the rule, and gives what stood behind it.
RuleWords TakeFrom(RuleWords& words, std::string_view word) {
    // Words must be taken from the last one forwards, since each takes the rest along. From
    // "MOB_TID BOSS_TID in tc_monster.TID or 0", "or" gives 0, then "in" gives tc_monster.TID, and
    // two columns are left. A word that isn't there gives nothing and leaves the rule as it is.
    auto at = std::ranges::find(words, word);
    RuleWords behind(at == words.end() ? at : at + 1, words.end());
    words.erase(at, words.end());
    return behind;
}

// Gives at least one index, which Parallel relies on when it measures by the first column.
std::vector<size_t> ColumnsOf(const Sheet& sheet, const RuleWords& names) {
    if (names.empty()) throw std::invalid_argument("the rule names no column");
    std::vector<size_t> columns;
    for (auto name : names) columns.push_back(sheet.IndexOf(name));
    return columns;
}

// Turns rules into checks of rows, and remembers what they look up.
class Relations {
public:
    Relations(const Sheets& sheets, const ContentTree& tree) : mSheets(sheets), mTree(tree) {}

    // Throws std::invalid_argument when the rule makes no sense.
    RowCheck CheckOf(const Sheet& sheet, std::string_view rule) {
        RuleWords words = Pieces(rule, ' ');
        // Two spaces in a row leave an empty piece, which would otherwise count as a word.
        std::erase(words, "");
        RuleWords where = TakeFrom(words, "where");
        if (words.empty()) throw std::invalid_argument("the rule is empty");
        RowCheck check = CheckOf(sheet, words[0], {words.begin() + 1, words.end()});
        if (where.empty()) return check;
        if (where.size() != 3 || (where[1] != "is" && where[1] != "isnt")) {
            throw std::invalid_argument("a condition is written: where COLUMN is VALUE");
        }
        size_t column = sheet.IndexOf(where[0]);
        std::string value(where[2]);
        // Cells of an enumeration column hold numbers by now, so a name in the condition has to
        // become its number too. In other columns the value is compared as it is written.
        if (auto* type = sheet.columns[column].type; type->kind == Type::Kind::Enum) {
            if (auto number = type->enumeration().ValueOf(value)) value = std::to_string(*number);
        }
        // With "is" the rows whose whole cell equals the value are checked, with "isnt" those
        // whose cell differs; the remaining rows pass without a look.
        return [=](auto& row) { return (row.cells[column] == value) == (where[1] == "is") ? check(row) : ""; };
    }

private:
    RowCheck CheckOf(const Sheet& sheet, std::string_view kind, RuleWords words) {
        if (kind == "ids") {
            RuleWords others = TakeFrom(words, "or"), target = TakeFrom(words, "in");
            if (target.size() != 1) throw std::invalid_argument("ids are written: @ids COLUMN in tc_table.COLUMN");
            return Among(sheet, ColumnsOf(sheet, words), target[0], others);
        }
        if (kind == "texts") return Among(sheet, ColumnsOf(sheet, words), "tc_localization.KEY", {});
        if (kind == "parallel") return Parallel(sheet, ColumnsOf(sheet, words));
        if (kind == "rewards") {
            RuleWords stage = TakeFrom(words, "at");
            // Another number of columns falls through to the message at the end, as it does for
            // ladder and asset.
            if (words.size() == 3) return Rewards(sheet, ColumnsOf(sheet, words), stage);
        }
        if (kind == "ladder" && words.size() == 2) return Ladder(sheet, ColumnsOf(sheet, words));
        if (kind == "asset" && words.size() == 1) return Asset(sheet, words[0]);
        throw std::invalid_argument(
            "rules are @ids, @texts, @parallel, @rewards with three columns, @ladder with two, @asset with a path");
    }

    RowCheck Among(const Sheet& sheet, std::vector<size_t> columns, std::string_view target, RuleWords others) {
        // The result isn't needed yet; an unknown target throws here, while the rule is read, even
        // if the sheet has no rows.
        ValuesOf(target);
        return [=, this, &sheet](auto& row) -> std::string {
            for (size_t column : columns) {
                for (auto item : Items(sheet, row, column)) {
                    if (Has(target, item) || std::ranges::count(others, item)) continue;
                    return fmt::format("{} \"{}\" isn't in {}", sheet.columns[column].name, item, target);
                }
            }
            return "";
        };
    }

    // Measures each column by the first. An empty cell has length 0 and a filled cell that is no
    // list has length 1, so "5;6" beside an empty cell is a fault.
    static RowCheck Parallel(const Sheet& sheet, std::vector<size_t> columns) {
        return [=, &sheet](auto& row) -> std::string {
            size_t length = Items(sheet, row, columns[0]).size();
            for (size_t column : columns) {
                if (Items(sheet, row, column).size() == length) continue;
                return fmt::format("{} isn't as long as {}", sheet.columns[column].name,
                                   sheet.columns[columns[0]].name);
            }
            return "";
        };
    }

    RowCheck Rewards(const Sheet& sheet, std::vector<size_t> columns, const RuleWords& at) {
        std::optional<size_t> stage;
        if (!at.empty()) stage = sheet.IndexOf(at[0]);
        return [=, this, &sheet, parallel = Parallel(sheet, columns)](auto& row) -> std::string {
            // Has to come first: the loop below walks over the kinds and uses the same index for
            // the ids. The third column is looked at for its length alone.
            if (std::string fault = parallel(row); !fault.empty()) return fault;
            auto kinds = Items(sheet, row, columns[0]), ids = Items(sheet, row, columns[1]);
            for (size_t i = 0; i < kinds.size(); ++i) {
                if (!IsReward(kinds[i], ids[i]))
                    return fmt::format("no reward is of kind {} and id {}", kinds[i], ids[i]);
                // Gold passes only when the rule names a stage column and this row's cell there
                // isn't "0".
                if (IsResource(kinds[i], ids[i], eSubTypeResource::gold) && (!stage || row.cells[*stage] == "0"))
                    return "gold that is the same at every stage is soon worth nothing: pay stones or tickets";
            }
            return "";
        };
    }

    // If the quests paid more, a player would be done before his last quests; if they paid less, he would never be.
    RowCheck Ladder(const Sheet& sheet, std::vector<size_t> columns) {
        return [=, this, &sheet](auto& row) -> std::string {
            const std::string& resource = row.cells[columns[0]];
            auto need = [&](auto& step) { return Whole(step.cells[columns[1]]); };
            // Just the step with the highest need of its resource is compared. If steps need 10,
            // 50 and 100 and the quests pay 90, the step of 100 is at fault and the other two
            // pass. Steps that share the highest need are each compared.
            bool isLast = std::ranges::none_of(
                sheet.rows, [&](auto& step) { return step.cells[columns[0]] == resource && need(step) > need(row); });
            int64_t paid = PaidByQuests(eSubTypeResource(Whole(resource)));
            if (!isLast || paid == need(row)) return "";
            return fmt::format("the last step needs {}, but all quests together pay {}", need(row), paid);
        };
    }

    // Adds up the values of this resource over the quests, item by item. The lists of a quest may
    // differ in length here, as a broken @parallel or @rewards rule is reported but stops nothing;
    // the shortest list sets the end.
    int64_t PaidByQuests(eSubTypeResource resource) {
        const Sheet& quests = mSheets.at("tc_quest");
        auto columns = ColumnsOf(quests, {"REWARD_TYPE", "REWARD_SUB_TYPE", "VALUES"});
        int64_t paid = 0;
        for (auto& row : quests.rows) {
            auto items = [&](size_t i) { return Items(quests, row, columns[i]); };
            auto kinds = items(0), ids = items(1), values = items(2);
            for (size_t i = 0; i < std::min({kinds.size(), ids.size(), values.size()}); ++i) {
                if (IsResource(kinds[i], ids[i], resource)) paid += Whole(values[i]);
            }
        }
        return paid;
    }

    // The copy gives atoll the closing zero that a view may lack. Text that doesn't start with a
    // number counts as 0.
    static int64_t Whole(std::string_view text) { return std::atoll(std::string(text).c_str()); }
    static bool IsResource(std::string_view kind, std::string_view id, eSubTypeResource resource) {
        return Whole(kind) == int64_t(eRewardMainType::resource) && Whole(id) == int64_t(resource);
    }

    // A resource needs an id other than 0 that its enumeration names, a kind in rewardIds an id
    // from the column listed there. For other kinds it is enough that the kind itself has a name.
    bool IsReward(std::string_view kindText, std::string_view id) {
        auto kind = eRewardMainType(Whole(kindText));
        if (kind == eRewardMainType::resource) return Whole(id) && !NameOf(eSubTypeResource(Whole(id))).empty();
        for (auto& [listed, target] : rewardIds) {
            if (listed == kind) return Has(target, id);
        }
        return !NameOf(kind).empty();
    }

    RowCheck Asset(const Sheet& sheet, std::string_view pattern) {
        // A trial whose result is dropped: an unknown column or an unclosed "${" throws here, at
        // the rule, and not at the first row.
        FillIn(pattern, [&](std::string_view column) { return std::to_string(sheet.IndexOf(column)); });
        return [=, this, &sheet](auto& row) -> std::string {
            // With 7 in ICON, stat_${ICON} becomes stat_7. An empty cell isn't spared: it asks for
            // a path that ends in stat_.
            auto path = FillIn(pattern, [&](std::string_view column) { return row.cells[sheet.IndexOf(column)]; });
            return Assets().contains(path) ? "" : "there is no picture or file " + path;
        };
    }

    bool Has(std::string_view target, std::string_view value) { return ValuesOf(target).contains(value); }

    // All that stands in a column like "tc_monster.TID".
    const Values& ValuesOf(std::string_view target) {
        // Each column is gathered once. References into a std::map stay valid while others are
        // added, so the one handed out may be kept.
        if (auto known = mValues.find(target); known != mValues.end()) return known->second;
        size_t dot = target.find('.');
        auto sheet = mSheets.find(target.substr(0, dot));
        if (dot == target.npos || sheet == mSheets.end()) {
            throw std::invalid_argument(fmt::format("{} is no column of a table", target));
        }
        // Must come before mValues gets its entry: if the column is unknown this throws, and no
        // empty set is left behind that a later rule would take for the column's values.
        size_t column = sheet->second.IndexOf(target.substr(dot + 1));
        Values& values = mValues[std::string(target)];
        for (auto& row : sheet->second.rows) {
            for (auto item : Items(sheet->second, row, column)) values.emplace(item);
        }
        return values;
    }

    // The paths of all files, pictures and sounds, without extensions.
    const Values& Assets() {
        // An empty set means that the paths haven't been gathered yet; the first rule that needs
        // them does it.
        if (!mAssets.empty()) return mAssets;
        auto* paletteFile = mTree.Find("theme/palette.txt");
        for (auto& file : mTree.files) {
            mAssets.insert(file.Folder() + "/" + file.Stem());
            if (file.Name() != "pictures.txt" && file.Name() != "sounds.txt") continue;
            try {
                SourceText palette("", paletteFile ? paletteFile->bytes : "");
                SourceText text(file.path, file.bytes, &palette);
                // A definition is an asset of its own beside the file that holds it: coin in a
                // folder's sounds.txt is found as that folder, a slash and coin.
                for (auto& definition : text.Definitions()) mAssets.insert(file.Folder() + "/" + definition.name);
            } catch (const ContentError&) {
                // Told of when the pictures are drawn.
            }
        }
        return mAssets;
    }

    const Sheets& mSheets;
    const ContentTree& mTree;
    std::map<std::string, Values, std::less<>> mValues;
    Values mAssets;
};

}  // namespace

void CheckRelations(const Sheets& sheets, const ContentTree& tree, std::vector<std::string>& errors) {
    Relations relations(sheets, tree);
    for (auto& [name, sheet] : sheets) {
        for (auto& rule : sheet.rules) {
            try {
                RowCheck check = relations.CheckOf(sheet, rule.text);
                // A line that stands for many rows is told of once.
                const SheetPlace* told = nullptr;
                for (auto& row : sheet.rows) {
                    // Read adds the rows of one line one after the other, so comparing with the
                    // last row told of is enough. The rest of that line is skipped unchecked.
                    // `told` starts anew for each rule, so a line may appear once for every rule
                    // that it breaks.
                    if (told && told->line == row.place.line && told->file == row.place.file) continue;
                    if (std::string fault = check(row); !fault.empty()) {
                        errors.push_back(row.place.Says(fault));
                        told = &row.place;
                    }
                }
            } catch (const std::invalid_argument& error) {
                // A senseless rule costs just itself; the loop goes on with the next.
                errors.push_back(rule.place.Says(error.what()));
            }
        }
    }
}
