#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "base/cell.h"
#include "base/fixed_array.h"
#include "config/constants/game_mode.h"
#include "config/constants/trigger_type.h"
#include "engine/core/ref.h"
#include "engine/math/big_int.h"
#include "engine/math/fixed.h"

namespace game {

class PlayerInGameVO;
class PlayerPetInGameVO;
struct HeroDataVO;
class TriggerMemory;
class TriggerPipelineTimer;
class StateDigest;
class TriggerRuntime;
struct PipelineRequest;
struct PipelineStart;
struct TriggerPipelineCache;
struct TriggerPipelineConfigV2VO;

// The triggers of one player: it starts them, tells them what happens in the battle, and runs those that wait
// for a time. A call may remove heroes, make units and deal damage before it comes back: look everything up
// again.
//
// Triggers are started for a source, whose end is theirs too, and work on a target. The operations answer the
// id of what they have started, or -1.
class PlayerTriggerDispatch : public engine::Referable {
  public:
    PlayerTriggerDispatch();
    ~PlayerTriggerDispatch();

    void Init(int32_t session_id, PlayerInGameVO& player);
    void OnFrameUpdate();
    void Clear();
    void AddTo(StateDigest& digest) const;

    int32_t AddTriggerRunTime(int32_t source_id, int32_t target_id, int32_t trigger_id,
                              int32_t dict_key = -1);
    void RemoveTriggerRunTime(int32_t trigger_smid, int32_t trigger_id);
    // For pipelines that start others: one of them. Answers its id.
    int32_t AddRunTime(int32_t pipeline_type, const PipelineRequest& request);
    // For the graph alone, when a pipeline's edge has gone.
    void RemoveRunTime(int32_t ppline_smid, int32_t trigger_type);

    void MakePlayerCardAllLevelPipeline(int32_t trigger_id);
    void MakeEndlessSkillPipeline(std::span<const int32_t> endless_skills, int32_t caster_id);
    void MakePetEquipPipeline(const PlayerPetInGameVO* pet, int32_t pet_caster_id);
    void MakePetPassiveBuffPipeline(int32_t trigger_id, int32_t pet_caster_id);
    void MakeOrnamentBuffPipeline(std::span<const int32_t> triggers);
    void MakeBuffShopPipeline(int32_t trigger_id, int32_t buff_shop_caster_id);
    void MakeMapSkinBuffPipeline(int32_t trigger_id, int32_t map_skin_caster_id);
    void MakeGuildBuffPipeline(int32_t trigger_id, int32_t guild_caster_id);
    int32_t MakeHykesPipeline(int32_t trigger_id, int32_t hykes_caster_id);
    void MakeEnemyAddPipeline(int32_t trigger_id, int32_t caster_id);
    int32_t MakeLoadEquipmentPipeline(int32_t trigger_id, int32_t source_id, int32_t hero_smid);
    int32_t MakeHeroPassiveSkillPipeline(int32_t trigger_id, int32_t source_id, int32_t hero_smid);
    int32_t MakeHeroFetterTriggerPipeline(int32_t trigger_id, int32_t source_id, int32_t hero_smid);
    void MakeHeroBornBuffPipeline(int32_t trigger_id, int32_t hero_smid);
    void MakeHeroSkillUseTrigger(int32_t trigger_id, int32_t hero_smid);

    // What has happened. Heroes that come, leave and put something on are told of in the next frame.
    void DoTriggerHeroOnMakeDamage(int32_t hero_smid, int32_t target_smid,
                                   const engine::BigInt& target_config_hp, const engine::BigInt& damage,
                                   int32_t commond_type_value, int32_t attack_count);
    void DoHeroOnSpellSkill(int32_t hero_smid);
    void DoHeroOnDoAttack(int32_t hero_smid, const engine::BigInt& damage, int32_t target_smid);
    void DoHeroOnKillEnemy(int32_t hero_smid, int32_t attack_type, int32_t enemy_smid);
    void DoTriggerEnemyDead(int32_t hero_smid, int32_t enemy_smid, int32_t enemy_type, int32_t gold,
                            int32_t soul);
    void DoTriggerHeroOnGround(int32_t hero_smid);
    void DoTriggerHeroOutGround(int32_t hero_smid);
    void DoFetterOnActive(int32_t fetter_id, std::span<const int32_t> hero_compose, bool is_ready);
    void DoHeroOnHeroEquipmentItem(int32_t hero_smid, int32_t item_smid, int32_t item_level,
                                   int32_t item_config_id);
    void DoHeroOnHeroUnEquipmentItem(int32_t hero_smid, int32_t item_smid, int32_t item_level,
                                     int32_t item_config_id);
    void DoPlayerOnWave(int32_t wave);
    void DoEnemyHurt(int32_t hero_smid, int32_t enemy_smid, const engine::BigInt& damage,
                     int32_t attack_type);
    void DoHeroUpLevel(int32_t hero_smid);
    void DoPlayerHeroShopRefresh();
    void DoPlayerPopulationExpChanged(int32_t exp, int32_t soul);
    void DoPlayerPvpHpChanged();
    void DoTriggerSummonAfterMakeDamage(int32_t hero_smid, int32_t summon_smid, int32_t target_smid,
                                        const engine::BigInt& target_config_hp, const engine::BigInt& damage,
                                        int32_t commond_type_value, int32_t attack_count);
    void DoTriggerSummonDead(int32_t hero_smid, int32_t summon_smid);
    void DoPlayerBuyBlackStoreEquipment(int32_t equip_item_smid, int32_t item_level, int32_t item_config_id,
                                        int32_t use_gold);
    void DoHeroOnSpellSkillToGround(int32_t hero_smid, int32_t ditai_index, bool target_has_hero,
                                    int32_t target_hero_smid);

    // What triggers have written down. False, and 0, when there is nothing. From any thread.
    bool TryGetMemoryStorage(int32_t trigger_smid, int32_t memory_id, engine::Fixed& value) const;

    // The condition that a level sets for placing heroes: -1 when there is no such hero, else the id under
    // which the answer is in memory, as 1 in BATTLE_CONDITION_MEM_KEY. The same question again does not run
    // it again.
    static constexpr int32_t BATTLE_CONDITION_SMID = 99999989;
    static constexpr int32_t BATTLE_CONDITION_MEM_KEY = 109;
    void BattleConditionInit(int32_t ppline_id);
    int32_t BattleConditionDoPipeline(int32_t skin_id, const tolvi::FixedArray<int32_t>& hero_list);
    void BattleConditionClear();
    // What it would answer, for screens: they must not run the battle's own. It changes nothing and draws
    // nothing. From any thread.
    bool PreviewBattleCondition(int32_t skin_id) const;

    // What the event of a skill does, at once.
    void SkillEditorDoPipeline(int32_t skill_ppline_id, int32_t hero_smid, int32_t target_id);

  private:
    static constexpr int32_t BATTLE_CONDITION_INIT_SMID = 99999979;

    // Null without players.
    TriggerRuntime* GetRuntime(int32_t type);
    template <class... Values>
    void Raise(TriggerType::Type type, int32_t key_unit, const Values&... values);
    // For events that are told of in the next frame.
    template <class... Values>
    void RaiseNextFrame(TriggerType::Type type, int32_t key_unit, const Values&... values) const;
    void OnPopulationLimit(int32_t caster_smid, int32_t target_smid, engine::Fixed value, bool removed);
    PipelineStart ConditionStart(const TriggerPipelineConfigV2VO& condition, int32_t skin_id,
                                 const HeroDataVO& hero) const;

    int32_t session_id_ = 0;
    GameMode game_mode_ = GameMode::no_in_game;
    const std::shared_ptr<TriggerMemory> memory_;
    // Of all skill actions. Each empties it, also for those that still wait for an event.
    const std::shared_ptr<TriggerPipelineCache> skill_cache_;
    const std::unique_ptr<TriggerPipelineTimer> pipeline_timer_;
    std::vector<TriggerRuntime> runtime_list_;  // by type

    tolvi::Cell<const TriggerPipelineConfigV2VO*> battle_condition_ = nullptr;
    tolvi::Cell<int32_t> battle_condition_id_ = -1;  // its trigger
    std::shared_ptr<TriggerPipelineCache> battle_condition_cache_;
    int32_t last_skin_id_ = -1;
    tolvi::FixedArray<int32_t> cache_hero_list_;
};

}  // namespace game
