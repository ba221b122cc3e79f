#pragma once

#include <functional>
#include <string_view>

#include "app/platform/sdk_manager.h"

namespace game {

// Goes on when the player allows it. He is told why he is asked, by a key, and what follows when he refuses.
void IfPermitted(std::string_view permission, std::string_view reason, const std::function<void()>& then);

}  // namespace game
