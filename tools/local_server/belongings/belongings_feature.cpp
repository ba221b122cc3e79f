#include "tools/local_server/energy/energy.h"
#include "tools/local_server/recharge/orders.h"
#include "tools/local_server/server_feature.h"
#include "tools/local_server/social/social.h"
#include "tools/local_server/story/story.h"

namespace game {

namespace {

Messages TellAll(const Asked& asked) {
    const Player self = asked.Self();
    const NewPlayer& start = asked.players.Start();
    return {
        Say(S2C_MESSAGE_TYPE::PACKAGE_BASE_SYNC, self.items),
        Say(S2C_MESSAGE_TYPE::PACKAGE_GVE_HERO_SYNC, self.heroes),
        Say(S2C_MESSAGE_TYPE::PACKAGE_GVE_PET_SYNC, self.pets),
        // Everybody has the same of these.
        Say(S2C_MESSAGE_TYPE::PACKAGE_GVE_EQUIP_SYNC, start.Of(S2C_MESSAGE_TYPE::PACKAGE_GVE_EQUIP_SYNC)),
        Say(S2C_MESSAGE_TYPE::FORMATION_PACKAGE_SYNC, start.Of(S2C_MESSAGE_TYPE::FORMATION_PACKAGE_SYNC))};
}

// A connection that was cut may have lost an answer that gave something.
Messages TellAgain(const Asked& asked) {
    Messages messages = TellAll(asked);
    messages.push_back(Say(S2C_MESSAGE_TYPE::UPDATE_USER_DATA, asked.Self().character));
    // It may also have broken between a payment and its goods.
    for (const Messages& more :
         {TellEnergy(asked), TellStory(asked), AskForFriendship(asked), DeliverPaid(asked)})
        messages.insert(messages.end(), more.begin(), more.end());
    return messages;
}

constexpr ServerAnswer answers[] = {On<C2S_MESSAGE_TYPE::LOAD_CACHE_MESSAGES, TellAgain>()};

}  // namespace

namespace server_features {
extern const ServerFeature belongings{.answers = answers, .after_login = TellAll};
}

}  // namespace game
