#include "app/battles/battle_entry.h"

#include <atomic>

#include "app/battles/battle_spawn_files.h"
#include "app/game.h"
#include "app/services/sound_play_manager.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "battle/local_server/local_server_manager.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_rows.h"
#include "config/managers/battles/map_data_config_manager.h"
#include "engine/core/log.h"
#include "net/messages/battle.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/units/prepare_units.h"
#include "ui/canvases/scene_canvases.h"

namespace game {

using engine::Until;

// What a battle can't begin without. Both come on their own, the map on another thread.
struct BattleEntry::Files {
    enum class File { Loads, IsThere, IsMissing };
    std::atomic<File> waves{File::Loads}, map{File::Loads};

    static File Result(bool success) { return success ? File::IsThere : File::IsMissing; }
    bool Done() const { return waves != File::Loads && map != File::Loads; }
    bool AreThere() const { return waves == File::IsThere && map == File::IsThere; }
};

void BattleEntry::Start(const BattleStartRow& row, const S2C_StartBattleInfo& info) {
    Game* const game = Game::Instance();
    if (!game || game->IsState("GAME_STATE_PLAYING") || game->scenes.IsEnteringBattle()) return;
    game->StopRoutine(routine_);
    waits_for_players_ = false;

    BattleReadyManager::Instance().room_id = info.battle_room_id;
    BattleReadyManager::Instance().battle_uid = "empty";
    BattleUserDBManager& battle = BattleUserDBManager::Instance();
    battle.userDB.battle_level = info.battle_level;
    battle.userDB.current_game_mode = row.mode;
    battle.is_has_guide = false;
    BattleConfigManager& config = BattleConfigManager::Instance();
    config.SetBattle(row.mode, info.battle_level);
    const BattleConfigVO* level = config.GetBattleConfigVO();
    if (!level || !FindBattleParts(row.mode)) return GiveUp("这场战斗还没有开放");

    const auto files = std::make_shared<Files>();
    BattleSpawnFiles::Instance().InitBattleSpawnsData(
        level->spawns_path, [files](bool success) { files->waves = Files::Result(success); });
    MapDataConfigManager::Instance().InitMapData(
        level->map_key, [files](bool success) { files->map = Files::Result(success); });
    DefineBattleScene(level->scene_name);
    game->scenes.battle_scene_name = level->scene_name;
    routine_ = game->StartRoutine(Run(row, files));
}

engine::Routine BattleEntry::Run(BattleStartRow row, std::shared_ptr<Files> files) {
    SceneSwitcher& scenes = Game::Instance()->scenes;
    // g++ 12 destroys twice what is captured here, so nobody may own anything by that.
    co_await Until([&loading = *files] { return loading.Done(); });
    if (!files->AreThere()) {
        GiveUp("战斗数据加载失败，请重试");
        co_return;
    }
    co_await Until([&scenes, row] { return scenes.StartSwitchBattleScene(row.mode); });
    co_await Until([&scenes] { return scenes.IsBattleLoaded() || !scenes.IsEnteringBattle(); });
    if (!scenes.IsBattleLoaded()) co_return;  // the player is on his way back, and told

    const auto units = PrepareUnits(UnitsOfBattle());
    co_await Finished(units);
    scenes.BattleSceneCompleted();
    SoundPlayManager::Instance().PlayBgMusics(BattleConfigManager::Instance().GetBackgroundMusic());
    waits_for_players_ = true;
    LocalServerManager::Instance().SendById(row.ask_ready, C2S_EmptyVO());
}

void BattleEntry::Enter(const std::vector<int32_t>& season_heroes) {
    waits_for_players_ = false;
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    Game::Instance()->SetState("GAME_STATE_PLAYING",
                               {battle.current_game_mode, battle.battle_level, season_heroes});
}

void BattleEntry::GiveUp(const char* reason) {
    LocalServerManager::Instance().Stop();
    BattleUserDBManager::Instance().userDB.current_game_mode = GameMode::no_in_game;
    UIUtils::ShowError(reason);
}

}  // namespace game

INSTANCE(game::BattleEntry)
