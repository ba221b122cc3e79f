#pragma once

namespace engine {
class Scene;
}

namespace game {

// A recorded battle, fought in front of you without server, hall or screens. The name of the scene says
// which: "battle/tower_busy", or "battle/tower_busy@1800" from frame 1800 on.
void BuildWatchedBattle(engine::Scene& scene);

}  // namespace game
