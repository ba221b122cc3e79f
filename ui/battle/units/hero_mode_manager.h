#pragma once

#include <cstdint>
#include <map>
#include <memory>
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
#include "ui/battle/units/figure_motion.h"

namespace game {

class BasicHero;
struct EffectLook;

// A hero on his pad, as he is seen. He hears the events that the battle raises for him.
class HeroModel : public engine::Referable, Listener {
  public:
    explicit HeroModel(const BasicHero& hero);

    // He has just come onto the field.
    void Arrive();
    // From now on, whenever he has nothing to do.
    void Cheer() { is_glad_ = true; }

    engine::Vec3 Place() const { return place_; }
    int Quality() const { return quality_; }  // 0 to 3
    bool IsSuper() const { return is_super_; }
    engine::Vec3 Head() const;
    // From where his shots fly.
    engine::Vec3 GetAttackPosition() const;
    // With a blade or a fist, just now.
    bool Strikes() const { return is_fighter_ && clip_ == Clip::Attack; }

    void Follow(const BasicHero& hero, float seconds);
    void Draw(const StageFrame& frame);

  private:
    void PlayAnimation(std::string_view name);
    void SetAnimationSpeed(std::string_view name, float speed);
    void SetForward(engine::FixedVec3 forward);
    void PlaySound(int32_t sound);
    void Turn(const StageFrame& frame);
    void Rise(int stars);
    void DrawStars(const StageFrame& frame) const;
    void DrawMana(const StageFrame& frame, engine::Vec2 head) const;
    void DrawAwakening(const StageFrame& frame) const;
    void DrawNames(const StageFrame& frame) const;

    const int32_t smid_;
    int figure_ = 0;
    int wings_ = -1;  // that he wears; below 0: none
    int32_t attack_sound_ = 0;
    int32_t voice_ = 0;         // 0: that of somebody else's hero
    std::string name_, owner_;  // of somebody else's
    bool shows_stars_ = true;
    std::vector<const EffectLook*> awakening_;  // what shines around him
    int quality_ = 0;
    int star_ = 0;
    int old_stars_ = 0;           // those above it rise to their places
    float rising_seconds_ = 1e3;  // since he has got them
    bool is_fighter_ = false;
    bool is_glad_ = false;
    bool is_super_ = false;  // he wears an item that only he can wear
    float mana_ = -1;        // the part that he has; below 0 it isn't shown
    engine::Color mana_color_;
    engine::Vec3 place_;
    engine::Vec3 aim_ = {0, 0, -1};
    float yaw_ = 180;  // degrees; 0 looks along z
    float idle_seconds_ = 0, shown_seconds_ = 0;
    Clip clip_ = Clip::Idle;
    float clip_seconds_ = 0;
    float clip_speed_ = 1;
};

// The heroes on the field.
class HeroModeManager final : public StagePart, public tolvi::WorldSingleton<HeroModeManager> {
  public:
    // Null for a hero who isn't seen. Good to the end of the frame.
    HeroModel* GetModel(int32_t smid) const;
    // The battle is won.
    void Cheer() {
        for (const auto& [smid, model] : models_) model->Cheer();
    }
    // The player has him in his hand, and his pad is empty. -1: nobody.
    void Lift(int32_t smid) { lifted_ = smid; }

    void Enter(const StageStart& start, engine::SceneObject& root) override;
    void Follow(float seconds) override;
    void Draw(const StageFrame& frame) override;
    void Clear() override {
        models_.clear();
        arriving_.clear();
        lifted_ = -1;
    }

  private:
    void Arrive(int32_t smid);

    PadRing ring_;  // on which they stand
    std::map<int32_t, std::unique_ptr<HeroModel>> models_;
    std::set<int32_t> arriving_;  // who have no model yet
    int32_t lifted_ = -1;
};

}  // namespace game
