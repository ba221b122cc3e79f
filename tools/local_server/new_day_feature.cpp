#include <utility>

#include "net/messages/endless.h"
#include "tools/local_server/battle_pass/battle_pass.h"
#include "tools/local_server/endless/abyss.h"
#include "tools/local_server/energy/energy.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/guilds/guilds.h"
#include "tools/local_server/gve/level_records.h"
#include "tools/local_server/new_day.h"
#include "tools/local_server/server_feature.h"
#include "tools/local_server/story/story.h"

namespace game {

namespace {

// Tells what begins anew at midnight, as pages that are open then ask for nothing.
void TellNewDay(GameService& service) {
    const int64_t today = Calendar::Today();
    if (std::exchange(service.Remember<KnownDay>().day, today) == today) return;
    for (const int32_t player : service.Online()) {
        const Asked asked = service.For(player);
        const Messages abyss = {Say(S2C_MESSAGE_TYPE::GET_ALCHEMY_INFO, AbyssOf(asked))};
        for (const Messages& news :
             {TellPass(asked), TellEnergy(asked), TellStory(asked), BeginDayOfHelp(asked), abyss}) {
            for (const Said& message : news) service.Tell(player, message);
        }
        if (asked.players.Find(guilds).Of(player)) TellMember(service, player);
    }
}

}  // namespace

namespace server_features {
extern const ServerFeature new_day{.tick = TellNewDay};
}

}  // namespace game
