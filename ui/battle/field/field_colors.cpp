#include "ui/battle/field/field_colors.h"

#include <algorithm>
#include <iterator>

#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"

namespace game {

using engine::Color;
using engine::Hex;

namespace {

constexpr FieldColors all_colors[] = {
    {"meadow", Hex(0x2f6b45), Hex(0x5c9a4c), Hex(0x9cc25c), Hex(0xe2c081), Hex(0xa8804a)},
    {"dusk", Hex(0x1c3a44), Hex(0x3a6064), Hex(0x6f9490), Hex(0xa39c8c), Hex(0x5c6268)},
    {"snow", Hex(0x3f677c), Hex(0x86abbd), Hex(0xc3d8e4), Hex(0xb5a898), Hex(0x7d8c9c)},
    {"autumn", Hex(0x9c3f1e), Hex(0xc8762c), Hex(0xd8b45c), Hex(0xe8d2a0), Hex(0x9a6a3c)},
    {"steppe", Hex(0x6a7038), Hex(0xb0a04c), Hex(0xdcc878), Hex(0xe8d2a0), Hex(0x9a7a48)},
    {"ember", Hex(0x2c1020), Hex(0x59202c), Hex(0x8a3a34), Hex(0xd6a07c), Hex(0x6a2c2a)},
    {"abyss", Hex(0x171c42), Hex(0x2b3468), Hex(0x3f5688), Hex(0x9890b8), Hex(0x4c4578)},
};

float LightOf(const Color& color) {
    return 0.3f * color.r + 0.59f * color.g + 0.11f * color.b;
}

Color Between(const Color& a, const Color& b, float part) {
    return {engine::Lerp(a.r, b.r, part), engine::Lerp(a.g, b.g, part), engine::Lerp(a.b, b.b, part)};
}

const FieldColors* current = &all_colors[0];

class FieldSeason final : public engine::Component {
  public:
    explicit FieldSeason(const FieldColors& colors) : colors_(colors) {}

    void OnShow() override { current = &colors_; }
    void OnHide() override {
        if (current == &colors_) current = &all_colors[0];
    }

  private:
    const FieldColors& colors_;
};

}  // namespace

const FieldColors& FieldColors::Meadow() {
    return all_colors[0];
}

const FieldColors& FieldColors::Of(std::string_view name) {
    const auto found =
        std::ranges::find_if(all_colors, [&](const FieldColors& one) { return one.name == name; });
    return found == std::end(all_colors) ? Meadow() : *found;
}

const FieldColors& FieldColors::Current() {
    return *current;
}

void MakeSeason(const FieldColors& colors) {
    engine::SceneObject::Make("season").Add<FieldSeason>(colors);
}

void BuildFieldColors(engine::Scene& scene) {
    const std::string_view name = scene.Name();
    MakeSeason(FieldColors::Of(name.substr(name.find('/') + 1)));
}

Color FieldColors::Mixed(const Color& green) const {
    if (this == &Meadow()) return green;
    const auto part = [&](const Color& from, const Color& to) {
        return (LightOf(green) - LightOf(from)) / (LightOf(to) - LightOf(from));
    };
    const float upper = part(Meadow().middle, Meadow().light);
    if (upper > 0) return Between(middle, light, std::min(upper, 1.2f));
    return Between(dark, middle, std::max(part(Meadow().dark, Meadow().middle), 0.0f));
}

}  // namespace game
