#include <string>
#include <type_traits>

#include "app/feature.h"
#include "app/settlement/raid_finale.h"
#include "app/settlement/settlement_state.h"
#include "app/states/game_state_main.h"
#include "app/stores/belongings/offers.h"
#include "app/stores/player/data_state_manager.h"
#include "app/stores/player/held_records.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/progress/campaign_levels.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "base/string_data.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "net/messages/battle.h"
#include "net/messages/endless.h"
#include "net/messages/mgve.h"
#include "net/messages/pvp.h"
#include "net/messages/raid.h"
#include "net/messages/rooms.h"
#include "net/messages/win_or_die.h"
#include "ui/battle/effects/crystal_fall.h"
#include "ui/battle/raid/raid_battle_canvas.h"
#include "ui/settlement/settlement_ui.h"

// How battles end whose players have met in a room: their server knows the result, and the lobby tells it.
namespace game {

namespace {

using Shown = SettlementRow::Shown;
namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// ---- what all of them do

std::string NameOfLevel(const BattleEnd&) {
    const BattleConfigVO* level = BattleConfigManager::Instance().GetBattleConfigVO();
    return tolvi::StringData::Instance().GetString(FieldOf(level, &BattleConfigVO::name));
}
C2S_GetBattleResult OfRoom() {
    return {.room_id = BattleReadyManager::Instance().room_id};
}

// To the battle's server: how it ended, or that the player has left it.
template <auto result, auto flight>
void Finish(const BattleEnd& end) {
    Server::SendById(end.exit == ExitGameType::Exit ? flight : result, end.report);
}
template <auto request>
void Ask() {
    Server::Send(request, OfRoom());
}
// What the lobby tells of the battle, which others look for among the held records.
template <auto told, auto held>
void HearResult(SettlementState& settlement) {
    using Result = std::remove_cvref_t<decltype(Store<HeldRecords>().*held)>;
    settlement.Listen(told, [&settlement](const Result& result) {
        Store<HeldRecords>().*held = result;
        if constexpr (requires { result.week_challenge_times; })
            Store<CampaignProgress>().gveLevelInfo.week_challenge_times = result.week_challenge_times;
        if (!std::is_same_v<Result, S2C_RaidBattleResult>) settlement.CheckVersion(result.game_params);
        settlement.TakeResult(result);
    });
}
template <class Result>
std::vector<ItemAnyInfo> RewardsOf(const Payload& result) {
    return SettlementState::OwnRewards(result.Get<Result>().users_reward);
}
template <class Result>
std::vector<S2C_HeroLevelUpInfo> LevelUpsOf(const Payload& result) {
    return result.Get<Result>().hero_level_up_info;
}
template <class Result, void (SettlementUI::*open)(const Result& result)>
void OpenResult(SettlementUI& screen, const SettlementState& settlement) {
    (screen.*open)(settlement.Result().Get<Result>());
}

// ---- practice: nobody has anything to win

std::string NameOfPractice(const BattleEnd&) {
    return tolvi::StringData::Instance().GetString("SETTLEMENT_PRACTICE");
}
void OpenPractice(SettlementUI& screen, const SettlementState& settlement) {
    screen.OpenPractice(settlement.End().mode, settlement.End().IsWon());
}
constexpr SettlementRow practice{
    .shown = Shown::ToWhoStayed, .level_name = NameOfPractice, .open_result = OpenPractice};

// ---- side by side

// Levels that are over for the player need another choice, not the same room again.
bool IsOver(int32_t battle_level) {
    const UserCurrentDBVO& player = Store<UserCurrentDBVO>();
    const LevelCampaignConfigManager& levels = LevelCampaignConfigManager::Instance();
    const LevelInfo* level = levels.GetLevelInfo(battle_level);
    const bool is_passed = player.IsPassLevel(battle_level);
    const bool is_prologue_over = Is(level, HallType::Prologue) &&
                                  battle_level == player.prologueLevelEndID &&
                                  !DataStateManager::Instance().is_prologue_end_pass && is_passed;
    const bool is_week_over =
        Is(level, HallType::Week) &&
        Store<CampaignProgress>().gveLevelInfo.week_challenge_times >= levels.GetWeekChallengeCount();
    return is_prologue_over || is_week_over || (Is(level, HallType::Hall) && is_passed);
}
void BackToGve(SettlementState& settlement) {
    constexpr std::string_view levels = "GAME_STATE_GVE_CREATROOM";
    if (settlement.End().exit == ExitGameType::Exit) return settlement.LeadTo(levels);
    DataStateManager::Instance().isGveSettlement = true;
    if (!IsOver(settlement.End().level))
        return settlement.BackToRoom(answer::ROOM_INFO, "GAME_STATE_GVE_PREPAER");
    Server::Send(ask::QUIT_ROOM, {.room_id = BattleReadyManager::Instance().room_id});
    settlement.LeadTo(levels);
}
constexpr SettlementRow gve{.ranks_final_damage = true,
                            .report = HearResult<answer::GET_BATTLE_RESULT, &HeldRecords::getGveBattleResult>,
                            .finish = Finish<ask::BATTLE_RESULT, ask::QUIT_GAME>,
                            .ask = Ask<ask::GET_BATTLE_RESULT>,
                            .practice = &practice,
                            .level_name = NameOfLevel,
                            .rewards = RewardsOf<S2C_GVEBattleResult>,
                            .level_ups = LevelUpsOf<S2C_GVEBattleResult>,
                            .open_result = OpenResult<S2C_GVEBattleResult, &SettlementUI::OpenResult>,
                            .leave = BackToGve};

constexpr SettlementRow mgve{
    .report = HearResult<answer::MGVE_GET_BATTLE_RESULT, &HeldRecords::getMGveBattleResult>,
    .finish = Finish<ask::MGVE_BATTLE_RESULT, ask::MGVE_QUIT_BATTLE>,
    .ask = Ask<ask::MGVE_GET_BATTLE_RESULT>,
    .practice = &practice,
    .level_name = NameOfLevel,
    .open_result = OpenResult<S2C_MGVEBattleResult, &SettlementUI::OpenMGveResult>,
    .leave = [](SettlementState& settlement) {
        settlement.BackToRoom(answer::MGVE_ROOM_INFO, "GAME_STATE_MGVE_PREPAER");
    }};

void BackToEndless(SettlementState& settlement) {
    if (settlement.End().exit != ExitGameType::Exit)
        return settlement.BackToRoom(answer::ENDLESS_GVE_ROOM_INFO, "GAME_STATE_ENDLESS_PREPARE");
    settlement.LeadTo("GAME_STATE_ENDLESS_MAIN", {Store<CampaignProgress>().current_endless_level});
}
constexpr SettlementRow endless{
    .report = HearResult<answer::ENDLESS_GVE_BATTLE_REPORT, &HeldRecords::getEndlessBattleResult>,
    .finish = Finish<ask::ENDLESS_GVE_BATTLE_RESULT, ask::ENDLESS_QUIT_BATTLE>,
    .ask = Ask<ask::ENDLESS_GVE_BATTLE_REPORT>,
    .practice = &practice,
    .level_name = NameOfLevel,
    .rewards = RewardsOf<S2C_EndlessGVEBattleReport>,
    .level_ups = LevelUpsOf<S2C_EndlessGVEBattleReport>,
    .open_result = OpenResult<S2C_EndlessGVEBattleReport, &SettlementUI::OpenEndlessResult>,
    .leave = BackToEndless};

constexpr SettlementRow bsyz{
    .ranks_final_damage = true,
    .always_won = true,
    .report = HearResult<answer::WIN_OR_DIE_BATTLE_REPORT, &HeldRecords::getBSYZBattleResult>,
    .finish = Finish<ask::WIN_OR_DIE_BATTLE_RESULT, ask::WIN_OR_DIE_BATTLE_RESULT>,
    .ask = Ask<ask::WIN_OR_DIE_BATTLE_REPORT>,
    .practice = &practice,
    .level_name = NameOfLevel,
    .open_result = OpenResult<S2C_WinOrDieBattleResult, &SettlementUI::OpenBSYZResult>};

// One room of a raid, whose others may still fight: the way on is where all of them meet.
void BackToRaid(SettlementState& settlement) {
    BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    battle.is_other_room_lose = false;
    battle.room_index = battle.phase = battle.lobby_room_id = -1;
    battle.raid_all_players.Clear();
    settlement.LeadTo("GAME_STATE_RAID");
}
constexpr SettlementRow raid{
    .finale = PlayRaidFinale,
    .report = HearResult<answer::RAID_BATTLE_REPORT, &HeldRecords::getRaidBattleResult>,
    .finish = Finish<ask::RAID_BATTLE_END, ask::RAID_BATTLE_END>,
    .ask = Ask<ask::RAID_BATTLE_REPORT>,
    .level_name = NameOfLevel,
    .open_result = [](SettlementUI& screen,
                      const SettlementState& settlement) { screen.OpenRaidResult(settlement.End().IsWon()); },
    .leave = BackToRaid};

// ---- against each other

// Who was struck down stands on the other side, or here. On the larger fields the eye stays where it was.
bool BreakLosersCrystal(const BattleEnd& end) {
    constexpr int32_t event_without_crystals = 6;
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    const bool has_teams = end.mode == GameMode::pvp_nvn || end.mode == GameMode::pvp_fair;
    if (has_teams || battle.pvp_random_event_id == event_without_crystals) return false;
    BreakCrystal(end.IsWon() ? !battle.is_blue_team : battle.is_blue_team);
    return true;
}
std::string NameOfDuel(const BattleEnd&) {
    const bool is_ranked = BattleUserDBManager::Instance().userDB.pvp_is_rank;
    return tolvi::StringData::Instance().GetString(is_ranked ? "HALL_PVP" : "SETTLEMENT_DUEL");
}

constexpr SettlementRow training_duel{.shown = Shown::ToWhoStayed,
                                      .finale = BreakLosersCrystal,
                                      .level_name = NameOfPractice,
                                      .open_result = OpenPractice};

void HearDuel(SettlementState& settlement) {
    HearResult<answer::PVP_BATTLE_RESULT, &HeldRecords::getPVPBattleResult>(settlement);
    if (settlement.End().IsWon() && BattleUserDBManager::Instance().userDB.pvp_is_rank)
        DataStateManager::Instance().isAppStoreComment_PvpWin = true;
}
void BackToDuels(SettlementState& settlement) {
    const GameMode mode = settlement.End().mode;
    const bool is_ranked =
        mode == GameMode::angle_and_demon || BattleUserDBManager::Instance().userDB.pvp_is_rank;
    const std::string_view room = mode == GameMode::pvp_nvn ? "GAME_STATE_PVP_2V2_PREPAER"
                                  : is_ranked               ? "GAME_STATE_RANK_PVP_PREPAER"
                                                            : "GAME_STATE_PVP_PREPAER";
    Store<Offers>().is_jump_advip_out_battle = true;
    // Without the partner a team looks for another one first.
    settlement.BackToRoom(answer::PVP_UPDATE_ROOM_INFO, room, [](const S2C_PVPRoomInfo& room) {
        const bool is_team = static_cast<GameMode>(room.mode) == GameMode::pvp_nvn;
        return room.room_id > 0 && (!is_team || room.player_state_list.size() != 1);
    });
}
constexpr SettlementRow duel{.finale = BreakLosersCrystal,
                             .report = HearDuel,
                             .finish = Finish<ask::PVP_BATTLE_RESULT, ask::PVP_BATTLE_RESULT>,
                             .ask = Ask<ask::PVP_GET_BATTLE_RESULT>,
                             .asks = 10,
                             .ask_again_after = 2,
                             .practice = &training_duel,
                             .level_name = NameOfDuel,
                             .rewards = RewardsOf<S2C_PVPBattleResult>,
                             .open_result = OpenResult<S2C_PVPBattleResult, &SettlementUI::OpenPvpResult>,
                             .leave = BackToDuels};

// Between servers.
void BackToArena(SettlementState& settlement) {
    Store<Offers>().is_jump_advip_out_battle = true;
    settlement.LeadTo("GAME_STATE_MAIN", {GameStateMain::back_to_mode, EModType::Arena});
}
constexpr SettlementRow world_duel{
    .finale = BreakLosersCrystal,
    .report = HearResult<answer::WPVP_BATTLE_RESULT, &HeldRecords::getPVPBattleResult>,
    .finish = Finish<ask::WPVP_BATTLE_STATISTICS, ask::WPVP_BATTLE_STATISTICS>,
    .ask = Ask<ask::WPVP_GET_BATTLE_RESULT>,
    .asks = 10,
    .ask_again_after = 2,
    .level_name = NameOfDuel,
    .rewards = RewardsOf<S2C_PVPBattleResult>,
    .open_result = OpenResult<S2C_PVPBattleResult, &SettlementUI::OpenPvpResult>,
    .leave = BackToArena};

constexpr CanvasRow canvases[] = {SceneCanvas<RaidBattleSceneCanvasUI>("battle", 1)};
constexpr StateRow states[] = {
    SettledBy<gve>("GAME_STATE_GVE_SETTLEMENT"),
    SettledBy<mgve>("GAME_STATE_MGVE_SETTLEMENT"),
    SettledBy<endless>("GAME_STATE_ENDLESS_SETTLEMENT"),
    SettledBy<bsyz>("GAME_STATE_BSYZ_SETTLEMENT"),
    SettledBy<raid>("GAME_STATE_RAID_SETTLEMENT"),
    SettledBy<duel>("GAME_STATE_PVP_SETTLEMENT"),
    SettledBy<duel>("GAME_STATE_ANGLE_AND_DEMON_SETTLEMENT"),
    SettledBy<world_duel>("GAME_STATE_WPVP_SETTLEMENT"),
};

}  // namespace

namespace features {
extern const Feature room_settlement{.canvases = canvases, .states = states};
}

}  // namespace game
