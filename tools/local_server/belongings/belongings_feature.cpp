#include "tools/local_server/server_feature.h"

namespace game {

namespace {

Messages TellAll(const Asked& asked) {
    const Player self = asked.Self();
    return {Say(S2C_MESSAGE_TYPE::PACKAGE_BASE_SYNC, self.items),
            Say(S2C_MESSAGE_TYPE::PACKAGE_GVE_HERO_SYNC, self.heroes),
            Say(S2C_MESSAGE_TYPE::PACKAGE_GVE_PET_SYNC, self.pets)};
}

}  // namespace

namespace server_features {
extern const ServerFeature belongings{.after_login = TellAll};
}

}  // namespace game
