/*
 * Tells the packer what the fields of pets, their accessories and the gve_new_equip suits refer
 * to, and what is made of a pet's picture.
 */
#include "tools/pack_content/content_feature.h"

namespace game {

namespace {

constexpr Reference pet_references[] = {
    {"PetAccessoriesLevel.trigger_id", "gve_pet_config.buff_pool.id"},
    {"PlayerConfigVO.default_pet_id", "gve_pet_config.pet"},
    {"PetDataVO.name", "string"},
    {"PetDataVO.pet_buff_desc", "string"},
    {"PetAccessories.name", "string"},
    {"PetAccessoriesLevel.id", "gve_pet_config.pet_accessories"},
    {"PetAccessoriesLevel.trigger_desc", "string"},
    {"GveNewEquipVO.name", "string"},
    {"GveNewEquipSuitVO.equip_ids", "gve_pet_config.gve_new_equip"},
    {"GveNewEquipSuitVO.name", "string"},
    {"GveNewEquipSuitVO.desc", "string"},
    {"S2C_GvePetPackage.gve_card_package", "gve_pet_config.pet"},
};

// Portraits share the bundle "enemies" with those of the enemies. The addresses differ by their
// beginning: pet/3/portrait and enemy/3/portrait.
constexpr ArtKind pet_art[] = {
    {"pet", "enemies", "pet/*/portrait", ArtKind::Part::Whole},
    {"pet", "heads", "pet/*/icon", ArtKind::Part::Head},
};

}  // namespace

namespace content_features {
extern const ContentFeature pets{.references = pet_references, .art = pet_art};
}

}  // namespace game
