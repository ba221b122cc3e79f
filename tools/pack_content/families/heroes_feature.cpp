/*
 * Describes heroes, skins, skills and their equipment to the packer: which fields refer to which
 * tables or texts, which lists are searched by id, and what becomes of the pictures. The three
 * arrays hold data alone and reach the packer through the heroes object at the end.
 */
#include "tools/pack_content/content_feature.h"

namespace game {

namespace {

using Field = Reference::Field;

// The first two rows point at each other, so a hero added to one table needs its entry in the
// other too. SkinDataVO.skill_id has a row for each of two tables, which differs from one row with
// "or", where a single match is enough. A row without Field::Needed allows the field to be absent.
constexpr Reference hero_references[] = {
    {"HeroConfigVO.hero", "card_config.hero_level_property"},
    {"CardConfigVO.hero_level_property", "hero_config.hero"},
    {"HeroDataVO.fetters_id", "hero_config.fetters"},
    {"HeroDataVO.attack_sound", "sound.sound_list"},
    {"HeroDataVO.attack_hit_sfx", "sound.sound_list"},
    {"SkinDataVO.hero_config_id", "hero_config.hero", Field::Needed},
    {"SkinDataVO.skill_id", "hero_config.skill"},
    {"SkinDataVO.skill_id", "skill_config.skill_map"},
    {"SkinDataVO.hero_sound", "sound.sound_list"},
    {"SkinDataVO.skin_trigger_id", "hero_config.skin_buff"},
    {"SkinDataVO.change_heros", "hero_config.skin_list.skin_id"},
    {"FettersDataVO.hero_compose", "hero_config.skin_list.skin_id"},
    {"*.bullet_id", "hero_config.bullet"},
    {"HeroAccessoriesLevelVO.trigger_id", "card_config.buff_pool.id"},
    {"SkillDataVO.skill_damage_id", "hero_config.skill_damage_map"},
    {"ShopConfigVO.hero_shop_list", "hero_config.hero"},
    {"ShopConfigVO.lucky_hero_shop", "hero_config.hero"},
    {"LuckyHeroShopVO.purple", "hero_config.hero"},
    {"LuckyHeroShopVO.orange", "hero_config.hero"},
    {"HeroConfigVO.special_hero", "hero_config.hero"},
    {"SpecialHeroVO.hero_special_id", "hero_config.hero"},
    {"EquipmentConfigVO.hero_config_id", "hero_config.hero"},
    {"EquipmentConfigVO.name", "string"},
    {"EquipmentConfigVO.desc", "string"},
    {"FettersDataVO.name", "string"},
    {"FettersDataVO.desc", "string"},
    {"GveHeroDataPropertyVO.fetters_buff_desc", "string"},
    {"HeroConfigVO.red_skin_task", "hero_config.skin_list.skin_id"},
    {"RedSkinTask.task_id", "hero_config.unlock_task", Field::Needed},
    {"UnlockTaskVO.desc", "string"},
    {"SkinDataVO.name", "string"},
    {"SkinDataVO.skin_name", "string"},
    {"SkinDataVO.desc", "string"},
    {"SkinDataVO.story", "string"},
    {"SkillDataVO.name", "string"},
    {"SkillDataVO.desc", "string"},
    {"S2C_GveHeroesPackage.gve_card_package", "hero_config.hero"},
    {"S2C_GveHeroesPackage.hero_have_skin_ids", "hero_config.skin_list.skin_id"},
    {"S2C_GveHeroInfo.wear_skin_id", "hero_config.skin_list.skin_id"},
    {"D2D_BattleArray.hero_ids", "hero_config.hero"},
    {"SkinShopVO.id", "hero_config.skin_list.skin_id"},
};

// Skins and buffs are found by these ids, so their rows may be spread over several parts of a
// table and moved about. An id has to stay the same, as others refer to it.
constexpr std::string_view hero_keys[] = {"hero_config.skin_list.skin_id", "card_config.buff_pool.id"};

// A row of the art table has one head square, so icon and card show the same cut under two
// addresses. Skills go to the same bundle as the equipment of the items family; the beginnings
// "skill/" and "equipment/" keep them apart.
constexpr ArtKind hero_art[] = {
    {"hero", "heroes", "hero/*/portrait", ArtKind::Part::Whole},
    {"hero", "heads", "hero/*/icon", ArtKind::Part::Head},
    {"hero", "heads", "hero/*/card", ArtKind::Part::Head},
    {"skill", "icons", "skill/*", ArtKind::Part::Inside},
};

}  // namespace

namespace content_features {
extern const ContentFeature heroes{.references = hero_references, .keys = hero_keys, .art = hero_art};
}

}  // namespace game
