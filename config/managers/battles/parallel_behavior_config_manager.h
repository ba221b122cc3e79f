#pragma once

#include <atomic>
#include <cstdint>
#include <string>
#include <vector>

#include "base/storage/manifest_data.h"
#include "config/managers/lookup.h"
#include "config/records/behaviour.h"
#include "config/records/downloads.h"

namespace game {

// The behaviour trees of enemy soldiers and bosses.
class ParallelBehaviorConfigManager
    : public tolvi::ManifestData<ParallelBehaviorConfigManager, PBehaveManagerVO> {
  public:
    // Of several files the latest counts.
    void LoadDataFromURL(const std::vector<FileVO>& files, const InitFinishCallBack& init_finish_callback);

    const PBehaveManagerVO& manager_vo() const { return Data(); }
    // How much a unit must remember, whichever tree it follows. They only grow: a battle may still use the
    // trees of an earlier file.
    int32_t blackboard_bucket_max_size() const { return blackboard_bucket_max_size_; }
    int32_t mem_composite_max() const { return mem_composite_max_; }

    // Empty for -1, and outside of the list.
    const std::string& TryGetEffectPath(int32_t index) const { return ItemAt(Data().effect_paths, index); }
    // The same. Of a negative index the key is used as it is; otherwise the kind of boss belongs behind it.
    const std::string& TryGetDialgId(int32_t index) const;

  protected:
    void Load(tolvi::ByteBuf& file) override;

  private:
    std::atomic<int32_t> blackboard_bucket_max_size_{0};
    std::atomic<int32_t> mem_composite_max_{0};
};

}  // namespace game
