#include "tools/local_server/red_dots.h"

#include "net/messages/account.h"

namespace game {

Said TellRedDots(std::initializer_list<std::pair<RedDotType, bool>> dots) {
    S2C_GetRedDotInfo told;
    for (const auto& [type, is_red] : dots)
        told.operate_reddot_map[static_cast<int32_t>(type)].has_red = is_red ? 1 : 0;
    return Say(S2C_MESSAGE_TYPE::RED_DOT_PUSH, told);
}

}  // namespace game
