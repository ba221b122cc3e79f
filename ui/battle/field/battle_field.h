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
#include "ui/battle/field/field_plan.h"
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
    static constexpr float way_width = FieldPlan::way_width;
    static constexpr engine::Vec3 castle_crystal = FieldPlan::castle_crystal;

    using Pad = FieldPlan::Pad;
    using Gate = FieldPlan::Gate;
    using Way = FieldPlan::Way;

    // The plan of a map without a battle.
    static FieldPlan PlanOf(std::shared_ptr<const BattleMap> map);

    void Enter(const StageStart& start, engine::SceneObject& root) override;
    void Draw(const StageFrame& frame) override;

    engine::Vec3 ToWorld(engine::FixedVec3 place) const;
    engine::Vec3 ToWorld(const CVector3& place) const;
    engine::Vec3 ToWorld(engine::Vec3 place) const { return place * metres_; }  // a place as scripts give it
    float ToWorld(engine::Fixed length) const { return length.ToFloat() * metres_; }
    engine::FixedVec3 ToBattle(engine::Vec3 point) const;

    const FieldPlan& Plan() const { return plan_; }
    // All pads in the order of the map.
    std::span<const Pad> Pads() const { return plan_.pads; }
    // Null when the map has none of this index.
    const Pad* FindPad(int32_t index) const;
    // The gate through which the enemies of a seat come.
    std::optional<Gate> FindGate(int32_t seat, int32_t door) const;
    std::span<const Gate> Gates() const { return plan_.gates; }  // of all seats, each place once
    bool IsInUse(const Gate& gate) const;                        // not that of an empty seat
    std::span<const Way> Ways() const { return plan_.ways; }
    // The heroes' own castles, which enemies want to reach. None where enemies walk in rings.
    std::span<const Gate> Castles() const { return plan_.castles; }
    engine::Vec3 Middle() const;  // of the pads
    // Takes the crystal off the castle behind the pads of a side, and returns where it was. Nothing without a
    // castle.
    std::optional<engine::Vec3> TakeCrystal(bool is_blue_team);
    void RemoveCrystal(const Gate& castle);
    void SetCrystalSize(float part);  // of the own crystals
    // How far the middle of the nearest way is; for ever without one.
    float DistanceToWays(engine::Vec3 place) const { return plan_.DistanceToWays(place); }
    // The place on the ground under a pixel of the screen.
    std::optional<engine::Vec3> Ground(engine::Vec2 pixel) const;

    const BattleMap& Map() const { return *map_; }

  private:
    // Takes the map, and scales it so that heroes have room.
    void Lay(std::shared_ptr<const BattleMap> map);
    void Measure();
    Gate GateAt(const MakeEnemyDoorData& door) const;
    void AddDoor(const MakeEnemyDoorData& door);
    void AddWay(std::string_view path, bool is_ring);
    void AddFronts();
    void AddCastles();
    void AddCityGates();

    std::shared_ptr<const BattleMap> map_ = std::make_shared<const BattleMap>();
    float metres_ = 1;  // for each length of the battle
    FieldPlan plan_;
    std::vector<float> city_lines_;  // where ways lead through cities, in lengths of the battle
    engine::Ref<Landscape> landscape_;
};

}  // namespace game
