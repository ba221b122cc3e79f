#pragma once

#include <vector>

#include "engine/core/callback.h"
#include "engine/math/vector.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"
#include "ui/base/add_on.h"

namespace game {

// Lets the player pull a widget away and drop it somewhere: a hero from the bench onto the field. It follows
// the pointer in front of its screen, and is back in its place before OnEnd. It knows nothing of what it lies
// over; whoever does asks by the point, a pixel of the screen. In a list, a pull along the list moves that,
// as far as it goes.
//
//     void HeroCard::OnShow() {
//         BasicUIScreen::OnShow();
//         const auto drag = DragItem::On(face);
//         drag->OnTap = Bind<&HeroCard::ShowDetails>(this);
//         drag->OnOver = Bind<&HeroCard::LightPad>(this);   // void LightPad(Vec2 point)
//         drag->OnDrop = Bind<&HeroCard::PlaceHero>(this);
//         drag->OnEnd = Bind<&HeroCard::LightNoPad>(this);
//     }
//
// Hide what is to be unseen meanwhile below the widget: to hide the widget itself ends the drag.
class DragItem final : public AddOn<DragItem>, public engine::PointerHandler {
  public:
    DragItem() = default;
    DragItem(const DragItem& other) : AddOn(other) {}

    // Whether the player drags any widget now.
    static bool IsDragging();

    // How far it has to be pulled once, in points; with less it is tapped. 0: as soon as it's a drag.
    float drop_distance = 0;
    static constexpr float of_equipment = 20;
    // A pull that is at most so many degrees off the way of the list around it moves that.
    float list_angle = 45;

    engine::Callback<bool()> MayLift;                   // asked at the beginning; false: each pull is a tap
    engine::Callback<void()> OnTap;                     // never after a drop
    engine::Callback<void(engine::Vec2 point)> OnOver;  // in each frame of a drag, and before the drop
    engine::Callback<void(engine::Vec2 point)> OnDrop;  // let go
    // Called once for each drag, however it ends: dropped, cancelled, hidden, destroyed, taken over by
    // something else.
    engine::Callback<void()> OnEnd;

    // Ends the drag without a drop: the card shows another hero by now. Does nothing when there is none.
    void Cancel();

    bool Wants(engine::PointerStep step) const override;
    void OnPointer(const engine::PointerEvent& event) override;
    void OnStep() override;
    void OnHide() override;

  private:
    void BeTapped(engine::PointerEvent event);
    void Lift(engine::Vec2 pressed_at);
    void Follow(const engine::PointerEvent& event);
    void TellOver();
    void End();
    void GoHome();

    bool dragging_ = false;
    bool stays_ = false;  // it may not be lifted
    bool may_drop_ = false;
    engine::Vec2 grip_;                                 // from the pointer to the widget
    engine::Vec2 point_;                                // the latest
    engine::Ref<engine::SceneObject> place_;            // stands where it was meanwhile
    engine::Ref<engine::SceneObject> layer_;            // holds it now
    std::vector<engine::Ref<engine::Graphic>> covers_;  // its parts that can be touched when nobody drags
};

}  // namespace game
