#include "engine/ui/graphic.h"

#include "engine/core/guard.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/area.h"
#include "engine/ui/canvas.h"

namespace engine {

Graphic::Graphic() = default;
Graphic::Graphic(const Graphic& other) = default;
Graphic::~Graphic() = default;

void Graphic::OnCreate() {
    Object().GetOrAdd<Area>();
}

void Graphic::Repaint() {
    stale_ = true;
    if (!Attached()) return;
    const Area* area = Area::Of(Object());
    if (area && area->Fits()) Object().NoteChange();
}

float Graphic::CanvasScale() const {
    const Canvas* canvas = Attached() ? Object().GetAbove<Canvas>() : nullptr;
    return canvas ? canvas->Scale() : 1;
}

const PaintList& Graphic::Painted(Vec2 size, float scale, float canvas_scale, float& stretch) {
    const bool at_rest = scale == std::exchange(last_scale_, scale);
    const bool usable = !stale_ && size == painted_size_;
    const float best = at_rest ? scale : usable ? painted_scale_ : canvas_scale;
    if (!usable || best != painted_scale_) {
        stale_ = false;
        painted_size_ = size;
        painted_scale_ = best;
        list_.Clear();
        const Rect area = {0, 0, std::round(size.x * best), std::round(size.y * best)};
        if (area.width > 0 && area.height > 0) {
            Guard("painting a widget", [&] { Paint({list_, area, best}); });
        }
    }
    stretch = painted_scale_ > 0 ? scale / painted_scale_ : 0;
    return list_;
}

}  // namespace engine
