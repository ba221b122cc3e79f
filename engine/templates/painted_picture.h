#pragma once

#include <string>
#include <utility>

#include "engine/templates/painting.h"
#include "engine/ui/graphic.h"

namespace engine {

// A painting on a screen that does without where there is no art.
class PaintedPicture final : public Graphic {
  public:
    enum class Style {
        Landscape,  // behind a whole screen
        Card,       // one in a frame, dark below, where text stands; plain without art
        Portrait,   // whole, on the lower edge of its place; without art nothing is seen
    };

    explicit PaintedPicture(Style style = Style::Landscape);
    // The one on this object, which gets it now if it has none.
    static PaintedPicture& On(SceneObject& place, Style style);

    void SetAddress(std::string address);
    void SetTint(const Color& tint);
    void SetRadius(float radius);  // of a card's corners, in points

    void OnShow() override;

  protected:
    void Paint(const Sheet& sheet) override;

  private:
    void PaintCard(const Sheet& sheet);

    Style style_;
    Painting painting_;
    Color tint_;
    float radius_ = 0;
};

// As large as the area allows, and down to its lower edge, where portraits are cut off.
void PaintStandingOn(PaintList& list, const Rect& area, const Ref<Texture>& picture, const Color& tint);

// On what takes the place of a painting: it goes as soon as the device has that.
class StandsInFor final : public Component {
  public:
    explicit StandsInFor(std::string address) : address_(std::move(address)) {}

    void OnShow() override;

  private:
    void Look();

    std::string address_;
};

}  // namespace engine
