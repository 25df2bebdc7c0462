/*
 * Reads table files into rows of finished cells, in the order of the columns that the game's class
 * has. For each file, Read blanks out remarks and rules, matches the headings with the columns,
 * unfolds a line into the rows that it stands for, and has RowInWork settle names and formulas.
 * Rows and rules of several files gather in the same Sheet. A fault in a line is noted and reading
 * goes on with the next line, while a CsvError ends the file.
 */
#include "tools/tables/Sheet.h"

#include "engine/Common.h"
#include "engine/reflect/CsvLines.h"
#include "engine/reflect/Letters.h"
#include "engine/reflect/Text.h"
#include "game/util/Enums.h"
#include "game/util/UserStatType.h"
#include "tools/SourceText.h"
#include "tools/tables/Pieces.h"

namespace {

// More than this from one line is a slip of the pen.
constexpr size_t MaxRowsOfLine = 100'000;

// What a file's first line says about one of its cells.
struct Heading {
    std::string name;
    const Type* type = nullptr;  // none where the game doesn't read the column

    // The type of a single value: the element of a list, otherwise the column's own type, which
    // may be null.
    const Type* Item() const { return type && type->kind == Type::Kind::List ? type->element : type; }
    bool IsList() const { return Item() != type; }
    // Lists of texts count as well; their cells are neither ranges nor formulas, so ".." and a
    // leading = stay as written.
    bool IsText() const { return type && Item()->kind == Type::Kind::Text; }

    // The enumeration whose names the column takes, or null. Many such columns are plain numbers to the game.
    const EnumInfo* Names() const {
        // The column's own type goes first, then the end of its name decides. REWARD_SUB_TYPE
        // doesn't end with REWARD_TYPE, so it gets the names of resources.
        if (!type) return nullptr;
        if (Item()->kind == Type::Kind::Enum) return &Item()->enumeration();
        if (name.ends_with("REWARD_TYPE") || name.ends_with("MAIN_TYPE")) return &DescribeEnum(eRewardMainType{});
        if (name.ends_with("SUB_TYPE")) return &DescribeEnum(eSubTypeResource{});
        return name.ends_with("STAT_TYPE") ? &DescribeEnum(eUserStatType{}) : nullptr;
    }
};

// The numbers that a cell like "10..50 step 10" stands for; none when it is no range.
std::vector<int64_t> RangeOf(std::string_view cell) {
    // In "10..50 step 10" dots is 2 and word is 6, which gives 10, 50 and 10, and so 10 20 30 40
    // 50. Without a number before the dots the cell is no range and is left alone; with one, what
    // follows must be right or it throws.
    size_t dots = cell.find(".."), word = cell.find(" step ");
    int64_t first = 0, last = 0, step = 1;
    if (dots == cell.npos || word < dots || !ReadText(cell.substr(0, dots), first)) return {};
    bool isRange = ReadText(cell.substr(0, word).substr(dots + 2), last) &&
                   (word == cell.npos || ReadText(cell.substr(word + 6), step));
    // The distance is taken as Number, since last - first could overflow 64 bits. This must be
    // settled before the subtraction in the loop below.
    if (!isRange || step < 1 || last < first || Number(last) - Number(first) > Number(MaxRowsOfLine) * Number(step)) {
        throw std::invalid_argument(fmt::format("\"{}\" is no range like 1..10 or 10..50 step 10", cell));
    }
    std::vector<int64_t> numbers;
    for (int64_t i = 0; i <= (last - first) / step; ++i) numbers.push_back(first + i * step);
    return numbers;
}

// The cell with the alternative that each {a|b|c} has for this row of the line.
std::string Choose(std::string cell, size_t row) {
    // Looks for the nearest brace on both sides of a bar; unless they are { and }, the bar is
    // plain text and stays. Rows count from 0 and the choices start over: row 4 of {a|b|c} takes 4
    // % 3 = 1, which is b. A ${name} without a bar is left for FillIn.
    for (size_t bar = 0; (bar = cell.find('|', bar)) != cell.npos;) {
        size_t open = cell.find_last_of("{}", bar), close = cell.find_first_of("{}", bar);
        if (open == cell.npos || close == cell.npos || cell[open] != '{' || cell[close] != '}') {
            ++bar;
            continue;
        }
        auto choices = Pieces(std::string_view(cell).substr(open + 1, close - open - 1), '|');
        cell.replace(open, close - open + 1, std::string(choices[row % choices.size()]));
        bar = open;
    }
    return cell;
}

// One row while its cells are worked out, each when it is first asked for.
class RowInWork {
public:
    RowInWork(const std::vector<Heading>& headings, std::vector<std::string> cells, const Curves& curves)
        : mHeadings(headings), mCurves(curves), mCells(std::move(cells)), mStates(mCells.size(), State::Written) {}

    // A formula that names another column comes back here for it, so columns are worked out in the
    // order in which they need each other. Meeting one that is still InWork means a circle, such
    // as A = B with B = A. Each column on the way puts its name before the message.
    const std::string& Cell(size_t index) {
        if (mStates[index] == State::Done) return mCells[index];
        auto& heading = mHeadings[index];
        if (mStates[index] == State::InWork) throw std::invalid_argument(heading.name + " depends on itself");
        mStates[index] = State::InWork;
        try {
            mCells[index] = WorkOut(heading, mCells[index]);
        } catch (const std::invalid_argument& error) {
            throw std::invalid_argument(fmt::format("column {}: {}", heading.name, error.what()));
        }
        mStates[index] = State::Done;
        return mCells[index];
    }

private:
    enum class State { Written, InWork, Done };

    std::string WorkOut(const Heading& heading, std::string_view written) {
        // Formulas in ${} are filled in first, as whole numbers, and the outcome is then read like
        // a written cell: with 3 in STAGE, "=${STAGE}*2" becomes "=3*2" and then 6. In text
        // columns this is the only step.
        std::string cell = FillIn(written, [&](std::string_view formula) { return WholeText(Evaluate(formula)); });
        if (heading.IsText() || cell.empty()) return cell;
        if (!heading.IsList()) return Item(heading, Trimmed(cell));
        std::vector<std::string> items;
        for (auto item : Pieces(cell, ';')) {
            items.push_back(Item(heading, Trimmed(item)));
            // The game would drop such an item without a word, and the lists beside it would be out of step.
            std::string_view digits = heading.Item()->kind == Type::Kind::Real ? "0123456789." : "0123456789-";
            int64_t room = 0;
            if (items.back().empty() || items.back().find_first_not_of(digits) != std::string::npos ||
                (heading.Item()->kind == Type::Kind::Integer && !ReadText(*heading.Item(), &room, items.back()))) {
                throw std::invalid_argument(fmt::format("the list can't hold \"{}\"", items.back()));
            }
        }
        return fmt::format("{}", fmt::join(items, ";"));
    }

    std::string Item(const Heading& heading, std::string_view item) {
        // Without = an enumeration's name becomes its number, and anything else stays as written.
        if (!item.starts_with('=')) {
            auto number = heading.Names() ? heading.Names()->ValueOf(item) : std::nullopt;
            return number ? std::to_string(*number) : std::string(item);
        }
        Number value = Evaluate(item.substr(1));
        if (!heading.type) return fmt::format("{}", value);
        // Types other than reals are rounded: =7/2 gives 4.
        if (heading.Item()->kind != Type::Kind::Real) return WholeText(value);
        std::string text = fmt::format("{:.6f}", value);
        // 2.500000 becomes 2.5 and 3.000000 becomes 3. The point stops the search, so the zeros of
        // 100 are kept.
        text.erase(text.find_last_not_of('0') + 1);
        if (text.ends_with('.')) text.pop_back();
        return text;
    }

    Number Evaluate(std::string_view formula) {
        // Names are the headings of the file, including those the game doesn't read. An unknown
        // one gives none, so that Curves can try its own. The value is that of the finished cell:
        // an enumeration's name counts as its number, and an empty cell is a fault, not 0.
        return mCurves.Evaluate(formula, [&](std::string_view name) -> std::optional<Number> {
            auto heading = std::ranges::find(mHeadings, name, &Heading::name);
            if (heading == mHeadings.end()) return std::nullopt;
            const std::string& cell = Cell(size_t(heading - mHeadings.begin()));
            char* end = nullptr;
            Number value = std::strtold(cell.c_str(), &end);
            if (cell.empty() || *end) throw std::invalid_argument(fmt::format("{} is no number", name));
            return value;
        });
    }

    const std::vector<Heading>& mHeadings;
    const Curves& mCurves;
    // Must stay declared before mStates, whose length is taken from it in the constructor.
    std::vector<std::string> mCells;
    std::vector<State> mStates;
};

// The cells of all rows that a line stands for, with their ranges and choices settled.
std::vector<std::vector<std::string>> Unfold(const std::vector<Heading>& headings,
                                             const std::vector<std::string_view>& line) {
    if (line.size() < headings.size())
        throw std::invalid_argument("it ends before column " + headings[line.size()].name);
    if (line.size() > headings.size()) {
        throw std::invalid_argument("it has more cells than the first line; a cell with a comma needs double quotes");
    }
    std::vector<std::vector<std::string>> rows{{line.begin(), line.end()}};
    // Each range multiplies the rows, and the last one runs fastest: 1..2 and 1..3 give six rows,
    // 1 1, 1 2, 1 3, 2 1, 2 2, 2 3. The product is checked before the rows are made.
    for (size_t column = 0; column < line.size(); ++column) {
        auto range = headings[column].IsText() ? std::vector<int64_t>() : RangeOf(line[column]);
        if (range.empty()) continue;
        if (rows.size() * range.size() > MaxRowsOfLine) throw std::invalid_argument("its ranges make too many rows");
        for (auto& row : std::exchange(rows, {})) {
            for (int64_t number : range) rows.emplace_back(row)[column] = std::to_string(number);
        }
    }
    // Choices wait until the ranges are done, since the row's final number selects them.
    for (size_t i = 0; i < rows.size(); ++i) {
        for (auto& cell : rows[i]) cell = Choose(std::move(cell), i);
    }
    return rows;
}

// The file's text with blank lines in place of remarks and rules; the rules are added to the list.
std::string TakeRules(const ContentFile& file, std::vector<Sheet::Rule>& rules) {
    std::string csv;
    bool inQuotes = false;
    int number = 0;
    for (std::string_view line : Pieces(file.bytes, '\n')) {
        ++number;
        // Inside a quoted cell a line that starts with # or @ belongs to the cell. An odd number
        // of quotes opens or closes such a cell; a doubled quote counts as two and changes
        // nothing.
        if (inQuotes || !(line.starts_with('#') || line.starts_with('@'))) {
            inQuotes ^= std::ranges::count(line, '"') % 2;
            csv += line;
        } else if (line.starts_with('@')) {
            rules.push_back({{file.path, number}, std::string(Trimmed(line.substr(1)))});
        }
        // Added for removed lines too, so that the line numbers of the CSV are those of the file.
        csv += '\n';
    }
    return csv;
}

// The fields of a nested class take its place in the row, in their order, as if they stood in the
// outer class.
void AddColumns(const ClassInfo& row, std::vector<Sheet::Column>& columns) {
    for (auto& field : row.fields) {
        if (field.type->kind == Type::Kind::Class) {
            AddColumns(field.type->classInfo(), columns);
        } else {
            columns.push_back({field.name, field.type});
        }
    }
}

// Which cell of a line each of the table's columns takes; gives the headings their types.
std::vector<size_t> FindCells(const std::vector<Sheet::Column>& columns, std::vector<Heading>& headings, int line) {
    std::vector<size_t> cells;
    for (auto& column : columns) {
        // Headings that no column asks for keep a null type. One heading may serve two columns, in
        // which case the later column's type stays.
        auto heading = std::ranges::find(headings, column.name, &Heading::name);
        // The key of a translation is its Korean text, which needn't be written twice.
        if (heading == headings.end() && column.name == "KOREAN") {
            heading = std::ranges::find(headings, "KEY", &Heading::name);
        }
        if (heading == headings.end()) throw CsvError(line, fmt::format("there is no column {}", column.name));
        heading->type = column.type;
        cells.push_back(size_t(heading - headings.begin()));
    }
    return cells;
}

std::string CsvLine(const std::vector<std::string>& cells) {
    std::string line;
    for (auto& cell : cells) {
        if (cell.find_first_of(",\"\r\n") == cell.npos) {
            line += cell;
        } else {
            line += '"';
            // Quotes within the cell are doubled: say "hi" is written as "say ""hi""".
            for (char letter : cell) line.append(letter == '"' ? 2 : 1, letter);
            line += '"';
        }
        // Compares addresses, since an earlier cell may hold the same text as the last one.
        line += &cell == &cells.back() ? '\n' : ',';
    }
    return line;
}

}  // namespace

// Borrows the wording of ContentError, so that collected faults read like thrown ones.
std::string SheetPlace::Says(const std::string& what) const {
    return ContentError(file, line, what).what();
}

Sheet::Sheet(const ClassInfo& row) {
    AddColumns(row, columns);
}

void Sheet::Read(const ContentFile& file, const Curves& curves, std::vector<std::string>& errors) try {
    std::string csv = TakeRules(file, rules);
    CsvLines lines(csv);
    if (!lines.Next()) return;
    std::vector<Heading> headings;
    for (auto name : lines.Cells()) headings.push_back({std::string(name)});
    auto cells = FindCells(columns, headings, lines.Line());

    while (lines.Next()) {
        SheetPlace place{file.path, lines.Line()};
        try {
            for (auto& written : Unfold(headings, lines.Cells())) {
                RowInWork work(headings, std::move(written), curves);
                Row row{place, {}};
                // Only the columns of the game are asked for; another cell is worked out when a
                // formula names it. Rows of this line that were finished before a fault stay in
                // the table.
                for (size_t cell : cells) row.cells.push_back(work.Cell(cell));
                rows.push_back(std::move(row));
            }
        } catch (const std::invalid_argument& error) {
            errors.push_back(place.Says(error.what()));
        }
    }
} catch (const CsvError& error) {
    errors.push_back(SheetPlace{file.path, error.line}.Says(error.what()));
}

size_t Sheet::IndexOf(std::string_view column) const {
    auto found = std::ranges::find(columns, column, &Column::name);
    if (found == columns.end()) throw std::invalid_argument(fmt::format("there is no column {}", column));
    return size_t(found - columns.begin());
}

std::string Sheet::Csv() const {
    std::vector<std::string> names;
    for (auto& column : columns) names.emplace_back(column.name);
    std::string csv = CsvLine(names);
    for (auto& row : rows) csv += CsvLine(row.cells);
    return csv;
}

const Sheet::Row& Sheet::RowAtLine(int line) const {
    int end = 2;
    for (auto& row : rows) {
        end += int(std::ranges::count(CsvLine(row.cells), '\n'));
        if (line < end) return row;
    }
    return rows.back();
}

std::string FillIn(std::string_view text, const std::function<std::string(std::string_view)>& value) {
    std::string filled;
    for (size_t open; (open = text.find("${")) != text.npos;) {
        size_t close = text.find('}', open);
        if (close == text.npos) throw std::invalid_argument("a \"${\" isn't closed");
        // What value returns isn't searched again, so a "${" in it stays as text.
        filled.append(text.substr(0, open)).append(value(text.substr(open + 2, close - open - 2)));
        text.remove_prefix(close + 1);
    }
    return filled.append(text);
}
