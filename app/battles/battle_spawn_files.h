#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "base/singleton.h"
#include "config/records/downloads.h"

namespace game {

struct BattleSpawnsConfigVO;

// The waves of all battle levels, which are loaded when a battle is about to start. Main thread only.
class BattleSpawnFiles : public tolvi::Singleton<BattleSpawnFiles> {
  public:
    void LoadDataFromURL(const std::vector<FileVO>& files);
    // Hands them to the battle. `loaded` is called on the main thread: false when there are none, or they are
    // broken. Only the latest call counts: an earlier one that is answered later changes nothing.
    void InitBattleSpawnsData(const std::string& spawns_path, std::function<void(bool success)> loaded);
    // The same for whoever hands them over himself; null in place of false.
    using Waves = std::shared_ptr<const BattleSpawnsConfigVO>;
    void Load(const std::string& spawns_path, std::function<void(Waves waves)> loaded);

  private:
    std::map<std::string, std::string> urls_;  // by file name without extension
    int64_t latest_ = 0;                       // call
};

}  // namespace game
