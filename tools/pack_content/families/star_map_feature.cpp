/*
 * Tells the packer what the fields of the talents refer to: texts, effects and other talents.
 */
#include "tools/pack_content/content_feature.h"

namespace game {

namespace {

using Field = Reference::Field;

// Four of the fields name a talent by its skill_id, so whoever changes such an id has to change it
// there too. The texts are needed; the links between talents may be absent.
constexpr Reference star_map_references[] = {
    {"SecretDictionTalentUp.name", "string", Field::Needed},
    {"SecretDictionTalentUp.des", "string", Field::Needed},
    {"SecretDictionTalentUp.titles", "string", Field::Needed},
    {"SecretDictionTalentUp.effect_type", "level_campaign.talent_effect"},
    {"EndlessSecretDictionaryTalentUpLevelVO.skill_id", "level_campaign.secret_diction_talent_up.skill_id"},
    {"EndlessSecretDictionaryTalentUpLevelVO.unlock_next_skill",
     "level_campaign.secret_diction_talent_up.skill_id"},
    {"TalentTypeInitVO.talent_skill_ids", "level_campaign.secret_diction_talent_up.skill_id"},
    {"SecretDictionTalentInBattleVO.skill_id", "level_campaign.secret_diction_talent_up.skill_id"},
    {"TalentTaskVO.desc", "string", Field::Needed},
};

}  // namespace

namespace content_features {
extern const ContentFeature star_map{.references = star_map_references};
}

}  // namespace game
