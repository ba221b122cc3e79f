#pragma once

#include <optional>
#include <string>

#include "engine/render/paint_list.h"
#include "engine/ui/area.h"
#include "engine/ui/graphic.h"

namespace engine {

// A picture by name: a part of a texture, or the icon of that name where there is no texture.
struct Sprite {
    std::string name = {};
    Ref<Texture> texture = {};
    Rect part = {0, 0, 1, 1};

    bool operator==(const Sprite&) const = default;
};

// Shows a sprite or a whole texture. Without either, or once the texture is destroyed, it shows nothing.
class Picture final : public Graphic, public Measured {
  public:
    Picture() = default;
    explicit Picture(Sprite sprite) : sprite_(std::move(sprite)) {}

    const Sprite& CurrentSprite() const { return sprite_; }
    void SetSprite(Sprite sprite);
    void SetTexture(const Ref<Texture>& texture) { SetSprite({.texture = texture}); }

    const Color& Tint() const { return tint_; }
    void SetTint(const Color& tint);
    // Of its upper edge: from there it fades into the other.
    void SetUpperTint(const std::optional<Color>& tint);
    void SetMirrored(bool mirrored);
    // Smaller in a place of another shape, and on its lower edge: otherwise some of it would be cut off.
    void SetWhole(bool whole);
    // Answers what was set; what is seen stays between 0 and 1.
    float Amount() const { return amount_; }
    void SetAmount(float amount);
    void SetFill(Fill fill);
    void SetRadius(float radius);  // of its corners, in points
    // One point for each pixel of the picture.
    void UseNativeSize();

    Vec2 NaturalSize(float width) override;

  protected:
    void Paint(const Sheet& sheet) override;

  private:
    Sprite sprite_;
    Color tint_;
    std::optional<Color> upper_tint_;
    bool mirrored_ = false;
    bool whole_ = false;
    float amount_ = 1;
    Fill fill_ = Fill::LeftToRight;
    float radius_ = 0;
};
extern template const ComponentType& ComponentType::Of<Picture>();

}  // namespace engine
