/*
 * Paints one fixed sheet that shows what a paint list can do: lines with a glow, a round cooldown,
 * mirrored icons and a mask with holes. ShapesSection adds the graphic as a child that fills
 * sheet_gob, and everything is drawn in SampleShapes::Paint. Later calls lie over earlier ones, so
 * the order of the calls is part of each picture.
 */
#include "app/trials/sample_shapes.h"

#include "engine/assets/assets.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"

namespace game {

namespace look = engine::look;
using engine::Hex;
using engine::Rect;

namespace {

class SampleShapes final : public engine::Graphic {
  protected:
    void Paint(const engine::Sheet& sheet) override {
        engine::PaintList& list = sheet.list;
        // Positions are written in the units of the layout and go through sheet.Size, so the
        // drawing scales as a whole. Where a line needs a point, a rectangle without a size is
        // made and its Min corner taken.
        const auto place = [&](float x, float y, float width, float height) {
            return Rect{sheet.Size(x), sheet.Size(y), sheet.Size(width), sheet.Size(height)};
        };
        // A stroke over what is banned, and a way between two stars with its glow.
        list.Box(place(0, 76, 44, 60), look::quality[1], sheet.Size(6));
        list.Line(place(6, 84, 0, 0).Min(), place(38, 128, 0, 0).Min(), sheet.Size(5), look::bad);
        // The wide, half transparent stroke goes first, so that the sharp one with the same ends
        // lies on top of its glow.
        list.Line(place(64, 84, 0, 0).Min(), place(110, 128, 0, 0).Min(), sheet.Size(5),
                  look::gold.WithAlpha(0.5f), sheet.Size(16));
        list.Line(place(64, 84, 0, 0).Min(), place(110, 128, 0, 0).Min(), sheet.Size(5), look::gold);
        // A skill that rests for another third.
        const Rect skill = place(132, 78, 56, 56);
        // A radius of half the width turns the square into a disc.
        list.Box(skill, {.top = look::quality[0],
                         .bottom = Hex(0x1a4a90),
                         .radius = skill.width / 2,
                         .border = look::gold,
                         .border_width = sheet.Line(2)});
        // The shade is drawn in by the width of the border, which keeps the gold ring visible all
        // round. Its amount of 0.33 covers about a third of the disc.
        list.Picture(engine::Assets::Current().BuiltIn<engine::Texture>("engine/white"),
                     skill.Grown(-sheet.Line(2)),
                     {.tint = Hex(0, 0.7f),
                      .amount = 0.33f,
                      .fill = engine::Fill::CounterClockwise,
                      .radius = skill.width / 2});
        // Wings: one icon, and the same again.
        const engine::PictureStyle wing = {.tint = Hex(0x4a8fd0), .upper_tint = Hex(0xe8f6ff)};
        list.Icon("feathered-wing", place(200, 84, 36, 44), wing);
        engine::PictureStyle other = wing;
        other.mirrored = true;
        list.Icon("feathered-wing", place(238, 84, 36, 44), other);
        // What a lesson shows, and a pad beside it.
        const Rect lesson = place(0, 0, 276, 68);
        list.Box(lesson, {.top = Hex(0x8ac060), .bottom = Hex(0x5c9a4c)});
        const Rect button = place(16, 12, 96, 44), pad = place(160, 10, 88, 46);
        // The holes use the same rectangles as the outlines below, and the button's hole has the
        // same radius, so each edge meets its hole exactly.
        const engine::MaskHole holes[] = {{.area = button, .radius = sheet.Size(12)},
                                          {.area = pad, .is_ellipse = true}};
        list.Mask(lesson, Hex(0x05080e, 0.78f), holes);
        // Both outlines have a fully transparent fill, so what lies in the holes stays visible.
        // They come after the mask, which would darken them otherwise.
        list.Box(button, {Hex(0, 0), Hex(0, 0), sheet.Size(12), look::gold, sheet.Line(3)});
        list.Ellipse(pad, {Hex(0, 0), Hex(0, 0), 0, look::gold, sheet.Line(3)});
    }
};

}  // namespace

FIELDS(ShapesSection, sheet_gob);

void ShapesSection::OnCreate() {
    engine::View::OnCreate();
    engine::AddWidget<SampleShapes>(*sheet_gob, "shapes", engine::AreaLayout::Fill());
}

}  // namespace game
