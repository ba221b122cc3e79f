#pragma once

#include <cstdint>

#include "base/event.h"
#include "engine/core/ref.h"
#include "engine/scene/scene_object.h"

namespace game::EVENT_DEFINE {

EVENT(ILLUSTRATED_FLY, engine::Ref<engine::SceneObject>,
      int32_t)  // a card that is entered, null when it can't be seen; its entry
EVENT(ILLUSTRATED_FLYALL, engine::Ref<engine::SceneObject>,
      int32_t)                                   // each card that is entered with all others
EVENT(ILLUSTRATED_ALLGET, int32_t)               // everything of this page: 0 heroes, 1 accessories
EVENT(ILLUSTRATED_EXP_UPDATE, int32_t, int32_t)  // all experience, and how many rewards were taken
EVENT(ILLUSTRATED_REWARD_VALUE, int32_t)         // all experience
EVENT(ILLUSTRATED_REWARD_INFO, int32_t)          // a reward that the player wants to look at
EVENT(ILLUSTRATED_PETORNAMENT_INFO, int32_t)     // an accessory, the same

}  // namespace game::EVENT_DEFINE
