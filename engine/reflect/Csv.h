// Records from CSV texts: fields between commas, or in double quotes when they hold commas, line breaks or (doubled)
// quotes themselves. The first line names the columns; each field of the record is filled from the column of exactly
// its name, in whatever order they stand, and columns that no field names are skipped. A field that is a described
// class itself takes its columns from the same line.
//
// A cell that its field can't take is an error, but for lists: they lose the items that don't convert. An empty cell
// gives an empty list, and real numbers in lists are written with digits and a point alone.
#pragma once

#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/reflect/Type.h"

// What is wrong with a text, and in which line of it; the message names the column.
struct CsvError : std::runtime_error {
    CsvError(int line, const std::string& what) : runtime_error(what), line(line) {}
    int line;
};

// Appends a record for each line to a list of described classes. Throws CsvError.
void ReadCsv(const Type& list, void* records, std::string_view csv);

template <class Record>
std::vector<Record> FromCsv(std::string_view csv) {
    std::vector<Record> records;
    ReadCsv(typeOf<std::vector<Record>>, &records, csv);
    return records;
}

// The line at which a record starts; they are counted from 0 and the header isn't one.
int LineOfRecord(std::string_view csv, size_t record);
