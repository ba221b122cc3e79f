/*
 * Tells the packer how levels, maps, waves and stage rewards refer to each other and to texts,
 * sounds and equipment. It names no keys and no art, so in lists described here places count.
 */
#include "tools/pack_content/content_feature.h"

namespace game {

namespace {

using Field = Reference::Field;

constexpr Reference level_references[] = {
    {"*.map_key", "map/*", Field::Needed},
    {"*.map_key", "map/camera*"},
    {"*.spawns_path", "battle_spawns/*", Field::Needed},
    {"*.music_background", "sound.sound_list"},
    {"MakeEnemyDoorData.oncePath_name", "map/*.paths"},
    {"MakeEnemyDoorData.loopPaths_names", "map/*.paths"},
    {"DiTaiConfigVO.neighbour", "map/*.di_tai.diTaiConfigVOs.index"},
    {"WaveSVO.enemy_id", "battle_spawns/*.enemys", Field::Needed},
    {"BattleSpawnsConfigVO.gold_boss_info", "battle_spawns/*.enemys"},
    {"BattleSpawnsConfigVO.random_enemy", "battle_spawns/*.enemys"},
    {"RandomEnemyVO.random_enemys", "battle_spawns/*.enemys"},
    {"BuffShopVO.name", "string"},
    {"BuffShopVO.desc", "string"},
    {"LevelInfo.name", "string"},
    {"LevelInfo.chapters_name", "string"},
    {"PrologueLevelInfo.name", "string"},
    {"PrologueLevelInfo.chapters_name", "string"},
    {"PvpRankV2.name", "string"},
    {"PvpRankV2.fair_name", "string"},
    {"*.button_state", "*.battlefunction"},
    {"StageReward.reward_win_id", "*.stage_reward_info"},
    {"StageReward.reward_first_win_id", "*.stage_reward_info"},
    {"StageReward.first_wave_id", "*.stage_reward_info"},
    {"StageReward.wave_show_id", "*.stage_reward_info"},
    {"*.equipment_gacha_list", "shop_config.equipment_config"},
    {"*.smelt_equipment_gacha_list", "shop_config.equipment_config"},
    {"*.battle_equips", "shop_config.equipment_config"},
    {"*.equip_item_rewards", "shop_config.equipment_config"},
    {"SkipWaveInfo.skip_wave_title", "string"},
    {"SkipWaveInfo.skip_wave_desc", "string"},
    {"AlchemyEquipConfigVo.name", "string"},
    {"AlchemyEquipConfigVo.desc", "string"},
};

}  // namespace

namespace content_features {
extern const ContentFeature levels{.references = level_references};
}

}  // namespace game
