/*
 * Finds the pipelines of triggers and translates between the nodes that stand for an event and the
 * trigger types of the battle. Both translations read one table, each by another column:
 * ConvertTriggerEventType goes from a waiting node to the beginning node of the same event, and
 * ConvertEventTypeToTriggerType from a beginning node to the type. A waiting node therefore needs
 * both calls, in this order, to reach its type.
 */
#include "config/managers/battles/trigger_config_manager_v2.h"

namespace game {
namespace {

// One event in its three forms. `wait` is NodeID::none where a running pipeline has no node to
// wait for it.
struct Event {
    NodeID begin;  // of a pipeline
    NodeID wait;   // in a running pipeline
    TriggerType::Type type;
};
// Each beginning node stands here once, and so does each waiting node other than none, so the
// first match of a search is the only one. A new event needs a row here, or its type comes out as
// COUNT.
constexpr Event events[] = {
    {NodeID::BattleWaveViewModel, NodeID::ETBattleWaveViewModel, TriggerType::BATTLE_WAVE},
    {NodeID::EnemyDeadViewModel, NodeID::ETEnemyDeadViewModel, TriggerType::ENEMY_DEAD},
    {NodeID::EnemyPassiveViewModel, NodeID::ETEnemyPassiveViewModel, TriggerType::ENEMY_PASSIVE},
    {NodeID::EnemyTimerViewModel, NodeID::ETEnemyTimerViewModel, TriggerType::ENEMY_TIMER},
    {NodeID::EnemyUnderAttackViewModel, NodeID::ETEnemyUnderAttackViewModel, TriggerType::ENEMY_HURT},
    {NodeID::EquipItemViewModel, NodeID::ETEquipItemViewModel, TriggerType::EQUIP_ITEM},
    {NodeID::FetterOnReadViewModel, NodeID::ETFetterOnReadViewModel, TriggerType::FETTER_ON_READY},
    {NodeID::HeroAfterMakeDamageViewModel, NodeID::ETHeroAfterMakeDamageViewModel,
     TriggerType::HERO_AFTER_MAKE_DAMAGE},
    {NodeID::HeroKillEnemyViewModel, NodeID::ETHeroKillEnemyViewModel, TriggerType::HERO_KILL_ENEMY},
    {NodeID::HeroNormalAttackViewModel, NodeID::ETHeroNormalAttackViewModel, TriggerType::HERO_NORMAL_ATTACK},
    {NodeID::HeroOnGroundViewModel, NodeID::ETHeroOnGroundViewModel, TriggerType::HERO_ON_GROUND},
    {NodeID::HeroPassiveViewModel, NodeID::ETHeroPassiveViewModel, TriggerType::HERO_PASSIVE},
    {NodeID::HeroSpellSkillViewModel, NodeID::ETHeroSpellSkillViewModel, TriggerType::HERO_SPELL_SKILL},
    {NodeID::HeroTimerViewModel, NodeID::ETHeroTimerViewModel, TriggerType::HERO_TIMER},
    {NodeID::HeroStarUpViewModel, NodeID::ETHeroStarUpViewModel, TriggerType::HERO_LEVEL_UP},
    {NodeID::PlayerPassiveViewModel, NodeID::ETPlayerPassiveViewModel, TriggerType::PLAYER_PASSIVE},
    {NodeID::PlayerTimerViewModel, NodeID::ETPlayerTimerViewModel, TriggerType::PLAYER_TIMER},
    {NodeID::SkillEditorViewModel, NodeID::none, TriggerType::SKILL_EDITOR},
    {NodeID::PlayerRefreshHeroShopViewModel, NodeID::none, TriggerType::PLAYER_REFRESH_HERO_SHOP},
    {NodeID::PlayerPVPHpViewModel, NodeID::ETPlayerPVPHpViewModel, TriggerType::PLAYER_PVP_HP},
    {NodeID::PlayerPopulationEXPViewModel, NodeID::ETPlayerPopulationEXPViewModel,
     TriggerType::PLAYER_POPULATION_EXP},
    {NodeID::SummonAfterMakeDamageViewModel, NodeID::ETSummonAfterMakeDamageViewModel,
     TriggerType::SUMMON_AFTER_MAKE_DAMAGE},
    {NodeID::SummonDeadViewModel, NodeID::ETSummonDeadViewModel, TriggerType::SUMMON_DEAD},
    {NodeID::BuyEquipViewModel, NodeID::ETBuyEquipViewModel, TriggerType::PLAYER_BUY_EQUIP},
    {NodeID::PlayerHeroBeforcOnGroundViewModel, NodeID::none, TriggerType::HERO_BEFORE_ON_GROUND},
    {NodeID::HeroSpellSkillToGroundViewModel, NodeID::ETHeroSpellSkillToGroundViewModel,
     TriggerType::HERO_SPELL_SKILL_TO_GROUND},
};

}  // namespace

const TriggerPipelineConfigV2VO* TriggerConfigManagerV2::GetTriggerPipelineConfigVO(
    int32_t id, std::string_view pipeline_key) const {
    const TriggerDataConfigV2VO* trigger = GetTriggerConfigVO(id);
    // Without the trigger there are no pipelines to search, so this ends before the second lookup.
    if (!trigger) return nullptr;
    // A known trigger may still lack this pipeline. The message then names both the id and the
    // key, since the id alone would not tell which pipeline was asked for.
    return OrMissing(trigger->pipelines.Find(pipeline_key), "GetTriggerPipelineConfigVO ArrayIndexOut: id",
                     id, "|", pipeline_key);
}

NodeID TriggerConfigManagerV2::ConvertTriggerEventType(NodeID et_node_type) {
    // Needed because some rows have none in `wait`: the search would stop at the first of them and
    // turn none into SkillEditorViewModel.
    if (et_node_type == NodeID::none) return NodeID::none;
    for (const Event& event : events) {
        // For example, ETHeroTimerViewModel gives HeroTimerViewModel, which the function below
        // turns into HERO_TIMER.
        if (event.wait == et_node_type) return event.begin;
    }
    // Also the answer for a node that already begins a pipeline, as only the waiting column is
    // searched.
    return NodeID::none;
}

TriggerType::Type TriggerConfigManagerV2::ConvertEventTypeToTriggerType(NodeID event_node_type) {
    for (const Event& event : events) {
        // Names are no guide to the type: HeroStarUpViewModel belongs to HERO_LEVEL_UP. The table
        // alone decides.
        if (event.begin == event_node_type) return event.type;
    }
    const std::string_view name = NameOf(event_node_type);
    // A node without a name is reported by its number, so that the message still tells which one
    // it was.
    ReportMissing(engine::Concat("未定义的新Trigger类型 Node_ID:",
                                 name.empty() ? engine::Concat(event_node_type) : std::string(name)));
    // Stands for "no type" here, so callers have to check for it before they use the result as a
    // real one.
    return TriggerType::COUNT;
}

}  // namespace game

INSTANCE(game::TriggerConfigManagerV2)
