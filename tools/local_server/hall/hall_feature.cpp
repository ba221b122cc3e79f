#include "net/messages/account.h"
#include "net/messages/battle_records.h"
#include "net/messages/endless_records.h"
#include "net/messages/friends_records.h"
#include "net/messages/guild_records.h"
#include "net/messages/gve_records.h"
#include "net/messages/heroes_records.h"
#include "net/messages/honours_records.h"
#include "net/messages/pvp.h"
#include "net/messages/recharge_records.h"
#include "net/messages/story_records.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/server_feature.h"

namespace game {

namespace {

// Greets the player in the line along the top of the hall.
Messages Greet(const Asked& asked) {
    constexpr int32_t scrolls = 2;
    // New players have no name yet.
    const std::string name = asked.Self().character.name;
    const std::string greeting = name.empty() ? "欢迎来到雾岭" : "欢迎回到雾岭，" + name;
    return {Say(S2C_MESSAGE_TYPE::SYSTEM_NOTE,
                {.notes = {{.type = scrolls, .content = greeting + "。石环还亮着，敌人已在路上。"}}})};
}

namespace ask = C2S_MESSAGE_TYPE;

// Requests that no family answers yet.
constexpr int32_t defaults[] = {
    ask::PVP_GET_LEVEL_REWARDS,
};

}  // namespace

namespace server_features {
extern const ServerFeature hall{.after_login = Greet, .defaults = defaults};
}

}  // namespace game
