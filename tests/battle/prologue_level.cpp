/*
 * Plays a prologue level from the sample content with chosen heroes, or with waves the caller
 * supplies. Both constructors gather the options, start the battle and then listen for its result,
 * so that the listener is there before the caller plays a frame. Afterwards heroes are placed and
 * damage is read through Do, both for player 1.
 */
#include "tests/battle/prologue_level.h"

#include <utility>

#include "battle/commands/heroes/hero_field.h"
#include "battle/loop/battle_events.h"
#include "battle/statistics/statistics_manager.h"
#include "config/records/maps.h"
#include "engine/core/text.h"
#include "net/messages/battle_records.h"
#include "net/messages/items.h"
#include "net/messages/new_player.h"
#include "tests/support/table_file.h"
#include "tools/pack_content/sample_content.h"

namespace game {

namespace {

BattleSpawnsConfigVO WavesOf(int32_t level) {
    return TableOf<BattleSpawnsConfigVO>(
        SampleContent().Resource(engine::Concat("battle_spawns/p", level, ".bytes")));
}

}  // namespace

PrologueLevel::PrologueLevel(int32_t level, const std::vector<int32_t>& heroes, int32_t seed)
    : TestBattle(OptionsOf(level, heroes, seed, WavesOf(level))) {
    HearTheEnd();
}

// Supplied waves are played as level 1 with the fixed seed 7.
PrologueLevel::PrologueLevel(const std::vector<int32_t>& heroes, BattleSpawnsConfigVO spawns)
    : TestBattle(OptionsOf(1, heroes, 7, std::move(spawns))) {
    HearTheEnd();
}

TestBattle::Options PrologueLevel::OptionsOf(int32_t level, const std::vector<int32_t>& heroes, int32_t seed,
                                             BattleSpawnsConfigVO spawns) {
    Options options{.mode = GameMode::single_prologue,
                    .battle_level = level,
                    .seed = seed,
                    .map = std::make_shared<const BattleMap>(
                        TableOf<MapDataConfigVO>(SampleContent().Resource("map/m3.bytes"))),
                    .spawns = std::move(spawns),
                    .season_heroes = heroes};
    // Clears the heroes that the options start with, so that the player owns exactly those passed
    // in.
    options.room_player.gve_hero_list = {};
    for (const int32_t hero : heroes) options.room_player.gve_hero_list[hero].id = hero;
    return options;
}

BattleSpawnsConfigVO PrologueLevel::Crowd() {
    BattleSpawnsConfigVO spawns;
    EnemyVO& walker = spawns.enemys.Add("walker");
    walker = WavesOf(1).enemys["moss_1"];
    // The assignment above copied the other enemy's id as well, so it is set again to match the
    // key and the enemy_id below.
    walker.id = "walker";
    walker.hp = 1'000'000'000;
    spawns.spawns.Add() = {
        .enemy_id = "walker", .wave = 1, .count = 12, .interval = 40, .spawn_enemy_time = 1};
    return spawns;
}

std::vector<int32_t> PrologueLevel::FirstHeroes() {
    const NewPlayer player(SampleContent().Resource("new_player.bytes"));
    return player.Of(S2C_MESSAGE_TYPE::PACKAGE_GVE_HERO_SYNC).gve_card_package.Keys();
}

void PrologueLevel::HearTheEnd() const {
    Do([&] {
        EVENT_DEFINE::SINGLE_PROLOGUE_BATTLE_RESULT.Listen(
            engine::Callback<void(const C2S_SendGVEBattleResult&)>(
                [end = end_](const C2S_SendGVEBattleResult& result) {
                    // The first result stands; a later one finds the value no longer NotYet and is
                    // ignored. The listener holds its own copy of end_, not the level itself.
                    if (*end == End::NotYet) *end = result.is_win ? End::Won : End::Lost;
                }));
    });
}

int32_t PrologueLevel::Place(int32_t hero, int32_t pad, int32_t star) const {
    return Do([&] { return InGameShopManager::DoMakeHero(1, hero, star, 1, 0, pad); });
}

int64_t PrologueLevel::Damage() const {
    return Do([] { return StatisticsManager::Instance().GetPlayerStaisVO(1)->damage.Get().ToLong(); });
}

}  // namespace game
