#include "app/battles/battle_entry.h"

#include <atomic>

#include "app/battles/battle_spawn_files.h"
#include "app/battles/game_state_playing.h"
#include "app/battles/local_battles.h"
#include "app/feature.h"
#include "app/game.h"
#include "app/rooms/rooms.h"
#include "app/scenes/scene_dialogs.h"
#include "app/services/sound_play_manager.h"
#include "app/states/game_state_main.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "battle/local_server/local_server_manager.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_rows.h"
#include "battle/modes/ready_battle.h"
#include "config/managers/battles/map_data_config_manager.h"
#include "engine/assets/assets.h"
#include "engine/core/guard.h"
#include "engine/scene/runtime.h"
#include "net/messages/battle_records.h"
#include "net/udp_net_manager.h"
#include "ui/battle/units/load_ecs_prefab.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/canvases/scene_canvases.h"
#include "ui/pvp/pvp_random_event_ui.h"

namespace game {

using engine::Until;

namespace {

// Seconds, until a battle whose scene stands has to have begun.
constexpr double patience = 15, patience_with_others = 40;
constexpr const char* files_missing = "战斗数据加载失败，请重试";
constexpr const char* nobody_there = "战斗无法开始，请重试";
constexpr const char* not_open = "这场战斗还没有开放";

double Now() {
    return engine::Runtime::Current().Clock().total;
}
bool IsFought() {
    const auto* playing = Game::Instance()->GetState<GameStatePlaying>("GAME_STATE_PLAYING");
    return playing && playing->IsFought();
}

}  // namespace

// What a battle can't begin without. Both come on their own, the map on another thread.
struct BattleEntry::Files {
    enum class File { Loads, IsThere, IsMissing };
    std::atomic<File> waves{File::Loads}, map{File::Loads};

    static File Result(bool success) { return success ? File::IsThere : File::IsMissing; }
    bool Done() const { return waves != File::Loads && map != File::Loads; }
    bool AreThere() const { return waves == File::IsThere && map == File::IsThere; }
};

void BattleEntry::Start(const BattleStartRow& row, const S2C_StartBattleInfo& info, int32_t random_event) {
    Game* const game = Game::Instance();
    if (!game || game->IsState("GAME_STATE_PLAYING") || game->scenes.IsEnteringBattle()) return;
    // The hall will ask for it; or he hears of it once more on his way there, while he waits for others.
    if (game->IsState("GAME_STATE_LOGO") || game->IsState("GAME_STATE_TRANSITION")) return;
    game->StopRoutine(routine_);
    NextBattle();  // it has come
    BattleReadyManager::Instance().room_id = info.battle_room_id;
    const bool has_server = row.server != BattleServer::Here;
    game->battle_server_ip_address = has_server ? info.ip_address : "";
    game->battle_server_port = info.port;
    if (row.server == BattleServer::ItsOwnAlone) UDPNetManager::Instance().CloseConnect();
    const std::shared_ptr<Files> files =
        Load({.game_mode = row.mode, .battle_level = info.battle_level, .random_event = random_event});
    if (!files) return GiveUp(not_open);
    const std::string& scene = BattleConfigManager::Instance().GetBattleConfigVO()->scene_name;
    DefineBattleScene(scene);
    game->scenes.battle_scene_name = scene;
    is_from_room_ = has_server && Rooms::Current();
    routine_ = game->StartRoutine(Run(row, files));
}

void BattleEntry::GoOn(GameMode mode, int32_t battle_level, int32_t ask_ready) {
    Game* const game = Game::Instance();
    game->StopRoutine(routine_);
    const std::shared_ptr<Files> files = Load({.game_mode = mode, .battle_level = battle_level});
    routine_ = game->StartRoutine(files ? RunNext(ask_ready, files) : LeaveField(not_open));
}

std::shared_ptr<BattleEntry::Files> BattleEntry::Load(const BattleStart& start) {
    waits_for_players_ = false;
    BattleReadyManager::Instance().battle_uid = "empty";
    start_ = start;
    BeginBattle(start);
    const BattleMode* mode = FindBattleMode(start.game_mode);
    if (mode && mode->begin) mode->begin(start.battle_level);
    if (MainSceneCanvasUI* hall = MainSceneCanvasUI::Instance()) hall->closeFriendApplyTip();
    const BattleConfigVO* level = BattleConfigManager::Instance().GetBattleConfigVO();
    if (!level || !FindBattleParts(start.game_mode)) return nullptr;
    const auto files = std::make_shared<Files>();
    BattleSpawnFiles::Instance().InitBattleSpawnsData(
        level->spawns_path, [files](bool success) { files->waves = Files::Result(success); });
    MapDataConfigManager::Instance().InitMapData(
        level->map_key, [files](bool success) { files->map = Files::Result(success); });
    return files;
}

engine::Routine BattleEntry::Run(BattleStartRow row, std::shared_ptr<Files> files) {
    SceneSwitcher& scenes = Game::Instance()->scenes;
    co_await Until([&loading = *files] { return loading.Done(); });
    if (!files->AreThere()) {
        GiveUp(files_missing);
        co_return;
    }
    if (PvpRandomEventUI::IsFor(row.mode) && !GameStateMain::LeadsBack()) {
        // What can be made ready is, while the player sees which event it will be.
        PvpRandomEventUI::RollInHall();
        const auto early = LoadEcsPrefab(UnitsOfBattle());
        co_await engine::Seconds(PvpRandomEventUI::seconds);
        co_await Finished(early);
    }
    co_await Until([&scenes, row] { return scenes.StartSwitchBattleScene(row.mode); });
    if (row.server == BattleServer::Here) Rooms::FightElsewhere();
    co_await Until([&scenes] { return scenes.IsBattleLoaded() || !scenes.IsEnteringBattle(); });
    PvpRandomEventUI::CloseInHall();
    if (!scenes.IsBattleLoaded()) {  // the player is on his way back, and told
        Game::Instance()->BackToLobby();
        co_return;
    }

    const auto units = LoadEcsPrefab(UnitsOfBattle());
    scenes.FollowUnits(units);
    co_await Finished(units);
    scenes.SwitchBattleCompleted();
    SoundPlayManager::Instance().PlayBgMusics(BattleConfigManager::Instance().GetBackgroundMusic());
    const double gives_up_at = AskForPlayers(row);
    co_await Until([this, gives_up_at, row] {
        if (waits_for_players_ && row.server != BattleServer::Here) AskServer(row);
        return IsFought() || HasLeftRoom() || Now() >= gives_up_at;
    });
    // The loading screen goes when there's something to see. Some battles are over before that.
    const bool has_begun = IsFought();
    constexpr int frames_to_fill = 3;
    constexpr double longest = 0.4;  // seconds
    for (int frame = 0; has_begun && frame < frames_to_fill; ++frame) co_await engine::NextFrame();
    co_await Until([has_begun, until = Now() + longest] {
        return !has_begun || !engine::Assets::Current().IsLoading() || Now() >= until;
    });
    scenes.UncoverBattle();
    if (!has_begun)
        routine_ = Game::Instance()->StartRoutine(LeaveField(HasLeftRoom() ? nullptr : nobody_there));
}

bool BattleEntry::HasLeftRoom() const {
    return is_from_room_ && !Rooms::Current();
}

engine::Routine BattleEntry::RunNext(int32_t ask_ready, std::shared_ptr<Files> files) {
    co_await Until([&loading = *files] { return loading.Done(); });
    double gives_up_at = 0;
    if (files->AreThere()) {
        const auto units = LoadEcsPrefab(UnitsOfBattle());
        co_await Finished(units);
        SoundPlayManager::Instance().PlayBgMusics(BattleConfigManager::Instance().GetBackgroundMusic());
        LocalServerManager::Instance().Init();
        gives_up_at = AskForPlayers({.ask_ready = ask_ready});
    }
    co_await Until([gives_up_at] { return IsFought() || Now() >= gives_up_at; });
    const char* const reason = files->AreThere() ? nobody_there : files_missing;
    if (!IsFought()) routine_ = Game::Instance()->StartRoutine(LeaveField(reason));
}

double BattleEntry::AskForPlayers(const BattleStartRow& row) {
    waits_for_players_ = true;
    if (row.server != BattleServer::Here) {
        const Game& game = *Game::Instance();
        asked_on_ = 0;
        UDPNetManager::Instance().MustBeConnet(game.battle_server_ip_address, game.battle_server_port, {});
        return Now() + patience_with_others;
    }
    const auto ask = [&] { LocalServerManager::Instance().SendById(row.ask_ready, C2S_EmptyVO()); };
    return engine::Guard("battle players", ask) ? Now() + patience : 0;
}

void BattleEntry::AskServer(const BattleStartRow& row) {
    UDPNetManager& server = UDPNetManager::Instance();
    const int64_t connection = server.ConnectionNumber();
    if (connection == asked_on_ || !server.IsOpen(connection)) return;
    asked_on_ = connection;
    server.SendById(row.ask_ready, C2S_EmptyVO());
}

// The player stands on a field where nothing will happen.
engine::Routine BattleEntry::LeaveField(const char* reason) {
    waits_for_players_ = false;
    const auto left = Game::Instance()->scenes.LeaveBattle();
    co_await Finished(left);
    Game::Instance()->SetState("GAME_STATE_MAIN");
    GiveUp(reason);
}

void BattleEntry::Enter(const std::vector<int32_t>& season_heroes) {
    waits_for_players_ = false;
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    start_.battle_level = battle.battle_level;
    start_.season_heroes = season_heroes;
    start_.is_blue_team = !IsMode(start_.game_mode, ModeFamily::versus) || battle.is_blue_team;
    Game::Instance()->SetState("GAME_STATE_PLAYING", {start_});
}

void BattleEntry::GiveUp(const char* reason) {
    LocalServerManager::Instance().Stop();
    Game::Instance()->BackToLobby();
    BattleUserDBManager::Instance().userDB.current_game_mode = GameMode::no_in_game;
    if (reason) SceneDialogs::ShowError(reason);
}

}  // namespace game

INSTANCE(game::BattleEntry)
