#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/assets/placeholder.h"
#include "engine/render/world/material.h"
#include "engine/render/world/mesh.h"

namespace engine {

class SceneObject;

// Fills templates for things of the world that have no art. Owns what their copies are drawn with.
class PlaceholderModels {
  public:
    // A small figure in its own colour below its icon, with an AnimationController that knows every state.
    void BuildFigure(SceneObject& root, const std::string& address, Caption caption);
    // A short burst.
    void BuildEffect(SceneObject& root, const std::string& address);

  private:
    std::map<std::string, std::unique_ptr<Mesh>> figures_;  // by colour
    Material material_;
};

}  // namespace engine
