#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/control.h"
#include "engine/ui/widget.h"
#include "ui/battle/field/field_plan.h"

namespace engine {
class WorldPicture;
}

namespace game {

class Landscape;
class PadRing;

// A field of battles on a screen of the hall: behind its panels, or as a small picture of a map. Its pads are
// buttons, so that they can be pressed, and have names below them. Where something covers it, it gets darker.
//
//     field->Show(FieldPlan::Winding(7), {.right = 520, .top = 132, .bottom = 60});
//     field->Put(3, {.figure = "enemy/colossus", .ring = engine::look::gold});
//     Listen(field->Pad(3), Bind<&LevelsUI::Choose>(this));
class FieldView final : public engine::Graphic {
  public:
    struct Look {
        // How much of each side is covered by panels, in points: all that matters is seen between them.
        float left = 0, top = 0, right = 0, bottom = 0;
        std::string colors = "meadow";  // FieldColors::Of
        float pitch = 44;               // how steeply one looks down, in degrees: 84 makes a map
        float nearness = 1;             // above 1 its middle fills the picture, and the rest is cut off
        float radius = 0;               // of its corners
        bool is_still = false;          // a picture that is drawn once, and finely
    };
    struct Standing {
        std::string figure = {};  // "hero/600100", "enemy/moss"
        engine::Color ring = {0, 0, 0, 0};
        engine::Color tint = {};  // dark for who can't be met yet
        float size = 1.2f;
    };

    FieldView();
    FieldView(const FieldView& other);  // shows nothing yet
    ~FieldView();

    void Show(FieldPlan plan, const Look& look);
    void Show(FieldPlan plan) { Show(std::move(plan), {}); }
    // Shows land that has been made before, in its own colours.
    void Show(std::shared_ptr<Landscape> land, const Look& look);
    // Shows a map as soon as it's loaded, and then calls `shown`. Its pads are empty.
    void ShowMap(const std::string& map_key, const Look& look, engine::Callback<void()> shown = {});

    // Pads are counted as in the plan. The button lies where the pad is seen, with who stands on it; whatever
    // lies below its object moves with it.
    size_t PadCount() const { return pads_.size(); }
    engine::Widget<engine::Button> Pad(size_t pad) const {
        return pad < pads_.size() ? pads_[pad].button : engine::Widget<engine::Button>();
    }
    // The number of the pad on the map; -1 when there is no such pad.
    int32_t PadIndex(size_t pad) const { return pad < pads_.size() ? pads_[pad].index : -1; }
    void Put(size_t pad, Standing standing);
    // Where a sign belongs whose parent is the object of a pad: under the pad, as a name, or above who stands
    // there. `rise` moves it up.
    enum class Side { Under, Above };
    static engine::AreaLayout SignAt(Side side, engine::Vec2 size, float rise);

    // The pad under a pixel of the screen, or -1: for a hero who is pulled over the field.
    int PadAt(engine::Vec2 pixel) const;
    // Shows a figure that the player holds at this pixel, or on the free pad there, which lights up.
    void Hold(std::string_view figure, engine::Vec2 pixel);
    void LetGo() { held_.clear(); }

    // Where something on the field is seen, in points from the upper left corner.
    engine::Vec2 PointOf(engine::Vec3 place) const;
    // What lies on the ground at this pixel of the screen.
    engine::Vec3 GroundAt(engine::Vec2 pixel) const;

    void OnLateStep() override;

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    struct ShownPad {
        int32_t index = 0;
        engine::Vec3 place;
        engine::Widget<engine::Button> button;
        Standing standing;
        int figure = -1;
    };

    void MakePads(const FieldPlan& plan);
    void FitPicture();
    void AimEye();
    void PlacePads();
    void Draw(float seconds);

    Look look_;
    std::vector<engine::Vec3> seen_;  // points that have to be in the picture
    std::vector<ShownPad> pads_;
    std::string wanted_map_;  // the map that is being loaded
    std::string held_;
    engine::Vec3 held_at_;
    bool is_held_over_pad_ = false;
    std::shared_ptr<Landscape> landscape_;
    std::unique_ptr<PadRing> ring_;
    std::unique_ptr<engine::WorldPicture> picture_;
    engine::Vec2 size_;  // points
    float seconds_ = 0, drawn_at_ = -1;
    bool has_picture_ = false;  // that there is something on
};

}  // namespace game
