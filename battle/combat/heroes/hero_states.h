#pragma once

#include <cstdint>
#include <string>

#include "battle/combat/heroes/basic_hero.h"

// What a hero does from frame to frame. A state that is asked for in one frame begins in the next.
namespace game {

class HeroState : public tolvi::LazyBasicState {
  protected:
    HeroState(std::string_view name, BasicHero& hero, int32_t priority)
        : LazyBasicState(std::string(name), hero, priority), hero(hero) {}

    // Priorities: a stun interrupts an attack, but not a jump.
    static constexpr int32_t acts = 100;
    static constexpr int32_t suffers = 999;
    static constexpr int32_t jumps = 1000;

    BasicHero& hero;
};

class HeroStateStand final : public HeroState {
  public:
    explicit HeroStateStand(BasicHero& hero) : HeroState(BasicHero::HERO_STATE_STAND, hero, acts) {}

  private:
    void Enter() override { hero.PlayAnimation("stand"); }
    void Exit() override { hero.StopAnimation("Stand"); }
};

// Hits the first enemy in range as of when it is asked for: once, some frames after the start.
class HeroStateAttack final : public HeroState {
  public:
    explicit HeroStateAttack(BasicHero& hero) : HeroState(BasicHero::HERO_STATE_ATTACK, hero, acts) {}

  private:
    void Init() override;
    void Enter() override;
    void Update() override;
    void Exit() override { hero.StopAnimation("Attack"); }

    void Attack() const;
    void ShootOthers() const;

    int32_t start_attack_index_ = 0;  // frame
    engine::FixedVec3 target_pos_;
    int32_t target_smid_ = 0;
    int32_t damage_frame_ = 1;  // after the start
    int32_t finish_frame_ = 1;
};

// Casts when it is asked for, and lasts until the cast asks for another state. With true and the skill it
// chooses the target; with false, the skill and a place it aims there.
class HeroStateSkill final : public HeroState {
  public:
    explicit HeroStateSkill(BasicHero& hero) : HeroState(BasicHero::HERO_STATE_SKILL, hero, acts) {}

  private:
    void InitWith(const tolvi::StateData& skill) override;
    void Enter() override;
    void Exit() override;

    bool CastByItself(std::string_view skill_id) const;

    bool skill_spell_scuess_ = false;
};

// The first state of every hero.
class HeroStateInit final : public HeroState {
  public:
    explicit HeroStateInit(BasicHero& hero) : HeroState(BasicHero::HERO_STATE_INIT, hero, acts) {}

  private:
    void Enter() override;
    void Update() override;
    void Exit() override;

    int32_t exit_state_time_ = 0;  // frames left
};

class HeroStateVertigo final : public HeroState {
  public:
    explicit HeroStateVertigo(BasicHero& hero) : HeroState(BasicHero::HERO_STATE_VERTIGO, hero, suffers) {}

  private:
    void Update() override;
    void Exit() override { hero.vertigo_finish_time = 0; }
};

// As long as the enemy lives who froze it.
class HeroStateFreeze final : public HeroState {
  public:
    explicit HeroStateFreeze(BasicHero& hero) : HeroState(BasicHero::HERO_STATE_FREEZE, hero, suffers) {}

  private:
    void Update() override;
    void Exit() override { hero.freeze_target_id = 0; }
};

// Asked for with the pad. It is there at once; the screens see it fly.
class HeroStateJump final : public HeroState {
  public:
    explicit HeroStateJump(BasicHero& hero) : HeroState(BasicHero::HERO_STATE_JUMP, hero, jumps) {}

  private:
    void InitWith(const tolvi::StateData& pad) override { target_ditai_index_ = pad.Get<int32_t>(0); }
    void Enter() override;
    void Update() override;
    void Exit() override { hero.ditai_index = target_ditai_index_; }

    int32_t target_ditai_index_ = -1;
    int32_t jump_finish_time_ = 0;  // frames left
};

}  // namespace game
