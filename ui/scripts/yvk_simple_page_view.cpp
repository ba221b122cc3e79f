#include "ui/scripts/yvk_simple_page_view.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/scene/runtime.h"

namespace game {

using engine::PointerStep;

engine::ScrollView& YVKSimplePageView::Scroll() const {
    if (auto* present = Object().Get<engine::ScrollView>()) return *present;
    auto& made = Object().Add<engine::ScrollView>(engine::ScrollView::Axes::Horizontal);
    made.SetMovable(false);  // or it would follow the finger, too
    return made;
}

void YVKSimplePageView::OnCreate() {
    current_ = 0;
    Scroll();
}

float YVKSimplePageView::PlaceOf(int32_t page) const {
    return last_ > 0 ? static_cast<float>(page) / static_cast<float>(last_) : 0;
}

void YVKSimplePageView::MoveTo(int32_t page) {
    is_turning_ = true;
    turned_for_ = 0;
    target_ = PlaceOf(page);
    if (std::exchange(current_, page) != page && OnPageChange) OnPageChange(page);
}

void YVKSimplePageView::NextPage() {
    MoveTo(current_ < last_ ? current_ + 1 : 0);
}
void YVKSimplePageView::PrevPage() {
    MoveTo(current_ > 0 ? current_ - 1 : last_);
}
void YVKSimplePageView::SetMaxIndex(int32_t pages) {
    last_ = std::max(pages - 1, 0);
}
void YVKSimplePageView::SetCurIndex(int32_t page) {
    current_ = std::clamp(page, 0, last_);
    Scroll().SetNormalized({PlaceOf(current_), 1});
}
void YVKSimplePageView::ResetPosition() {
    Scroll().SetNormalized({0, 1});
}

void YVKSimplePageView::OnStep() {
    if (!is_turning_) return;
    turned_for_ += static_cast<float>(engine::Runtime::Current().Clock().delta);
    const float part = std::min(turned_for_ * smooting, 1.0f);
    const float place = Scroll().Normalized().x;
    Scroll().SetNormalized({std::lerp(place, target_, part), 1});
    is_turning_ = part < 1;
}

bool YVKSimplePageView::Wants(PointerStep step) const {
    return step == PointerStep::BeginDrag || step == PointerStep::Drag || step == PointerStep::EndDrag;
}

void YVKSimplePageView::OnPointer(const engine::PointerEvent& event) {
    const float moved = event.moved.x;
    if (event.step == PointerStep::BeginDrag) {
        direction_ = moved > 0 ? MoveDirection::Right : moved < 0 ? MoveDirection::Left : MoveDirection::None;
    }
    fastest_ = std::max(fastest_, std::abs(moved));
    if (event.step != PointerStep::EndDrag) return;
    if (std::exchange(fastest_, 0.0f) <= DragMinValue || is_turning_) return;
    const int32_t way = direction_ == MoveDirection::Left ? 1 : direction_ == MoveDirection::Right ? -1 : 0;
    MoveTo(std::clamp(current_ + way, 0, last_));
}

}  // namespace game
