#include <gtest/gtest.h>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "battle/loop/battle_game_event_manager.h"
#include "battle/modes/endless/endless_random_events.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/raid/raid_tasks.h"
#include "battle/units/unit_records.h"
#include "config/managers/battles/battle_config.h"
#include "config/managers/lookup.h"
#include "config/managers/table_loaders.h"
#include "config/records/buffs.h"
#include "config/records/cards.h"
#include "config/records/endless.h"
#include "config/records/enemies.h"
#include "config/records/heroes.h"
#include "config/records/items.h"
#include "config/records/mode_campaigns.h"
#include "config/records/raid.h"
#include "config/records/shop.h"
#include "config/records/triggers.h"
#include "tests/battle/sample_tables.h"
#include "tests/support/table_file.h"
#include "tools/pack_content/sample_content.h"

// What battles know, players meet: each kind of a thing that tables number is in a level that is offered, or
// stands here with the reason why it isn't. An empty list is a good table, so that nothing else would tell.
namespace game {
namespace {

using Kinds = std::set<int32_t>;
using Dark = std::map<int32_t, const char*>;  // the reasons

void ExpectInPlay(const std::string& what, int32_t first, int32_t count, const Kinds& met, const Dark& dark) {
    for (int32_t kind = first; kind < count; ++kind) {
        const auto reason = dark.find(kind);
        if (reason == dark.end()) {
            EXPECT_TRUE(met.contains(kind)) << what << " " << kind << " is in no level that is offered";
        } else {
            EXPECT_FALSE(met.contains(kind))
                << what << " " << kind << " is met, in spite of this: " << reason->second;
        }
    }
}

template <class Table>
Table Sample(const std::string& name) {
    return TableOf<Table>(SampleContent().Resource(name + ".bytes"));
}

struct OfferedLevel {
    std::string mode;  // as in the name of its table
    const BattleConfigVO& row;
};

// Some are played by recorded battles alone.
bool IsOffered(const std::string& mode, int32_t level) {
    constexpr int32_t recorded_prologue = 3;
    if (mode == "prologue") return level != recorded_prologue;
    if (mode == "mgve") {
        const auto table = Sample<MGveLevelCampaignConfigVO>("mgve_level_campaign");
        return FirstWhere(table.level_info, [&](const MGveLevelInfo& row) { return row.level == level; });
    }
    if (mode == "endless") {
        const auto table = Sample<EndlessLevelCampaignConfigVO>("endless_level_campaign");
        return FirstWhere(table.level_to_battle,
                          [&](const EndlessLevelToBattleVO& row) { return Has(row.battle_levels, level); });
    }
    return true;
}

std::vector<OfferedLevel> OfferedLevels() {
    LoadSampleTables();
    std::vector<OfferedLevel> levels;
    for (const TableLoader& table : TableLoaders()) {
        const auto* config = dynamic_cast<const ModeBattleConfig*>(&table.manager());
        if (!config) continue;
        const std::string file(table.file);
        const std::string mode = file.substr(0, file.find("_battle_config"));
        for (const int32_t id : config->Levels()) {
            if (IsOffered(mode, id)) levels.push_back({mode, *config->GetBattleConfigVO(id)});
        }
    }
    return levels;
}

TEST(KindsInPlay, PlayersCallAllEnemiesWhereTheyFightSideBySide) {
    std::map<std::string, Kinds> met;
    for (const OfferedLevel& level : OfferedLevels()) {
        for (const ChanllengeVO& challenge : level.row.challenge_enemy) {
            if (challenge.cost) met[level.mode].insert(challenge.type);
        }
    }
    const char* formations = "its stones are for the formations of co-op";
    const char* duels = "a duel is short, and its souls come by themselves";
    const std::map<std::string, Dark> modes = {
        {"prologue", {{1, formations}}}, {"gve", {}},     {"mgve", {{1, formations}}},
        {"raid", {{1, formations}}},     {"endless", {}}, {"pvp", {{1, duels}, {2, duels}}},
    };
    for (const auto& [mode, dark] : modes)
        ExpectInPlay("in " + mode + ", challenge", 0, PlayerInGameVO::challenge_types, met[mode], dark);
    for (const auto& [mode, kinds] : met) EXPECT_TRUE(modes.contains(mode)) << mode << " has challenges, too";
}

TEST(KindsInPlay, SurprisesLieOnTheWay) {
    const auto table = Sample<GveBattleConfigVO>("gve_battle_config");
    Kinds met;
    for (const OfferedLevel& level : OfferedLevels()) {
        for (const GameEventTriggerVO& trigger : level.row.game_event_trigger) {
            for (const int32_t event : trigger.event_ids)
                met.insert(table.game_event_param.Find(event)->event_type);
        }
    }
    ExpectInPlay("event", 1, static_cast<int32_t>(GameEventType::count), met,
                 {{5, "it is the same as 3"}, {7, "it is the same as 3"}});
}

TEST(KindsInPlay, TheAbyssHasSurprises) {
    const auto table = Sample<EndlessBattleConfigVO>("endless_battle_config");
    Kinds met;
    for (const auto& [id, level] : table.level_info) {
        if (!IsOffered("endless", id)) continue;
        for (const int32_t event : level.random_events)
            met.insert(RowAt(table.endless_random_events, event)->type);
    }
    ExpectInPlay("event of the abyss", 0, EndlessRandomEventsManager::count, met, {});
}

TEST(KindsInPlay, RaidersHaveAllTasks) {
    const auto table = Sample<RaidBattleConfigVO>("raid_battle_config");
    Kinds met;
    for (const PhaseBattleVO& phase : table.phase_battle_vo) {
        for (const int32_t task : phase.task_pool_ids)
            met.insert(table.raid_in_game_task.Find(task)->task_type);
    }
    ExpectInPlay("task", 0, static_cast<int32_t>(RaidTaskType::count), met, {});
}

TEST(KindsInPlay, PerksAreOffered) {
    const auto table = Sample<HykesConfigVO>("hykes_config");
    Kinds met;
    for (const auto* lists :
         {&table.jskp_hykes_gacha_list, &table.bsyz_hykes_gacha_list, &table.tutorial_hykes_gacha_list,
          &table.gve_hykes_gacha_list, &table.raid_hykes_gacha_list, &table.endless_hykes_gacha_list,
          &table.mgve_hykes_gacha_list, &table.pvp_hykes_gacha_list, &table.fair_pvp_hykes_gacha_list}) {
        for (const std::vector<int32_t>& level : *lists) met.insert(level.begin(), level.end());
    }
    const char* older = "four others do the same, also for heroes who stand on the field";
    for (const auto& [perk, row] : table.hykes_config) {
        ExpectInPlay("perk", perk, perk + 1, met, {{61, older}, {62, older}, {63, older}, {64, older}});
    }
}

TEST(KindsInPlay, PlayersCanHaveAllSkillsOfTheirOwn) {
    const auto items = Sample<ItemConfigVO>("item");
    constexpr int32_t card = 22, lesson = 50;  // uses of things
    Kinds learned, met;
    for (const auto& [id, item] : items.item) {
        if (item.use_type == card || item.use_type == lesson) learned.insert(ItemAt(item.knapsack_use, 1));
    }
    for (const auto& [id, skill] : Sample<HeroConfigVO>("hero_config").player_skill) {
        if (learned.contains(id)) met.insert(skill.type);
    }
    const char* unknown = "no battle knows it";
    ExpectInPlay("own skill", 0, static_cast<int32_t>(PlayerSkillVO::SKILL_TYPE::count), met,
                 {{0, unknown},
                  {1, unknown},
                  {2, unknown},
                  {3, unknown},
                  {6, unknown},
                  {13, unknown},
                  {5, "pets know it by themselves"}});
}

// Each hero who can be bought in battles, with his skins.
std::vector<const SkinDataVO*> OfferedSkins(const HeroConfigVO& heroes) {
    const auto shop = Sample<ShopConfigVO>("shop_config");
    std::vector<const SkinDataVO*> skins;
    for (const SkinDataVO& skin : heroes.skin_list) {
        for (const std::vector<int32_t>& colour : shop.hero_shop_list) {
            if (Has(colour, skin.hero_config_id)) skins.push_back(&skin);
        }
    }
    return skins;
}

TEST(KindsInPlay, HeroesHaveSkills) {
    constexpr int32_t passive = 1, types = 3, ranges = 7;
    const auto heroes = Sample<HeroConfigVO>("hero_config");
    Kinds met, aimed;
    for (const SkinDataVO* skin : OfferedSkins(heroes)) {
        for (const std::string& id : {skin->skill_id, skin->passive_skill_id}) {
            const SkillDataVO* skill = heroes.skill.Find(id);
            if (!skill) continue;
            met.insert(skill->skill_type);
            if (skill->skill_type != passive) aimed.insert(skill->range_type);
        }
    }
    ExpectInPlay(
        "type of skills", 0, types, met,
        {{2, "whoever doesn't aim, as robots, would strike a place for ever that enemies pass once"}});
    ExpectInPlay("range of skills", 0, ranges, aimed, {});
}

TEST(KindsInPlay, BulletsFly) {
    constexpr int32_t ways = 6;
    const auto heroes = Sample<HeroConfigVO>("hero_config");
    const auto cards = Sample<CardConfigVO>("card_config");
    const auto triggers = Sample<TriggerConfigV2VO>("trigger_configV2");
    Kinds met;
    const auto add = [&](const std::string& id) {
        if (const BulletConfigVO* bullet = heroes.bullet.Find(id)) met.insert(bullet->trajectory_type);
    };
    for (const SkinDataVO* skin : OfferedSkins(heroes)) {
        const GveHeroLevelProperty* growth = cards.hero_level_property.Find(skin->hero_config_id);
        for (const GveHeroDataPropertyVO& quality : growth->property) add(quality.bullet_id);
    }
    for (const ActionTypeMakeBulletV2& shot : triggers.at_make_bullet)
        add(triggers.literal_string[static_cast<size_t>(shot.in_bullet_id->node_index)]);
    ExpectInPlay("way to fly", 0, ways, met, {});
}

TEST(KindsInPlay, EnemiesCome) {
    Kinds met;
    std::set<std::string> files;
    for (const OfferedLevel& level : OfferedLevels()) files.insert(level.row.spawns_path);
    for (const std::string& file : files) {
        for (const auto& [id, enemy] : Sample<BattleSpawnsConfigVO>("battle_spawns/" + file).enemys)
            met.insert(enemy.type);
    }
    ExpectInPlay("enemy", 0, EnemyType::count, met,
                 {{17, "no enemy has this number"}, {22, "each player has a last boss of his own"}});
}

}  // namespace
}  // namespace game
