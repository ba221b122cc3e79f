#pragma once

#include <cstdint>
#include <vector>

#include "app/handlers/listener.h"
#include "ui/battle/field/pulled_camera.h"

namespace game {

// How the camera shows a scene from each seat, when players look at it before a battle. Places are metres of
// the view.
struct PreviewCameraPos {
    std::vector<engine::Vec3> default_transforms;  // above each seat
    engine::Vec3 degrees;
    engine::Vec3 default_click_hero_transform;  // from a hero to the offset that shows him
    engine::Vec3 move_min_limit, move_max_limit;
};

// Shows a scene from one seat after the other. Two fingers bring it nearer.
class PreviewCameraMove final : public PulledCamera, Listener {
  public:
    explicit PreviewCameraMove(std::vector<PreviewCameraPos> seats) : seats_(std::move(seats)) {}

    void OnCreate() override;
    void OnStep() override;

    void SetCanMove(bool can_move) { can_move_ = can_move; }

  private:
    void SetData(int32_t seat);
    void SetCameraOffset(int32_t seat);
    void PlayerMoveCamera(int32_t session_id);
    void ClickHeroMoveCamera(engine::Vec3 hero);
    void ForceMoveCamera(engine::Vec3 place);
    void ShakeAsAsked(float, float);
    void Pinch(float pixels, float seconds) override;
    engine::Vec3 Limited(engine::Vec3 offset) const override;

    const PreviewCameraPos* Seat() const;

    const std::vector<PreviewCameraPos> seats_;
    int32_t player_index_ = 0;
    bool can_move_ = true;
};

}  // namespace game
