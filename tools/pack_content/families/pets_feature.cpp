#include "tools/pack_content/content_feature.h"

namespace game {

namespace {

constexpr Reference references[] = {
    {"PetAccessoriesLevel.trigger_id", "gve_pet_config.buff_pool.id"},
    {"PlayerConfigVO.default_pet_id", "gve_pet_config.pet"},
    {"PetDataVO.name", "string"},
    {"PetDataVO.pet_buff_desc", "string"},
    {"S2C_GvePetPackage.gve_card_package", "gve_pet_config.pet"},
};

constexpr ArtKind art[] = {
    {"pet", "enemies", "pet/*/portrait", ArtKind::Part::Whole},
    {"pet", "heads", "pet/*/icon", ArtKind::Part::Head},
};

}  // namespace

namespace content_features {
extern const ContentFeature pets{.references = references, .art = art};
}

}  // namespace game
