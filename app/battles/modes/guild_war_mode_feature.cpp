#include "app/feature.h"
#include "app/settlement/settlement_state.h"
#include "app/stores/progress/battle_ready_manager.h"

// The war of guilds, of which only the way back is there: its battles are still to come.
namespace game {

namespace {

void LeaveGuildWar(SettlementState& settlement) {
    constexpr int32_t from_battle = 1;
    BattleReadyManager::Instance().room_id = -1;
    settlement.LeadTo("GAME_STATE_GUILD_WAR", {from_battle});
}
constexpr SettlementRow guild_war_settlement{.shown = SettlementRow::Shown::ToNobody, .leave = LeaveGuildWar};
constexpr StateRow guild_war_states[] = {
    SettledBy<guild_war_settlement>("GAME_STATE_GUILD_WAR_BATTLE_ARRAY_SETTLEMENT")};

}  // namespace

namespace features {
extern const Feature guild_war_mode{.states = guild_war_states};
}

}  // namespace game
