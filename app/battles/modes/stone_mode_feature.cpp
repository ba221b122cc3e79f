#include "app/battles/battle_handlers.h"
#include "app/battles/game_state_render_instance.h"
#include "app/battles/lobby_start.h"
#include "app/battles/prepare_battle.h"
#include "app/feature.h"
#include "app/settlement/settlement_parts.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "battle/modes/ready_battle.h"
#include "net/messages/tower.h"
#include "ui/main/hall_mode.h"

// Each hero has a stone, which it fights for.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

int32_t Hero() {
    return BattleReadyManager::Instance().stone_hero_id;
}

// ---- the way in

constexpr BattleStartRow stone_starts[] = {{ask::STONE_READY_FINISH, GameMode::stone}};

void StartStone(int32_t level) {
    const int32_t hero = Hero();
    NextBattle().Ask(ask::STONE_STORY_BATTLE_INFO, {.int_value = hero}, answer::STONE_STORY_BATTLE_INFO,
                     [level](const S2C_TowerEnterBattleNode& floor) {
                         TakeFloor(floor, level);
                         StartLocalBattle(ask::STONE_START_BATTLE);
                     });
}

constexpr LobbyStart stone_lobby{.ask =
                                     [] {
                                         Server::Send(ask::STONE_STORY_BATTLE_START,
                                                      {.hero_id = Hero(), .actions = LobbyStart::Commands()});
                                     },
                                 .answer = answer::STONE_STORY_BATTLE_START,
                                 .refusal = answer::STONE_STORY_BATTLE_START_ERROR,
                                 .battle_uid = [](const S2C_MessageVO& message) -> const std::string& {
                                     return message.GetData<S2C_TowerStartBattle>().battle_uid;
                                 },
                                 .skip =
                                     [] {
                                         Server::Send(
                                             ask::STONE_STORY_BATTLE_PASS,
                                             {.hero_id = Hero(), .battle_uid = LobbyStart::BattleId()});
                                         return true;
                                     },
                                 .skipped = answer::STONE_STORY_BATTLE_PASS};

// ---- the way back

void ReportStone(SettlementState& settlement) {
    if (settlement.End().IsWon())
        BattleReadyManager::Count(BattleReadyManager::Daily::StoneVictories,
                                  Store<UserCurrentDBVO>().session_id);
    settlement.Listen(answer::STONE_STORY_BATTLE_RESULT, [&] {
        settlement.GettedResult({});
        EVENT_DEFINE::STONE_STORY_BATTLE_RESULT.Raise();
    });
    settlement.SendDamageToServer(ask::STONE_STORY_BATTLE_RESULT,
                                  {.hero_id = Hero(), .battle_result = ResultOf(settlement.End())},
                                  {answer::STONE_STORY_BATTLE_RESULT});
}
constexpr std::string_view stone_hint = "SETTLEMENT_HINT_STONE";
constexpr SettlementRow stone_settlement{
    .shown = SettlementRow::Shown::ToWhoStayed,
    .report = ReportStone,
    .level_name = [](const BattleEnd&) { return TextOf("SETTLEMENT_STONE"); },
    .advice = Hint<stone_hint>,
    .leave =
        [](SettlementState& settlement) {
            settlement.LeadTo("GAME_STATE_STONE_PREPARE", {static_cast<int32_t>(settlement.End().exit)});
        }};

// ---- all of it

constexpr HallMode stone_card{.order = 40,
                              .state = "GAME_STATE_STONE_PREPARE",
                              .function = static_cast<int32_t>(GameMode::stone),
                              .name = "FUNCTION_100401_NAME",
                              .note = "HALL_STONE_NOTE",
                              .landscape = "backdrop/quests",
                              .figure = "hero/600500",
                              .icon = "rune-stone",
                              .color = engine::Hex(0xff57ff)};

constexpr BattleMode stone_modes[] = {
    {.mode = GameMode::stone,
     .hear =
         [](GameStateRenderInstance& view) { view.HearEnd(EVENT_DEFINE::STONE_BATTLE_RESULT, DefenceEnd); },
     .lobby = []() -> const LobbyStart& { return stone_lobby; },
     .card = &stone_card},
};
constexpr BattleRow stone_battles[] = {{"stone", StartStone}};
constexpr MessageHandler stone_handlers[] = {
    {answer::STONE_START_BATTLE, StartBattle<stone_starts>},
    {answer::STONE_READY_FINISH, TakePlayers<ReadyTowerBattle>},
};
constexpr StateRow stone_states[] = {SettledBy<stone_settlement>("GAME_STATE_STONE_SETTLEMENT")};

}  // namespace

namespace features {
extern const Feature stone_mode{
    .states = stone_states, .handlers = stone_handlers, .modes = stone_modes, .battles = stone_battles};
}

}  // namespace game
