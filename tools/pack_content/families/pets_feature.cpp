#include "tools/pack_content/content_feature.h"

namespace game {

namespace {

constexpr Reference references[] = {
    {"PlayerConfigVO.default_pet_id", "gve_pet_config.pet"},
    {"PetDataVO.name", "string"},
    {"PetDataVO.pet_buff_desc", "string"},
    {"S2C_GvePetPackage.gve_card_package", "gve_pet_config.pet"},
};

}  // namespace

namespace content_features {
extern const ContentFeature pets{.references = references};
}

}  // namespace game
