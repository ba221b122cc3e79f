#pragma once

#include <cstdint>
#include <string>

namespace game {

// The art of a chapter, which may have to be downloaded first. A chapter that no table of downloads names is
// always there.
struct ChapterDownload {
    static std::string LabelOf(int32_t chapter);
    static int64_t MissingSize(int32_t chapter);  // bytes; 0 when it's there
    // False when the art is missing: the player reads that it's being downloaded, or is asked whether to do
    // that.
    static bool IsThereOrAsk(int32_t chapter);
};

}  // namespace game
