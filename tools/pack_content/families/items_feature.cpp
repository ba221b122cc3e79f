/*
 * Tells the packer what the fields of items, resources and rewards refer to, and how pictures of
 * equipment become icons.
 */
#include "tools/pack_content/content_feature.h"

namespace game {

namespace {

// A reward may be any of four things, and its id has to be found in one of these places. The two
// literals are joined into one text, so the space after the last "or" must stay.
constexpr std::string_view things =
    "item.item or hero_config.skin_list.skin_id or card_config.hero_accessories or "
    "gve_pet_config.pet_accessories";

constexpr Reference item_references[] = {
    {"ResourceCountVO.type", "item.resource"},
    {"ItemRewardConfigVO.id", things},
    {"ItemInfo.item_name", "string"},
    {"ItemInfo.item_desc", "string"},
    {"ItemInfo.jump_type", "item.item_jump"},
    {"JumpInfo.jump_desc", "string"},
    {"ResourceInfo.resource_name", "string"},
    {"ResourceInfo.resource_desc", "string"},
    {"ResourceInfo.jump_type", "item.item_jump"},
    {"S2C_Item.pid", "item.item"},
    {"S2C_BasePackage.equip_package_map", "shop_config.equipment_config"},
    {"S2C_UserResourcesVO.type", "item.resource"},
    {"S2C_ItemReward.id", things},
};

constexpr ArtKind item_art[] = {
    {"equipment", "icons", "equipment/*", ArtKind::Part::Inside},
};

}  // namespace

namespace content_features {
extern const ContentFeature items{.references = item_references, .art = item_art};
}

}  // namespace game
