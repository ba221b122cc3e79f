#include "tools/local_server/battles/server_battles.h"

#include <algorithm>
#include <condition_variable>
#include <memory>
#include <mutex>
#include <vector>

#include "base/serialization/byte_buf.h"
#include "battle/loop/battle_start.h"
#include "config/constants/frame_sync_action_type.h"
#include "config/managers/battles/battle_config.h"
#include "config/managers/battles/parallel_behavior_config_manager.h"
#include "config/managers/table_loaders.h"
#include "config/records/enemies.h"
#include "config/records/maps.h"
#include "engine/core/error.h"
#include "engine/core/text.h"
#include "engine/core/world.h"

namespace game {

namespace {

template <class Table>
Table ReadLevelFile(const ContentFiles& content, std::string_view folder, std::string_view name) {
    const engine::Bytes file = content(engine::Concat(folder, '/', name, ".bytes"));
    tolvi::ByteBuf bytes(file, tolvi::ByteBuf::Content::Borrowed);
    Table table;
    table.read(bytes);
    return table;
}

// Each takes a processor, and the memory of a battle.
class FightTurn {
  public:
    explicit FightTurn(const std::stop_token& stop) {
        constexpr int most = 2;
        std::unique_lock lock(mutex_);
        has_come_ = next_.wait(lock, stop, [] { return under_way_ < most; });
        if (has_come_) ++under_way_;
    }
    ~FightTurn() {
        if (!has_come_) return;
        const std::scoped_lock lock(mutex_);
        --under_way_;
        next_.notify_one();
    }
    FightTurn(const FightTurn&) = delete;
    FightTurn& operator=(const FightTurn&) = delete;

    bool HasCome() const { return has_come_; }

  private:
    static inline std::mutex mutex_;
    static inline std::condition_variable_any next_;
    static inline int under_way_ = 0;
    bool has_come_ = false;
};

}  // namespace

void LoadBattleTables(const ContentFiles& content) {
    static std::mutex loading;
    const std::scoped_lock lock(loading);
    const auto load = [&](std::string_view file, tolvi::ManifestFile& manager) {
        if (!manager.IsInitialized() && !manager.Read(content(file)))
            engine::Throw(engine::ErrorKind::Format, engine::Concat(file, " can't be read"));
    };
    for (const TableLoader& table : TableLoaders()) load(table.file, table.manager());
    load("behavior/pvp.bytes", ParallelBehaviorConfigManager::Instance());
}

RaidFiles LevelFilesOf(const ContentFiles& content, const BattleConfigVO& level) {
    return {std::make_shared<const BattleSpawnsConfigVO>(
                ReadLevelFile<BattleSpawnsConfigVO>(content, "battle_spawns", level.spawns_path)),
            std::make_shared<const BattleMap>(ReadLevelFile<MapDataConfigVO>(content, "map", level.map_key))};
}

std::optional<int32_t> LeftAt(const std::vector<D2D_SyncFrameAction>& frames, int32_t player) {
    const auto leaves = [player](const D2D_PlayerActionsVO& action) {
        return action.session_id == player && !action.cmds.args.empty() &&
               action.cmds.args[0] == static_cast<int32_t>(FrameSyncActionType::quit_game);
    };
    for (const D2D_SyncFrameAction& frame : frames)
        if (std::ranges::any_of(frame.actions, leaves)) return frame.frame_index;
    return std::nullopt;
}

void RepeatBattle(RecordedBattle battle, const S2C_FrameSupplement& played, const ContentFiles& content,
                  const std::stop_token& stop, const std::function<void(ReplayRun& run)>& fight) {
    const FightTurn turn(stop);
    if (!turn.HasCome()) return;
    LoadBattleTables(content);
    const engine::WorldScope world(std::make_shared<engine::World>());
    battle.frames = played.current_frame;
    for (const D2D_SyncFrameAction& frame : played.frames) {
        for (const D2D_PlayerActionsVO& action : frame.actions) {
            std::vector<int32_t>& command = battle.commands.emplace_back();
            command = {frame.frame_index, action.session_id};
            command.insert(command.end(), action.cmds.args.begin(), action.cmds.args.end());
        }
    }
    fight(*ReplayRun::Begin(battle, content, {.shows_effects = false}));
}

}  // namespace game
