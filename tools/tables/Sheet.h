// A design table as its authors write it: CSV files, in which one line may stand for many rows.
//
//     # A remark.
//     @ids MOB_TID in tc_monster.TID                 a rule that the rows keep (Relations.h)
//     LEVEL,stage,MOB_TID,MOB_HP,REWARD_SUB_TYPE,REWARD_VALUE,PRODUCT_ID
//     1..50,=LEVEL*6,{101|102|103},=hp(stage),gold;diamond,=gold(stage)*20;100,pack_${LEVEL}
//
// - `1..50` or `10..300 step 10` in a column of numbers makes a row for each. Of several ranges the last runs fastest.
// - `{a|b|c}` is a in the line's first row, b in its second, and starts again after the last.
// - `=formula` (Formula.h) stands for a number, also as an item of a list, and `${formula}` for a whole number inside any
//   cell. They see the curves and the other columns of their row. A column that the game doesn't read, like `stage`,
//   serves to name a step on the way.
// - Columns of reward kinds, resources and stats take the names of their enumerations in place of numbers.
//
// A cell with a comma stands in double quotes, as in any CSV file.
#pragma once

#include "engine/reflect/Type.h"
#include "tools/ContentTree.h"
#include "tools/tables/Formula.h"

// The file and line where something was written.
struct SheetPlace {
    std::string file;
    int line = 0;

    // Formats an error message with this place.
    std::string Says(const std::string& what) const;
};

struct Sheet {
    struct Column {
        std::string_view name;
        const Type* type;
    };
    struct Row {
        SheetPlace place;
        std::vector<std::string> cells;  // one for each column, as the game reads them; enumerations as numbers
    };
    struct Rule {
        SheetPlace place;
        std::string text;  // the text after the @
    };

    // An empty table with the columns of a row class.
    explicit Sheet(const ClassInfo& row);

    // Appends the rows and rules of a file. A line with a fault is left out and adds to the errors.
    void Read(const ContentFile& file, const Curves& curves, std::vector<std::string>& errors);

    // Throws std::invalid_argument when there is no such column.
    size_t IndexOf(std::string_view column) const;
    // The plain text that the game loads.
    std::string Csv() const;
    // The row that begins at this line of that text.
    const Row& RowAtLine(int line) const;

    std::vector<Column> columns;
    std::vector<Row> rows;
    std::vector<Rule> rules;
};

// All tables by their names.
using Sheets = std::map<std::string, Sheet, std::less<>>;

// The text with each ${...} replaced by the result of `value` for its content.
std::string FillIn(std::string_view text, const std::function<std::string(std::string_view)>& value);
