#include <algorithm>

#include "app/battles/battle_handlers.h"
#include "app/battles/game_state_render_instance.h"
#include "app/battles/lessons.h"
#include "app/battles/prepare_battle.h"
#include "app/feature.h"
#include "app/settlement/settlement_parts.h"
#include "app/stores/player/data_state_manager.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/text/text_of.h"
#include "base/utils.h"
#include "battle/local_server/local_server_manager.h"
#include "battle/modes/ready_battle.h"
#include "battle/statistics/statistics_manager.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/steps/tutorial_config_managers.h"
#include "net/messages/battle.h"
#include "net/messages/story.h"
#include "ui/main/hall_mode.h"

// The levels that a new player begins with. Some of them teach.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

const PrologueLevelInfo* PrologueLevel(int32_t level) {
    return SinglePrologueLevelCampaignConfigManager::Instance().GetLevelInfo(level);
}
std::string NameOfPrologueLevel(int32_t level) {
    return TextOf(FieldOf(PrologueLevel(level), &PrologueLevelInfo::name));
}

// ---- the way in

constexpr BattleStartRow prologue_starts[] = {{ask::SINGLE_PROLOGUE_READY_FINISH, GameMode::single_prologue}};

void StartPrologue(int32_t level) {
    if (level == 0) level = Store<CampaignProgress>().GetNextPrologueLevel();
    NextBattle().Ask(ask::SINGLE_PROLOGUE_START_MQ_CHECK, {.int_value = std::max(level, 1)},
                     answer::SINGLE_PROLOGUE_START_MQ_CHECK, [](const S2C_PrologueStartMqCheck& start) {
                         TakeHeroes(start);
                         BattleReadyManager& ready = BattleReadyManager::Instance();
                         constexpr int32_t seed = 0;  // each try draws the same
                         ready.SetSinglePrologueBossData(start.prologue_battle_level, seed);
                         ready.vip_actions = start.vip_list;
                         StartLocalBattle(ask::SINGLE_PROLOGUE_START_BATTLE);
                     });
}

// ---- the way back

void ReportPrologue(SettlementState& settlement) {
    const BattleEnd& end = settlement.End();
    const int64_t started = StatisticsManager::Instance().play_start_time();
    ReportNumbered(settlement, ask::SINGLE_PROLOGUE_START_CHALLENGE,
                   {.chapter = FieldOf(PrologueLevel(end.level), &PrologueLevelInfo::chapter),
                    .level = end.level,
                    .start_time = started,
                    .use_time = tolvi::Utils::GetCurrentMillisecond() - started,
                    .actions = LocalServerManager::Instance().GetAction()},
                   answer::SINGLE_PROLOGUE_START_CHALLENGE, ask::SINGLE_PROLOGUE_CHALLENGE_RESULT,
                   answer::GET_BATTLE_RESULT);
}

void LeavePrologue(SettlementState& settlement) {
    const UserCurrentDBVO& player = Store<UserCurrentDBVO>();
    const int32_t last = player.prologueLevelEndID;
    const bool is_over = settlement.End().level == last && player.IsPassLevel(last) &&
                         !DataStateManager::Instance().is_prologue_end_pass;
    if (is_over) ChooseFirstLevel();
    // Until others are open to him, the next level is in the hall.
    constexpr std::string_view levels = "GAME_STATE_GVE_CREATROOM";
    settlement.LeadTo(is_over || HallMode::IsClosed(levels) ? "GAME_STATE_MAIN" : levels);
}

constexpr std::string_view prologue_hint = "SETTLEMENT_HINT_CARDS";
constexpr SettlementRow prologue_settlement{
    .report = ReportPrologue,
    .level_name = [](const BattleEnd& end) { return NameOfPrologueLevel(end.level); },
    .gain = GainOf<S2C_GVEBattleResult>,
    .open_rewards = OpenRewards<S2C_GVEBattleResult>,
    .open_result = OpenResult<S2C_GVEBattleResult, &SettlementUI::OpenResult>,
    .advice = Hint<prologue_hint>,
    .leave = LeavePrologue};

// Everybody wins a level that teaches, and some of them lead straight on.
void LeaveLesson(SettlementState& settlement) {
    constexpr int32_t to_levels = 1;
    const TutorialLevelVO* steps =
        TutorialBattleConfigManager::Instance().GetStepsConfigByLevel(settlement.End().level);
    BattleReadyManager::Instance().room_id = -1;
    const bool leads_to_levels = FieldOf(steps, &TutorialLevelVO::return_target) == to_levels &&
                                 !HallMode::IsClosed("GAME_STATE_GVE_CREATROOM");
    settlement.LeadTo(leads_to_levels ? "GAME_STATE_GVE_CREATROOM" : "GAME_STATE_MAIN");
}
constexpr SettlementRow lesson{.is_brief = true, .always_won = true, .leave = LeaveLesson};

// ---- all of it

constexpr HallMode prologue_card{
    .order = 10,
    .battle = "single_prologue",
    .answer = answer::SINGLE_PROLOGUE_START_MQ_CHECK,
    .name = "PROLOGUE_CHAPTER_NAME",
    .note = "HALL_PROLOGUE_NOTE",
    .progress =
        [] {
            const int32_t level = std::max(Store<CampaignProgress>().GetNextPrologueLevel(), 1);
            return TextOf("HALL_LEVEL", {std::to_string(level), NameOfPrologueLevel(level)});
        },
    .is_left = [] { return Store<CampaignProgress>().GetNextPrologueLevel() != 0; },
    .landscape = "backdrop/victory",
    .figure = "enemy/moss",
    .icon = "stone-tower",
    .color = engine::Hex(0x4fbf7a)};

constexpr BattleMode Prologue(GameMode mode, const HallMode* card = nullptr) {
    return {.mode = mode,
            .hear =
                [](GameStateRenderInstance& view) {
                    view.HearEnd(EVENT_DEFINE::SINGLE_PROLOGUE_BATTLE_RESULT,
                                 ResultEnd<C2S_SendGVEBattleResult>);
                },
            .begin = BeginCampaignLevel,
            .teaches = true,
            .finish = [](int32_t level) -> std::string_view {
                return Lessons::FinishLevel(level) ? "" : "GAME_STATE_TUTORIALLEVEL_TOMAIN";
            },
            .card = card};
}
constexpr BattleMode prologue_modes[] = {Prologue(GameMode::single_prologue, &prologue_card),
                                         Prologue(GameMode::single_prologue_guide)};
constexpr BattleRow prologue_battles[] = {{"single_prologue", StartPrologue}};
constexpr MessageHandler prologue_handlers[] = {
    {answer::SINGLE_PROLOGUE_START_BATTLE_INFO, StartBattle<prologue_starts>},
    {answer::SINGLE_PROLOGUE_READY_FINISH, TakePlayers<ReadyRoomBattle>},
};
constexpr StateRow prologue_states[] = {
    SettledBy<prologue_settlement>("GAME_STATE_SINGLEPROLOGUE_SETTLEMENT"),
    SettledBy<lesson>("GAME_STATE_TUTORIALLEVEL_TOMAIN"),
};

}  // namespace

namespace features {
extern const Feature prologue_mode{.states = prologue_states,
                                   .handlers = prologue_handlers,
                                   .modes = prologue_modes,
                                   .battles = prologue_battles};
}

}  // namespace game
