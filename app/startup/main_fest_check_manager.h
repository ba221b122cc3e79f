#pragma once

#include <optional>

#include "config/records/downloads.h"

namespace game {

// The list of all files that this device plays with, as it was last accepted. Main thread only.
struct MainFestCheckManager {
    // Nothing before the first run; the same for a damaged file.
    static std::optional<MainfestVO> GetCurrentMainfestVO();
    // The new list counts at once, also when the disk refuses it.
    static void SaveMainFestVO(const MainfestVO& manifest);
};

}  // namespace game
