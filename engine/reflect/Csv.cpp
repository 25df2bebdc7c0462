/*
 * Matches the fields of a described class with the header once, then fills each record by plain
 * offsets. Classes inside the record are flattened into the same list of columns, so reading a
 * line needs no recursion.
 */
#include "engine/reflect/Csv.h"

#include <fmt/format.h>

#include "engine/reflect/CsvLines.h"
#include "engine/reflect/Text.h"

namespace {

// The offset counts from the start of the outermost record, unlike the field's own, which counts
// from its class.
struct Column {
    const Field* field;
    uint32_t offset;
    size_t cell;
};

// A class at offset 16 with a field at 4 gives a column at 20. If the header repeats a name, the
// first one counts.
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
    // Without a further semicolon, find gives npos and the smaller size - 1 takes away all that is
    // left. So "1.5;x;2" becomes "1.5;2;".
    for (; !text.empty(); text.remove_prefix(std::min(text.find(';'), text.size() - 1) + 1)) {
        std::string_view item = text.substr(0, text.find(';'));
        if (item.find_first_not_of("0123456789.") == item.npos) plain.append(item) += ';';
    }
    return ReadText(type, value, plain);
}

void ReadRecord(const std::vector<Column>& columns, const CsvLines& line, void* record) {
    for (auto& column : columns) {
        // Only missing cells that a field needs are an error; surplus ones are ignored.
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
    // The header must be the current line before the columns are looked up.
    lines.Next();
    std::vector<Column> columns;
    FindColumns(list.element->classInfo(), 0, lines, columns);
    while (lines.Next()) {
        list.append(records, [&](void* record) { ReadRecord(columns, lines, record); });
    }
}

int LineOfRecord(std::string_view csv, size_t record) {
    CsvLines lines(csv);
    // One call for the header and one for each record up to the wanted one: record 0 takes two.
    for (size_t i = 0; i <= record + 1; ++i) lines.Next();
    return lines.Line();
}
