#include "engine/assets/placeholder_models.h"

#include "engine/animation/animation_controller.h"
#include "engine/animation/particle_effect.h"
#include "engine/core/text.h"
#include "engine/render/display.h"
#include "engine/render/icons.h"
#include "engine/render/world/mesh_renderer.h"
#include "engine/scene/scene_object.h"

namespace engine {

namespace {

constexpr float height = 1.6f;

// The icon of a figure, or its address, above its head.
class PlaceholderSign : public Component {
  public:
    PlaceholderSign(std::string address, std::string icon, Caption caption)
        : address_(std::move(address)), icon_(std::move(icon)), caption_(caption) {}

    void OnLateStep() override {
        if (!Display::Exists()) return;
        DrawQueue& world = Display::Current().World();
        const Vec3 place = Object().ToWorld({0, height + 0.35f, 0});
        if (caption_ == Caption::Address) {
            world.DrawText(TextBlock(address_, {.size = 24, .outline = 1, .markup = Markup::None}),
                           Matrix::Placement(place, {}, {1, 1, 1}), 0.01f);
        } else {
            world.DrawSprite(place, {0.5f, 0.5f}, {}, Icons::Shared().Find(icon_, 64));
        }
    }

  private:
    std::string address_;
    std::string icon_;
    Caption caption_;
};

std::unique_ptr<Mesh> MakeFigure(const Color& color) {
    MeshBuilder figure;
    figure.Paint(color).Cylinder({0, 0, 0}, height * 0.65f, 0.34f, 0.2f);
    figure.Paint(Hex(0xf2d7b8)).Ball({0, height * 0.8f, 0}, 0.26f);
    return figure.Build();
}

}  // namespace

void PlaceholderModels::BuildFigure(SceneObject& root, const std::string& address, Caption caption) {
    const PlaceholderLook look = PlaceholderFor(address);
    std::unique_ptr<Mesh>& mesh = figures_[Concat(look.color.r, " ", look.color.g, " ", look.color.b)];
    if (!mesh) mesh = MakeFigure(look.color);
    SceneObject& body = SceneObject::Make("body", root);
    body.Add<MeshRenderer>(mesh.get(), &material_);
    root.Add<AnimationController>().motion.SetBody(body, height);
    body.Add<PlaceholderSign>(address, look.icon, caption);
}

void PlaceholderModels::BuildEffect(SceneObject& root, const std::string& address) {
    root.Add<ParticleEffect>().color = PlaceholderFor(address).color;
}

}  // namespace engine
