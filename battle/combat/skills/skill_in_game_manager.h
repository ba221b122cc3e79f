#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "base/singleton.h"
#include "battle/loop/state_digest.h"
#include "engine/core/pool.h"
#include "engine/math/fixed_vector.h"

namespace game {

class BasicHero;
class SpellSkillVO;

// The skills that are being cast. Each is a timeline: what happens in which frame after its start. A cast
// that begins after the skill step of a tick takes part from the next one on.
class SkillInGameManager : public tolvi::WorldSingleton<SkillInGameManager> {
  public:
    SkillInGameManager();
    ~SkillInGameManager();

    void Init() { init_finish_ = true; }
    void Update();
    void Clear();
    void AddTo(StateDigest& digest) const;

    // At the custom target; -1: at the hero's own first one. False, and no id is drawn, when there is nobody
    // to aim at; a hero without a skill range needs nobody. An unknown skill counts as cast.
    bool AutoSpellSkill(BasicHero& owner, std::string_view skill_id, engine::Fixed damage_scale_value,
                        int32_t custom_target);
    // From another place than the hero's.
    bool AutoSpellSkill(BasicHero& owner, engine::FixedVec3 start_pos, std::string_view skill_id,
                        engine::Fixed damage_scale_value, int32_t custom_target);
    // A skill by its number in the table. False for an unknown one.
    bool SpellSkillByIntID(BasicHero& owner, int32_t skill_config_id, int32_t custom_target,
                           engine::Fixed damage_scale = 1);
    void HandSpellSkill(BasicHero& owner, std::string_view skill_id, engine::Fixed damage_scale_value,
                        engine::FixedVec3 target_pos);
    // By the player himself. What a skill does is up to a hero, so this one does nothing.
    void SpellPlayerSKill(int32_t player_session_id, engine::FixedVec3 pos, std::string_view skill_id);
    // All casts of a hero that leaves, but for those that have yet to begin.
    void StopSkill(int32_t hero_smid);

  private:
    void DoSpellSkill(std::unique_ptr<SpellSkillVO> cast, const BasicHero* owner);

    bool init_finish_ = false;
    engine::PoolVector<std::unique_ptr<SpellSkillVO>> spell_skill_list_;
    engine::PoolVector<std::unique_ptr<SpellSkillVO>> add_skill_list_;
};

}  // namespace game
