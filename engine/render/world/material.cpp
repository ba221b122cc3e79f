#include "engine/render/world/material.h"

#include "engine/core/log.h"

namespace engine {

bool Material::HasShader(std::string_view name) {
    return FindShader(name) != nullptr;
}

void Material::SetShader(std::string_view name) {
    shader_ = FindShader(name);
    if (!shader_) {
        LogError("There is no shader ", name);
        shader_ = FindShader("Mesh");
    }
    for (size_t i = 0; i < most_draw_properties; ++i) {
        draw_property_ids_[i] = PropertyIdOf(shader_->draw_properties[i].name);
    }
}

}  // namespace engine
