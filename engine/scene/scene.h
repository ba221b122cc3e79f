#pragma once

#include <span>
#include <string>
#include <string_view>
#include <utility>

#include "engine/core/ref.h"
#include "engine/scene/scene_object.h"

namespace engine {

class FrameLoop;

// A set of objects that come and go together. Several can be loaded at once.
class Scene final : public Referable {
  public:
    const std::string& Name() const { return name_; }
    // The topmost objects, in the order in which they were made.
    std::span<SceneObject* const> Roots() const { return roots_.All(); }
    SceneObject* Find(std::string_view root_name) const;

  private:
    friend class Component;
    friend class Runtime;
    friend class SceneObject;

    Scene(std::string name, FrameLoop& loop) : name_(std::move(name)), loop_(loop) {}

    // Shows all roots, or hides them, last first.
    void SetShown(bool shown);

    std::string name_;
    FrameLoop& loop_;
    SceneObject::Siblings roots_;
    bool shown_ = false;  // not yet while it's being built, and no more while it's being unloaded
};

}  // namespace engine
