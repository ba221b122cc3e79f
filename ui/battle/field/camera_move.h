#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "app/handlers/listener.h"
#include "config/records/maps.h"
#include "engine/math/vector.h"
#include "engine/scene/component.h"
#include "ui/battle/field/camera_glide.h"

namespace engine {
class Camera;
}

namespace game {

// Moves the eye of a battle, which is on the same object. What moves over the field is its offset; the eye
// stands before it, as near as the player's setting says. The player pulls the field with a finger; others
// ask with the events of camera_events.h.
class CameraMove final : public engine::Component, Listener {
  public:
    // Null where the map has no cameras: then it sees the middle of the field.
    explicit CameraMove(std::shared_ptr<const MapCameraConfigVO> cameras) : cameras_(std::move(cameras)) {}

    // That of the battle on the screen, or null.
    static CameraMove* Current();

    void OnCreate() override;
    void OnStep() override;

    // Since the last press: then its release means nothing else.
    bool HasBeenPulled() const { return has_been_pulled_; }

  private:
    // How the field is seen from one seat. Metres.
    struct View {
        std::map<int32_t, engine::Vec3> players;  // offsets above the pads of each
        engine::Vec3 degrees;
        engine::Vec3 above;        // where the battle begins
        engine::Vec3 hero;         // from a place on the ground to the offset that shows it
        engine::Vec3 least, most;  // how far the player may pull it; y doesn't count
    };
    // Empty when the map has none for the own seat.
    std::optional<View> ViewOfSeat(int32_t player) const;
    static View UsualView(int32_t player);

    void ListenToAll();
    void Scale(float distance);
    void ShowPlayer(int32_t player);
    void GlideToHero(engine::Vec3 hero);
    void GoTo(engine::Vec3 place);
    void SetEye(engine::Vec3 place);
    void SetEyeExactly(engine::Vec3 place);
    void GlideTo(engine::Vec3 target, float seconds);
    void MoveForTutorial(const std::vector<float>& place, float seconds);
    void Rotate(const std::vector<float>& place, const std::vector<float>& degrees, float seconds);
    void MoveForStory(float x, float y, float z, float seconds);
    void SetCanMove(bool can_move) { can_move_ = can_move; }
    void GlideToCrystal(float x, float z, bool can_move);
    void GlideToRaidCrystal(engine::Vec3 place);
    void GlideToDragon(bool can_move, engine::Vec3 place);
    void Shake(float duration, float strength);

    void GlideForScript(float seconds);
    void StepToHero(float seconds);
    void Pull();
    void PullTo(const engine::Camera& camera, engine::Vec2 pixel);
    engine::Vec3 Limited(engine::Vec3 offset) const;

    std::shared_ptr<const MapCameraConfigVO> cameras_;
    View view_;
    engine::Vec3 offset_;
    float distance_ = 0;  // from the offset to the eye, backwards
    float target_distance_ = 0;
    float scaling_left_ = 0;  // seconds

    // Whoever comes first is heard.
    CameraGlide opening_, scripted_, crystal_;
    bool is_for_tutorial_ = false;  // else the story's
    engine::Vec3 hero_target_;
    float hero_left_ = 0;

    bool can_move_ = true;
    bool began_on_widget_ = false;
    bool is_pulling_ = false;
    bool has_been_pulled_ = false;
    engine::Vec2 pressed_at_, last_;  // pixels
};

}  // namespace game
