#include "engine/render/world/mesh_renderer.h"

#include "engine/scene/scene_object.h"

namespace engine {

namespace {

std::vector<MeshRenderer*> visible_renderers;

}  // namespace

MeshRenderer::MeshRenderer(const MeshRenderer& other)
    : Component(other),
      mesh_(other.mesh_),
      shared_material_(other.shared_material_),
      own_material_(other.own_material_ ? std::make_unique<Material>(*other.own_material_) : nullptr) {}

Material& MeshRenderer::OwnMaterial() {
    if (!own_material_) {
        own_material_ =
            shared_material_ ? std::make_unique<Material>(*shared_material_) : std::make_unique<Material>();
    }
    return *own_material_;
}

void MeshRenderer::OnShow() {
    Component::OnShow();
    visible_renderers.push_back(this);
}

void MeshRenderer::OnHide() {
    std::erase(visible_renderers, this);
    Component::OnHide();
}

void MeshRenderer::DrawAll(DrawQueue& queue) {
    for (MeshRenderer* renderer : visible_renderers) {
        const Ref<Material> material =
            renderer->own_material_ ? renderer->own_material_.get() : renderer->shared_material_;
        queue.Draw(renderer->mesh_, material, renderer->Object().LocalToWorld());
    }
}

}  // namespace engine
