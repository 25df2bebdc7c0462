#include "tools/ContentChecks.h"

const std::vector<ContentCheck>& ContentChecks() {
    static const std::vector<ContentCheck> checks;
    return checks;
}

std::string PackedForm(const ContentFile& file) {
    return file.bytes;
}
