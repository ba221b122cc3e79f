#pragma once

#include <cstdint>
#include <string>

namespace game {

// What a chapter needs may have to be fetched first. One that no table of downloads names is always there.
struct ChapterDownload {
    static std::string LabelOf(int32_t chapter);
    static int64_t MissingSize(int32_t chapter);  // bytes; 0 when it's there
    // Else the player reads that it's on its way, or is asked whether he wants it.
    static bool IsThereOrAsk(int32_t chapter);
};

}  // namespace game
