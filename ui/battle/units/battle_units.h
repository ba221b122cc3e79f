#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <unordered_map>
#include <vector>

#include "base/singleton.h"
#include "ui/battle/stage_part.h"
#include "ui/battle/units/unit_rules.h"

namespace game {

struct DamageTips;

// All enemies and summons that are seen. In each frame it compares the lists of the battle with the units
// that are shown: a new one is put in his place, and one who has died goes when he has fallen.
class BattleUnits final : public StagePart, public tolvi::WorldSingleton<BattleUnits> {
  public:
    // Also has those who have died, until they have fallen.
    std::span<const Unit> All() const { return units_; }
    // Null when no unit with this id is seen. Valid until the end of the frame.
    const Unit* Find(int32_t smid) const;
    // Where the unit is drawn, which may be a little behind the battle.
    std::optional<engine::Vec3> GetSoldierGraphPos(int32_t smid) const;
    std::optional<engine::Vec3> HeadOf(int32_t smid) const;
    engine::Vec3 HeadOf(const Unit& unit) const;

    // Plays a clip for a moment, in place of what the unit does.
    void Gesture(int32_t smid, Clip clip, float seconds);
    // The unit goes without falling over.
    void Vanish(int32_t smid) { vanishing_.push_back(smid); }
    // The battle is over: all units fall.
    void FallAll();

    void Enter(const StageStart& start, engine::SceneObject& root) override;
    void Follow(float seconds) override;
    void Draw(const StageFrame& frame) override;
    void Clear() override;
    void Exit() override;

  private:
    struct Request {
        int32_t smid;
        int32_t clip;
        float speed;
    };

    void AddPlayAnimationData(int32_t smid, int32_t clip, float speed);
    void AddTransformAnimation(int32_t smid, bool is_smooth);
    void Flash(const DamageTips& hit);
    void Compare(const UnitRules& rules, const UnitStep& step);
    void PutInPlaces(const UnitStep& step);
    void StartClips();
    void LetGo(float seconds);

    std::vector<Unit> units_;
    std::unordered_map<int32_t, size_t> places_;  // in units_, by id
    // Clips that units have to play. Kept until the next Follow, as one may be asked for before its unit is
    // seen.
    std::vector<Request> requests_;
    std::vector<int32_t> jumping_;    // units that are put in a new place without walking
    std::vector<int32_t> vanishing_;  // after the clips: the battle also asks them to fall
    bool is_over_ = false;            // nobody follows the battle any more
};

}  // namespace game
