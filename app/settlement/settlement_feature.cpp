#include "app/feature.h"
#include "app/settlement/settlement_state.h"

namespace game {

namespace {

// A battle that could not go on, of whatever mode.
constexpr SettlementRow broken{.shown = SettlementRow::Shown::ToNobody};
constexpr StateRow states[] = {SettledBy<broken>("GAME_STATE_BATTLE_FORCE_OVER")};

}  // namespace

namespace features {
extern const Feature settlement{.states = states};
}

}  // namespace game
