#include "ui/lists/list_adapter.h"

#include "engine/core/log.h"
#include "engine/ui/pointer.h"

namespace game {

using engine::ListView;

AnyListAdapter::AnyListAdapter() = default;
AnyListAdapter::AnyListAdapter(const AnyListAdapter& other)
    : View(other), held_on_fill(other.held_on_fill), is_grid(other.is_grid) {}
AnyListAdapter::~AnyListAdapter() = default;

void AnyListAdapter::OnCreate() {
    list_ = Object().GetBelow<ListView>(true);
    if (!list_) engine::LogError(Type().name, " at ", Object().Path(), " has no list to fill");
    if (list_ && is_grid && list_->columns == 1) list_->columns = 0;
}

void AnyListAdapter::OnStart() {
    started_ = true;
}

void AnyListAdapter::OnShow() {
    StartFill();
}

// Anew, if it's under way: a screen that appears with its list has been first, and may have asked for it.
void AnyListAdapter::StartFill() {
    StopRoutine(fill_routine_);
    if (next_fill_ && Visible()) fill_routine_ = StartRoutine(FillAtEndOfFrame());
}

void AnyListAdapter::TellChanged(int count, Edge held) {
    if (list_) list_->SetCount(count, held);
}

void AnyListAdapter::WarnOfRowWithout(std::string_view entry_view) {
    if (std::exchange(warned_, true)) return;
    engine::LogError("The rows of ", Type().name, " at ", Object().Path(), " have no ", entry_view);
}

int AnyListAdapter::GetItemsCount() const {
    return list_ ? list_->Count() : 0;
}

double AnyListAdapter::GetNormalizedPosition() const {
    if (!list_) return 0;
    const engine::Vec2 position = list_->Normalized();
    return list_->Vertical() ? position.y : position.x;
}

void AnyListAdapter::SetNormalizedPosition(double position) {
    const auto place = static_cast<float>(position);
    if (list_) list_->SetNormalized({place, place});
}

void AnyListAdapter::ScrollTo(int index, engine::ItemSpot spot) {
    if (list_) list_->ScrollTo(index, spot);
}

bool AnyListAdapter::SmoothScrollTo(int index, float seconds, engine::ItemSpot spot,
                                    engine::Callback<void()> done) {
    return list_ && list_->SmoothScrollTo(index, seconds, spot, std::move(done));
}

engine::Routine AnyListAdapter::FillAtEndOfFrame() {
    co_await engine::EndOfFrame();
    const engine::Callback<void()> fill = std::exchange(next_fill_, {});
    const bool to_start = std::exchange(to_start_, false);
    fill();
    if (!to_start || !list_) co_return;
    list_->Stop();
    list_->SetOffset({});  // also what lies before the first item
}

void FillLater(const engine::Ref<AnyListAdapter>& list, engine::Callback<void()> fill, Then then) {
    if (!list) return;
    if (then == Then::ToStart) list->to_start_ = true;  // also for a fill that takes the place of this one
    list->next_fill_ = std::move(fill);
    list->StartFill();
}

}  // namespace game
