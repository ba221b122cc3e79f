#include "net/messages/battle.h"
#include "net/messages/endless.h"
#include "net/messages/friends.h"
#include "net/messages/guild.h"
#include "net/messages/gve.h"
#include "net/messages/heroes.h"
#include "net/messages/honours.h"
#include "net/messages/pvp.h"
#include "net/messages/recharge.h"
#include "net/messages/story.h"
#include "tools/local_server/server_feature.h"

namespace game {

namespace {

Messages TellEnergy(const Asked&) {
    constexpr int32_t full_energy = 180;
    return {Say(S2C_MESSAGE_TYPE::GVE_INFO, {.energy = full_energy})};
}

Messages HasNoBattle(const Asked&) {
    return {Say(S2C_MESSAGE_TYPE::DO_NOT_NEED_RECONNCET_BATTLE)};
}

using namespace C2S_MESSAGE_TYPE;
constexpr ServerAnswer answers[] = {
    On<GVE_INFO, TellEnergy>(),
    On<IS_NEED_RECONNECT_BATTLE, HasNoBattle>(),
};

// What the way in and the hall ask of families that aren't there yet.
constexpr int32_t defaults[] = {
    BATTLEPASS_INFO,       BATTLE_SKILL_ALL_MAP,        GET_ALCHEMY_INFO,       GET_BAN_LIST_FRIEND,
    GET_FRIEND_LIST,       GUILD_GET_GUILD_INFORMATION, HISTORY_SEASON_INFOS,   NEW_HERO_STATE,
    PVP_GET_LEVEL_REWARDS, PVP_GET_SEASON_HEROES,       STAR_MAP_ACTIVATE_LIST,
};

}  // namespace

namespace server_features {
extern const ServerFeature hall{.answers = answers, .defaults = defaults};
}

}  // namespace game
