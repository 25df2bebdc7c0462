// Reads every template and animation of the content as the client will, so that what would be a line in a player's log
// is refused here: unknown classes, fields and styles, values of the wrong kind, pictures that no line draws, parts
// that a component needs and doesn't get, actions that nobody around has, screens that have no template.
#pragma once

#include "tools/ContentTree.h"

void CheckTemplates(const ContentTree& tree, std::vector<std::string>& errors);
