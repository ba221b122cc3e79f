/*
 * Tells the packer what the fields of enemy records refer to, and that one picture of an enemy
 * yields a portrait and an icon.
 */
#include "tools/pack_content/content_feature.h"

namespace game {

namespace {

using Field = Reference::Field;

constexpr Reference enemy_references[] = {
    {"EnemyVO.prefab", "enemy_config.enemy_prefab", Field::Needed},
    {"EnemyVO.damage_summon", "", Field::Needed},  // with 0 a summoned fighter would hold it for ever
    {"EnemyPrefabVO.name", "string"},
    {"EnemyPrefabVO.desc", "string"},
};

// Because of the Head part, a row of this kind must give x, y and size.
constexpr ArtKind enemy_art[] = {
    {"enemy", "enemies", "enemy/*/portrait", ArtKind::Part::Whole},
    {"enemy", "heads", "enemy/*/icon", ArtKind::Part::Head},
};

}  // namespace

namespace content_features {
extern const ContentFeature enemies{.references = enemy_references, .art = enemy_art};
}

}  // namespace game
