#include "app/battles/battle_handlers.h"
#include "app/battles/game_state_render_instance.h"
#include "app/battles/prepare_battle.h"
#include "app/feature.h"
#include "app/rooms/rooms.h"
#include "app/settlement/settlement_parts.h"
#include "app/stores/player/data_state_manager.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/campaign_levels.h"
#include "app/stores/user_db_manager.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/modes/ready_battle.h"
#include "config/managers/steps/tutorial_config_managers.h"
#include "net/messages/battle.h"
#include "net/messages/items.h"
#include "net/messages/rooms.h"
#include "ui/main/hall_mode.h"

// Side by side against waves; with it what teaches that, what lets players try it, and its replays.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// ---- the way in

constexpr BattleStartRow gve_starts[] = {
    {ask::TRAIN_READY_FINISH, GameMode::train, BattleServer::Here, DEFINE::TRAIN_ROOM_ID},
    {ask::TRAIN_READY_FINISH, GameMode::tutorial, BattleServer::Here, DEFINE::BASE_ROOM_ID},
    {ask::TRAIN_READY_FINISH, GameMode::tutorial, BattleServer::Here, DEFINE::GVETUTORIAL_ROOM_ID},
    {ask::READY_FINISH, GameMode::gve, BattleServer::ItsOwnAlone},
};
constexpr BattleStartRow gve_replays[] = {{ask::REPLAY_READY_FINISH, GameMode::gve_replay}};

// There are heroes whose skills are taught in the first battle with others.
void BeginGve(int32_t level) {
    BeginCampaignLevel(level);
    BattleUserDBManager::Instance().is_has_hero_tutorial =
        !TutorialDBManager::Instance().IsFinish(TutorialType::HERO_TUTORIAL) &&
        TutorialBaseConfigManager::Instance().GetHeroAttr().Count() > 0;
}

// ---- the way back

// Levels that are over for the player need another choice, not the same room again.
bool IsOver(int32_t battle_level) {
    const UserCurrentDBVO& player = Store<UserCurrentDBVO>();
    const LevelCampaignConfigManager& levels = LevelCampaignConfigManager::Instance();
    const LevelInfo* level = levels.GetLevelInfo(battle_level);
    const bool is_passed = player.IsPassLevel(battle_level);
    const bool is_prologue_over = Is(level, GVELevelType::PROLOGUE) &&
                                  battle_level == player.prologueLevelEndID &&
                                  !DataStateManager::Instance().is_prologue_end_pass && is_passed;
    const bool is_week_over =
        Is(level, GVELevelType::WEEKCHALLENGE) &&
        Store<CampaignProgress>().gveLevelInfo.week_challenge_times >= levels.GetWeekChallengeCount();
    return is_prologue_over || is_week_over || (Is(level, GVELevelType::HALL) && is_passed);
}
void LeaveGve(SettlementState& settlement) {
    constexpr std::string_view levels = "GAME_STATE_GVE_CREATROOM";
    if (settlement.End().exit == ExitGameType::Exit) {
        Rooms::Forget();  // with the battle he has left it, too
        return settlement.LeadTo(levels);
    }
    DataStateManager::Instance().isGveSettlement = true;
    if (!IsOver(settlement.End().level))
        return settlement.BackToRoom(answer::ROOM_INFO, "GAME_STATE_GVE_PREPAER");
    Server::Send(ask::QUIT_ROOM, {.room_id = BattleReadyManager::Instance().room_id});
    const LevelInfo* level = LevelCampaignConfigManager::Instance().GetLevelInfo(settlement.End().level);
    if (Is(level, GVELevelType::PROLOGUE)) ChooseFirstLevel();  // that was the last of it
    settlement.LeadTo(levels);
}
// On this machine: practice, and battles of before. Those were chosen among the levels.
std::string NameOfOwn(const BattleEnd& end) {
    return end.mode == GameMode::gve_replay ? NameOfLevel(end) : NameOfPractice(end);
}
void LeaveOwn(SettlementState& settlement) {
    const bool is_watched = settlement.End().mode == GameMode::gve_replay;
    settlement.LeadTo(is_watched ? "GAME_STATE_GVE_CREATROOM" : "GAME_STATE_MAIN");
}
constexpr SettlementRow own{
    .shown = SettlementRow::Shown::ToWhoStayed, .is_brief = true, .level_name = NameOfOwn, .leave = LeaveOwn};

std::string_view WhyOnlyExperience(const BattleEnd& end) {
    if (!end.IsWon()) return {};
    const LevelInfo* level = LevelCampaignConfigManager::Instance().GetLevelInfo(end.level);
    return Is(level, GVELevelType::WEEKCHALLENGE) ? "GVE_WEEK_IS_PAID" : "GVE_WITHOUT_ENERGY";
}
constexpr SettlementRow gve_settlement{
    .ranks_final_damage = true,
    .report = HearResult<answer::GET_BATTLE_RESULT, &HeldRecords::getGveBattleResult>,
    .finish = Finish<ask::BATTLE_RESULT, ask::QUIT_GAME>,
    .ask = Ask<ask::GET_BATTLE_RESULT>,
    .practice = &own,
    .level_name = NameOfLevel,
    .gain = GainOf<S2C_GVEBattleResult>,
    .open_rewards = OpenRewards<S2C_GVEBattleResult>,
    .why_nothing = WhyOnlyExperience,
    .open_result = OpenResult<S2C_GVEBattleResult, &SettlementUI::OpenResult>,
    .advice = Hint<together_hint>,
    .leave = LeaveGve};

void LeaveTutorial(SettlementState& settlement) {
    BattleUserDBManager& battle = BattleUserDBManager::Instance();
    // Also where he has left before its end: the hall would lead him back.
    if (battle.curTutorial_type != TutorialType::NONE)
        UserDBManager::Instance().SendTutorialFinish(battle.curTutorial_type);
    if (battle.curTutorial_type == TutorialType::BASE) ChooseFirstLevel();
    battle.curTutorial_type = TutorialType::NONE;
    TutorialDBManager::Instance().ClearRecordList();
    BattleReadyManager::Instance().room_id = -1;
    Server::Send(ask::PACKAGE_GVE_HERO_SYNC);
    Server::Send(ask::PACKAGE_GVE_PET_EQUIP_SYNC);
    settlement.LeadTo("GAME_STATE_MAIN");
}
constexpr SettlementRow tutorial{.is_brief = true, .always_won = true, .leave = LeaveTutorial};

// ---- all of it

constexpr HallMode gve_card{.order = 70,
                            .state = "GAME_STATE_GVE_CREATROOM",
                            .function = static_cast<int32_t>(GameMode::gve),
                            .name = "HALL_GVE",
                            .note = "HALL_GVE_NOTE",
                            .landscape = "backdrop/gve",
                            .figure = "hero/600100",
                            .icon = "tower-flag",
                            .color = engine::Hex(0xffcf54),
                            .kind = HallMode::Kind::Together};

void HearGve(GameStateRenderInstance& view) {
    view.HearEnd(EVENT_DEFINE::GVE_BATTLE_RESULT, RoomEnd<GVE_BATTLE_RESULTVO>);
}
constexpr BattleMode gve_modes[] = {
    {.mode = GameMode::gve, .hear = HearGve, .begin = BeginGve, .card = &gve_card},
    {.mode = GameMode::train, .hear = HearGve, .begin = BeginCampaignLevel},
    {.mode = GameMode::gve_replay, .hear = HearGve, .is_replay = true},
    {.mode = GameMode::tutorial,
     .hear = HearGve,
     .begin = BeginCampaignLevel,
     .teaches = true,
     .finish = [](int32_t) -> std::string_view { return "GAME_STATE_TUTORIAL_TOMAIN"; }},
};
constexpr BattleRow gve_battles[] = {
    {"gve", StartTraining<GameMode::gve, 3, ask::TRAIN_READY_FINISH>},
    {"tutorial", StartTraining<GameMode::tutorial, 1, ask::TRAIN_READY_FINISH>},
    {"gve_room", StartInRoom<3, ask::CREATOR_ROOM, answer::CREATOR_ROOM, ask::START_BATTLE>},
};
constexpr MessageHandler gve_handlers[] = {
    {answer::START_BATTLE_INFO, StartBattle<gve_starts>},
    {answer::REPLAY_START_BATTLE_INFO, StartBattle<gve_replays>},
    {answer::READY_FINISH, TakePlayers<ReadyRoomBattle>},
    {answer::TRAIN_READY_FINISH, TakePlayers<ReadyRoomBattle>},
    {answer::REPLAY_READY_FINISH, TakeReplay<ReadyRoomBattle>},
};
constexpr StateRow gve_states[] = {
    SettledBy<gve_settlement>("GAME_STATE_GVE_SETTLEMENT"),
    SettledBy<tutorial>("GAME_STATE_TUTORIAL_TOMAIN"),
};

}  // namespace

namespace features {
extern const Feature gve_mode{
    .states = gve_states, .handlers = gve_handlers, .modes = gve_modes, .battles = gve_battles};
}

}  // namespace game
