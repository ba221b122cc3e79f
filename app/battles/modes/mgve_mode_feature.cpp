#include "app/battles/battle_handlers.h"
#include "app/battles/game_state_render_instance.h"
#include "app/battles/prepare_battle.h"
#include "app/feature.h"
#include "app/settlement/settlement_parts.h"
#include "battle/modes/ready_battle.h"
#include "net/messages/battle.h"
#include "net/messages/mgve.h"
#include "ui/main/hall_mode.h"

// Many side by side.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

constexpr BattleStartRow mgve_starts[] = {
    {ask::MGVE_READY_FINISH, GameMode::mgve, BattleServer::ItsOwnAlone}};

constexpr SettlementRow mgve_settlement{
    .report = HearResult<answer::MGVE_GET_BATTLE_RESULT, &HeldRecords::getMGveBattleResult>,
    .finish = Finish<ask::MGVE_BATTLE_RESULT, ask::MGVE_QUIT_BATTLE>,
    .ask = Ask<ask::MGVE_GET_BATTLE_RESULT>,
    .practice = &practice,
    .level_name = NameOfLevel,
    .open_result = OpenResult<S2C_MGVEBattleResult, &SettlementUI::OpenMGveResult>,
    .advice = Hint<together_hint>,
    .leave = [](SettlementState& settlement) {
        settlement.BackToRoom(answer::MGVE_ROOM_INFO, "GAME_STATE_MGVE_PREPAER");
    }};

constexpr HallMode mgve_card{.order = 75,
                             .state = "GAME_STATE_MGVE_CREATROOM",
                             .battle = "mgve_room",
                             .answer = answer::MGVE_CREATE_ROOM_FINISH,
                             .function = static_cast<int32_t>(GameMode::mgve),
                             .name = "HALL_MGVE",
                             .note = "HALL_MGVE_NOTE",
                             .landscape = "backdrop/team",
                             .figure = "hero/600700",
                             .icon = "rally-the-troops",
                             .color = engine::Hex(0x4fbf7a),
                             .kind = HallMode::Kind::Together};

constexpr BattleMode mgve_modes[] = {
    {.mode = GameMode::mgve,
     .hear =
         [](GameStateRenderInstance& view) {
             view.HearEnd(EVENT_DEFINE::GVE_BATTLE_RESULT, RoomEnd<GVE_BATTLE_RESULTVO>);
         },
     .card = &mgve_card},
};
constexpr BattleRow mgve_battles[] = {
    {"mgve", StartTraining<GameMode::mgve, 1, ask::TRAIN_READY_FINISH>},
    {"mgve_room",
     StartInRoom<1, ask::MGVE_CREATE_ROOM, answer::MGVE_CREATE_ROOM_FINISH, ask::MGVE_START_BATTLE>},
};
constexpr MessageHandler mgve_handlers[] = {
    {answer::MGVE_START_BATTLE_INFO, StartBattle<mgve_starts>},
    {answer::MGVE_READY_FINISH, TakePlayers<ReadyRoomBattle>},
};
constexpr StateRow mgve_states[] = {SettledBy<mgve_settlement>("GAME_STATE_MGVE_SETTLEMENT")};

}  // namespace

namespace features {
extern const Feature mgve_mode{
    .states = mgve_states, .handlers = mgve_handlers, .modes = mgve_modes, .battles = mgve_battles};
}

}  // namespace game
