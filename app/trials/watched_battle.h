#pragma once

#include <string_view>

namespace engine {
class Scene;
}

namespace game {

// A recorded battle, fought in front of you without server, hall or screens. The name of the scene says
// which: "battle/tower_busy", or "battle/tower_busy@1800" from frame 1800 on.
void BuildWatchedBattle(engine::Scene& scene);
// What lies behind a screen of a battle that is looked at alone: the recorded battle of this name, held where
// it ends, or in another frame: "raid_4_1_won@1200". It goes on as soon as the player gives a command. False
// when there is none.
bool HoldBattle(std::string_view name);

}  // namespace game
