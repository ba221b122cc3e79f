#include <utility>

#include "net/messages/endless.h"
#include "net/messages/gve.h"
#include "net/messages/mgve.h"
#include "net/messages/pvp.h"
#include "net/messages/raid_alone.h"
#include "net/messages/recharge.h"
#include "net/messages/story.h"
#include "net/messages/tower.h"
#include "tools/local_server/battles/fought_battles.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/guilds/guilds.h"
#include "tools/local_server/gve/level_records.h"
#include "tools/local_server/mgve/mgve_ranks.h"
#include "tools/local_server/new_day.h"
#include "tools/local_server/recharge/orders.h"
#include "tools/local_server/server_feature.h"

namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;

// Pages ask for these as they open, and show what is counted by the day or the week.
constexpr int32_t counted_anew[] = {
    ask::BATTLEPASS_INFO.id, ask::GET_ALCHEMY_INFO.id, ask::GVE_INFO.id,   ask::MGVE_INFO.id,
    ask::PVP_2V2_INFO.id,    ask::RAID_PROGRESS.id,    ask::STORY_INFO.id, ask::TOWER_CHALLENGE_INFO.id};

// Answers them without being asked, as pages that are open at midnight ask for nothing.
void TellNewDay(const Asked& asked) {
    GameService& service = asked.service;
    const int32_t player = asked.player;
    if (!service.Remember<KnownDay>().IsNewFor(player)) return;
    for (const int32_t request : counted_anew)
        service.DoSoon([&service, player, request] { service.AnswerUnasked(player, request); });
    for (const auto begin :
         {BeginDayOfHelp, TellOfNewWeek, GiveWelfare, TellSeasonOfGuilds, TellWonOrnaments}) {
        service.DoSoon([&service, player, begin] {
            for (const Said& message : begin(service.For(player))) service.Tell(player, message);
        });
    }
    service.DoSoon([&service, player] {
        if (service.For(player).players.See(guilds)->Of(player)) TellMember(service, player);
    });
}

}  // namespace

namespace server_features {
extern const ServerFeature new_day{.look_after = TellNewDay};
}

}  // namespace game
