#include "tools/pack_content/content_feature.h"

namespace game {

namespace {

constexpr Reference trigger_references[] = {
    {"*.trigger_id", "trigger_configV2.triggers"},
    {"*.born_trigger_id", "trigger_configV2.triggers"},
    {"*.passive_skill_trigger_id", "trigger_configV2.triggers"},
    {"*.fetters_trigger_id", "trigger_configV2.triggers"},
    {"TriggerPipelineConfigV2VO.event_node_index", "trigger_configV2.base_event_nodes"},
    {"*.skill_damage_id", "trigger_configV2.skill_actions"},
    {"FSkillAddBuffEventVO.buff_id", "trigger_configV2.skill_actions"},
    {"FSkillSpellSkillVO.skill_id", "skill_config.skill_map"},
    {"FSummonSoilderEventVO.summon_id", "enemy_config.summon_info"},
};

}  // namespace

namespace content_features {
extern const ContentFeature triggers{.references = trigger_references};
}

}  // namespace game
