#include "app/feature.h"
#include "app/rooms/rooms.h"
#include "app/settlement/settlement_state.h"
#include "app/stores/server.h"
#include "net/messages/rooms.h"

namespace game {

namespace {

// Others may wait for him in their room, whose record leads back there.
void LeaveBroken(SettlementState& settlement) {
    settlement.LeadTo("GAME_STATE_MAIN");
    if (Rooms::Current()) Server::Send(C2S_MESSAGE_TYPE::OBTAIN_ROOM_INFO);
}

// A battle that could not go on, of whatever mode.
constexpr SettlementRow broken{.shown = SettlementRow::Shown::ToNobody, .leave = LeaveBroken};
constexpr StateRow states[] = {SettledBy<broken>("GAME_STATE_BATTLE_FORCE_OVER")};

}  // namespace

namespace features {
extern const Feature settlement{.states = states};
}

}  // namespace game
