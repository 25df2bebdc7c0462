/*
 * Builds the list of checks once, at the first call, and returns the same list from then on.
 */
#include "tools/ContentChecks.h"

#include "tools/TemplateChecks.h"

const std::vector<ContentCheck>& ContentChecks() {
    static const std::vector<ContentCheck> checks{CheckTemplates};
    return checks;
}
