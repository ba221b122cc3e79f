#include "tools/pack_content/content_feature.h"

namespace game {

namespace {

using Field = Reference::Field;

constexpr Reference references[] = {
    {"EnemyVO.prefab", "enemy_config.enemy_prefab", Field::Needed},
    {"EnemyPrefabVO.name", "string"},
    {"EnemyPrefabVO.desc", "string"},
};

}  // namespace

namespace content_features {
extern const ContentFeature enemies{.references = references};
}

}  // namespace game
