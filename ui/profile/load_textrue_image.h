#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/core/callback.h"
#include "engine/render/photo.h"
#include "engine/ui/pointer.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// Darkens everything around the square that is cut out.
class CutFrame final : public engine::Graphic {
  public:
    void OnCreate() override;
    void SetSide(float side) { side_ = side; }

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    float side_ = 0;  // in points
};

// Lets the player cut a square out of a picture of his own. He moves and enlarges the picture behind a frame,
// which it always fills.
class LoadTextrueImage : public BasicUIScreen {
  public:
    static constexpr int CUT_TEXTRUE_W = 512;

    explicit LoadTextrueImage(int frame = CUT_TEXTRUE_W) : frame_(static_cast<float>(frame)) {}

    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;
    void OnHide() override;

    void OnClick();  // chooses another one
    void SetPreviewTexutre(engine::Image picture, float value);
    void SliderTest(float value);
    void OnBeginDrag(const engine::PointerEvent& event);
    void OnMouseDrag(const engine::PointerEvent& event);
    // Replaces the picture by the part in the frame.
    virtual void OnCutClick();

    Widget<SceneObject> picture_gob;  // in its middle is the frame
    Widget<Picture> image;
    Widget<CutFrame> cut_frame;
    Widget<Button> button, cut_button;
    Widget<engine::Slider> slider;

    float scale_float = 1;

  protected:
    // Reads a picture file on another thread. Calls back with null for a file that is no picture.
    static void Read(const std::string& path, const Callback<void(std::shared_ptr<engine::Image>)>& done);
    std::optional<engine::Image> Cut() const;  // the part in the frame
    float UnitsOf(float pixels) const;

    bool is_pinched = false;  // and isn't moved meanwhile

  private:
    engine::Vec2 Offset() const;
    void MoveTo(engine::Vec2 offset);

    const float frame_;
    std::shared_ptr<engine::Texture> texture_;  // none in a template
    float least_ = 1, most_ = 1;                // of the scale
    engine::Vec2 start_drag_pos_;
};

}  // namespace game
