// The design tables on their way to the client. In the content a table is a CSV file of its name, the CSV files in a
// folder of its name, or both (tools/tables/Sheet.h says what they may hold). The client downloads each as one plain
// CSV text, enciphered; three of them also ship with the program, for the time before the first download.
#pragma once

#include "tools/ContentTree.h"

// The key text of the cipher, which the client reads from the same place.
constexpr const char* TableKeyFile = "builtin/TableKey.txt";

// Replaces the tables' source files by their packed form. Adds an error for each row that the game couldn't load or
// that breaks a rule of its table.
void PrepareTables(ContentTree& tree, std::vector<std::string>& errors);
