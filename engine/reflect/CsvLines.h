// Cuts a CSV text into lines of cells, for readers that have no record to fill. Throws CsvError.
#pragma once

#include <algorithm>

#include "engine/reflect/Csv.h"

// Walks once through the text, cutting the next line into cells with each call of Next. Cells are
// views into the text, or into own storage where doubled quotes had to be undone, so they hold
// only until the next call and while the text lives. Line breaks inside quotes belong to the cell,
// so a record may span several lines.
class CsvLines {
public:
    explicit CsvLines(std::string_view csv) : mRest(csv) {
        constexpr std::string_view byteOrderMark = "\uFEFF";
        if (mRest.starts_with(byteOrderMark)) mRest.remove_prefix(byteOrderMark.size());
    }

    // Goes on to the next line that isn't blank; false at the end.
    bool Next() {
        // Also eats the break that ended the last record. Only \n counts, so \r\n is one line.
        while (!mRest.empty() && (mRest[0] == '\n' || mRest[0] == '\r')) {
            mNextLine += mRest[0] == '\n';
            mRest.remove_prefix(1);
        }
        if (mRest.empty()) return false;
        // Errors name the line where the record starts, even after quoted breaks have moved
        // mNextLine on.
        mLine = mNextLine;
        mCells.clear();
        mUnquoted.clear();
        // A comma at the very end still opens a cell: "a," gives two, the second empty.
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
        // Two quotes in a row are content and are skipped as a pair; the first single one closes
        // the cell.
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
            // Keeps the first quote of a pair and steps over the second.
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
    // A deque, because growing a vector would move the strings to which earlier cells point.
    std::deque<std::string> mUnquoted;  // storage for cells whose quotes had to be unescaped
};
