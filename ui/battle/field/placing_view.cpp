#include "ui/battle/field/placing_view.h"

#include <cmath>
#include <utility>

#include "engine/core/text.h"
#include "engine/render/world/draw_queue.h"
#include "engine/ui/look.h"
#include "ui/battle/units/unit_figures.h"

namespace game {

using engine::PropertyIdOf;
using engine::Vec3;

void PlacingView::ShowHero(int32_t skin, Vec3 place) {
    if (std::exchange(hero_, skin) != skin) {
        figure_ = UnitFigures::Instance().Find(engine::Concat("hero/", skin));
    }
    place_ = place;
}

void PlacingView::Draw(const StageFrame& frame) {
    seconds_ += frame.seconds;
    const float pulse = 0.5f + 0.5f * std::sin(seconds_ * 5);
    for (const Vec3& pad : pads_) {
        constexpr float above_stone = 0.32f;
        const float size = 2.7f + 0.25f * pulse;
        properties_.Set(PropertyIdOf("_Color"), engine::look::good);
        properties_.Set(PropertyIdOf("_FlowColor"), engine::look::gold);
        properties_.Set(PropertyIdOf("_Angle"), 360.0f);
        frame.world.Draw(
            *square_, circle_,
            engine::Matrix::Placement(pad + Vec3(0, above_stone, 0),
                                      engine::Quaternion::AngleAxis(90, {1, 0, 0}), {size, size, 1}),
            properties_);
    }
    if (hero_ == -1) return;
    constexpr float lifted = 0.5f, hero_size = 1.2f;
    UnitFigures::Instance().Show({.figure = figure_,
                                  .place = place_ + Vec3(0, lifted, 0),
                                  .size = hero_size,
                                  .shadow_size = hero_size,
                                  .seconds = seconds_});
}

void PlacingView::Clear() {
    pads_.clear();
    hero_ = -1;
}

}  // namespace game

INSTANCE(game::PlacingView)
