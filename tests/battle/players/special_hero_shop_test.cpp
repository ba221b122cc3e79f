/*
 * Gives a player the perk that fills the special hero shop and checks whom it offers. The helper
 * sets up a battle with the given heroes, adds the buff, plays on and returns a copy of the
 * offers, as the battle ends with the call.
 */
#include <gmock/gmock.h>

#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/players/player_in_game_manager.h"
#include "tests/battle/test_battle.h"

namespace game {
namespace {

// Whom a perk brings to a player with these heroes beside those of every test.
std::vector<int32_t> OffersTo(const std::vector<int32_t>& heroes) {
    constexpr int32_t me = 1, purple = 1;
    TestBattle::Options options{.mode = GameMode::gve, .battle_level = 3, .season_heroes = {600100, 600200}};
    for (const int32_t hero : heroes) {
        options.season_heroes.push_back(hero);
        options.room_player.gve_hero_list[hero].id = hero;
    }
    TestBattle battle(options);
    battle.Play(5);
    battle.Do([] {
        BuffManagerV2::Instance().AddBuff({.source = me,
                                           .target = me,
                                           .ppline_id = -1,
                                           .type = TriggerBuffType::special_hero_shop,
                                           .BuffValue = purple});
    });
    battle.Play(5);
    return battle.Do([] {
        const auto shop = PlayerInGameManager::GetPlayer(me)->special_hero_shop.GetReadOnlyArray();
        return std::vector<int32_t>(shop.begin(), shop.end());
    });
}

TEST(SpecialHeroShop, TakesFourHeroes) {
    // 600200 joins the given heroes, so two of them make three candidates, too few, and the shop
    // stays empty; three make exactly the four it needs. 600100 is not offered.
    EXPECT_THAT(OffersTo({602900, 602800}), testing::IsEmpty());
    EXPECT_THAT(OffersTo({602900, 602800, 602700}),
                testing::UnorderedElementsAre(600200, 602900, 602800, 602700));
}

}  // namespace
}  // namespace game
