#pragma once

#include <array>
#include <boost/container/flat_set.hpp>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "base/concurrent_list.h"
#include "base/concurrent_ref_dictionary.h"
#include "base/lazy_state_machine.h"
#include "base/published.h"
#include "battle/loop/state_digest.h"
#include "battle/players/player_items.h"
#include "config/constants/battle_define.h"
#include "config/constants/game_mode.h"
#include "config/constants/trigger_buff_type.h"
#include "engine/core/pool.h"
#include "engine/math/big_int.h"
#include "engine/math/fixed_vector.h"

namespace game {

struct GveHeroDataPropertyVO;
struct FSummonSoilderEventVO;
struct GveHeroLevelProperty;
struct HeroDataVO;
struct HeroInfoVO;
struct HeroStats;
struct SkinDataVO;
class PlayerTriggerDispatch;

// How a hero comes to the field.
struct HeroStart {
    GameMode game_mode = GameMode::no_in_game;
    int32_t player_session_id = 0;
    int32_t hero_id = 0;  // skin
    int32_t star = 0;
    int32_t level = 0;
    int32_t quality_level = 0;
    int32_t ditai_index = 0;
    bool is_blue_team = true;
    bool spell_orange_skin_skill = false;
    PlayerTriggerDispatch* playerTriggerDispatch = nullptr;
};

// A hero on a pad. It belongs to BasicHeroManager; everybody else keeps its id (SMID) and looks it up,
// because any hit, cast or trigger may remove it.
class BasicHero : public tolvi::LazyStateMachine, public engine::Referable {
  public:
    using IntMap = tolvi::ConcurrentRefDictionary<int32_t, tolvi::Cell<int32_t>>;

    static constexpr int32_t JUMP_FINISH_TIME = 30;  // frames

    // What it can be doing (hero_states.h), and what each is asked for with.
    static constexpr std::string_view HERO_STATE_STAND = "HERO_STATE_STAND";
    static constexpr std::string_view HERO_STATE_ATTACK = "HERO_STATE_ATTACK";
    static constexpr std::string_view HERO_STATE_SKILL = "HERO_STATE_SKILL";      // see HeroStateSkill
    static constexpr std::string_view HERO_STATE_VERTIGO = "HERO_STATE_VERTIGO";  // stunned
    static constexpr std::string_view HERO_STATE_INIT = "HERO_STATE_INIT";        // comes to the field
    static constexpr std::string_view HERO_STATE_FREEZE = "HERO_STATE_FREEZE";
    static constexpr std::string_view HERO_STATE_JUMP = "HERO_STATE_JUMP";  // pad

    enum class Sound : int32_t { STAND = 0, ATTACK = 1, SKILL = 2 };

    // Already entering the field, but not registered. The player must be there.
    static engine::Shared<BasicHero> MakeHero(const HeroStart& start);

    // Enemies in range, by id.
    using EnemyIds = boost::container::flat_set<int32_t, std::less<int32_t>, engine::PoolAllocator<int32_t>>;
    EnemyIds attack_enemy_targets;
    EnemyIds skill_enemy_targets;
    engine::FixedVec3 hand_skill_target_pos;                      // zero: none
    tolvi::Cell<engine::FixedVec3> record_hand_skill_target_pos;  // the latest of them
    tolvi::Cell<int32_t> last_attack_index_time = 0;              // frame
    tolvi::Cell<int32_t> last_skill_index_time = -999999;         // frame
    tolvi::Cell<int32_t> vertigo_finish_time = 0;                 // frame; 0 not stunned
    tolvi::Cell<int32_t> silence_finish_time = 0;                 // frames left
    bool is_summon_target_dirty = false;
    PlayerTriggerDispatch* playerTriggerDispatch = nullptr;
    int32_t skill_cost_mp = 0;
    bool is_ready_to_kill_angel_and_demons = false;
    tolvi::Cell<int32_t> freeze_target_id = 0;
    bool is_blue_team = false;
    tolvi::Cell<bool> is_auto_use_skill = true;
    GameMode game_mode = GameMode::no_in_game;
    int32_t passive_buff_caster_id = 0;
    int32_t player_session_id = 0;
    tolvi::Cell<int32_t> attack_speed = 0;  // frames between attacks; -1 never
    tolvi::Cell<int32_t> skill_speed = 0;   // frames between skills
    tolvi::Cell<engine::FixedVec3> forward;
    int32_t hero_original_id = 0;
    int32_t skin_id = 0;
    tolvi::Cell<int32_t> star = 0;  // up to 4
    int32_t level = 0;
    int32_t quality_level = -1;
    tolvi::Cell<bool> is_supper_hero = false;
    tolvi::Cell<int32_t> ditai_index = -1;
    int32_t attack_count = 0;
    tolvi::Cell<int32_t> equip_expand = 0;
    engine::Fixed agility_offset, intelligence_offset, strength_offset;
    tolvi::Cell<engine::BigInt> basic_attack_offset;
    int32_t mp_add_buff_sm_id = 0;
    int32_t wind_of_recovery_0_add_buff_sm_id = 0;
    int32_t wind_of_recovery_1_add_buff_sm_id = 0;
    bool spell_orange_skin_skill = false;
    int32_t currentRemoveSummonNumber = 0;
    int32_t currentSummonNumber = 0;
    tolvi::Cell<engine::Fixed> equipment_strength, equipment_agility, equipment_intelligence;
    tolvi::Cell<engine::FixedVec3> hero_pos;
    // What triggers have started, by the id of what they stand for.
    IntMap fetter_trigger_smid, passive_skill_trigger_smid, equipment_trigger_smid;
    tolvi::ConcurrentList<Equipment> equipment_backpack, alchemy_equipment_backpack;
    tolvi::Published<MagicFormation> magic_formation;
    const HeroDataVO* heroConfigData = nullptr;
    const SkinDataVO* heroSkinData = nullptr;
    const GveHeroLevelProperty* heroLevelProperty = nullptr;
    std::shared_ptr<const HeroInfoVO> heroInfoVO;
    int32_t heroAttackHitSfx = -1;
    int32_t first_skill_type = 0;
    std::string bullet_id;
    tolvi::Cell<engine::Fixed> strength, agility, intelligence;
    tolvi::Cell<engine::BigInt> attack;

    void OnRegister() override;
    void Update() override;
    void Clear() override;
    void AddTo(StateDigest& digest) const;

    engine::FixedVec2 hero_2dpos() const { return hero_pos.Get().XZ(); }
    void UpdatePos(engine::Fixed x, engine::Fixed z);
    void SetForward(engine::FixedVec3 target_pos);
    // Makes its two ranges anew where it stands, as large as they are now.
    void UpdatePhyics();
    void ClearPhyics();
    bool HasAttackRange() const { return phyics_attack_range_smid_ != -1; }
    bool HasSkillRange() const { return phyics_skill_range_smid_ != -1; }
    // -1 when there is none.
    int32_t firstAttackEnemyTarget() const;
    int32_t firstSkillEnemyTarget() const;
    void ClearTargets();
    // Or frozen: the player can neither sell nor move it.
    bool IsStunned() const { return IsState(HERO_STATE_VERTIGO) || IsState(HERO_STATE_FREEZE); }

    engine::Fixed mp_limit() const;
    engine::Fixed current_mp() const { return current_mp_; }
    void SetCurrentMp(engine::Fixed value);  // from 0 to mp_limit
    void AddMPToLimit() { SetCurrentMp(mp_limit()); }
    void SetStar(int32_t value);

    // The total of its own buffs and of its player's. False, and 0, without any.
    bool GetBuffValue(TriggerBuffType type, engine::Fixed& value) const;
    engine::Fixed GetBuffValue(TriggerBuffType type) const;

    // What it can do now, with its buffs.
    engine::BigInt basic_attack() const;
    engine::BigInt GetNormalAttackDamage(bool is_critical) const;
    // Strength, agility, intelligence.
    using Attributes = std::array<engine::Fixed, 3>;
    // By how much its attack would grow, if it had so much more from its equipment.
    engine::BigInt AttackGain(const Attributes& from_equipment) const;
    engine::Fixed attack_range() const;  // -1 everywhere
    engine::Fixed skill_range() const;
    bool is_near_attack() const;
    bool is_physics_attack() const;
    int32_t DamageKind() const;  // PHYSIC or MAGIC
    // For hits of this kind (AttackCommondUtils). 1 is 100%.
    engine::Fixed GetDamagePercentage(int32_t bit_type) const;
    engine::Fixed GetCriticalDamagePercentage(int32_t bit_type) const;
    engine::Fixed GetCriticalRate(int32_t bit_type) const;
    int32_t GetPower() const;
    const std::string& GetSkillID() const;
    int32_t GetSummonLimit() const;
    int32_t GetLeftSummon() const;
    int32_t passive_skill_level() const;  // -1 none
    bool IsStyleMatchedBy(int32_t style_mask) const;

    // Where the player wants the skill. A place without x and z means the last one again. False while it
    // uses its skill by itself.
    bool HandUseSkill(engine::FixedVec3 target_pos);
    void InitBornBuff();
    void HeroBeVertigo(int32_t vertigo_time);
    void HeroBeFreeze(int32_t freezing_enemy);
    void HeroBeSilence(int32_t silence_time);
    void SummonSoilder(int32_t fellow_target_smid, const std::string& summon_config_id, int32_t summon_count,
                       engine::Fixed summon_pos_offset, const std::string& effect_prefab_path);
    void SummonBySkill(const FSummonSoilderEventVO& summon);
    // By so many frames; -1: it can use its skill again.
    void CDReduction(int32_t reduction_cd_index) {
        last_skill_index_time = reduction_cd_index == -1 ? -1 : last_skill_index_time - reduction_cd_index;
    }

    // What its quality brings; null without a row.
    const GveHeroDataPropertyVO* QualityRow() const;
    void SetEquipmentValue();
    bool HasEquipmentByConfigId(int32_t config_id) const;
    // What it wears, and which triggers run for that; null, and -1, when there is none. From any thread.
    Equipment GetEquipmentBackpackByIndex(int32_t index) const;
    Equipment GetAlchemyEquipmentBackpackByIndex(int32_t index) const;
    Equipment GetEquipmentBySmid(int32_t smid) const;
    Equipment GetAlchemyEquipmentBySmid(int32_t smid) const;
    int32_t GetFetterTriggerSmid(int32_t trigger_id) const;
    int32_t GetPassiveSkillTriggerSmid(int32_t trigger_id) const;
    int32_t GetEquipmentTriggerSmid(int32_t trigger_id) const;
    // -1 when there is none.
    int32_t GetFetterTriggerId(int32_t index) const;

    // For the screens.
    void PlayAnimation(std::string_view name, engine::Fixed speed = 0) const;  // 0: as it is
    void StopAnimation(std::string_view name) const;
    void PlaySound(Sound sound) const;

  private:
    struct SummonBatch;

    void Begin(const HeroStart& start);
    void InitHeroInBattleVO(const HeroStart& start);
    // Calls it with the handler of each event that the hero listens to.
    template <class Use>
    void ForEachHandler(const Use& use);
    void OnEnemyDeadCallBack(int32_t enemy_smid, int32_t enemy_type, int32_t gold, int32_t soul);
    void OnSummonCountChanageCallBack(int32_t summon_number);
    void OnSummonDeadCallBack(int32_t summon_smid);
    void OnEnemyABMpCallBack(engine::Fixed part);
    void OnAttackCollision(int32_t enemy_smid);
    void OnAttackSeparation(int32_t enemy_smid);
    void OnSkillCollision(int32_t enemy_smid);
    void OnSkillSeparation(int32_t enemy_smid);

    void Summon(const SummonBatch& batch);

    void UpdateMp();
    // What it does next.
    void UpdateState();
    bool UseSkill();
    bool CanUseSkill() const;
    bool CanAttack() const;

    // One property in each frame, in turn.
    void SyncProperty();
    void SyncAttackSpeed();
    void SyncSkillSpeed();
    void SyncAttack();
    engine::BigInt AttackFrom(const Attributes& attributes) const;
    using ByStar = std::array<engine::Fixed, BATTLE_DEFINE::HERO_MAX_STAR + 1>;
    // Of its star; 0 without a profile.
    engine::Fixed Stat(ByStar HeroStats::*property) const;

    tolvi::Cell<engine::Fixed> current_mp_;
    int32_t last_recovery_time_ = 0;     // frame; of mp and energy
    int32_t next_reduce_rage_time_ = 0;  // frame
    int32_t main_attribute_correction_ = 0;
    int32_t phyics_attack_range_smid_ = -1;
    int32_t phyics_skill_range_smid_ = -1;
};

}  // namespace game
