#include <algorithm>
#include <gtest/gtest.h>
#include <vector>

#include "battle/commands/heroes/hero_place_commands.h"
#include "battle/commands/waves_commands.h"
#include "battle/loop/battle_events.h"
#include "config/managers/battles/battle_config.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/records/maps.h"
#include "engine/core/text.h"
#include "tests/battle/sample_tables.h"
#include "tests/battle/test_battle.h"
#include "tests/support/table_file.h"
#include "tools/pack_content/sample_content.h"

// The levels of climbs, as they are fought by somebody who puts all his heroes onto the first pads.
namespace game {
namespace {

using engine::Concat;

struct Party {
    std::vector<int32_t> heroes;
    int32_t level = 1;                    // of the climb: heroes have a star for each
    std::vector<int32_t> equipment = {};  // one for each hero, as far as it goes
    std::vector<int32_t> perks = {}, relics = {};
};

TestBattle::Options BattleOf(int32_t battle_level, const Party& party, int32_t players) {
    LoadSampleTables();
    const BattleConfigVO* level = TowerBattleConfigManager::Instance().GetBattleConfigVO(battle_level);
    S2C_TowerBattlePlayerInfo player{
        .session_id = 1, .buffs = party.perks, .tower_level = party.level, .hp = 20};
    for (const int32_t relic : party.relics) player.collections[relic] = 1;
    for (size_t seat = 0; seat < party.heroes.size(); ++seat) {
        S2C_TowerBattleHeroInfo& hero = player.battle_array[static_cast<int32_t>(seat)];
        hero = {.id = party.heroes[seat], .star = std::min(party.level - 1, 4)};
        if (seat < party.equipment.size()) hero.wearing_equips[0] = party.equipment[seat];
    }
    const PackedContent& content = SampleContent();
    return {.battle_level = battle_level,
            .players = players,
            .player = player,
            .map = std::make_shared<const BattleMap>(
                TableOf<MapDataConfigVO>(content.Resource(Concat("map/", level->map_key, ".bytes")))),
            .spawns = TableOf<BattleSpawnsConfigVO>(
                content.Resource(Concat("battle_spawns/", level->spawns_path, ".bytes")))};
}

// What is left of 20; 0 when the battle is lost. Of several players, so many do something.
int32_t Fight(int32_t battle_level, const Party& party, int32_t players = 1, int32_t fighters = 1) {
    TestBattle battle(BattleOf(battle_level, party, players));
    int32_t hp_left = -1;
    battle.Do([&] {
        EVENT_DEFINE::TOWER_BATTLE_RESULT.Listen(engine::Callback<void(ExitGameType, int32_t)>(
            [&](ExitGameType result, int32_t hp) { hp_left = result == ExitGameType::Win ? hp : 0; }));
    });
    int32_t pad = 0;
    for (int32_t fighter = 1; fighter <= fighters; ++fighter) {
        for (const int32_t hero : party.heroes)
            battle.Command(1 + pad, fighter, command::shangzhen_by_skin(hero, pad)), ++pad;
    }
    battle.Command(30, 1, command::make_enemy());
    for (int32_t seconds = 0; hp_left < 0 && seconds < 300; seconds += 10) battle.Play(300);
    return hp_left;
}

// The first battle of a climb is one for the joy of it.
TEST(TowerLevels, AnyFirstHeroesWinTheFirst) {
    const int32_t blue[] = {603600, 604000, 604100, 604300}, purple[] = {602800, 602900, 603500};
    for (size_t a = 0; a < 4; ++a) {
        for (size_t b = a + 1; b < 4; ++b) {
            for (size_t without = 0; without < 3; ++without) {
                const Party party{{purple[(without + 1) % 3], purple[(without + 2) % 3], blue[a], blue[b]}};
                EXPECT_GE(Fight(111, party), 15) << party.heroes[0] << ' ' << party.heroes[1];
            }
        }
    }
}

// Who recruits and grows on the way gets to the top, the others don't.
TEST(TowerLevels, GrowWithWhoClimbs) {
    const std::vector<int32_t> first = {603500, 602900, 604100, 604300};
    std::vector<int32_t> five = first, six, eight;
    five.push_back(602800);
    six = five;
    six.push_back(602000);
    eight = six;
    eight.insert(eight.end(), {601900, 603600});
    const struct {
        int32_t battle_level;
        Party party;
        int32_t least_hp, most_hp;
    } rows[] = {
        {112, {five, 2}, 15, 20}, {113, {five, 3}, 10, 19},  {121, {six, 4}, 15, 20},
        {122, {six, 5}, 12, 20},  {123, {eight, 5}, 10, 20}, {123, {first, 3}, 0, 0},
        {212, {five, 2}, 5, 20},  {223, {eight, 5}, 1, 20},  {323, {first, 5}, 0, 0},
    };
    for (const auto& row : rows) {
        const int32_t hp = Fight(row.battle_level, row.party);
        EXPECT_GE(hp, row.least_hp) << row.battle_level << " with " << row.party.heroes.size();
        EXPECT_LE(hp, row.most_hp) << row.battle_level << " with " << row.party.heroes.size();
    }
}

// Who comes alone, or with somebody who only watches, loses.
TEST(TowerLevels, TwoBeatTheGuardsOfTwo) {
    const std::vector<int32_t> five = {603500, 602900, 604100, 604300, 602800};
    std::vector<int32_t> six = five;
    six.push_back(602000);
    const struct {
        int32_t battle_level;
        Party party;
    } rows[] = {{1113, {five, 3}}, {1123, {six, 5}}, {1213, {five, 4}}};
    for (const auto& row : rows) {
        EXPECT_GE(Fight(row.battle_level, row.party, 2, 2), 8) << row.battle_level;
        EXPECT_LT(Fight(row.battle_level, row.party, 2, 1), 8) << row.battle_level;
    }
}

// Each defends the base by his own client's account of it.
TEST(TowerLevels, TwoSeeTheSameBattle) {
    constexpr int32_t frame_time = 33, frames = 1500;
    const std::vector<int32_t> heroes = {603500, 602900, 604100};
    std::vector<uint64_t> digests;
    for (const int32_t client : {1, 2}) {
        TestBattle::Options options = BattleOf(1113, {heroes, 3}, 2);
        options.client = client;
        TestBattle battle(options);
        for (int32_t index = 1; index <= frames; ++index) {
            D2D_SyncFrameAction frame{.frame_index = index};
            if (index == 1) {
                int32_t pad = 0;
                for (const int32_t player : {1, 2}) {
                    for (const int32_t hero : heroes)
                        frame.actions.push_back(
                            {.session_id = player, .cmds = command::shangzhen_by_skin(hero, pad++)});
                }
                frame.actions.push_back({.session_id = 2, .cmds = command::make_enemy()});
            }
            battle.Do([&] {
                BattleSyncFrameManager::Instance().AddBattleFrame(frame);
                BattleSyncFrameManager::Instance().ProgressFrame(int64_t{index} * frame_time);
            });
        }
        EXPECT_GT(battle.Frame(), frames - 100);
        digests.push_back(battle.Digest());
    }
    EXPECT_EQ(digests[0], digests[1]);
}

// Perks, relics and equipment are worth their price.
TEST(TowerLevels, WhatIsFoundHelps) {
    const std::vector<int32_t> heroes = {603500, 602900, 604100, 604300, 602800};
    // Health after battles that are a little too hard.
    const auto left = [&](const Party& party) {
        int32_t hp = 0;
        for (const int32_t battle_level : {113, 121, 122}) {
            for (const int32_t level : {2, 3}) {
                Party grown = party;
                grown.heroes = heroes;
                grown.level = level;
                hp += Fight(battle_level, grown);
            }
        }
        return hp;
    };
    const int32_t without = left({});
    const std::pair<const char*, Party> rows[] = {
        {"attack speed", {.perks = {61}}},
        {"damage", {.perks = {62}}},
        {"critical hits", {.perks = {63}}},
        {"the horn", {.relics = {1}}},
        {"the lamp", {.relics = {2}}},
        {"the grindstone", {.relics = {3}}},
        {"the feather", {.relics = {5}}},
        {"the bow string", {.relics = {7}}},
        {"swords and staffs", {.equipment = {103, 303, 103, 303, 203}}},
    };
    for (const auto& [name, party] : rows) EXPECT_GT(left(party), without) << name;
}

}  // namespace
}  // namespace game
