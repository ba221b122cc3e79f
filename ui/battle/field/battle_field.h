#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "base/singleton.h"
#include "engine/core/ref.h"
#include "engine/math/fixed_vector.h"
#include "ui/battle/stage_part.h"

namespace game {

class Landscape;
struct MakeEnemyDoorData;

// Where things are on the field of a battle. The view counts in metres: a figure is about two of them high.
// Battles have lengths of their own, so whatever they say, and what maps and cameras say, passes through
// here, and what the player points at goes back the same way.
class BattleField final : public StagePart, public tolvi::WorldSingleton<BattleField> {
  public:
    static constexpr float pad_radius = 1.5f;  // where a touch still means the pad
    static constexpr float way_width = 1.9f;
    static constexpr engine::Vec3 castle_crystal = {0, 1.4f, 0};  // above its place

    struct Pad {
        int32_t index = 0;
        bool is_blue_team = true;
        engine::Vec3 place;
    };
    struct Gate {
        engine::Vec3 place;
        engine::Vec3 forward;  // into the field
    };

    // Along which enemies walk.
    struct Way {
        std::vector<engine::Vec3> corners;
        bool is_ring = false;
    };

    void Enter(const StageStart& start, engine::SceneObject& root) override;
    void Draw(const StageFrame& frame) override;

    engine::Vec3 ToWorld(engine::FixedVec3 place) const;
    engine::Vec3 ToWorld(const CVector3& place) const;
    engine::Vec3 ToWorld(engine::Vec3 place) const { return place * metres_; }  // as scripts say it
    float ToWorld(engine::Fixed length) const { return length.ToFloat() * metres_; }
    engine::FixedVec3 ToBattle(engine::Vec3 point) const;

    // In the order of the map.
    std::span<const Pad> Pads() const { return pads_; }
    // Null when the map has none of this index.
    const Pad* FindPad(int32_t index) const;
    // Through which the enemies of a seat come.
    std::optional<Gate> FindGate(int32_t seat, int32_t door) const;
    std::span<const Gate> Gates() const { return gates_; }  // of all seats, each place once
    std::span<const Way> Ways() const { return ways_; }
    // The heroes' own, which enemies want to reach. None where they walk in rings.
    std::span<const Gate> Castles() const { return castles_; }
    engine::Vec3 Middle() const;  // of the pads
    // The castle behind the pads of a side loses its crystal: where that was. Nothing without a castle.
    std::optional<engine::Vec3> TakeCrystal(bool is_blue_team);
    void RemoveCrystal(const Gate& castle);
    // How far the middle of the nearest way is; for ever without one.
    float DistanceToWays(engine::Vec3 place) const;
    // What lies there under a pixel of the screen.
    std::optional<engine::Vec3> Ground(engine::Vec2 pixel) const;

    const BattleMap& Map() const { return *map_; }

  private:
    void Measure();
    Gate GateAt(const MakeEnemyDoorData& door) const;
    void AddDoor(const MakeEnemyDoorData& door);
    void AddWay(std::string_view path, bool is_ring);
    void RoundCorners();
    void AddCastles();
    void AddCityGates();
    static float DistanceTo(const Way& way, engine::Vec3 place);

    std::shared_ptr<const BattleMap> map_ = std::make_shared<const BattleMap>();
    float metres_ = 1;  // for each length of the battle
    std::vector<Pad> pads_;
    std::vector<Gate> gates_;
    std::vector<Way> ways_;
    std::vector<Gate> castles_;
    std::vector<float> city_lines_;  // where ways lead through cities, in lengths of the battle
    engine::Ref<Landscape> landscape_;
};

}  // namespace game
