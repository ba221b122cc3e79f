#include "app/battles/battle_handlers.h"
#include "app/battles/game_state_render_instance.h"
#include "app/battles/lobby_start.h"
#include "app/battles/prepare_battle.h"
#include "app/feature.h"
#include "app/game.h"
#include "app/rooms/rooms.h"
#include "app/settlement/settlement_parts.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/tower/tower_db_manager.h"
#include "app/text/text_of.h"
#include "battle/modes/ready_battle.h"
#include "config/constants/game_function.h"
#include "net/messages/tower.h"
#include "ui/main/hall_mode.h"
#include "ui/tower/home/tower_award_ui.h"

// The tower. That of an activity is fought like the other, but the lobby counts it apart.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// ---- the way in

constexpr BattleStartRow tower_starts[] = {
    {ask::TOWER_READY_FINISH, GameMode::tower, BattleServer::Here, DEFINE::TRAIN_ROOM_ID},
    {ask::TOWER_READY_FINISH, GameMode::tower, BattleServer::ItsOwnAlone},
};

void StartTower(int32_t level) {
    NextBattle().Ask(ask::TOWER_GET_BATTLE_INFO, {}, answer::TOWER_GET_BATTLE_INFO,
                     [level](const S2C_TowerEnterBattleNode& floor) {
                         TakeFloor(floor, level);
                         StartLocalBattle(ask::TOWER_START_BATTLE);
                     });
}

// Beside somebody of the server, outside of any climb.
void StartTogether(int32_t) {
    Preparation& next = NextBattle();
    next.Listen(answer::TOWER_JOIN_2P_ROOM, [](const S2C_TowerTeam2PRoomInfo& room) {
        if (room.players.size() > 1)
            Server::Send(ask::TOWER_2P_ROOM_START, {.int_value = TowerDBManager::alone});
    });
    next.Ask(ask::TOWER_BATTLE_CREATE_TEAM_ROOM, {.archive_index = TowerDBManager::alone});
}

constexpr LobbyStart usual{
    .ask = [] { Server::Send(ask::TOWER_START_CHALLENGE, {.actions = LobbyStart::Commands()}); },
    .answer = answer::TOWER_START_CHALLENGE,
    .refusal = answer::TOWER_START_CHALLENGE_ERROR,
    .battle_uid = LobbyStart::TextOf,
    .skip =
        [] {
            Server::Send(ask::TOWER_SKIP_BATTLE, {.str_value = LobbyStart::BattleId()});
            return true;
        },
    .skipped = answer::TOWER_SKIP_BATTLE};
// Of two players, whose time goes on for both.
constexpr LobbyStart together{
    .ask = usual.ask, .answer = usual.answer, .refusal = usual.refusal, .battle_uid = usual.battle_uid};
constexpr LobbyStart of_activity{.ask =
                                     [] {
                                         Server::Send(ask::ACTIVITY_TOWER_START_CHALLENGE,
                                                      {.activity_id = TowerDBManager::Instance().activity_id,
                                                       .before_data = {.actions = LobbyStart::Commands()}});
                                     },
                                 .answer = answer::ACTIVITY_TOWER_START_CHALLENGE,
                                 .refusal = answer::ACTIVITY_TOWER_START_CHALLENGE_ERROR,
                                 .battle_uid = LobbyStart::TextOf,
                                 .skip =
                                     [] {
                                         Server::Send(ask::ACTIVITY_TOWER_SKIP_BATTLE,
                                                      {.activity_id = TowerDBManager::Instance().activity_id,
                                                       .str_value = LobbyStart::BattleId()});
                                         return true;
                                     },
                                 .skipped = answer::ACTIVITY_TOWER_SKIP_BATTLE};

// ---- the way back

void ReportTower(SettlementState& settlement) {
    settlement.Listen(answer::TOWER_CHALLENGE_RESULT_2,
                      [&](const S2C_TowerBattleRewards& rewards) { settlement.GettedResult(rewards); });
    const TowerDBManager& tower = TowerDBManager::Instance();
    if (!tower.is_activity) {
        return settlement.SendDamageToServer(ask::TOWER_CHALLENGE_RESULT, ResultOf(settlement.End()),
                                             {answer::TOWER_CHALLENGE_RESULT_2});
    }
    settlement.Listen(answer::ACTIVITY_TOWER_CHALLENGE_RESULT_2,
                      [&](const S2C_TowerBattleRewards& rewards) { settlement.GettedResult(rewards); });
    settlement.SendDamageToServer(
        ask::ACTIVITY_TOWER_CHALLENGE_RESULT,
        {.activity_id = tower.activity_id, .before_data = ResultOf(settlement.End())},
        {answer::ACTIVITY_TOWER_CHALLENGE_RESULT_2});
}

// What a floor of a climb leads to is chosen on the map.
bool IsClimbing() {
    return TowerDBManager::Instance().towerInfo.difficulty != 0;
}
std::string NameOfFloor(const BattleEnd& end) {
    const TowerInfo& climb = TowerDBManager::Instance().towerInfo;
    size_t floor = 0;
    for (int32_t chapter = 1; chapter <= climb.chapter; ++chapter)
        floor += climb.GetStepChooseHistory(chapter).size();
    return TextOf("SETTLEMENT_FLOOR", {IsClimbing() ? std::to_string(floor) : std::to_string(end.level)});
}
// Who has only helped fought for the climb of the other one.
std::string NameOfGuard(const BattleEnd& end) {
    const S2C_TowerBattleEvent* own = TowerDBManager::Instance().towerInfo.current_event.Battle();
    return own && own->battle_id == end.level ? NameOfFloor(end) : TextOf("TOWER_ROOM_GUARD");
}

// To the server of a battle of two, which hears of its end by the report.
void TellOfFlight(const BattleEnd& end) {
    if (end.exit == ExitGameType::Exit) Server::Send(ask::TOWER_2P_QUIT_ROOM);
}

void LeaveTower(SettlementState& settlement) {
    // What the tower opens with.
    constexpr int32_t rewards = 2, end_of_climb = 3, team_climb = 4, own_climb = 5;
    const bool is_in_team = TowerDBManager::Instance().team_archive_index != TowerDBManager::alone;
    const int32_t saved_climb = is_in_team ? team_climb : own_climb;
    const std::string_view tower =
        TowerDBManager::Instance().is_activity ? "GAME_STATE_ACTIVITY_TOWER_MAIN" : "GAME_STATE_TOWER_MAIN";
    const Payload& result = settlement.Result();
    if (settlement.End().exit == ExitGameType::Exit || !result)
        return IsClimbing() ? settlement.LeadTo(tower, {saved_climb}) : settlement.LeadTo(tower);
    const auto& won = result.Get<S2C_TowerBattleRewards>();
    if (!settlement.End().IsWon() || won.passed) return settlement.LeadTo(tower, {end_of_climb});
    settlement.LeadTo(tower, {rewards, won});
}

// Who has only helped finds the tower as he has left it.
void LeaveGuard(SettlementState& settlement) {
    const Payload& result = settlement.Result();
    const bool has_helped = settlement.End().exit != ExitGameType::Exit && result &&
                            result.Get<S2C_TowerBattleRewards>().archive_index == TowerDBManager::alone;
    Rooms::Forget();
    if (!has_helped) return LeaveTower(settlement);
    settlement.LeadTo("GAME_STATE_TOWER_MAIN");
}

constexpr SettlementRow floor_settlement{.shown = SettlementRow::Shown::ToWhoStayed,
                                         .report = ReportTower,
                                         .level_name = NameOfFloor,
                                         .advice = [](const BattleEnd&) -> std::string_view {
                                             return IsClimbing() ? "" : "SETTLEMENT_HINT_TOWER";
                                         },
                                         .leave = LeaveTower};
// Of two players.
constexpr SettlementRow tower_settlement{.shown = SettlementRow::Shown::ToWhoStayed,
                                         .report = ReportTower,
                                         .finish = TellOfFlight,
                                         .practice = &floor_settlement,
                                         .level_name = NameOfGuard,
                                         .leave = LeaveGuard};

// ---- all of it

constexpr HallMode tower_card{
    .order = 20,
    .state = "GAME_STATE_TOWER_MAIN",
    .function = GameFunction::tower,
    .name = "FUNCTION_24_NAME",
    .note = "HALL_TOWER_NOTE",
    .progress =
        [] {
            const bool has_begun = TowerDBManager::Instance().has_single_progress;
            return has_begun ? TextOf("HALL_TOWER_GOES_ON") : std::string();
        },
    .ask_progress = [] { Server::Send(ask::TOWER_CHALLENGE_INFO); },
    .is_due = [] { return TowerDBManager::Instance().has_single_progress; },
    .has_reward = TowerHomeAwardPageUI::IsHaveReceive,
    .why_off = []() -> const char* {
        return Store<FunctionOpening>().IsKnownToBeOff(GameFunction::tower) ? "SYSTEM_TIPS_13" : nullptr;
    },
    .landscape = "backdrop/tower",
    .figure = "enemy/warlord",
    .icon = "white-tower",
    .color = engine::Hex(0x1bc9ff)};

constexpr BattleMode tower_modes[] = {
    {.mode = GameMode::tower,
     .hear =
         [](GameStateRenderInstance& view) { view.HearEnd(EVENT_DEFINE::TOWER_BATTLE_RESULT, DefenceEnd); },
     .lobby = []() -> const LobbyStart& {
         if (!Game::Instance()->battle_server_ip_address.empty()) return together;
         return TowerDBManager::Instance().is_activity ? of_activity : usual;
     },
     .card = &tower_card},
};
constexpr BattleRow tower_battles[] = {{"tower", StartTower}, {"tower_room", StartTogether}};
constexpr MessageHandler tower_handlers[] = {
    {answer::TOWER_START_BATTLE_INFO, StartBattle<tower_starts>},
    {answer::TOWER_READY_FINISH, TakePlayers<ReadyTowerBattle>},
};
constexpr StateRow tower_states[] = {SettledBy<tower_settlement>("GAME_STATE_TOWER_SETTLEMENT")};

}  // namespace

namespace features {
extern const Feature tower_mode{
    .states = tower_states, .handlers = tower_handlers, .modes = tower_modes, .battles = tower_battles};
}

}  // namespace game
