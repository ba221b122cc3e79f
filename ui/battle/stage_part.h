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

// One picture of the battle, and the eye that sees it.
struct StageFrame {
    StageFrame(engine::DrawQueue& world, engine::PaintList& above, StageTexts& texts,
               const engine::Eye& sight, float seconds);

    engine::DrawQueue& world;
    engine::PaintList& above;  // in pixels: above the world, below all screens
    float seconds;             // since the last one
    float point;               // of the design, in pixels

    engine::Vec3 eye;
    engine::Vec3 forward;

    // Whether something of this size there can be seen.
    bool Sees(engine::Vec3 place, float radius) const;
    // The pixel, for what lies before the eye and not far outside of the picture.
    std::optional<engine::Vec2> ToScreen(engine::Vec3 place) const;
    // Above the world, on one line in the middle of this height.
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
//         Listen(EVENT_DEFINE::DAMAGE_TIPS, engine::Bind<&DamageTipsSystem::Add>(this));
//     }
class StagePart : public engine::Referable, protected Listener {
  public:
    // Listens from here on, to the end of the battle. What it makes below `root` goes with the battle.
    virtual void Enter(const StageStart& /*start*/, engine::SceneObject& /*root*/) {}
    // Compares what it shows with what the battle says. Once a frame, while the player watches: not when the
    // battle is skipped or catches up.
    virtual void Follow(float /*seconds*/) {}
    // Once a frame, also when the battle is over and its last picture stays behind the result.
    virtual void Draw(const StageFrame&) {}
    // Drops all that has come from the battle: at its end, and before the first Follow after a time in which
    // nobody watched. Whoever is still there is found anew, and in his place at once.
    virtual void Clear() {}
    virtual void Exit() { EndListening(); }

  protected:
    ~StagePart() = default;
};

}  // namespace game
