#pragma once

#include <string>
#include <string_view>

#include "engine/core/ref.h"
#include "engine/render/world/property_set.h"
#include "engine/render/world/shaders.h"

namespace engine {

// How a surface looks: a shader and values for its properties. A copy is a material of its own. Whoever made
// it owns it; what is drawn with it holds a Ref, and disappears with it. Main thread only.
class Material : public Referable, public PropertySet {
  public:
    // The shaders are rows in shaders.cpp. An unknown one is an error in the log, and draws like "Mesh".
    explicit Material(std::string_view shader = "Mesh") { SetShader(shader); }

    const std::string& Name() const { return name_; }
    void SetName(std::string name) { name_ = std::move(name); }

    static bool HasShader(std::string_view name);
    const Shader& GetShader() const { return *shader_; }
    void SetShader(std::string_view name);
    const std::array<PropertyId, most_draw_properties>& DrawPropertyIds() const { return draw_property_ids_; }

  private:
    std::string name_;
    const Shader* shader_ = nullptr;
    std::array<PropertyId, most_draw_properties> draw_property_ids_;
};

}  // namespace engine
