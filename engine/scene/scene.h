#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/core/ref.h"

namespace engine {

class SceneObject;

// A set of objects that come and go together. Several can be loaded at once.
class Scene final : public Referable {
  public:
    const std::string& Name() const { return name_; }
    // The topmost objects, in the order in which they were made.
    std::span<SceneObject* const> Roots() const { return roots_; }
    SceneObject* Find(std::string_view root_name) const;

    ~Scene();

  private:
    friend class Runtime;
    friend class SceneObject;

    explicit Scene(std::string name) : name_(std::move(name)) {}

    std::string name_;
    std::vector<SceneObject*> roots_;
};

}  // namespace engine
