#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "base/singleton.h"
#include "engine/core/ref.h"
#include "engine/math/fixed_vector.h"
#include "engine/render/world/material.h"
#include "engine/render/world/mesh.h"
#include "ui/battle/field/pad_ring.h"
#include "ui/battle/stage_part.h"
#include "ui/battle/units/gpu_skinning_animation.h"

namespace game {

class BasicHero;
struct EffectLook;

// The figure of a hero on his pad. It hears the events that the battle raises for him.
class HeroModel : public engine::Referable, Listener {
  public:
    explicit HeroModel(const BasicHero& hero);

    // The hero has just come onto the field.
    void Arrive();

    engine::Vec3 Place() const { return place_; }
    int Quality() const { return quality_; }  // 0 to 3
    bool IsSuper() const { return is_super_; }
    bool ShowsMarker() const { return shows_marker_; }  // his stars and mana
    engine::Vec3 Head() const;
    // Where his mana is; above it come his stars and his name.
    engine::Vec3 MarkerPlace() const { return Head() + engine::Vec3(0, 0.35f, 0); }
    // The pixel right above all that.
    std::optional<engine::Vec2> AboveName(const StageFrame& frame) const;
    // The place from which the hero's shots fly.
    engine::Vec3 GetAttackPosition() const;

    void Follow(const BasicHero& hero, float seconds);
    void Draw(const StageFrame& frame);

  private:
    void PlayAnimation(std::string_view name);
    void SetAnimationSpeed(std::string_view name, float speed);
    void SetForward(engine::FixedVec3 forward);
    void PlaySound(int32_t sound);
    void Rise(int stars);
    void Glide(engine::Vec3 target, float seconds);
    bool HasStars() const;
    float BelowName() const;  // points
    void DrawMarker(const StageFrame& frame) const;
    void DrawStars(const StageFrame& frame, engine::Vec2 head) const;
    void DrawMana(const StageFrame& frame, engine::Vec2 head) const;
    void DrawAwakening(const StageFrame& frame) const;

    const int32_t smid_;
    const bool is_own_;
    const bool is_plain_;  // somebody else's, who looks like all others
    int figure_ = 0;
    int wings_ = -1;  // figure of his wings; below 0: none
    int32_t attack_sound_ = 0;
    int32_t voice_ = 0;  // 0: that of somebody else's hero
    std::string name_;
    bool shows_marker_ = true;
    std::vector<const EffectLook*> awakening_;  // effects that shine around him
    int quality_ = 0;
    int star_ = 0;
    int old_stars_ = 0;           // stars above this number rise to their places
    float rising_seconds_ = 1e3;  // since these stars came
    bool is_super_ = false;       // the hero wears an item that only he can wear
    float mana_ = -1;             // the part that he has; below 0 it isn't shown
    engine::Color mana_color_;
    engine::Vec3 place_;
    engine::Vec3 target_;  // where he is for the battle
    float way_left_ = 0;   // seconds until he is there
    engine::Vec3 aim_;
    float shown_seconds_ = 0;
    Clip clip_ = Clip::Idle;
    float clip_seconds_ = 0;
    float attack_speed_ = 1;
};

// The heroes on the field.
class HeroModeManager final : public StagePart, public tolvi::WorldSingleton<HeroModeManager> {
  public:
    // Null for a hero who isn't seen. Valid until the end of the frame.
    HeroModel* GetModel(int32_t smid) const;

    void Enter(const StageStart& start, engine::SceneObject& root) override;
    void Follow(float seconds) override;
    void Draw(const StageFrame& frame) override;
    void Clear() override { models_.clear(); }
    void Exit() override {
        StagePart::Exit();
        arriving_.clear();
    }

  private:
    void AddMode(int32_t smid);

    PadRing ring_;  // on which they stand
    std::map<int32_t, std::unique_ptr<HeroModel>> models_;
    std::set<int32_t> arriving_;  // heroes who have arrived, and have no model yet
};

}  // namespace game
