#include <optional>
#include <utility>

#include "app/feature.h"
#include "app/game.h"
#include "app/states/state_events.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "net/messages/presence.h"
#include "net/messages/shared_records.h"

// The lobby hears whether the player fights on his own machine, so that others learn why he doesn't come. Of
// battles on a server it knows by itself.
namespace game {

namespace {

struct OwnBattle {
    std::optional<bool> is_told;  // none before the first one
};

void TellOfOwnBattle() {
    Server::Send(C2S_MESSAGE_TYPE::OWN_BATTLE, {.bool_value = *Store<OwnBattle>().is_told});
}
void WatchOwnBattle() {
    const Game* game = Game::Instance();
    const bool fights = game && game->IsInOwnBattle();
    std::optional<bool>& is_told = Store<OwnBattle>().is_told;
    if (fights == is_told.value_or(false)) return;
    is_told = fights;
    TellOfOwnBattle();
}
// The word may have been lost with the connection.
void TellOfOwnBattleAgain() {
    if (Store<OwnBattle>().is_told) TellOfOwnBattle();
}

constexpr StoreRow own_battle_stores[] = {StoreOf<OwnBattle>()};
constexpr void (*own_battle_steps[])() = {WatchOwnBattle};
constexpr EventRow own_battle_events[] = {When<EVENT_DEFINE::RECONNECT_SUCCESS, TellOfOwnBattleAgain>()};

}  // namespace

namespace features {
extern const Feature own_battle{
    .stores = own_battle_stores, .events = own_battle_events, .steps = own_battle_steps};
}

}  // namespace game
