#pragma once

namespace engine {
class Scene;
}

namespace game {

// All figures that have a look of their own, side by side on a meadow, as large as in a battle.
void BuildFigureParade(engine::Scene& scene);

}  // namespace game
