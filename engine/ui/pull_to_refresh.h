#pragma once

#include "engine/ui/list_view.h"

namespace engine {

// Lets the player ask for more of a list by pulling it beyond one of its ends, or by turning the wheel
// further there. Beside the ListView, on the same object:
//
//     list->Object().GetOrAdd<PullToRefresh>().pulled.Add(Bind<&FansUI::More>(this));  // void More(Edge)
//
// A line grows along that edge, and is gold when it's enough.
class PullToRefresh final : public Graphic, public PointerHandler {
  public:
    static constexpr float distance = 250;  // points from where the pull has begun

    // The player has pulled that far, and let go.
    Signal<Edge> pulled;

    // Whatever he is pulling, the line goes.
    void HideGizmo() { Show(0); }

    bool Wants(PointerStep step) const override;
    void OnPointer(const PointerEvent& event) override;
    void OnCreate() override;
    void OnLateStep() override;
    void OnHide() override { HideGizmo(); }

  protected:
    void Paint(const Sheet& sheet) override;

  private:
    // How much of the way he has pulled: above 0 from the start, below from the end.
    float PullOf(const PointerEvent& event) const;
    const ListView& List() const { return *Object().Get<ListView>(); }
    bool IsAt(Edge edge) const;
    void Show(float pull);
    void Turn(Vec2 wheel);

    float shown_ = 0;
    Vec2 offset_;  // of the list at the end of the last frame
};

}  // namespace engine
