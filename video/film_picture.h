#pragma once

#include "engine/ui/graphic.h"

namespace game {

// Shows the texture of a film, or nothing.
class FilmPicture final : public engine::Graphic {
  public:
    enum class Style {
        Portrait,   // whole, on the lower edge of its place
        Landscape,  // all over its place, which may cut it off
    };
    explicit FilmPicture(Style style = Style::Portrait);

    void SetTexture(const engine::Ref<engine::Texture>& texture);
    void SetTint(const engine::Color& tint);

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    Style style_;
    engine::Ref<engine::Texture> texture_;
    engine::Color tint_;
};

}  // namespace game
