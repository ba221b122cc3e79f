#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "app/handlers/listener.h"
#include "app/services/setting_manager.h"
#include "config/records/maps.h"
#include "engine/math/vector.h"
#include "ui/battle/field/camera_glide.h"
#include "ui/battle/field/pulled_camera.h"

namespace game {

// Moves the eye of a battle, which is on the same object. What moves over the field is its offset; the eye
// stands before it, as near as the player's setting says. The player pulls the field with a finger; others
// ask with events, screens with those of camera_events.h.
class CameraMove final : public PulledCamera, Listener {
  public:
    // `cameras` is null where the map has none: then the eye sees the middle of the field. It comes from
    // above, unless the player is in the battle already (`is_there`).
    explicit CameraMove(std::shared_ptr<const MapCameraConfigVO> cameras, bool is_there = false)
        : cameras_(std::move(cameras)), is_there_(is_there) {}

    // The camera of the battle on the screen, or null.
    static CameraMove* Current();
    // Seconds until the eye has come down to the player's own pads; at first it's one.
    static float OpeningLeft() { return Current() ? Current()->opening_.left : 0; }
    static bool IsOpening() { return OpeningLeft() > 0; }

    void OnCreate() override;
    void OnStep() override;

  private:
    // How the field is seen from one seat. Metres.
    struct View {
        std::map<int32_t, engine::Vec3> players;  // offsets above the pads of each
        engine::Vec3 degrees;
        engine::Vec3 above;        // where the battle begins
        engine::Vec3 hero;         // from a place on the ground to the offset that shows it
        engine::Vec3 least, most;  // how far the player may pull it; y doesn't count
    };
    // Empty when the map has no camera for the own seat.
    std::optional<View> ViewOfSeat(int32_t player) const;
    static View UsualView(int32_t player);

    void ListenToAll();
    void TakeSetting(Option changed);
    void ShowPlayer(int32_t player);
    void ClickHero(engine::Vec3 hero);
    void GoTo(engine::Vec3 place);
    void ForceSetCamera(engine::Vec3 place);
    void MapMoveCamera(engine::Vec3 place);
    void GlideTo(engine::Vec3 target, float seconds);
    void MoveForTutorial(const std::vector<float>& place, float seconds);
    void Rotate(const std::vector<float>& place, const std::vector<float>& degrees, float seconds);
    void MoveForStory(float x, float y, float z, float seconds);
    void SetCanMove(bool can_move) { can_move_ = can_move; }
    void GlideToCrystal(float x, float z, bool can_move);
    void GlideToRaidCrystal(engine::Vec3 place);
    void GlideToDragon(bool can_move, engine::Vec3 place);
    void Shake(float, float) { PulledCamera::Shake(view_.degrees); }

    void GlideForScript(float seconds);
    engine::Vec3 Limited(engine::Vec3 offset) const override;

    std::shared_ptr<const MapCameraConfigVO> cameras_;
    const bool is_there_;
    View view_;
    // Only one of these glides moves the eye: the first that isn't over, in this order.
    CameraGlide opening_, scripted_, crystal_;
    bool is_for_tutorial_ = false;  // else the story's
    bool can_move_ = true;
};

}  // namespace game
