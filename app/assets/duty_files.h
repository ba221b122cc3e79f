#pragma once

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/callback.h"

namespace game {

// Bundles on the device that no download names any more.
struct DutyFiles {
    std::vector<std::string> files;  // paths
    int64_t size = 0;                // bytes
};

// Nobody waits for the disk. Main thread only, which hears of them.
void FindDutyFiles(const engine::Callback<void(const DutyFiles& found)>& done);
// The count says how many are gone.
std::shared_ptr<const std::atomic<size_t>> DeleteDutyFiles(DutyFiles found);

}  // namespace game
