#include "app/feature.h"
#include "app/settlement/settlement_state.h"
#include "app/stores/player/data_state_manager.h"
#include "app/stores/player/held_records.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/stores/tower/tower_db_manager.h"
#include "base/string_data.h"
#include "base/utils.h"
#include "battle/local_server/local_server_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/statistics/statistics_manager.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/lookup.h"
#include "config/managers/steps/tutorial_config_managers.h"
#include "net/messages/battle.h"
#include "net/messages/items.h"
#include "net/messages/shared.h"
#include "net/messages/story.h"
#include "net/messages/tower.h"
#include "ui/settlement/settlement_ui.h"

namespace game {

namespace {

using Shown = SettlementRow::Shown;
namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

std::string TextOf(std::string_view key, const std::vector<std::string>& values = {}) {
    return tolvi::StringData::Instance().GetString(key, values);
}

C2S_TowerBattleResult ResultOf(const BattleEnd& end) {
    return {.battle_uid = BattleReadyManager::Instance().battle_uid, .is_win = end.IsWon(), .hp = end.hp};
}

// ---- the tower

void ReportTower(SettlementState& settlement) {
    settlement.Listen(answer::TOWER_CHALLENGE_RESULT_2,
                      [&](const S2C_TowerBattleRewards& rewards) { settlement.TakeResult(rewards); });
    const TowerDBManager& tower = TowerDBManager::Instance();
    if (!tower.is_activity) {
        return settlement.Report(ask::TOWER_CHALLENGE_RESULT, ResultOf(settlement.End()),
                                 {answer::TOWER_CHALLENGE_RESULT_2});
    }
    settlement.Listen(answer::ACTIVITY_TOWER_CHALLENGE_RESULT_2,
                      [&](const S2C_TowerBattleRewards& rewards) { settlement.TakeResult(rewards); });
    settlement.Report(ask::ACTIVITY_TOWER_CHALLENGE_RESULT,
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
std::string_view TowerHint() {
    return IsClimbing() ? "" : "SETTLEMENT_HINT_TOWER";
}

void BackToTower(SettlementState& settlement) {
    // What the tower opens with.
    constexpr int32_t rewards = 2, end_of_climb = 3, saved_climb = 5;
    const std::string_view tower =
        TowerDBManager::Instance().is_activity ? "GAME_STATE_ACTIVITY_TOWER_MAIN" : "GAME_STATE_TOWER_MAIN";
    const Payload& result = settlement.Result();
    if (settlement.End().exit == ExitGameType::Exit || !result)
        return settlement.LeadTo(tower, {saved_climb});
    const auto& won = result.Get<S2C_TowerBattleRewards>();
    if (!settlement.End().IsWon() || won.passed) return settlement.LeadTo(tower, {end_of_climb});
    settlement.LeadTo(tower, {rewards, won});
}

// ---- stones

void ReportStone(SettlementState& settlement) {
    settlement.Listen(answer::STONE_STORY_BATTLE_RESULT, [&] { settlement.TakeResult({}); });
    settlement.Report(ask::STONE_STORY_BATTLE_RESULT,
                      {.hero_id = BattleReadyManager::Instance().stone_hero_id,
                       .battle_result = ResultOf(settlement.End())},
                      {answer::STONE_STORY_BATTLE_RESULT});
}

std::string NameOfStone(const BattleEnd&) {
    return TextOf("SETTLEMENT_STONE");
}

void BackToStones(SettlementState& settlement) {
    settlement.LeadTo("GAME_STATE_STONE_PREPARE", {static_cast<int32_t>(settlement.End().exit)});
}

// ---- battles whose reports tell of everything

// The server first hears what was played, and gives the battle its id. Its result goes out under that.
template <class Begun, class Result, class Told>
void ReportWhenBegun(SettlementState& settlement, const Begun& begun, const Result& result,
                     const Told& told) {
    settlement.Listen(told, [&settlement](const S2C_GVEBattleResult& answer) {
        Store<HeldRecords>().getGveBattleResult = answer;
        settlement.CheckVersion(answer.game_params);
        settlement.TakeResult(answer);
    });
    settlement.Listen(begun, [&settlement, result, told](const S2C_StrHolder& battle) {
        settlement.Report(
            result,
            {.battle_uid = battle.value, .result = settlement.End().report.Get<C2S_SendGVEBattleResult>()},
            {told});
    });
}

// ---- the prologue

void ReportPrologue(SettlementState& settlement) {
    const BattleEnd& end = settlement.End();
    const PrologueLevelInfo* level =
        SinglePrologueLevelCampaignConfigManager::Instance().GetLevelInfo(end.level);
    const int64_t started = StatisticsManager::Instance().play_start_time();
    ReportWhenBegun(settlement, answer::SINGLE_PROLOGUE_START_CHALLENGE,
                    ask::SINGLE_PROLOGUE_CHALLENGE_RESULT, answer::GET_BATTLE_RESULT);
    settlement.Report(ask::SINGLE_PROLOGUE_START_CHALLENGE,
                      {.chapter = FieldOf(level, &PrologueLevelInfo::chapter),
                       .level = end.level,
                       .start_time = started,
                       .use_time = tolvi::Utils::GetCurrentMillisecond() - started,
                       .actions = LocalServerManager::Instance().GetAction()},
                      {answer::SINGLE_PROLOGUE_START_CHALLENGE});
}

std::string NameOfPrologue(const BattleEnd& end) {
    const PrologueLevelInfo* level =
        SinglePrologueLevelCampaignConfigManager::Instance().GetLevelInfo(end.level);
    return TextOf(FieldOf(level, &PrologueLevelInfo::name));
}

std::vector<ItemAnyInfo> PrologueRewards(const Payload& result) {
    return SettlementState::OwnRewards(result.Get<S2C_GVEBattleResult>().users_reward);
}

std::vector<S2C_HeroLevelUpInfo> PrologueLevelUps(const Payload& result) {
    return result.Get<S2C_GVEBattleResult>().hero_level_up_info;
}

void OpenPrologueResult(SettlementUI& screen, const SettlementState& settlement) {
    screen.OpenResult(settlement.Result().Get<S2C_GVEBattleResult>());
}

constexpr std::string_view cards_hint = "SETTLEMENT_HINT_CARDS", stone_hint = "SETTLEMENT_HINT_STONE",
                           cities_hint = "SETTLEMENT_HINT_CITIES";
template <const std::string_view& key>
std::string_view Hint() {
    return key;
}

// Who has learned all goes on with the first level of all.
void ChooseFirstLevel() {
    CampaignProgress& campaign = Store<CampaignProgress>();
    campaign.currentSelectLevel() = Store<UserCurrentDBVO>().normalLevelStartID;
    campaign.currentSelectChapter =
        LevelCampaignConfigManager::Instance().getChapterByLevel(campaign.currentSelectLevel());
    campaign.SaveGveData();
}
void BackToLevels(SettlementState& settlement) {
    const UserCurrentDBVO& player = Store<UserCurrentDBVO>();
    const int32_t last = player.prologueLevelEndID;
    const bool is_over = settlement.End().level == last && player.IsPassLevel(last) &&
                         !DataStateManager::Instance().is_prologue_end_pass;
    if (is_over) ChooseFirstLevel();
    settlement.LeadTo(is_over ? "GAME_STATE_MAIN" : "GAME_STATE_GVE_CREATROOM");
}

// ---- monsters against cities

void ReportCities(SettlementState& settlement) {
    const int64_t started = StatisticsManager::Instance().play_start_time();
    ReportWhenBegun(settlement, answer::ZOMBIE_START_CHALLENGE, ask::ZOMBIE_CHALLENGE_RESULT,
                    answer::ZOMBIE_CHALLENGE_RESULT);
    settlement.Report(ask::ZOMBIE_START_CHALLENGE,
                      {.level_id = settlement.End().level,
                       .start_time = started,
                       .use_time = tolvi::Utils::GetCurrentMillisecond() - started,
                       .actions = LocalServerManager::Instance().GetAction()},
                      {answer::ZOMBIE_START_CHALLENGE});
}
std::string NameOfCities(const BattleEnd& end) {
    const tolvi::Rows<JSKPLevelInfo>& levels = JSKPLevelCampaignConfigManager::Instance().GetLevelInfos();
    return TextOf(FieldOf(RowAt(levels, end.level - 1), &JSKPLevelInfo::name));
}
void BackToCities(SettlementState& settlement) {
    settlement.LeadTo("GAME_STATE_JSKP_PREPAER");
}
void OpenCitiesResult(SettlementUI& screen, const SettlementState& settlement) {
    screen.OpenJSKPResult(settlement.Result().Get<S2C_GVEBattleResult>());
}

constexpr SettlementRow tower{.shown = Shown::ToWhoStayed,
                              .report = ReportTower,
                              .level_name = NameOfFloor,
                              .again = TowerHint,
                              .leave = BackToTower};
constexpr SettlementRow stone{.shown = Shown::ToWhoStayed,
                              .report = ReportStone,
                              .level_name = NameOfStone,
                              .again = Hint<stone_hint>,
                              .leave = BackToStones};
constexpr SettlementRow prologue{.report = ReportPrologue,
                                 .level_name = NameOfPrologue,
                                 .rewards = PrologueRewards,
                                 .level_ups = PrologueLevelUps,
                                 .open_result = OpenPrologueResult,
                                 .again = Hint<cards_hint>,
                                 .leave = BackToLevels};
constexpr SettlementRow cities{.report = ReportCities,
                               .level_name = NameOfCities,
                               .rewards = PrologueRewards,
                               .open_result = OpenCitiesResult,
                               .again = Hint<cities_hint>,
                               .leave = BackToCities};

// ---- tutorials, which everybody wins

void ForgetRoom() {
    BattleReadyManager::Instance().room_id = -1;
}
void BackFromTutorial(SettlementState& settlement) {
    BattleUserDBManager& battle = BattleUserDBManager::Instance();
    if (battle.curTutorial_type == TutorialType::BASE) ChooseFirstLevel();
    battle.curTutorial_type = TutorialType::NONE;
    ForgetRoom();
    Server::Send(ask::PACKAGE_GVE_HERO_SYNC);
    Server::Send(ask::PACKAGE_GVE_PET_EQUIP_SYNC);
    settlement.LeadTo("GAME_STATE_MAIN");
}
void BackFromTutorialLevel(SettlementState& settlement) {
    constexpr int32_t to_levels = 1;
    const TutorialLevelVO* steps =
        TutorialBattleConfigManager::Instance().GetStepsConfigByLevel(settlement.End().level);
    ForgetRoom();
    settlement.LeadTo(FieldOf(steps, &TutorialLevelVO::return_target) == to_levels
                          ? "GAME_STATE_GVE_CREATROOM"
                          : "GAME_STATE_MAIN");
}
constexpr SettlementRow tutorial{.is_brief = true, .always_won = true, .leave = BackFromTutorial};
constexpr SettlementRow tutorial_level{.is_brief = true, .always_won = true, .leave = BackFromTutorialLevel};

// ---- without a result

// A battle that could not go on.
constexpr SettlementRow broken{.shown = Shown::ToNobody};
// The guild's war goes on.
constexpr SettlementRow guild_war{.shown = Shown::ToNobody, .leave = [](SettlementState& settlement) {
                                      constexpr int32_t from_battle = 1;
                                      ForgetRoom();
                                      settlement.LeadTo("GAME_STATE_GUILD_WAR", {from_battle});
                                  }};

constexpr StateRow states[] = {
    SettledBy<tower>("GAME_STATE_TOWER_SETTLEMENT"),
    SettledBy<stone>("GAME_STATE_STONE_SETTLEMENT"),
    SettledBy<prologue>("GAME_STATE_SINGLEPROLOGUE_SETTLEMENT"),
    SettledBy<cities>("GAME_STATE_JSKP_SETTLEMENT"),
    SettledBy<tutorial>("GAME_STATE_TUTORIAL_TOMAIN"),
    SettledBy<tutorial_level>("GAME_STATE_TUTORIALLEVEL_TOMAIN"),
    SettledBy<broken>("GAME_STATE_BATTLE_FORCE_OVER"),
    SettledBy<guild_war>("GAME_STATE_GUILD_WAR_BATTLE_ARRAY_SETTLEMENT"),
};

}  // namespace

namespace features {
extern const Feature settlement{.states = states};
}

}  // namespace game
