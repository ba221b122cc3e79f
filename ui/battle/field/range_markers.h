#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "base/singleton.h"
#include "engine/render/world/material.h"
#include "engine/render/world/mesh.h"
#include "ui/battle/stage_part.h"

namespace game {

class BasicHero;

// Marks on the ground while something is dragged or chosen: how far it reaches, and where it would go.
enum class RangeMarker : uint8_t {
    AttackRange,  // of a hero who is dragged or chosen
    HelpingSkill,
    HarmingSkill,  // of the player
    SkillReach,    // of a hero's skill, around him
    SkillAtPoint,  // the area that it hits
    SkillAroundHero,
    SkillLine,
    SkillSector,
    // Shown while the player reads what a skill, an item or a bond does.
    ToldAttack,
    ToldFriends,
    ToldEnemies,
    Count
};

// Places and lengths are metres of the view.
struct MarkedRange {
    engine::Vec3 place;
    float range = 1;
    engine::Vec3 towards = {};  // of a line or a sector
    float width = 1;            // of a line
    float degrees = 360;        // of a sector
    bool is_allowed = true;
};

// How far a hero reaches: with his attacks, or with his skill if he doesn't attack. Tables may tell neither.
engine::Fixed ReachOf(const engine::Fixed& attack_range, const engine::Fixed& skill_range);

// "3m", "7.5m".
std::string RangeText(float length);

// Draws one marker of each kind, where it was last shown.
class RangeMarkers final : public StagePart, public tolvi::WorldSingleton<RangeMarkers> {
  public:
    void Show(RangeMarker marker, const MarkedRange& range) { shown_[static_cast<size_t>(marker)] = range; }
    void ShowReach(const BasicHero& hero);  // around him, as RangeMarker::AttackRange
    void Hide(RangeMarker marker) { shown_[static_cast<size_t>(marker)].reset(); }

    void Enter(const StageStart& start, engine::SceneObject& root) override;
    void Draw(const StageFrame& frame) override;
    void Clear() override;

  private:
    void MoveTold(engine::Vec3 place) { told_place_ = place; }
    void ShowTold(float range, int32_t type);
    void HideTold();
    static void Label(const StageFrame& frame, const MarkedRange& range, bool is_aimed,
                      const engine::Color& color);
    void RaidShowAttackHero(int32_t pad, int32_t shot, bool is_shown);
    void DrawDisc(const StageFrame& frame, engine::Vec3 place, float radius, const engine::Color& color);
    void DrawCannon(const StageFrame& frame);

    // The pad at which a cannon aims, and the frame of the shot.
    struct Aim {
        int32_t pad;
        int32_t shot;
    };
    std::optional<Aim> cannon_;
    engine::Vec3 told_place_;  // the hero's of whom something is told
    std::array<std::optional<MarkedRange>, static_cast<size_t>(RangeMarker::Count)> shown_;
    const std::unique_ptr<engine::Mesh> square_ = engine::MeshBuilder().Square().Build();
    engine::Material circle_{"Marker"};
    engine::Material bar_{"MarkerBar"};
    engine::PropertySet properties_;
};

}  // namespace game
