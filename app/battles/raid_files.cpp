/*
 * Loads the waves and maps of a raid's other rooms, one battle at a time, and turns a number given
 * by hand into a raid phase. A Loading collects the battles in its constructor; then Next, LoadMap
 * and Next again take them from the end of the list until it's empty or something is missing. End
 * hands the files to BattleReadyManager and reports. A newer call replaces Loading::latest, and
 * the older chain stops at its next check without calling back.
 */
#include "app/battles/raid_files.h"

#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

#include "app/battles/battle_spawn_files.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "battle/loop/battle_start.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/battles/map_data_config_manager.h"
#include "config/managers/levels/raid_config_manager.h"
#include "config/managers/levels/raid_rules.h"
#include "config/managers/lookup.h"
#include "engine/core/main_thread.h"

namespace game {

namespace {

// One room after the other: most have the same files, which are there then.
class Loading : public std::enable_shared_from_this<Loading> {
  public:
    // The room the raid is in now is left out.
    Loading(const S2C_RaidStartBattleInfo& raid, std::function<void(bool)> loaded)
        : loaded_(std::move(loaded)) {
        const RaidConfigManager& raids = RaidConfigManager::Instance();
        const RaidPhases* phase = raids.GetRaidPhaseByPhaseId(raid.phase, raid.level, raid.difficulty);
        const auto rooms = static_cast<int32_t>(FieldOf(phase, &RaidPhases::number).size());
        for (int32_t room = 0; room < rooms; ++room) {
            if (room == raid.room_index) continue;
            const RaidPhaseRoom* row = raids.GetPhaseRoom(
                {.phase = raid.phase, .difficulty = raid.difficulty, .room_id = room, .level = raid.level});
            levels_.push_back(FieldOf(row, &RaidPhaseRoom::battle_level));
        }
    }

    // Needs an object owned by a shared_ptr and already set as latest, or it ends at once. Without
    // other rooms the list is empty from the start, and success is reported before LoadRaidFiles
    // returns.
    void Next() {
        if (latest.lock() != shared_from_this()) return;
        if (levels_.empty()) return End(true);
        const BattleConfigVO* level = RaidBattleConfigManager::Instance().GetBattleConfigVO(levels_.back());
        if (!level) return End(false);
        // The callbacks hold the object by self; latest is weak and wouldn't keep it alive between
        // the steps.
        BattleSpawnFiles::Instance().Load(level->spawns_path,
                                          [self = shared_from_this(), level](BattleSpawnFiles::Waves waves) {
                                              if (!waves) return self->End(false);
                                              self->LoadMap(level->map_key, std::move(waves));
                                          });
    }

    static std::weak_ptr<Loading> latest;

  private:
    void LoadMap(const std::string& map_key, BattleSpawnFiles::Waves waves) {
        // The bool of the callback is ignored: whether GetMap finds the map decides.
        MapDataConfigManager::Instance().InitMapData(
            map_key, [self = shared_from_this(), map_key, waves](bool) {
                engine::MainThread::Post([self, map_key, waves] {
                    const auto map = MapDataConfigManager::Instance().GetMap(map_key);
                    if (!map) return self->End(false);
                    // The battle is still last in the list here and gives the key, so it may be
                    // removed only afterwards.
                    self->files_[self->levels_.back()] = {waves, std::make_shared<const BattleMap>(map->map)};
                    self->levels_.pop_back();
                    self->Next();
                });
            });
    }
    void End(bool success) {
        if (latest.lock() != shared_from_this()) return;
        // After a failure, too, the files loaded so far are handed over, and before the callback,
        // which can then read them.
        BattleReadyManager::Instance().raid_files = std::move(files_);
        loaded_(success);
    }

    const std::function<void(bool)> loaded_;
    std::vector<int32_t> levels_;  // of battles, still to be loaded
    std::map<int32_t, RaidFiles> files_;
};
std::weak_ptr<Loading> Loading::latest;

}  // namespace

S2C_RaidStartBattleInfo FindRaid(int32_t battle_or_digits) {
    constexpr int32_t first_raid = 1, usual_difficulty = 1;
    const RaidConfigVO& raids = RaidConfigManager::Instance().GetRaidConfigVO();
    // A battle that begins a phase goes before the reading by digits.
    if (const RaidPhases* phase = PhaseWith(raids, battle_or_digits))
        return {.phase = phase->phase, .level = phase->level, .difficulty = phase->difficulty};
    int32_t digits = battle_or_digits;
    if (digits <= 0) digits = first_raid;
    // Both steps may apply in turn: 4 becomes 40, then 401, which is level 4, phase 0, difficulty
    // 1. 42 becomes 421: level 4, phase 2, difficulty 1.
    if (digits < 10) digits *= 10;  // its first phase
    if (digits < 100) digits = digits * 10 + usual_difficulty;
    return {.phase = digits / 10 % 10, .level = digits / 100, .difficulty = digits % 10};
}

void LoadRaidFiles(const S2C_RaidStartBattleInfo& raid, std::function<void(bool success)> loaded) {
    const auto loading = std::make_shared<Loading>(raid, std::move(loaded));
    Loading::latest = loading;
    loading->Next();
}

}  // namespace game
