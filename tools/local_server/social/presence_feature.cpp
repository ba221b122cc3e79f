#include "net/messages/presence.h"
#include "net/messages/shared_records.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/social/presence.h"

// Reports of clients about battles that don't run on this server.
namespace game {

namespace {

Messages TakeOwnBattle(const Asked& asked, const C2S_BoolHolder& fights) {
    auto& fighters = asked.service.Remember<OwnBattles>().fighters;
    fights.bool_value ? void(fighters.insert(asked.player)) : void(fighters.erase(asked.player));
    return {};
}
// The battle is over. Also called at the login, as players can't return to such a battle.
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
