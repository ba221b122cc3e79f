#include "app/battles/battle_handlers.h"
#include "app/battles/game_state_render_instance.h"
#include "app/battles/prepare_battle.h"
#include "app/feature.h"
#include "app/handlers/listener.h"
#include "app/rooms/rooms.h"
#include "app/scripts/script_events.h"
#include "app/settlement/settlement_parts.h"
#include "app/states/game_state_main.h"
#include "app/stores/belongings/offers.h"
#include "app/stores/player/data_state_manager.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/text/text_of.h"
#include "base/invoke_delegate_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/modes/pvp_random_events.h"
#include "battle/modes/ready_battle.h"
#include "config/managers/levels/pvp_level_campaign_config_manager.h"
#include "net/messages/battle.h"
#include "net/messages/pvp.h"
#include "ui/battle/effects/crystal_fall.h"
#include "ui/main/hall_mode.h"

// Duels: against each other, one by one or in teams, by rank, between servers, and as angels and demons.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// ---- the way in

// Where they fight comes from what the server has drawn.
void PVPStartBattleInfo(const S2C_PVPStartBattleInfo& info) {
    const int32_t room = info.battle_room_id;
    const bool is_training =
        room == DEFINE::PVPTUTORIAL_ROOM_ID || room == DEFINE::BASE_ROOM_ID || room == DEFINE::TRAIN_ROOM_ID;
    const auto mode = static_cast<GameMode>(info.mode);
    const BattleStart duel = StartOfDuel(mode, info.random_seed, info.glow_index, info.pvp_battle_type);

    BattleStartRow row{
        .ask_ready = ask::PVP_READY_FINISH, .mode = duel.game_mode, .server = BattleServer::ItsOwn};
    if (mode == GameMode::wpvp) row.ask_ready = ask::WPVP_READY_FINISH;
    if (is_training) row = {.ask_ready = ask::TRAIN_PVP_READY_FINISH, .mode = GameMode::pvp_train};
    BattleEntry::Instance().Start(row,
                                  {.battle_room_id = room,
                                   .ip_address = info.ip_address,
                                   .port = info.port,
                                   .battle_level = duel.battle_level},
                                  duel.random_event);
}

// Takes the first opponents who come.
class QuickMatch : Listener {
  public:
    void Begin(GameMode mode) {
        EndListening();
        is_searching_ = false;
        Listen(answer::PVP_UPDATE_ROOM_INFO, [this](const S2C_PVPRoomInfo&) {
            if (!std::exchange(is_searching_, true)) Server::Send(ask::PVP_START_MATCHING);
        });
        Listen(answer::PVP_MATCH_SUCCESS, [](const S2C_MatchSuccess&) {
            Server::Send(ask::PVP_MATCHING_CONFIRM, C2S_MatchingConfirm{.confirm = true});
        });
        Listen(answer::PVP_START_BATTLE_INFO, [this](const S2C_PVPStartBattleInfo&) { EndListening(); });
        Server::Send(ask::PVP_CREATOR_ROOM, {.mode = static_cast<int32_t>(mode)});
    }

  private:
    bool is_searching_ = false;
};

template <GameMode mode>
void StartInDuelRoom(int32_t) {
    static QuickMatch& match = *new QuickMatch;
    match.Begin(mode);
}

BattleEnd DuelEnd(const C2S_PVPBattleStatistics& result) {
    const bool is_won = result.is_blue_win_team == BattleUserDBManager::Instance().userDB.is_blue_team;
    return {.exit = is_won ? ExitGameType::Win : ExitGameType::Lose, .report = result};
}

// ---- the way back

// The loser's crystal stands on the other side, or here. Only on the smaller fields it bursts, and not where
// it was struck all the time.
bool BreakLosersCrystal(const BattleEnd& end) {
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    const GameRandomEventType event{battle.pvp_random_event_id};
    const bool bursts = !AreHeroesEqual(end.mode) && end.mode != GameMode::angle_and_demon &&
                        event != GameRandomEventType::jing_dian_2;
    const bool is_blue_won = end.IsWon() == battle.is_blue_team;
    BreakCrystal(!is_blue_won, bursts);
    const engine::Callback<void()> close = [is_blue_won] {
        EVENT_DEFINE::CRYSTAL_CLOSE(is_blue_won ? 1 : 0).Raise();
    };
    tolvi::InvokeDelegateManager::Instance().InvokeDelegate(close, bursts ? 3.0f : 0);
    return true;
}
// As its rooms are called. The player may have started anew since, and know of none.
std::string NameOfDuel(const BattleEnd& end) {
    const RoomRules* room = Rooms::RulesOf(end.mode);
    const bool is_ranked = BattleUserDBManager::Instance().userDB.pvp_is_rank;
    return TextOf(is_ranked ? "HALL_PVP" : room ? room->level(0).name : "SETTLEMENT_DUEL");
}

constexpr SettlementRow training{.shown = SettlementRow::Shown::ToWhoStayed,
                                 .is_brief = true,
                                 .finale = BreakLosersCrystal,
                                 .level_name = NameOfPractice};

void HearDuel(SettlementState& settlement) {
    HearResult<answer::PVP_BATTLE_RESULT, &HeldRecords::getPVPBattleResult>(settlement);
    if (settlement.End().IsWon() && BattleUserDBManager::Instance().userDB.pvp_is_rank)
        DataStateManager::Instance().isAppStoreComment_PvpWin = true;
}
// Without a partner he chooses anew how many shall fight; his room stays open behind that page.
void LeaveTeam(SettlementState& settlement) {
    static constexpr std::string_view state = "GAME_STATE_PVP_2V2_PREPAER";
    settlement.Listen(answer::PVP_UPDATE_ROOM_INFO, [&settlement](const S2C_PVPRoomInfo& room) {
        if (settlement.IsCalledAway(state)) return;
        const bool is_alone = room.player_state_list.size() == 1;
        is_alone ? settlement.LeadTo("GAME_STATE_MAIN", {GameStateMain::back_to_mode, EModType::PVP2V2})
                 : settlement.LeadTo(state, {room});
    });
    settlement.WaitForRoom(state);
}
void LeaveDuel(SettlementState& settlement) {
    const GameMode mode = settlement.End().mode;
    const bool is_ranked =
        mode == GameMode::angle_and_demon || BattleUserDBManager::Instance().userDB.pvp_is_rank;
    Store<Offers>().is_jump_advip_out_battle = true;
    if (mode == GameMode::pvp_nvn) return LeaveTeam(settlement);
    settlement.BackToRoom(answer::PVP_UPDATE_ROOM_INFO,
                          is_ranked ? "GAME_STATE_RANK_PVP_PREPAER" : "GAME_STATE_PVP_PREPAER");
}
// A ranked victory that counts changes the rank, also once the week's silver is used up.
std::string_view WhyWonForNothing(const BattleEnd&) {
    const S2C_PVPBattleResult& duel = Store<HeldRecords>().getPVPBattleResult;
    const bool is_won = duel.is_blue_team_win == BattleUserDBManager::Instance().userDB.is_blue_team;
    const bool counts =
        duel.rank_level_info != duel.pre_rank_level_info || duel.protect_point != duel.pre_protect_point;
    return duel.is_rank && is_won && !counts ? "PVP_DUEL_IS_NOT_COUNTED" : "";
}
std::string_view AdviceForDuel(const BattleEnd& end) {
    return end.why_lost == BattleEnd::lost_race ? "SETTLEMENT_HINT_RACE" : together_hint;
}
constexpr SettlementRow pvp_settlement{
    .finale = BreakLosersCrystal,
    .report = HearDuel,
    .finish = Finish<ask::PVP_BATTLE_RESULT, ask::PVP_BATTLE_RESULT>,
    .ask = Ask<ask::PVP_GET_BATTLE_RESULT>,
    .asks = 10,
    .ask_again_after = 2,
    .practice = &training,
    .level_name = NameOfDuel,
    .gain = GainOf<S2C_PVPBattleResult>,
    .why_nothing = WhyWonForNothing,
    .open_result = OpenResult<S2C_PVPBattleResult, &SettlementUI::OpenPvpResult>,
    .advice = AdviceForDuel,
    .leave = LeaveDuel};

// His room stays open behind the page that leads there.
void LeaveWorld(SettlementState& settlement) {
    Store<Offers>().is_jump_advip_out_battle = true;
    settlement.Listen(answer::WPVP_ROOM_INFO, [&settlement](const S2C_PVPRoomInfo& room) {
        BattleReadyManager::Instance().room_id = room.room_id;
        EVENT_DEFINE::WPVP_MATCH_STATE_UPDATE.Raise(room.is_match);
        settlement.LeadTo("GAME_STATE_MAIN", {GameStateMain::back_to_mode, EModType::Arena});
    });
    settlement.WaitForRoom("GAME_STATE_MAIN");
}
constexpr SettlementRow between_servers{
    .finale = BreakLosersCrystal,
    .report = HearResult<answer::WPVP_BATTLE_RESULT, &HeldRecords::getPVPBattleResult>,
    .finish = Finish<ask::WPVP_BATTLE_STATISTICS, ask::WPVP_BATTLE_STATISTICS>,
    .ask = Ask<ask::WPVP_GET_BATTLE_RESULT>,
    .asks = 10,
    .ask_again_after = 2,
    .level_name = NameOfDuel,
    .gain = GainOf<S2C_PVPBattleResult>,
    .open_result = OpenResult<S2C_PVPBattleResult, &SettlementUI::OpenPvpResult>,
    .advice = AdviceForDuel,
    .leave = LeaveWorld};

// ---- all of it

constexpr HallMode pvp_card{.order = 90,
                            .state = "GAME_STATE_RANK_PVP_PREPAER",
                            .battle = "pvp_rank",
                            .answer = answer::PVP_UPDATE_ROOM_INFO,
                            .function = static_cast<int32_t>(GameMode::pvp_1v1),
                            .name = "HALL_PVP",
                            .note = "HALL_PVP_NOTE",
                            .landscape = "backdrop/pvp",
                            .figure = "hero/600300",
                            .icon = "crossed-swords",
                            .color = engine::Hex(0xff4b3e),
                            .kind = HallMode::Kind::Against};

constexpr HallMode friends_card{.order = 91,
                                .state = "GAME_STATE_PVP_PREPAER",
                                .function = static_cast<int32_t>(GameMode::pvp_1v1_friend),
                                .name = "HALL_PVP_FRIEND",
                                .note = "HALL_PVP_FRIEND_NOTE",
                                .landscape = "backdrop/team",
                                .figure = "hero/600400",
                                .icon = "three-friends",
                                .color = engine::Hex(0xffcf54),
                                .kind = HallMode::Kind::Against};
constexpr HallMode team_card{.order = 92,
                             .state = "GAME_STATE_PVP_2V2_PREPAER",
                             .function = static_cast<int32_t>(GameMode::pvp_nvn),
                             .name = "HALL_PVP_TEAM",
                             .note = "HALL_PVP_TEAM_NOTE",
                             .landscape = "backdrop/season",
                             .figure = "hero/600500",
                             .icon = "crossed-axes",
                             .color = engine::Hex(0xff57ff),
                             .kind = HallMode::Kind::Against};

constexpr BattleMode Duel(GameMode mode, const HallMode* card = nullptr) {
    return {
        .mode = mode,
        .hear = [](GameStateRenderInstance& view) { view.HearEnd(EVENT_DEFINE::PVP_BATTLE_RESULT, DuelEnd); },
        .card = card};
}
constexpr BattleMode pvp_modes[] = {Duel(GameMode::pvp_1v1),
                                    Duel(GameMode::pvp_1v1_rank, &pvp_card),
                                    Duel(GameMode::pvp_1v1_friend, &friends_card),
                                    Duel(GameMode::pvp_nvn, &team_card),
                                    Duel(GameMode::wpvp),
                                    Duel(GameMode::pvp_fair),
                                    Duel(GameMode::angle_and_demon),
                                    Duel(GameMode::pvp_train)};
constexpr BattleRow pvp_battles[] = {
    {"pvp", StartTraining<GameMode::pvp_1v1, 1, ask::TRAIN_PVP_READY_FINISH>},
    {"pvp_team", StartTraining<GameMode::pvp_nvn, 21, ask::TRAIN_PVP_READY_FINISH>},
    {"pvp_room", StartInDuelRoom<GameMode::pvp_1v1>},
    {"pvp_rank", StartInDuelRoom<GameMode::pvp_1v1_rank>},
    {"pvp_team_room", StartInDuelRoom<GameMode::pvp_nvn>},
};
constexpr MessageHandler pvp_handlers[] = {
    On<answer::PVP_START_BATTLE_INFO, PVPStartBattleInfo>(),
    On<answer::WPVP_START_BATTLE_INFO, PVPStartBattleInfo>(),
    {answer::PVP_READY_FINISH, TakePlayers<ReadyPvpBattle>},
    {answer::WPVP_READY_FINISH_DATA, TakePlayers<ReadyPvpBattle>},
    {answer::TRAIN_PVP_READY_FINISH, TakePlayers<ReadyPvpBattle>},
};
constexpr StateRow pvp_states[] = {
    SettledBy<pvp_settlement>("GAME_STATE_PVP_SETTLEMENT"),
    SettledBy<pvp_settlement>("GAME_STATE_ANGLE_AND_DEMON_SETTLEMENT"),
    SettledBy<between_servers>("GAME_STATE_WPVP_SETTLEMENT"),
};
// Of the page that tells of the rank.
constexpr Way pvp_ways[] = {{.widget = "continue_button", .in = "GAME_STATE_PVP_SETTLEMENT"}};

}  // namespace

namespace features {
extern const Feature pvp_mode{.states = pvp_states,
                              .handlers = pvp_handlers,
                              .modes = pvp_modes,
                              .battles = pvp_battles,
                              .ways = pvp_ways};
}

}  // namespace game
