#pragma once

#include <cstdint>

#include "app/handlers/listener.h"
#include "ui/battle/field/pulled_camera.h"

namespace game {

// The eye above the map of the guild war. The player pulls it; it comes back to where he has left it.
class GuildWarCamera final : public PulledCamera, Listener {
  public:
    // A place that he has looked at, of the map on which his guild starts from this city.
    struct CameraPos {
        int32_t main_city_id = -1;
        engine::Vec3 place;
    };

    void OnCreate() override;
    void OnStep() override;
    void OnHide() override;

    // The map has so much ground.
    void SetLimits(engine::Vec3 least, engine::Vec3 most) { least_ = least, most_ = most; }
    // Comes down from above, unless the player has been here before.
    void ComeTo(int32_t main_city_id, engine::Vec3 place);
    void MoveTo(engine::Vec3 place) { GlideToHero(Limited(OffsetTo(place))); }

  private:
    void SaveCurCameraPos() const;
    void ForceSet(engine::Vec3 place) { offset_ = Limited(OffsetTo(place)); }
    // To the eye, from what it looks at.
    engine::Vec3 OffsetTo(engine::Vec3 place) const;
    engine::Vec3 Limited(engine::Vec3 offset) const override;
    // What lies under the finger stays there.
    engine::Vec3 PulledBy(const engine::Camera& camera, engine::Vec2 from, engine::Vec2 to) const override;

    int32_t main_city_id_ = -1;
    engine::Vec3 least_, most_;
};

}  // namespace game
