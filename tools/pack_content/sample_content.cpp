#include "tools/pack_content/sample_content.h"

#include "engine/core/error.h"

namespace game {

const PackedContent& SampleContent() {
    static const PackedContent content = [] {
        PackedContent packed = PackContent(CONTENT_FOLDER);
        if (!packed.problems.empty()) engine::Throw(engine::ErrorKind::Format, packed.problems.front());
        return packed;
    }();
    return content;
}

std::string ContentFolder() {
    return CONTENT_FOLDER;
}

}  // namespace game
