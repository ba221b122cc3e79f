#pragma once

namespace engine {
class Scene;
}

namespace game {

// A road with figures that walk along it: shows how the engine draws a battle.
void BuildTestWorld(engine::Scene& scene);

}  // namespace game
