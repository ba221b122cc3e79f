#include "app/feature.h"
#include "app/settlement/raid_finale.h"
#include "app/settlement/settlement_parts.h"
#include "battle/loop/battle_user_db_manager.h"
#include "ui/battle/raid/raid_battle_canvas.h"

// Raids, of which only the way back is there: their battles are still to come.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// One room of a raid, whose others may still fight: the way on is where all of them meet.
void Leave(SettlementState& settlement) {
    BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    battle.is_other_room_lose = false;
    battle.room_index = battle.phase = battle.lobby_room_id = -1;
    battle.raid_all_players.Clear();
    settlement.LeadTo("GAME_STATE_RAID");
}
constexpr SettlementRow settlement{
    .finale = PlayRaidFinale,
    .report = HearResult<answer::RAID_BATTLE_REPORT, &HeldRecords::getRaidBattleResult>,
    .finish = Finish<ask::RAID_BATTLE_END, ask::RAID_BATTLE_END>,
    .ask = Ask<ask::RAID_BATTLE_REPORT>,
    .level_name = NameOfLevel,
    .open_result = [](SettlementUI& screen,
                      const SettlementState& settlement) { screen.OpenRaidResult(settlement.End().IsWon()); },
    .leave = Leave};

constexpr CanvasRow canvases[] = {SceneCanvas<RaidBattleSceneCanvasUI>("battle", 1)};
constexpr StateRow states[] = {SettledBy<settlement>("GAME_STATE_RAID_SETTLEMENT")};

}  // namespace

namespace features {
extern const Feature raid_mode{.canvases = canvases, .states = states};
}

}  // namespace game
