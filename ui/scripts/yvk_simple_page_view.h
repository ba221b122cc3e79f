#pragma once

#include <cstdint>

#include "engine/scene/component.h"
#include "engine/ui/pointer.h"
#include "engine/ui/scroll_view.h"

namespace game {

// Pages side by side in the first child of the object, each as wide as that. A pull turns one page, however
// long it is.
class YVKSimplePageView : public engine::Component, public engine::PointerHandler {
  public:
    enum class MoveDirection { None, Left, Right };  // of the finger: left leads to the next page

    // After the last page comes the first one again.
    void NextPage();
    void PrevPage();
    void SetMaxIndex(int32_t pages);
    // Shows a page at once.
    void SetCurIndex(int32_t page);
    void ResetPosition();  // of the pages; the current one stays

    int32_t CurIndex() const { return current_; }
    engine::Callback<void(int32_t)> OnPageChange;

    float DragMinValue = 5;  // pixels in one frame, less turns no page
    float smooting = 4;      // turns a second

    void OnCreate() override;
    void OnStep() override;
    bool Wants(engine::PointerStep step) const override;
    void OnPointer(const engine::PointerEvent& event) override;

  private:
    engine::ScrollView& Scroll() const;
    void MoveTo(int32_t page);
    float PlaceOf(int32_t page) const;

    int32_t current_ = 0, last_ = 0;
    MoveDirection direction_ = MoveDirection::None;
    float fastest_ = 0;  // pixels a frame, of this pull
    bool is_turning_ = false;
    float turned_for_ = 0;  // seconds
    float target_ = 0;
};

}  // namespace game
