#pragma once

#include <string>
#include <string_view>

#include "engine/animation/figure.h"
#include "engine/templates/painting.h"
#include "engine/ui/graphic.h"

namespace engine {

// A figure on a canvas, of which there is only a picture: the painting "hero/600100/portrait" for all names
// in "hero/600100/". Without art it's an icon, small ones in a ring of their quality's colour. It's the body
// that the figure moves.
class FlatFigure final : public Graphic {
  public:
    // Puts a Figure on the object, if there is none, and this below it.
    static Figure& Build(SceneObject& object, const std::string& name);
    // Templates for all addresses below this one, such as "spine_heros/".
    static void DefineBelow(const std::string& address);

    // Of a figure with this name.
    static std::string PortraitOf(std::string_view name);

    // By the name of an icon, or of anything else, which always has the same one.
    explicit FlatFigure(const std::string& name);

    // Until then it has a quality by its name.
    void SetQuality(int quality);

    void OnShow() override;
    void OnStep() override;

  protected:
    void Paint(const Sheet& sheet) override;

  private:
    void PaintRing(const Sheet& sheet, const Rect& ring) const;
    void PaintStanding(const Sheet& sheet, const Rect& place) const;

    Painting portrait_;
    std::string icon_;
    float empty_below_;
    Color color_;
    Color tint_;  // of the figure
};

}  // namespace engine
