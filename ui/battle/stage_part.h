#pragma once

#include <memory>
#include <optional>
#include <string_view>

#include "app/handlers/listener.h"
#include "battle/loop/battle_start.h"
#include "config/records/maps.h"
#include "engine/core/ref.h"
#include "engine/math/frustum.h"
#include "engine/math/matrix.h"
#include "engine/math/vector.h"

namespace engine {
class DrawQueue;
class PaintList;
class SceneObject;
enum class AlignX;
struct Eye;
struct TextStyle;
}  // namespace engine

namespace game {

class StageTexts;

// What the view knows of a battle before its first frame.
struct StageStart {
    BattleStart battle;
    std::shared_ptr<const MapCameraConfigVO> cameras;  // null: the map has none
    bool goes_on = false;  // on the field of the last battle, which the player sees already
};

// The picture of the battle that is being drawn, and the camera that sees it.
struct StageFrame {
    StageFrame(engine::DrawQueue& world, engine::PaintList& above, StageTexts& texts,
               const engine::Eye& sight, float seconds);

    engine::DrawQueue& world;
    engine::PaintList& above;  // in pixels: above the world, below all screens
    float seconds;             // since the last one
    float point;               // of the design, in pixels

    engine::Vec3 eye;
    engine::Vec3 forward;

    // Whether something of this size can be seen at this place.
    bool Sees(engine::Vec3 place, float radius) const;
    // The pixel of a place; nothing behind the camera, or far outside of the picture.
    std::optional<engine::Vec2> ToScreen(engine::Vec3 place) const;
    // Writes a line above the world, in the middle of the area's height.
    void Write(std::string_view text, const engine::Rect& area, const engine::TextStyle& style,
               engine::AlignX align) const;

  private:
    StageTexts& texts_;
    engine::Matrix to_picture_;
    engine::Frustum planes_;
    engine::Vec2 size_;
};

// A part of what is seen of a battle: the field, its units, their bars... Each is a WorldSingleton in a file
// of its own and a row of its family's feature, OnStage<Drops>(StageLayer::Above). It reads the tables and
// lists of the battle, and hears its events; it never waits for it, and changes nothing there. Main thread
// only; lengths are metres (BattleField).
//
//     void Enter(const StageStart&, engine::SceneObject&) override {
//         Listen(EVENT_DEFINE::DAMAGE_TIPS, engine::Bind<&DamageTipsSystem::OnDamageTip>(this));
//     }
class StagePart : public engine::Referable, protected Listener {
  public:
    // Called when the battle begins. What Listen is told here ends with the battle, and so do objects below
    // `root`.
    virtual void Enter(const StageStart& /*start*/, engine::SceneObject& /*root*/) {}
    // Called once a frame while the player watches: not when the battle is skipped or catches up. Compares
    // what is shown with what the battle says.
    virtual void Follow(float /*seconds*/) {}
    // Called once a frame, also when the battle is over and its last picture stays behind the result.
    virtual void Draw(const StageFrame&) {}
    // Forgets all that has come from the battle. Called at its end, and before the first Follow after a time
    // in which nobody watched: whoever is still there is found anew then, and shown in his place at once.
    virtual void Clear() {}
    virtual void Exit() { EndListening(); }

  protected:
    ~StagePart() = default;
};

}  // namespace game
