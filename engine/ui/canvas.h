#pragma once

#include <vector>

#include "engine/math/vector.h"
#include "engine/render/painter.h"
#include "engine/scene/component.h"

namespace engine {

class Area;
class Graphic;

// Shows the widgets below its object on the screen, later siblings in front of earlier ones. It is laid out
// in points, at least 1280 x 720 of them however large the screen is. Below a canvas the world is the screen:
// the position of an object is a pixel.
class Canvas final : public Component {
  public:
    static constexpr Vec2 reference = {1280, 720};

    // Canvases with a higher order lie in front of the others, and among equals the latest one shown.
    explicit Canvas(int order = 0) : order_(order) {}

    // Visible ones, from back to front.
    static const std::vector<Canvas*>& All();

    float Scale() const { return scale_; }  // pixels a point
    // Brings every widget to its place now. Costs nothing when nothing has changed.
    void LayOut();
    // Adds the objects that can be touched at a pixel, the foremost first.
    void ListAt(Vec2 point, std::vector<SceneObject*>& found);

    void OnCreate() override;
    void OnShow() override;
    void OnHide() override;

  private:
    // What an object hands down to those below it.
    struct Above {
        Rect clip = Placement::everywhere;
        Vec2 shift;
        float opacity = 1;
    };
    struct Item {
        Graphic* graphic;
        Area* area;
        Vec2 size;     // points
        float scale;   // pixels a point
        Rect upright;  // where it can be touched, unless it's turned
        Placement placement;
    };

    void FitScreen();
    void List(SceneObject& object, Above above);
    void Draw(Painter& painter);

    int order_;
    float scale_ = 1;
    uint64_t listed_ = 0;
    std::vector<Item> items_;  // from back to front
};

}  // namespace engine
