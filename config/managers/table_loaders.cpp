#include "config/managers/table_loaders.h"

#include <algorithm>
#include <iterator>

#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/battles/buff_config_manager.h"
#include "config/managers/battles/enemy_config_manager.h"
#include "config/managers/battles/hykes_config_manager.h"
#include "config/managers/battles/parallel_behavior_config_manager.h"
#include "config/managers/battles/random_event_config_manager.h"
#include "config/managers/battles/robot_config_manager.h"
#include "config/managers/battles/trigger_config_manager_v2.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/element_card_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_growth_config_managers.h"
#include "config/managers/heroes/magic_formation_config_manager.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "config/managers/heroes/skill_config_manager.h"
#include "config/managers/heroes/wing_config_manager.h"
#include "config/managers/items/emoji_config_manager.h"
#include "config/managers/items/gacha_config_managers.h"
#include "config/managers/items/gve_shop_config_manager.h"
#include "config/managers/items/item_config_manager.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"
#include "config/managers/levels/fair_tower_config_manager.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/levels/pvp_level_campaign_config_manager.h"
#include "config/managers/levels/raid_config_manager.h"
#include "config/managers/levels/stone_config_manager.h"
#include "config/managers/levels/stone_story_config_manager.h"
#include "config/managers/levels/tower_config_manager.h"
#include "config/managers/levels/world_boss_config_manager.h"
#include "config/managers/lobby/alliance_war_map_config_manager.h"
#include "config/managers/lobby/annal_config_manager.h"
#include "config/managers/lobby/battle_pass_config_manager.h"
#include "config/managers/lobby/event_config_managers.h"
#include "config/managers/lobby/guild_config_manager.h"
#include "config/managers/lobby/player_config_manager.h"
#include "config/managers/lobby/playwith_config_manager.h"
#include "config/managers/lobby/resource_config_managers.h"
#include "config/managers/lobby/system_config_manager.h"
#include "config/managers/steps/guide_config_manager.h"
#include "config/managers/steps/story_dialogue_config_manager.h"
#include "config/managers/steps/tutorial_config_managers.h"
#include "engine/core/error.h"
#include "engine/core/text.h"
#include "engine/io/files.h"

namespace game {

namespace {

template <class Manager>
constexpr TableLoader Loads(std::string_view file, AtStart at_start = AtStart::Wait) {
    return {file, []() -> tolvi::ManifestFile& { return Manager::Instance(); }, at_start};
}

constexpr TableLoader loaders[] = {
    Loads<AllianceWarMapConfigManager>("alliance_war_map.bytes"),
    Loads<AnnalConfigManager>("annal_config.bytes"),
    Loads<BattlePassConfigManager>("battlepass_config.bytes"),
    Loads<BossBattleConfigManager>("boss_battle_config.bytes"),
    Loads<BSYZBattleConfigManager>("bsyz_battle_config.bytes"),
    Loads<BSYZLevelCampaignConfigManager>("bsyz_level_campaign.bytes"),
    Loads<BuffConfigManager>("buff_config.bytes"),
    Loads<CardConfigManager>("card_config.bytes"),
    Loads<DevicesConfigManager>("devices_config.bytes"),
    Loads<EcsPrefabConfigManager>("ecs_prefab_config.bytes"),
    Loads<ElementCardConfigManager>("element_card_config.bytes"),
    Loads<EmojiConfigManager>("emoji_config.bytes"),
    Loads<EndlessBattleConfigManager>("endless_battle_config.bytes"),
    Loads<EndlessLevelCampaignConfigManager>("endless_level_campaign.bytes"),
    Loads<EnemyConfigManager>("enemy_config.bytes"),
    Loads<EventConfigManager>("event_config.bytes"),
    Loads<FairTowerConfigManager>("fair_tower_config.bytes"),
    Loads<GachaShopConfigManager>("gacha_shop.bytes"),
    Loads<GuideConfigManager>("guide_config.bytes"),
    Loads<GuildConfigManager>("guild_config.bytes"),
    Loads<GveBattleConfigManager>("gve_battle_config.bytes"),
    Loads<PetConfigManager>("gve_pet_config.bytes"),
    Loads<GveShopConfigManager>("gve_shop.bytes"),
    Loads<HeroConfigManager>("hero_config.bytes"),
    Loads<DispatchConfigManager>("hero_dispatch.bytes"),
    Loads<HeroEquipPartConfigManager>("hero_equip_part.bytes"),
    Loads<HeroResonanceConfigManager>("hero_resonance.bytes"),
    Loads<HykesConfigManager>("hykes_config.bytes"),
    Loads<ItemConfigManager>("item.bytes"),
    Loads<JSKPBattleConfigManager>("jskp_battle_config.bytes"),
    Loads<JSKPLevelCampaignConfigManager>("jskp_level_campaign.bytes"),
    Loads<LevelCampaignConfigManager>("level_campaign.bytes"),
    Loads<LoadingConfigManager>("loading.bytes"),
    Loads<MagicFormationConfigManager>("magic_formation.bytes"),
    Loads<MgveBattleConfigManager>("mgve_battle_config.bytes"),
    Loads<MGveLevelCampaignConfigManager>("mgve_level_campaign.bytes"),
    Loads<PlaywithConfigManager>("play_with_config.bytes"),
    Loads<PlayerConfigManager>("player_config.bytes"),
    Loads<PrologueBattleConfigManager>("prologue_battle_config.bytes"),
    Loads<SinglePrologueLevelCampaignConfigManager>("prologue_level_campaign.bytes"),
    Loads<PvpBattleConfigManager>("pvp_battle_config.bytes"),
    Loads<PVPLevelCampaignConfigManager>("pvp_level_campaign.bytes"),
    Loads<RaidBattleConfigManager>("raid_battle_config.bytes"),
    Loads<RaidConfigManager>("raid_config.bytes"),
    Loads<RandomEventConfigManager>("random_event_config.bytes"),
    Loads<RobotConfigManager>("robot_config.bytes"),
    Loads<ShopConfigManager>("shop_config.bytes"),
    Loads<SkillConfigManager>("skill_config.bytes"),
    Loads<SoundConfigManager>("sound.bytes"),
    Loads<StoneConfigManager>("stone.bytes"),
    Loads<StoneBattleConfigManager>("stone_battle_config.bytes"),
    Loads<StoneStoryConfigManager>("stone_story.bytes"),
    Loads<StoryBattleConfigManager>("story_battle_config.bytes"),
    Loads<StoryLevelCampaignConfigManager>("story_level_campaign.bytes"),
    Loads<StoryDialogueConfigManager>("storydialogue_config.bytes", AtStart::GoOn),
    Loads<SystemConfigManager>("system_config.bytes"),
    Loads<TowerBattleConfigManager>("tower_battle_config.bytes"),
    Loads<TowerConfigManager>("tower_config.bytes"),
    Loads<TriggerConfigManagerV2>("trigger_configV2.bytes"),
    Loads<TutorialBaseConfigManager>("tutorial_base_config.bytes"),
    Loads<TutorialBattleConfigManager>("tutorial_battle_config.bytes"),
    Loads<TutorialMainConfigManager>("tutorial_main_config.bytes"),
    Loads<UpGachaConfigManager>("upgacha_heroes_card_pool_config.bytes"),
    Loads<WingConfigManager>("wing.bytes"),
    Loads<WorldBossConfigManager>("world_boss.bytes"),
    Loads<YLQYBattleConfigManager>("ylqy_battle_config.bytes"),
    Loads<YLQYLevelCampaignConfigManager>("ylqy_level_campaign.bytes"),
};

}  // namespace

std::span<const TableLoader> TableLoaders() {
    return loaders;
}

void ReadTables(const std::string& folder) {
    const auto read = [&](std::string_view file, tolvi::ManifestFile& manager) {
        const auto bytes = engine::ReadFile(engine::Concat(folder, '/', file));
        if (!bytes || !manager.Read(*bytes)) {
            engine::Throw(engine::ErrorKind::Io, engine::Concat("cannot read the table ", file));
        }
    };
    for (const TableLoader& table : loaders) read(table.file, table.manager());
    read("behavior/pvp.bytes", ParallelBehaviorConfigManager::Instance());
}

const TableLoader* FindTableLoader(std::string_view file) {
    const auto* found = std::ranges::find(loaders, file, &TableLoader::file);
    return found == std::end(loaders) ? nullptr : found;
}

}  // namespace game

INSTANCE(game::BuffConfigManager)
INSTANCE(game::EmojiConfigManager)
INSTANCE(game::DispatchConfigManager)
INSTANCE(game::EventConfigManager)
INSTANCE(game::FairTowerConfigManager)
INSTANCE(game::GveShopConfigManager)
INSTANCE(game::HeroEquipPartConfigManager)
INSTANCE(game::HeroResonanceConfigManager)
INSTANCE(game::HykesConfigManager)
INSTANCE(game::PlaywithConfigManager)
INSTANCE(game::RandomEventConfigManager)
INSTANCE(game::DevicesConfigManager)
INSTANCE(game::DownLoadConfigManager)
INSTANCE(game::EcsPrefabConfigManager)
INSTANCE(game::LoadingConfigManager)
INSTANCE(game::PreDownloadConfigManager)
INSTANCE(game::SoundConfigManager)
INSTANCE(game::WorldBossConfigManager)
