/*
 * Draws from the lucky finds of a 1v1 duel and compares who can come before and after a hero is
 * made. The helper, run inside the battle through Do, makes a hundred draws for player 1 and
 * returns the distinct hero ids.
 */
#include <gmock/gmock.h>
#include <set>

#include "battle/commands/heroes/hero_field.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/pvp_players.h"
#include "tests/battle/test_battle.h"

namespace game {
namespace {

constexpr int32_t me = 1;

// Whom a player of duels finds for whom everything is luck.
std::set<int32_t> Finds() {
    constexpr int32_t population_level = 5;
    auto& player = dynamic_cast<PvpPlayerInGameVO&>(*PlayerInGameManager::GetPlayer(me));
    player.current_lucky_value = 100;
    std::set<int32_t> finds;
    for (int32_t draw = 0; draw < 100; ++draw) {
        player.next_lucky_need_num = 0;
        finds.insert(player.UpdateLucky(population_level));
    }
    return finds;
}

TEST(LuckyFinds, BringWhoSuitsTheHeroesOnTheField) {
    constexpr int32_t of_the_sea = 602100, of_thunder = 602200, of_ice = 602500;
    TestBattle::Options options{.mode = GameMode::pvp_1v1, .season_heroes = {600100, 600200}};
    for (const int32_t hero : {of_the_sea, of_thunder, of_ice}) {
        options.season_heroes.push_back(hero);
        options.room_player.gve_hero_list[hero].id = hero;
    }
    TestBattle battle(options);
    battle.Play(5);
    // The set sorts the ids in ascending order, so ElementsAre can name them one after another; a
    // hundred draws leave room for each of the four to turn up.
    EXPECT_THAT(battle.Do(Finds), testing::ElementsAre(600100, of_the_sea, of_thunder, of_ice));
    battle.Do([] { InGameShopManager::DoMakeHero(me, of_the_sea, 0, 0, 0, 0); });
    EXPECT_THAT(battle.Do(Finds), testing::ElementsAre(of_thunder, of_ice));
}

}  // namespace
}  // namespace game
