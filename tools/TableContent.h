// The design tables on their way to the client. In the content they are plain CSV files; the client downloads them
// enciphered, and three of them also ship with the program, plain, for the time before the first download.
#pragma once

#include "tools/ContentTree.h"

// The key text of the cipher, which the client reads from the same place.
constexpr const char* TableKeyFile = "builtin/TableKey.txt";

// Adds a line for each table that the game wouldn't load without a complaint, and brings the tables into the form that
// is packed.
void PrepareTables(ContentTree& tree, std::vector<std::string>& errors);
