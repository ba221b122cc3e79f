#include "app/platform/permitted.h"

#include "app/text/game_utils.h"
#include "app/text/text_of.h"

namespace game {

void IfPermitted(std::string_view permission, std::string_view reason, const std::function<void()>& then) {
    const auto answer = [then](int32_t given) {
        constexpr int32_t granted = 0, refused = -1;
        if (given == granted) return then();
        GameUtils::RequestPermissionsTips(given == refused ? "SYSTEM_TIPS_194" : "SYSTEM_TIPS_653");
    };
    SDKManager::CheckAndRequestPermissions(answer, permission, TextOf(reason));
}

}  // namespace game
