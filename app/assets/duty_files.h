#pragma once

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace game {

// Bundles on the device that no download names any more.
struct DutyFiles {
    std::vector<std::string> files;  // paths
    int64_t size = 0;                // bytes
};

// Main thread only.
DutyFiles FindDutyFiles();
// Nobody waits for the disk: the count says how many are gone.
std::shared_ptr<const std::atomic<size_t>> DeleteDutyFiles(DutyFiles found);

}  // namespace game
