#pragma once

#include <algorithm>
#include <chrono>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "base/async_action_manager.h"
#include "base/game_event_manager.h"
#include "battle/combat/soldiers/instantiate_ecs_manager.h"
#include "battle/game_state_logic_instance.h"
#include "battle/local_server/local_server_manager.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/ready_battle.h"
#include "benchmarks/pairs.h"
#include "config/managers/battles/parallel_behavior_config_manager.h"
#include "config/managers/table_loaders.h"
#include "engine/core/deferred_free.h"
#include "engine/core/text.h"
#include "engine/core/world.h"
#include "tests/support/allocations.h"
#include "tools/pack_content/sample_content.h"

namespace game {

// Milliseconds of the usual, a slow and the slowest tick.
inline void ReportTicks(benchmark::State& state, std::vector<double> seconds) {
    std::sort(seconds.begin(), seconds.end());
    const auto count = seconds.size();
    state.counters["median_ms"] = seconds[count / 2] * 1000;
    state.counters["p99_ms"] = seconds[count * 99 / 100] * 1000;
    state.counters["worst_ms"] = seconds.back() * 1000;
}

// A tower battle of any size, in a world of its own, and how long its ticks take.
class BattleScene {
  public:
    struct Options {
        std::shared_ptr<const BattleMap> map;
        BattleSpawnsConfigVO spawns;
        int32_t players = 1;  // with heroes 600100 and 600200
        bool shows_effects = false;
        // Played before this client joined.
        std::vector<D2D_SyncFrameAction> missed_commands = {};
        int32_t missed_frames = 0;
    };

    static void LoadTables() {
        static const bool done = [] {
            for (const TableLoader& table : TableLoaders()) {
                table.manager().Read(SampleContent().Resource(table.file));
            }
            ParallelBehaviorConfigManager::Instance().Read(SampleContent().Resource("behavior/pvp.bytes"));
            return true;
        }();
        (void)done;
    }

    explicit BattleScene(const Options& options) {
        LoadTables();
        BeginBattle({.game_mode = GameMode::tower, .battle_level = 1});
        BattleConfigManager::Instance().AddConfigData(options.spawns);
        S2C_TowerReadyFinishData ready{.random_seed = 7,
                                       .all_frame = options.missed_commands,
                                       .current_frame = options.missed_frames,
                                       .battle_id = 1,
                                       .battle_speed = options.shows_effects ? 1 : 30};
        for (int32_t session_id = 1; session_id <= options.players; ++session_id) {
            S2C_TowerBattlePlayerInfo player{.session_id = session_id, .tower_level = 1, .hp = 2000000000};
            for (const int32_t hero : {600100, 600200}) {
                player.battle_array[hero].id = hero;
                player.battle_array[hero].star = 3;
            }
            ready.players.push_back(player);
        }
        ReadyTowerBattle(ready, 1);

        logic_ = GameStateLogicInstance::Make(GameMode::tower);
        logic_->Enter();
        BattleCalls calls =
            logic_->Calls({.game_mode = GameMode::tower, .battle_level = 1, .map = options.map});
        calls.update = [this] { MeasureTick(); };
        frames_.InitData(true, LocalServerManager::Instance(), 1, std::move(calls),
                         BattleSyncFrameManager::Runs::ByHand);
        if (options.missed_frames == 0) Pass();
    }
    ~BattleScene() { frames_.Stop(); }
    BattleScene(const BattleScene&) = delete;
    BattleScene& operator=(const BattleScene&) = delete;

    // One pass of the battle's thread and one of the main thread.
    void Pass() {
        frames_.ProgressFrame(0);
        frames_.MainThreadSync();
        tolvi::AsyncActionManager::Instance().MainThreadUpdate();
        tolvi::GameEventManager::Instance().MainThreadUpdate();
        engine::DeferredFree::Rest();
    }
    void Tick(std::vector<D2D_PlayerActionsVO> commands = {}) {
        frames_.AddBattleFrame(
            {.frame_index = TimeUtils::GetCurrentTimeIndex() + 1, .actions = std::move(commands)});
        Pass();
    }
    bool IsCatchingUp() const { return frames_.IsChaseFrame(); }

    static D2D_PlayerActionsVO Command(int32_t session_id, std::vector<int32_t> args) {
        return {.session_id = session_id, .cmds = {.args = std::move(args)}};
    }
    uint64_t Digest() const { return logic_->Digest(); }

    // Seconds.
    double LastTick() const { return ticks_.back(); }
    void ForgetTicks() {
        ticks_.clear();
        allocations_ = 0;
    }
    // How long ticks take, and how often each asks for memory. They count only if the battle ends as it did
    // in the first run of this name.
    void Report(benchmark::State& state, const std::string& name) {
        static std::map<std::string, uint64_t> digests;
        if (digests.try_emplace(name, Digest()).first->second != Digest()) {
            state.SkipWithError("the battle went another way than before");
        }
        ReportTicks(state, ticks_);
        state.counters["allocations"] =
            static_cast<double>(allocations_) / static_cast<double>(ticks_.size());
    }

  private:
    void MeasureTick() {
        const int before = test::Allocations();
        const auto start = std::chrono::steady_clock::now();
        logic_->BattleThreadFrameUpdate();
        const auto end = std::chrono::steady_clock::now();
        allocations_ += test::Allocations() - before;
        ticks_.push_back(std::chrono::duration<double>(end - start).count());
    }

    const engine::WorldScope world_{std::make_shared<engine::World>()};
    BattleSyncFrameManager& frames_ = BattleSyncFrameManager::Instance();
    std::unique_ptr<GameStateLogicInstance> logic_;
    std::vector<double> ticks_;
    int64_t allocations_ = 0;
};

// A meadow of ways, side by side: each is a long round that never ends.
inline std::shared_ptr<const BattleMap> Meadow(int32_t ways, int32_t pads) {
    using engine::Fixed;
    using engine::FixedVec3;
    constexpr int32_t length = 45, width = 5;  // map units
    constexpr int32_t points = 2 * (length + width) * 100;
    const Fixed step = Fixed::Of("0.01");
    BattleMap map;
    tolvi::OrderedMap<std::string, int32_t> names;
    std::vector<FixedVec3> table;
    for (int32_t way = 0; way < ways; ++way) {
        table.push_back({2 * ways + way * (points + 1), 1, 2 * ways});
        table.push_back({2 * ways + way * (points + 1) + 1, points, 2 * ways});
        names[engine::Concat("start", way)] = 2 * way;
        names[engine::Concat("round", way)] = 2 * way + 1;
    }
    for (int32_t way = 0; way < ways; ++way) {
        FixedVec3 at{0, 0, way * (width + 1)};
        table.push_back(at);
        const std::pair<FixedVec3, int32_t> sides[] = {
            {{1, 0, 0}, length}, {{0, 0, 1}, width}, {{-1, 0, 0}, length}, {{0, 0, -1}, width}};
        for (const auto& [direction, units] : sides) {
            for (int32_t i = 0; i < units * 100; ++i, at += direction * step) table.push_back(at);
        }
    }
    for (int32_t pad = 0; pad < pads; ++pad) {
        DiTaiConfigVO& row = map.pads.Add();
        row.index = pad;
        row.is_blue_team = true;
        row.pos_x = pad * 7 % length;
        row.pos_z = pad * 7 / length * (width + 1) % (ways * (width + 1)) + 2;
    }
    map.paths = MapPaths(std::move(table), names);
    return std::make_shared<const BattleMap>(std::move(map));
}

// One that walks, somewhere on its round.
inline int32_t AddWalker(const EnemyVO& enemy, int32_t number, int32_t ways, int32_t owner_session_id = 1) {
    return InstantiateEcsManager::Instance().InstantiateGVEEnemy(
        {.config = &enemy,
         .owner_session_id = owner_session_id,
         .forward = {1, 0, 0},
         .once_path_id = engine::Concat("start", number % ways),
         .loop_path_id = engine::Concat("round", number % ways),
         .dist = engine::Fixed(number * 37 % 10000) / 100,
         .is_loop_move = true});
}

}  // namespace game
