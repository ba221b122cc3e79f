/*
 * Takes the largest key count and composite count over all trees, so one size fits any of them,
 * and resolves dialogue keys by index.
 */
#include "config/managers/parallel_behavior_config_manager.h"

#include <algorithm>
#include <cstdlib>

namespace game {

void BehaviorIndex::Build(const PBehaveManagerVO& table) {
    ForEachRow(table.trees, [&](const PBehaveTreeVO& tree) {
        blackboard_bucket_max_size = std::max(blackboard_bucket_max_size, tree.key_count);
        mem_composite_max = std::max(mem_composite_max, tree.mem_composite_count);
    });
}

void ParallelBehaviorConfigManager::LoadDataFromURL(const std::vector<FileVO>& files,
                                                    const InitFinishCallBack& init_finish_callback) {
    for (const FileVO& file : files) LoadBytesDataFromURL(file.url, init_finish_callback);
}

const std::string& ParallelBehaviorConfigManager::GetDialgId(int32_t index) const {
    // The sign is only a mark: -4 and 4 both read item 4. -1 must stay out, or it would read item
    // 1, and INT32_MIN has no positive counterpart for std::abs.
    return ItemAt(Data().dialog_ids, index == -1 || index == INT32_MIN ? -1 : std::abs(index));
}

}  // namespace game
