#include "config/managers/table_loaders.h"

#include "config/managers/annal_config_manager.h"
#include "config/managers/battle_pass_config_manager.h"
#include "config/managers/event_config_managers.h"
#include "config/managers/fair_tower_config_manager.h"
#include "config/managers/gacha_config_managers.h"
#include "config/managers/guide_config_manager.h"
#include "config/managers/guild_config_manager.h"
#include "config/managers/gve_shop_config_manager.h"
#include "config/managers/hero_config_manager.h"
#include "config/managers/raid_config_manager.h"
#include "config/managers/random_event_config_manager.h"
#include "config/managers/shop_config_manager.h"
#include "config/managers/stone_config_manager.h"
#include "config/managers/stone_story_config_manager.h"
#include "config/managers/story_dialogue_config_manager.h"
#include "config/managers/system_config_manager.h"
#include "config/managers/tower_config_manager.h"
#include "config/managers/tutorial_config_managers.h"
#include "config/managers/world_boss_config_manager.h"

namespace game {

namespace {

template <class Manager>
constexpr TableLoader Loads(std::string_view file) {
    return {file, []() -> tolvi::ManifestFile& { return Manager::Instance(); }};
}

constexpr TableLoader loaders[] = {
    Loads<AnnalConfigManager>("annal_config.bytes"),
    Loads<BattlePassConfigManager>("battlepass_config.bytes"),
    Loads<EventConfigManager>("event_config.bytes"),
    Loads<FairTowerConfigManager>("fair_tower_config.bytes"),
    Loads<GachaShopConfigManager>("gacha_shop.bytes"),
    Loads<GuideConfigManager>("guide_config.bytes"),
    Loads<GuildConfigManager>("guild_config.bytes"),
    Loads<GveShopConfigManager>("gve_shop.bytes"),
    Loads<HeroConfigManager>("hero_config.bytes"),
    Loads<DispatchConfigManager>("hero_dispatch.bytes"),
    Loads<RaidConfigManager>("raid_config.bytes"),
    Loads<RandomEventConfigManager>("random_event_config.bytes"),
    Loads<ShopConfigManager>("shop_config.bytes"),
    Loads<StoneConfigManager>("stone.bytes"),
    Loads<StoneStoryConfigManager>("stone_story.bytes"),
    Loads<StoryDialogueConfigManager>("storydialogue_config.bytes"),
    Loads<SystemConfigManager>("system_config.bytes"),
    Loads<TowerConfigManager>("tower_config.bytes"),
    Loads<TutorialBaseConfigManager>("tutorial_base_config.bytes"),
    Loads<TutorialBattleConfigManager>("tutorial_battle_config.bytes"),
    Loads<TutorialMainConfigManager>("tutorial_main_config.bytes"),
    Loads<UpGachaConfigManager>("upgacha_heroes_card_pool_config.bytes"),
    Loads<WorldBossConfigManager>("world_boss.bytes"),
};

}  // namespace

std::span<const TableLoader> TableLoaders() {
    return loaders;
}

}  // namespace game
