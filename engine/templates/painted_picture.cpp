#include "engine/templates/painted_picture.h"

#include "engine/assets/assets.h"
#include "engine/render/picture_part.h"
#include "engine/scene/scene_object.h"
#include "engine/templates/backdrop.h"

namespace engine {

PaintedPicture::PaintedPicture(Style style) : style_(style) {
    SetBlocksTouches(false);
    if (style == Style::Card) painting_.FitPlace();
}

PaintedPicture& PaintedPicture::On(SceneObject& place, Style style) {
    PaintedPicture* picture = place.Get<PaintedPicture>();
    return picture ? *picture : place.Add<PaintedPicture>(style);
}

void PaintedPicture::SetAddress(std::string address) {
    painting_.SetAddress(std::move(address));
    Repaint();
}

void PaintedPicture::SetTint(const Color& tint) {
    if (std::exchange(tint_, tint) != tint) Repaint();
}

void PaintedPicture::SetRadius(float radius) {
    if (std::exchange(radius_, radius) != radius) Repaint();
}

void PaintedPicture::OnShow() {
    painting_.Want([self = Ref(this)] {
        if (self) self->Repaint();
    });
}

void PaintedPicture::Paint(const Sheet& sheet) {
    if (style_ == Style::Card) return PaintCard(sheet);
    if (!painting_.Picture()) return;
    if (style_ == Style::Landscape) return PaintLandscape(sheet, painting_);
    PaintStandingOn(sheet.list, sheet.area, painting_.Picture(), tint_);
}

void PaintedPicture::PaintCard(const Sheet& sheet) {
    const float radius = sheet.Size(radius_);
    if (const Ref<Texture> picture = painting_.For(sheet.area.Size())) {
        sheet.list.Picture(picture, sheet.area,
                           {.tint = tint_, .part = painting_.PartFor(sheet.area.Size()), .radius = radius});
    } else {
        sheet.list.Box(sheet.area, {Hex(0x2f587a), Hex(0x1b3049), radius});
    }
    sheet.list.Box(sheet.area,
                   {Hex(0x0d1420, 0.1f), Hex(0x0d1420, 0.92f), radius, Hex(0x3a5880), sheet.Line(1)});
}

void PaintStandingOn(PaintList& list, const Rect& area, const Ref<Texture>& picture, const Color& tint) {
    const Vec2 texels = {static_cast<float>(picture->Width()), static_cast<float>(picture->Height())};
    list.Picture(picture, PlaceOfWhole(area.Size(), texels), {.tint = tint});
}

void StandsInFor::OnShow() {
    Signal<>& new_files = Assets::Current().new_files;
    new_files.Remove(Bind<&StandsInFor::Look>(this));
    new_files.Add(Bind<&StandsInFor::Look>(this));
    Look();
}

void StandsInFor::Look() {
    if (Assets::Current().HasFile<Texture>(address_)) Object().SetActive(false);
}

}  // namespace engine
