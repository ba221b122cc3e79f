#include "net/messages/presence.h"
#include "net/messages/shared.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/social/presence.h"

// Who fights where the server doesn't see it.
namespace game {

namespace {

Messages TakeOwnBattle(const Asked& asked, const C2S_BoolHolder& fights) {
    auto& fighters = asked.service.Remember<OwnBattles>().fighters;
    fights.bool_value ? void(fighters.insert(asked.player)) : void(fighters.erase(asked.player));
    return {};
}
// Nobody comes back into one.
Messages EndOwnBattle(const Asked& asked) {
    asked.service.Remember<OwnBattles>().fighters.erase(asked.player);
    return {};
}

constexpr ServerAnswer presence_answers[] = {On<C2S_MESSAGE_TYPE::OWN_BATTLE, TakeOwnBattle>()};

}  // namespace

namespace server_features {
extern const ServerFeature presence{.answers = presence_answers, .after_login = EndOwnBattle};
}

}  // namespace game
