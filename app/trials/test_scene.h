#pragma once

namespace engine {
class Scene;
}

namespace game {

// Shows what the engine can draw, until there is a client.
void BuildTestScene(engine::Scene& scene);

}  // namespace game
