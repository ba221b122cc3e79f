#pragma once

#include <memory>

#include "engine/core/ref.h"
#include "engine/render/world/draw_queue.h"
#include "engine/scene/component.h"

namespace engine {

// Shows a mesh where its object is, as long as that is visible.
class MeshRenderer : public Component {
  public:
    explicit MeshRenderer(const Ref<Mesh>& mesh = {}, const Ref<Material>& material = {})
        : mesh_(mesh), shared_material_(material) {}
    // A copy has the same look, and from then on one of its own.
    MeshRenderer(const MeshRenderer& other);

    // From the first call on this has a copy of the shared one for itself.
    Material& OwnMaterial();

    void OnShow() override;
    void OnHide() override;

    // All that are visible.
    static void DrawAll(DrawQueue& queue);

  private:
    Ref<Mesh> mesh_;
    Ref<Material> shared_material_;
    std::unique_ptr<Material> own_material_;
};

}  // namespace engine
