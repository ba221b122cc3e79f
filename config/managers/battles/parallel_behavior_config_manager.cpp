/*
 * Loads behaviour trees and keeps, over all files loaded so far, the largest memory needs of a
 * single tree. Each load passes through Load, which raises the two maxima once the new data is in
 * place.
 */
#include "config/managers/battles/parallel_behavior_config_manager.h"

#include <algorithm>
#include <cstdlib>

namespace game {

void ParallelBehaviorConfigManager::Load(tolvi::ByteBuf& file) {
    // Has to come first: the loop reads the new trees through Data().
    ManifestData::Load(file);
    for (const PBehaveTreeVO& tree : Data().trees) {
        blackboard_bucket_max_size_ = std::max(blackboard_bucket_max_size_.load(), tree.key_count);
        mem_composite_max_ = std::max(mem_composite_max_.load(), tree.mem_composite_count);
    }
}

void ParallelBehaviorConfigManager::LoadDataFromURL(const std::vector<FileVO>& files,
                                                    const InitFinishCallBack& init_finish_callback) {
    for (const FileVO& file : files) LoadBytesDataFromURL(file.url, init_finish_callback);
}

const std::string& ParallelBehaviorConfigManager::TryGetDialgId(int32_t index) const {
    // A negative index names the entry at its absolute value: -5 gives entry 5. But -1 means none
    // and must not become 1, and INT32_MIN has no positive counterpart, so std::abs of it would be
    // undefined.
    return ItemAt(Data().dialog_ids, index == -1 || index == INT32_MIN ? -1 : std::abs(index));
}

}  // namespace game

INSTANCE(game::ParallelBehaviorConfigManager)
