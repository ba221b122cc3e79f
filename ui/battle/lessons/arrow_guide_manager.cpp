#include "ui/battle/lessons/arrow_guide_manager.h"

#include "app/tutorials/tutorial_events.h"
#include "engine/render/paint_list.h"
#include "engine/ui/area.h"
#include "engine/ui/look.h"
#include "ui/tutorial/pull_trail.h"

namespace game {

using engine::Callback;
using engine::Vec2;
using engine::Vec3;

void ArrowGuideManager::RegisterEvent() {
    using namespace EVENT_DEFINE;
    EndListening();
    Listen(ARROWGUIDE_START_POS,
           Callback<void(Vec3, Vec3)>([this](Vec3 from, Vec3 to) { way_ = Way{.from = from, .to = to}; }));
    Listen(ARROWGUIDE_START_RECTTRANSFORM,
           Callback<void(engine::Ref<engine::SceneObject>, Vec3)>(
               [this](const engine::Ref<engine::SceneObject>& widget, Vec3 to) {
                   way_ = Way{.from = to, .to = to, .widget = widget};
               }));
    Listen(ARROWGUIDE_SET_START_POS, Callback<void(Vec3)>([this](Vec3 from) {
               if (way_) way_ = Way{.from = from, .to = way_->to};
           }));
    Listen(ARROWGUIDE_SET_END_POS, Callback<void(Vec3)>([this](Vec3 to) {
               if (way_) way_->to = to;
           }));
    Listen(ARROWGUIDE_STOP, Callback<void()>([this] { Clear(); }));
}

void ArrowGuideManager::UnRegisterEvent() {
    EndListening();
    Clear();
}

void ArrowGuideManager::Draw(const StageFrame& frame) {
    if (!way_) return;
    seconds_ += frame.seconds;
    const std::optional<Vec2> to = frame.ToScreen(way_->to);
    const std::optional<Vec2> from =
        way_->widget ? std::optional(engine::Area::Of(*way_->widget)->ScreenRect().Center())
                     : frame.ToScreen(way_->from);
    if (!to) return;
    constexpr float sign = 34, beside = 70;  // points; who holds the hero there needs no lights
    if (from && Distance(*from, *to) > beside * frame.point)
        PullTrail::Draw(frame.above, *from, *to, frame.point, PullTrail::LightAt(seconds_));
    const float size = sign * frame.point;
    const engine::Rect place = {to->x - size / 2, to->y + size / 2, size, size};
    frame.above.Box(place, {.top = engine::look::field, .bottom = engine::look::field, .radius = size / 4});
    frame.above.Icon("position-marker", place, engine::look::gold);
}

}  // namespace game

INSTANCE(game::ArrowGuideManager)
