#include "app/battles/battle_handlers.h"
#include "app/battles/game_state_render_instance.h"
#include "app/battles/kept_line_ups.h"
#include "app/battles/lobby_start.h"
#include "app/battles/prepare_battle.h"
#include "app/feature.h"
#include "app/settlement/settlement_parts.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/settings.h"
#include "app/text/number_texts.h"
#include "app/text/text_of.h"
#include "battle/loop/run_in_battle.h"
#include "battle/modes/pve_data.h"
#include "battle/modes/ready_battle.h"
#include "battle/statistics/statistics_exports.h"
#include "battle/statistics/statistics_manager.h"
#include "config/managers/levels/world_boss_config_manager.h"
#include "net/messages/account.h"
#include "net/messages/story.h"
#include "ui/main/hall_mode.h"
#include "ui/world_boss/pve_new_max_damage_ui.h"

// The boss of the day, whom nobody can beat: what counts is the damage. Its screens are in ui/world_boss.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

int32_t OwnId() {
    return Store<UserCurrentDBVO>().session_id;
}

// ---- the way in

constexpr BattleStartRow pve_starts[] = {{ask::PVE_READY_FINISH, GameMode::pve}};

void StartPve(int32_t level) {
    BattleReadyManager& ready = BattleReadyManager::Instance();
    const auto seed = static_cast<int32_t>(Server::Now() % 99'999 + 1);
    ready.SetWorldBossData(std::max(level, 1), ready.LoadBossDamage(OwnId()), seed);
    NextBattle().Ask(ask::WORLD_BOSS_START_MQ_CHECK, {}, answer::WORLD_BOSS_START_MQ_CHECK,
                     [](const S2C_WorldBossStartMqCheck& start) {
                         TakeHeroes(start);
                         StartLocalBattle(ask::PVE_START_BATTLE);
                     });
}

constexpr LobbyStart pve_lobby{
    .ask = [] { Server::Send(ask::WORLD_BOSS_START_CHALLENGE, {.actions = LobbyStart::Commands()}); },
    .answer = answer::WORLD_BOSS_START_CHALLENGE,
    .refusal = answer::WORLD_BOSS_START_CHALLENGE_ERROR,
    .battle_uid = LobbyStart::TextOf,
    .begins_at = [] { return SettingOr(static_cast<SYSTEMCONFIG_ID>(10109), LobbyStart::never); },
    .hint = "BOSS_START_HINT"};

// The boss always leaves at last.
BattleEnd BossEnd(const bool& is_won) {
    return {.exit = is_won ? ExitGameType::Win : ExitGameType::Lose};
}

// ---- the way back

auto OwnStatistics() {
    return StatisticsManager::Instance().GetPlayerStaisVO(OwnId());
}

engine::Ref<engine::Button> TellOfNewBest(const BattleEnd&) {
    const auto player = OwnStatistics();
    const auto* canvas = PveBattleSceneCanvasUI::Instance();
    BattleReadyManager& ready = BattleReadyManager::Instance();
    // A battle over midnight is the first one of the new day.
    if (!player || player->final_boss_damage <= ready.LoadBossDamage(OwnId())) return {};
    ready.SaveBossDamage(player->final_boss_damage, OwnId());
    if (!canvas) return {};
    canvas->pveNewMaxDamageUI->Open(ready.pve_current_day_max_damage);
    return canvas->pveNewMaxDamageUI->btn_close;
}

void ReportBossDamage(SettlementState& settlement) {
    const auto player = OwnStatistics();
    if (!player) return settlement.GettedResult({});
    const engine::BigInt damage = player->final_boss_damage;
    settlement.SendDamageToServer(ask::WORLD_BOSS_CHALLENGE_HOT,
                                  {.boss_id = settlement.End().level,
                                   .damage_num = damage,
                                   .hero_info = StatisticsExports::ExportPveHerosStatistics(*player),
                                   .battle_uid = BattleReadyManager::Instance().battle_uid},
                                  {answer::UPDATE_USER_DATA});  // what he has then
    BattleReadyManager::Count(BattleReadyManager::Daily::BossFights, OwnId());
    KeepBossLineUp();
    settlement.GettedResult({});  // nobody waits for that
}

std::string NameOfBoss(const BattleEnd& end) {
    const BossDetailsVo* boss = WorldBossConfigManager::Instance().GetWorldBossInfoVo(end.level);
    return TextOf(FieldOf(boss, &BossDetailsVo::boss_id));
}
constexpr SettlementRow pve_settlement{
    .shown = SettlementRow::Shown::ToWinners,
    .notice = TellOfNewBest,
    .report = ReportBossDamage,
    .level_name = NameOfBoss,
    .leave = [](SettlementState& settlement) { settlement.LeadTo("GAME_STATE_WORLD_BOSS_PREPAER"); }};

// ---- all of it

std::string BestDamageText() {
    const engine::BigInt& best = BattleReadyManager::Instance().LoadBossDamage(OwnId());
    return best > 0 ? TextOf("HALL_BOSS_BEST", {NumberTexts::GetSimpleValue(best)})
                    : TextOf("HALL_BOSS_NEW_DAY");
}
constexpr HallMode pve_card{
    .order = 50,
    .state = "GAME_STATE_WORLD_BOSS_PREPAER",
    .function = 22,
    .name = "FUNCTION_22_NAME",
    .progress = BestDamageText,
    .is_due = [] { return BattleReadyManager::Instance().LoadBossDamage(OwnId()) <= 0; },
    .landscape = "backdrop/raid",
    .figure = "enemy/colossus",
    .icon = "spiked-dragon-head",
    .color = engine::Hex(0xff4b3e)};

constexpr BattleMode pve_modes[] = {
    {.mode = GameMode::pve,
     .hear = [](GameStateRenderInstance& view) { view.HearEnd(EVENT_DEFINE::PVE_BATTLE_RESULT, BossEnd); },
     .lobby = []() -> const LobbyStart& { return pve_lobby; },
     .leave = [] { RunInBattle([] { PveGameDataInBattleManager::Instance().Gameover(false); }); },
     .card = &pve_card},
};
constexpr BattleRow pve_battles[] = {{"pve", StartPve}};
constexpr MessageHandler pve_handlers[] = {
    {answer::PVE_START_BATTLE_INFO, StartBattle<pve_starts>},
    {answer::PVE_READY_FINISH, TakePlayers<ReadyRoomBattle>},
};
constexpr StateRow pve_states[] = {SettledBy<pve_settlement>("GAME_STATE_PVE_SETTLEMENT")};

}  // namespace

namespace features {
extern const Feature pve_mode{
    .states = pve_states, .handlers = pve_handlers, .modes = pve_modes, .battles = pve_battles};
}

}  // namespace game
