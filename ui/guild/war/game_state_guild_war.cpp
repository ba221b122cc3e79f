#include "ui/guild/war/game_state_guild_war.h"

#include <utility>

#include "app/assets/addressables_asset_utils.h"
#include "app/game.h"
#include "app/rooms/rooms.h"
#include "app/scripts/yvk_bridge_manager.h"
#include "app/services/sound_play_manager.h"
#include "app/states/state_events.h"
#include "app/stores/people/guild_war_db_manager.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/error_code_utils.h"
#include "config/constants/define.h"
#include "config/constants/sound_define.h"
#include "config/managers/lobby/alliance_war_map_config_manager.h"
#include "engine/assets/assets.h"
#include "engine/core/log.h"
#include "engine/render/display.h"
#include "engine/scene/runtime.h"
#include "engine/ui/pointer.h"
#include "net/messages/battle.h"
#include "net/messages/guild_war.h"
#include "net/udp_net_manager.h"
#include "ui/base/ui_utils.h"
#include "ui/guild/war/field/guild_war_scene_canvas_ui.h"
#include "ui/guild/war/guild_war_main_ui.h"
#include "ui/guild/war/war_state_events.h"

namespace game {

using engine::Until;

void GameStateGuildWar::InitWith(const tolvi::StateData& data) {
    comes_from_battle_ = data.Count() > 0 && data.Get<int32_t>(0) != 0;
}

void GameStateGuildWar::Enter() {
    GuildWarSceneCanvasUI* map = GuildWarSceneCanvasUI::Instance();
    if (!map) return SetOut();
    LoadUIResource();
    GuildWarDBManager::SetBattleModel(GameMode::guild_war);
    TakeTempChats(ChatFromUI::GUILD_WAR);
    Listen(EVENT_DEFINE::GUILD_WAR_CLOSE, Bind<&GameStateGuildWar::Close>(this));
    // The news is that a phase has ended. Each phase has a map of its own, so that is asked for.
    Listen(S2C_MESSAGE_TYPE::GUILD_WAR_GET_INFO,
           [] { Server::Send(C2S_MESSAGE_TYPE::GUILD_WAR_PREPARE_INFO); });
    Listen(S2C_MESSAGE_TYPE::GUILD_WAR_PREPARE_INFO, Bind<&GameStateGuildWar::GetedPrepareInfo>(this));
    Listen(S2C_MESSAGE_TYPE::GUILD_WAR_TEAM_OPERATION, Bind<&GameStateGuildWar::GetedOperateTeam>(this));
    using namespace S2C_MESSAGE_TYPE;
    ShowRefusals({GUILD_WAR_TEAM_OPERATION_ERROR, GUILD_WAR_TEAM_OPERATION_MULTI_ERROR});
    // The server refuses when there is no war: the player reads so and goes back.
    for (const auto& refusal : {GUILD_WAR_GET_INFO_ERROR, GUILD_WAR_PREPARE_INFO_ERROR}) {
        Listen(refusal, [](const S2C_Lobby_Error& error) {
            UIUtils::ShowError(ErrorCodeUtils::GetErrorCodeTips(error),
                               [] { EVENT_DEFINE::GUILD_WAR_CLOSE.Raise(); });
        });
    }
    map->Open();
    if (Serves("OpenGuildWarMainUI")) {
        YVKBridgeManager::Instance().OpenGuildWarMainUI();
    } else {
        if (!panel_) panel_ = GuildWarMainUI::MakeOn(map->Object());
        panel_->Open();
    }
    if (std::exchange(comes_from_battle_, false)) EVENT_DEFINE::GUILD_WAR_ON_EXIT_FORMATION_EDIT.Raise();
    asked_on_ = 0;
    began_on_map_ = false;
    TellGuides();
}

void GameStateGuildWar::CloseUI() {
    panel_.SetActive(false);
}

// ---- the way there and back

void GameStateGuildWar::SetOut() {
    if (std::exchange(is_on_its_way_, true)) return;
    AllianceWarMapConfigManager::Instance().InitMapData();
    game.scenes.battle_scene_name = GuildWarSceneCanvasUI::scene;
    // If the war has a server of its own, the player is connected to that until he leaves.
    if (DEFINE::GUILD_WAR_SERVER.Get() != DEFINE::CURRENT_SERVER.Get() ||
        DEFINE::GUILD_WAR_PORT != DEFINE::Port) {
        game.battle_server_ip_address = DEFINE::GUILD_WAR_SERVER;
        game.battle_server_port = DEFINE::GUILD_WAR_PORT;
        UDPNetManager::Instance().MustBeConnet(game.battle_server_ip_address, game.battle_server_port, {});
    }
    game.StartRoutine(GoThere());
}

engine::Routine GameStateGuildWar::GoThere() {
    SceneSwitcher& scenes = game.scenes;
    co_await Until([&scenes] { return scenes.StartSwitchScene(GameScene::guild_war_battle_array_scene); });
    co_await Until([&scenes] { return scenes.IsBattleLoaded() || !scenes.IsEnteringBattle(); });
    is_on_its_way_ = false;
    if (!scenes.IsBattleLoaded()) {  // loading has failed: the player has read so, and goes back to the hall
        game.BackToLobby();
        co_return;
    }
    scenes.SwitchBattleCompleted();
    EVENT_DEFINE::UPDATE_LOADING_PROGRESS.Raise(1.0f, 0.3f);
    self.SetState(StateName());
    // Uncovers the map when the cities are there. If the server says nothing, it's uncovered after a while
    // all the same.
    constexpr double patience = 3;  // seconds
    const double gives_up_at = engine::Runtime::Current().Clock().real_total + patience;
    co_await Until([gives_up_at] {
        const bool is_there =
            GuildWarDBManager::Instance().isInWarMap && !engine::Assets::Current().IsLoading();
        return is_there || engine::Runtime::Current().Clock().real_total >= gives_up_at;
    });
    scenes.UncoverBattle();
    SoundPlayManager::Instance().PlayBgMusics({SOUND_DEFINE::music_lianyu});
}

void GameStateGuildWar::Close() {
    if (game.scenes.is_switch_scene() || std::exchange(is_on_its_way_, true)) return;
    Server::Send(C2S_MESSAGE_TYPE::GUILD_WAR_EXIT_WATCH);
    EVENT_DEFINE::GUILD_WAR_MAIN_UI_CLOSE.Raise();
    game.StartRoutine(GoBack());
}

engine::Routine GameStateGuildWar::GoBack() {
    game.BackToLobby();
    GuildWarDBManager::SetBattleModel(GameMode::no_in_game);  // his room's battle may begin on the way
    const auto left = game.scenes.LeaveBattle();
    co_await Finished(left);
    is_on_its_way_ = false;
    Forget();
    self.SetState("GAME_STATE_GUILD");
    // These need the hall, so they were put off until now.
    game.ShowWhatWaited();
    if (Rooms::Current()) Rooms::AskAgain();
}

// Also unloads the map. If that has gone already, a battle begins and has taken its place.
void GameStateGuildWar::Exit() {
    BaseGameState::Exit();
    if (!GuildWarSceneCanvasUI::Instance()) return;
    Server::Send(C2S_MESSAGE_TYPE::GUILD_WAR_EXIT_WATCH);
    AddressablesAssetUtils::SceneManagerUnLoadScene(std::string(GuildWarSceneCanvasUI::scene));
    Forget();
}

void GameStateGuildWar::Forget() {
    GuildWarDBManager::Instance().Clear();
    AllianceWarMapConfigManager::Instance().Clear();
}

// ---- while he is there

void GameStateGuildWar::Update() {
    if (!GuildWarSceneCanvasUI::Instance() || is_on_its_way_) return;
    AskForWar();
    CheckTap();
}

void GameStateGuildWar::AskForWar() {
    const UDPNetManager& server = UDPNetManager::Instance();
    if (!server.IsConnected() || server.ConnectionNumber() == asked_on_) return;
    asked_on_ = server.ConnectionNumber();
    Server::Send(C2S_MESSAGE_TYPE::GUILD_WAR_GET_INFO);
    GuildWarDBManager::Instance().CheckHeroFight();
    // The battle of his room may have begun while he was on his way, or without a connection.
    if (Rooms::Current()) Server::Send(C2S_MESSAGE_TYPE::IS_NEED_RECONNECT_BATTLE);
}

void GameStateGuildWar::GetedPrepareInfo(const S2C_GuildWarfarePrepareInfo& map) const {
    BattleReadyManager::Instance().ready_squad_infos = map.ready_squad_infos;
}
void GameStateGuildWar::GetedOperateTeam(const S2C_GuildWarfarePlayerTeamInfo& team) const {
    std::vector<S2C_ReadySquadInfo>& teams = BattleReadyManager::Instance().ready_squad_infos;
    const auto index = static_cast<size_t>(team.team_index);
    if (team.session_id == Store<UserCurrentDBVO>().session_id && index < teams.size())
        teams[index] = team.ready_squad_info;
}

void GameStateGuildWar::CheckTap() {
    const engine::Input& input = engine::Display::Current().CurrentInput();
    if (input.pressed) {
        const engine::Pointer& pointer = engine::Pointer::Current();
        began_on_map_ = !pointer.OverInterface() && !pointer.IgnoresPress();
        pressed_at_ = input.pointer;
    }
    if (!input.released || !std::exchange(began_on_map_, false)) return;
    const GuildWarSceneCanvasUI& map = *GuildWarSceneCanvasUI::Instance();
    if (!map.IsOpendSence() || engine::Pointer::HasStrayed(pressed_at_, input.pointer)) return;
    if (const int32_t city = map.CityAt(input.pointer)) {
        engine::LogInfo("city ", city);
        EVENT_DEFINE::GUILD_WAR_CLICK_CITY.Raise(city);
    }
}

}  // namespace game
