#pragma once

namespace engine {
class Scene;
}

namespace game {

// A list, a grid and a book of pages, each with more than there is room for.
void BuildTestLists(engine::Scene& scene);

}  // namespace game
