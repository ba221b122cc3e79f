#pragma once

#include <cstdint>

#include "app/handlers/listener.h"
#include "ui/battle/field/pulled_camera.h"

namespace game {

// The camera above the map of the guild war. The player pulls it; when he comes back, it's where he has left
// it.
class GuildWarCamera final : public PulledCamera, Listener {
  public:
    // Where the player has left the camera, for the map on which his guild has this main city.
    struct CameraPos {
        int32_t main_city_id = -1;
        engine::Vec3 place;
    };

    void OnCreate() override;
    void OnStep() override;
    void OnHide() override;

    // The limits of the map's ground.
    void SetLimits(engine::Vec3 least, engine::Vec3 most) { least_ = least, most_ = most; }
    // Comes down from above to this place, or goes to where the player has left it.
    void ComeTo(int32_t main_city_id, engine::Vec3 place);
    void MoveTo(engine::Vec3 place) { GlideToHero(Limited(OffsetTo(place))); }

  private:
    void SaveCurCameraPos() const;
    void ForceSet(engine::Vec3 place) { offset_ = Limited(OffsetTo(place)); }
    // From a place on the ground to the camera that looks at it.
    engine::Vec3 OffsetTo(engine::Vec3 place) const;
    engine::Vec3 Limited(engine::Vec3 offset) const override;
    // Moves the map so that the same place stays under the finger.
    engine::Vec3 PulledBy(const engine::Camera& camera, engine::Vec2 from, engine::Vec2 to) const override;

    int32_t main_city_id_ = -1;
    engine::Vec3 least_, most_;
};

}  // namespace game
