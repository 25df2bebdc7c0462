#include "engine/reflect/Csv.h"

#include <fmt/format.h>

#include "engine/reflect/Text.h"

namespace {

// Cuts a text into lines of cells.
class CsvLines {
public:
    explicit CsvLines(std::string_view csv) : mRest(csv) {
        constexpr std::string_view byteOrderMark = "\uFEFF";
        if (mRest.starts_with(byteOrderMark)) mRest.remove_prefix(byteOrderMark.size());
    }

    // Goes on to the next line that isn't blank; false at the end.
    bool Next() {
        while (!mRest.empty() && (mRest[0] == '\n' || mRest[0] == '\r')) {
            mNextLine += mRest[0] == '\n';
            mRest.remove_prefix(1);
        }
        if (mRest.empty()) return false;
        mLine = mNextLine;
        mCells.clear();
        mUnquoted.clear();
        do mCells.push_back(mRest.starts_with('"') ? TakeQuoted() : TakePlain());
        while (TakeComma());
        return true;
    }

    int Line() const { return mLine; }
    const std::vector<std::string_view>& Cells() const { return mCells; }

private:
    std::string_view TakePlain() {
        std::string_view cell = mRest.substr(0, mRest.find_first_of(",\r\n"));
        if (cell.find('"') != cell.npos) Fail("a quote stands inside a cell that doesn't start with one");
        mRest.remove_prefix(cell.size());
        return cell;
    }

    std::string_view TakeQuoted() {
        bool hasQuotes = false;
        size_t end = 1;
        while ((end = mRest.find('"', end)) != mRest.npos && mRest.substr(end + 1, 1) == "\"") {
            hasQuotes = true;
            end += 2;
        }
        if (end == mRest.npos) Fail("a quoted cell doesn't end");
        std::string_view cell = mRest.substr(1, end - 1);
        mRest.remove_prefix(end + 1);
        if (!mRest.empty() && !mRest.starts_with(',') && !mRest.starts_with('\r') && !mRest.starts_with('\n')) {
            Fail("a quoted cell goes on behind its quotes");
        }
        mNextLine += int(std::count(cell.begin(), cell.end(), '\n'));
        return hasQuotes ? WithSingleQuotes(cell) : cell;
    }

    std::string_view WithSingleQuotes(std::string_view cell) {
        std::string& text = mUnquoted.emplace_back();
        for (size_t i = 0; i < cell.size(); ++i) {
            text += cell[i];
            if (cell[i] == '"') ++i;
        }
        return text;
    }

    bool TakeComma() {
        if (!mRest.starts_with(',')) return false;
        mRest.remove_prefix(1);
        return true;
    }

    [[noreturn]] void Fail(const std::string& what) const { throw CsvError(mLine, what); }

    std::string_view mRest;
    int mLine = 1, mNextLine = 1;
    std::vector<std::string_view> mCells;
    std::deque<std::string> mUnquoted;  // cells of this line that aren't written as they read
};

struct Column {
    const Field* field;
    uint32_t offset;
    size_t cell;
};

void FindColumns(const ClassInfo& record, uint32_t offset, const CsvLines& header, std::vector<Column>& columns) {
    auto& names = header.Cells();
    for (auto& field : record.fields) {
        if (field.type->kind == Type::Kind::Class) {
            FindColumns(field.type->classInfo(), offset + field.offset, header, columns);
            continue;
        }
        size_t cell = size_t(std::find(names.begin(), names.end(), field.name) - names.begin());
        if (cell == names.size()) throw CsvError(header.Line(), fmt::format("there is no column {}", field.name));
        columns.push_back({&field, offset + field.offset, cell});
    }
}

bool ReadCell(const Type& type, void* value, std::string_view text) {
    if (type.kind != Type::Kind::List || type.element->kind != Type::Kind::Real) return ReadText(type, value, text);
    std::string plain;
    for (; !text.empty(); text.remove_prefix(std::min(text.find(';'), text.size() - 1) + 1)) {
        std::string_view item = text.substr(0, text.find(';'));
        if (item.find_first_not_of("0123456789.") == item.npos) plain.append(item) += ';';
    }
    return ReadText(type, value, plain);
}

void ReadRecord(const std::vector<Column>& columns, const CsvLines& line, void* record) {
    for (auto& column : columns) {
        if (column.cell >= line.Cells().size()) {
            throw CsvError(line.Line(), fmt::format("it ends before column {}", column.field->name));
        }
        std::string_view text = line.Cells()[column.cell];
        if (!ReadCell(*column.field->type, static_cast<char*>(record) + column.offset, text)) {
            throw CsvError(line.Line(), fmt::format("column {} can't be \"{}\"", column.field->name, text));
        }
    }
}

}  // namespace

void ReadCsv(const Type& list, void* records, std::string_view csv) {
    CsvLines lines(csv);
    lines.Next();
    std::vector<Column> columns;
    FindColumns(list.element->classInfo(), 0, lines, columns);
    while (lines.Next()) {
        list.append(records, [&](void* record) { ReadRecord(columns, lines, record); });
    }
}

int LineOfRecord(std::string_view csv, size_t record) {
    CsvLines lines(csv);
    for (size_t i = 0; i <= record + 1; ++i) lines.Next();
    return lines.Line();
}
