#include <gtest/gtest.h>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <utility>

#include "battle/loop/battle_events.h"
#include "config/managers/battles/battle_config.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/records/maps.h"
#include "config/records/story_dialogue.h"
#include "engine/core/text.h"
#include "tests/battle/sample_tables.h"
#include "tests/battle/test_battle.h"
#include "tools/pack_content/sample_content.h"

namespace game {
namespace {

template <class Record>
Record Packed(std::string_view file) {
    return TableOf<Record>(SampleContent().Resource(engine::Concat(file, ".bytes")));
}

// By six who fill the field, have all stars, and no more than they need to be of this level.
bool Wins(int32_t story_level, int32_t hero_level) {
    constexpr std::pair<int32_t, int32_t> placed[] = {{601900, 3}, {602000, 4}, {601700, 6},
                                                      {602300, 1}, {602900, 2}, {600200, 0}};
    constexpr int32_t levels_of_a_quality = 10, longest = 400 * 30;
    LoadSampleTables();
    const BattleConfigVO& level = *StoryBattleConfigManager::Instance().GetBattleConfigVO(story_level);
    TestBattle::Options options{
        .mode = GameMode::story,
        .battle_level = story_level,
        .player = {.session_id = 1, .tower_level = 6, .hp = 20},
        .map =
            std::make_shared<const BattleMap>(Packed<MapDataConfigVO>(engine::Concat("map/", level.map_key))),
        .spawns = Packed<BattleSpawnsConfigVO>(engine::Concat("battle_spawns/", level.spawns_path))};
    options.room_player.gve_hero_list = {};
    int32_t place = 0;
    for (const auto& [hero, pad] : placed) {
        const int32_t grown = hero_level - 1, quality = grown / levels_of_a_quality;
        options.season_heroes.push_back(hero);
        options.room_player.gve_hero_list[hero] = {.id = hero, .level = grown, .quality = quality};
        options.player.battle_array[place++] = {
            .id = hero, .max_level = grown, .quality = quality, .star = 4};
    }
    std::optional<ExitGameType> end;
    const engine::Callback<void(ExitGameType)> keep([&](ExitGameType result) { end = result; });
    TestBattle battle(options);
    battle.Do([&] { EVENT_DEFINE::STORY_BATTLE_RESULT.Listen(keep); });
    int32_t frame = 1;
    for (const auto& [hero, pad] : placed) battle.Command(frame++, 1, D2D_CommondVO{{4, hero, pad}});
    battle.Command(30, 1, D2D_CommondVO{{309}});
    while (!end && battle.Frame() < longest) battle.Play(30);
    return end == ExitGameType::Win;
}

// The story says of each level that heroes of the same level are right for it.
TEST(StoryGrowth, LevelsAskForHeroesOfTheirOwnLevel) {
    for (const int32_t level : {12, 24, 36, 48}) {
        EXPECT_TRUE(Wins(level, level + 3)) << level;
        EXPECT_FALSE(Wins(level, level * 3 / 4)) << level;
    }
}

// The page of a level shows who comes, and the boss last.
TEST(StoryGrowth, PagesShowWhoComes) {
    LoadSampleTables();
    const auto& pages = StoryLevelCampaignConfigManager::Instance();
    for (const StoryLevelInfo& page : pages.GetLevelInfos()) {
        const BattleConfigVO& level = *StoryBattleConfigManager::Instance().GetBattleConfigVO(page.level);
        const auto come = Packed<BattleSpawnsConfigVO>(engine::Concat("battle_spawns/", level.spawns_path));
        const auto figure = [&](const auto& spawn) { return come.enemys.Find(spawn.enemy_id)->prefab; };
        std::set<std::string> expected, shown;
        for (const auto& spawn : come.spawns) expected.insert(figure(spawn));
        for (const int32_t id : page.enemyinfo) shown.insert(pages.GetEnemyInfo(id)->icon);
        EXPECT_EQ(shown, expected) << page.level;
        EXPECT_EQ(pages.GetEnemyInfo(page.enemyinfo.back())->icon,
                  figure(come.spawns[come.spawns.Count() - 1]))
            << page.level;
    }
}

// Who speaks of an enemy waits for him.
TEST(StoryGrowth, TalksAreOfWhoComes) {
    LoadSampleTables();
    const auto talks = Packed<StoryDialogueConfigVO>("storydialogue_config");
    for (const StoryDialogueLevelVO& told : talks.level) {
        if (told.steps.empty()) continue;
        const BattleConfigVO& level = *StoryBattleConfigManager::Instance().GetBattleConfigVO(told.id);
        const auto come = Packed<BattleSpawnsConfigVO>(engine::Concat("battle_spawns/", level.spawns_path));
        for (const std::string& step : told.steps) {
            for (const std::string& id : talks.step.Find(step)->conditions) {
                const StoryDialogueConditionVO& awaited = *talks.condition.Find(id);
                if (awaited.condition_type != "makeenemy") continue;
                EXPECT_TRUE(come.enemys.Find(awaited.condition_value[0])) << step;
            }
        }
    }
}

}  // namespace
}  // namespace game
