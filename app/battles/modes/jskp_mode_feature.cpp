#include <algorithm>

#include "app/battles/battle_handlers.h"
#include "app/battles/game_state_render_instance.h"
#include "app/battles/prepare_battle.h"
#include "app/feature.h"
#include "app/scripts/script_events.h"
#include "app/settlement/settlement_parts.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "base/utils.h"
#include "battle/commands/heroes/hero_place_commands.h"
#include "battle/local_server/local_server_manager.h"
#include "battle/loop/run_in_battle.h"
#include "battle/modes/jskp/jskp_data.h"
#include "battle/modes/ready_battle.h"
#include "battle/statistics/statistics_manager.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/lookup.h"
#include "net/messages/story.h"
#include "ui/main/hall_mode.h"

// With monsters against cities.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// ---- the way in

constexpr BattleStartRow jskp_starts[] = {{ask::JSKP_READY_FINISH, GameMode::jskp}};

void StartJskp(int32_t level) {
    NextBattle().Ask(ask::ZOMBIE_START_MQ_CHECK, {.int_value = std::max(level, 1)},
                     answer::ZOMBIE_START_MQ_CHECK, [](const S2C_MeZombieStartMqCheck& start) {
                         BattleReadyManager::Instance().jskp_battle_info = start;
                         NextBattle();
                         StartLocalBattle(ask::JSKP_START_BATTLE);
                     });
}

// ---- how far the player has come

std::string NameOfCities(int32_t level) {
    const tolvi::Rows<JSKPLevelInfo>& levels = JSKPLevelCampaignConfigManager::Instance().GetLevelInfos();
    return TextOf(FieldOf(RowAt(levels, level - 1), &JSKPLevelInfo::name));
}
std::string NextCitiesText() {
    const int32_t won = BattleReadyManager::CitiesWon(Store<UserCurrentDBVO>().session_id);
    if (won == 0) return {};
    const auto last =
        static_cast<int32_t>(JSKPLevelCampaignConfigManager::Instance().GetLevelInfos().Count());
    if (won >= last) return TextOf("HALL_JSKP_ALL_WON");
    return TextOf("HALL_LEVEL", {std::to_string(won + 1), NameOfCities(won + 1)});
}

// ---- the way back

void ReportJskp(SettlementState& settlement) {
    if (settlement.End().IsWon())
        BattleReadyManager::WinCities(settlement.End().level, Store<UserCurrentDBVO>().session_id);
    const int64_t started = StatisticsManager::Instance().play_start_time();
    ReportNumbered(settlement, ask::ZOMBIE_START_CHALLENGE,
                   {.level_id = settlement.End().level,
                    .start_time = started,
                    .use_time = tolvi::Utils::GetCurrentMillisecond() - started,
                    .actions = LocalServerManager::Instance().GetAction()},
                   answer::ZOMBIE_START_CHALLENGE, ask::ZOMBIE_CHALLENGE_RESULT,
                   answer::ZOMBIE_CHALLENGE_RESULT);
}
constexpr SettlementRow jskp_settlement{.is_brief = true, .report = ReportJskp};

// ---- all of it

constexpr HallMode jskp_card{.order = 60,
                             .state = "GAME_STATE_JSKP_PREPAER",
                             .function = static_cast<int32_t>(GameMode::jskp),
                             .name = "FUNCTION_701_NAME",
                             .note = "HALL_JSKP_NOTE",
                             .progress = NextCitiesText,
                             .landscape = "backdrop/defeat",
                             .figure = "enemy/goblin",
                             .icon = "siege-tower",
                             .color = engine::Hex(0x4fbf7a)};

constexpr BattleMode jskp_modes[] = {
    {.mode = GameMode::jskp,
     .hear =
         [](GameStateRenderInstance& view) {
             view.HearEnd(EVENT_DEFINE::JSKP_BATTLE_RESULT, ResultEnd<C2S_SendGVEBattleResult>);
             view.WaitForChoices();
         },
     // The heroes of the cities come as soon as they can be seen.
     .line_up = [](int32_t) -> std::vector<D2D_CommondVO> {
         return {command::jskp_shangzhen_from_backpack()};
     },
     .leave = [] { RunInBattle([] { JSKPGameDataInBattleManager::Instance().Gameover(false); }); },
     .has_opening = false,
     .card = &jskp_card},
};
constexpr EventRow jskp_events[] = {When<EVENT_DEFINE::JSKP_START_BATTLE, StartJskp>()};
constexpr BattleRow jskp_battles[] = {{"jskp", StartJskp}};
constexpr MessageHandler jskp_handlers[] = {
    {answer::JSKP_START_BATTLE_INFO, StartBattle<jskp_starts>},
    {answer::JSKP_READY_FINISH, TakePlayers<ReadyJskpBattle>},
};
constexpr StateRow jskp_states[] = {SettledBy<jskp_settlement>("GAME_STATE_JSKP_SETTLEMENT")};

}  // namespace

namespace features {
extern const Feature jskp_mode{.states = jskp_states,
                               .handlers = jskp_handlers,
                               .modes = jskp_modes,
                               .battles = jskp_battles,
                               .events = jskp_events};
}

}  // namespace game
