#include "engine/ui/graphic.h"

#include "engine/core/guard.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/area.h"
#include "engine/ui/canvas.h"

namespace engine {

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

const PaintList& Graphic::Painted(Vec2 size, float scale, float& stretch) {
    const bool scaling = scale != painted_scale_ && scale != std::exchange(last_scale_, scale);
    if (!stale_ && size == painted_size_ && (scaling || scale == painted_scale_)) {
        stretch = scale / painted_scale_;
        return list_;
    }
    stretch = 1;
    stale_ = false;
    painted_size_ = size;
    painted_scale_ = scale;
    list_.Clear();
    const Rect area = {0, 0, std::round(size.x * scale), std::round(size.y * scale)};
    if (area.width > 0 && area.height > 0) {
        Guard("painting a widget", [&] { Paint({list_, area, scale}); });
    }
    return list_;
}

}  // namespace engine
