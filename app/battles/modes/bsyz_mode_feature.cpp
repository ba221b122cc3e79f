#include "app/battles/battle_handlers.h"
#include "app/battles/game_state_render_instance.h"
#include "app/battles/prepare_battle.h"
#include "app/feature.h"
#include "app/rooms/rooms.h"
#include "app/settlement/settlement_parts.h"
#include "battle/loop/battle_events.h"
#include "battle/modes/ready_battle.h"
#include "net/messages/win_or_die.h"
#include "ui/main/hall_mode.h"

// A siege: one only has to hold out. With it what lets players try it.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

constexpr BattleStartRow trainings[] = {
    {ask::BSYZ_READY_FINISH, GameMode::bsyz_train, BattleServer::Here, DEFINE::TRAIN_ROOM_ID}};
constexpr BattleStartRow bsyz_starts[] = {
    {ask::WIN_OR_DIE_READY_FINISH_DATA, GameMode::bsyz, BattleServer::ItsOwn}};

// A room is for one siege.
void LeaveSiege(SettlementState& settlement) {
    Rooms::Forget();
    settlement.LeadTo("GAME_STATE_MAIN");
}

constexpr SettlementRow bsyz_settlement{
    .ranks_final_damage = true,
    .report = HearResult<answer::WIN_OR_DIE_BATTLE_REPORT, &HeldRecords::getBSYZBattleResult>,
    .finish = Finish<ask::WIN_OR_DIE_BATTLE_RESULT, ask::WIN_OR_DIE_BATTLE_RESULT>,
    .ask = Ask<ask::WIN_OR_DIE_BATTLE_REPORT>,
    .practice = &practice,
    .level_name = NameOfLevel,
    .open_result = OpenResult<S2C_WinOrDieBattleResult, &SettlementUI::OpenBSYZResult>,
    .advice = Hint<together_hint>,
    .leave = LeaveSiege};

void HearSiege(GameStateRenderInstance& view) {
    view.HearEnd(EVENT_DEFINE::BSYZ_BATTLE_RESULT, ResultEnd<C2S_WinOrDieBattleResult>);
}
constexpr HallMode bsyz_card{.order = 85,
                             .state = "GAME_STATE_BSYZ_CREATEROOM",
                             .battle = "bsyz_room",
                             .answer = answer::BSYZ_CREATE_ROOM,
                             .function = static_cast<int32_t>(GameMode::bsyz),
                             .name = "HALL_BSYZ",
                             .note = "HALL_BSYZ_NOTE",
                             .landscape = "backdrop/victory",
                             .figure = "enemy/orc",
                             .icon = "barricade",
                             .color = engine::Hex(0xff4b3e),
                             .kind = HallMode::Kind::Together};
constexpr BattleMode bsyz_modes[] = {
    {.mode = GameMode::bsyz, .hear = HearSiege, .card = &bsyz_card},
    {.mode = GameMode::bsyz_train, .hear = HearSiege},
};
constexpr BattleRow bsyz_battles[] = {
    {"bsyz", StartTraining<GameMode::bsyz, 1, ask::BSYZ_READY_FINISH>},
    {"bsyz_room",
     StartInRoom<1, ask::BSYZ_CREATE_ROOM, answer::BSYZ_CREATE_ROOM, ask::WIN_OR_DIE_START_BATTLE>},
};
constexpr EventRow bsyz_events[] = {
    When<EVENT_DEFINE::FORCE_BATTLE_RESULT,
         FinishForced<GameMode::bsyz, ask::WIN_OR_DIE_BATTLE_RESULT, C2S_WinOrDieBattleResult>>()};
constexpr MessageHandler bsyz_handlers[] = {
    {answer::BSYZ_START_BATTLE_INFO, StartBattle<trainings>},
    {answer::WIN_OR_DIE_START_BATTLE, StartBattle<bsyz_starts>},
    {answer::BSYZ_READY_FINISH, TakePlayers<ReadyBsyzBattle>},
    {answer::WIN_OR_DIE_READY_FINISH_DATA, TakePlayers<ReadyBsyzBattle>},
};
constexpr StateRow bsyz_states[] = {SettledBy<bsyz_settlement>("GAME_STATE_BSYZ_SETTLEMENT")};

}  // namespace

namespace features {
extern const Feature bsyz_mode{.states = bsyz_states,
                               .handlers = bsyz_handlers,
                               .modes = bsyz_modes,
                               .battles = bsyz_battles,
                               .events = bsyz_events};
}

}  // namespace game
