#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/storage/manifest_data.h"
#include "config/managers/lookup.h"
#include "config/records/behaviour.h"
#include "config/records/downloads.h"

namespace game {

// How much the trees need to remember for each unit.
struct BehaviorIndex {
    int32_t blackboard_bucket_max_size = 0;
    int32_t mem_composite_max = 0;

    void Build(const PBehaveManagerVO& table);
};

// The behaviour trees of enemy soldiers and bosses.
class ParallelBehaviorConfigManager
    : public tolvi::ManifestData<ParallelBehaviorConfigManager, PBehaveManagerVO, BehaviorIndex> {
  public:
    // Of several files the latest counts.
    void LoadDataFromURL(const std::vector<FileVO>& files, const InitFinishCallBack& init_finish_callback);

    const PBehaveManagerVO& manager_vo() const { return Data(); }
    int32_t blackboard_bucket_max_size() const { return Lookup().blackboard_bucket_max_size; }
    int32_t mem_composite_max() const { return Lookup().mem_composite_max; }

    // Empty for -1, and outside of the list.
    const std::string& GetEffectPath(int32_t index) const { return ItemAt(Data().effect_paths, index); }
    // The same. Of a negative index the key is used as it is; otherwise the kind of boss belongs behind it.
    const std::string& GetDialgId(int32_t index) const;
};

}  // namespace game
