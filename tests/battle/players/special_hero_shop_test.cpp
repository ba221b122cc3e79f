#include <gmock/gmock.h>

#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/players/player_in_game_manager.h"
#include "tests/battle/test_battle.h"

namespace game {
namespace {

// A perk brings it. New players have few heroes who could come.
TEST(SpecialHeroShop, OffersWhomeverThePlayerHas) {
    constexpr int32_t me = 1, purple = 1;
    TestBattle::Options options{
        .mode = GameMode::gve, .battle_level = 3, .season_heroes = {600100, 600200, 602900}};
    options.room_player.gve_hero_list[602900].id = 602900;
    TestBattle battle(options);
    battle.Play(5);
    const auto offers = [&] {
        return battle.Do([] {
            const auto shop = PlayerInGameManager::GetPlayer(me)->special_hero_shop.GetReadOnlyArray();
            return std::vector<int32_t>(shop.begin(), shop.end());
        });
    };
    EXPECT_THAT(offers(), testing::IsEmpty());
    battle.Do([] {
        BuffManagerV2::Instance().AddBuff({.source = me,
                                           .target = me,
                                           .ppline_id = -1,
                                           .type = TriggerBuffType::special_hero_shop,
                                           .BuffValue = purple});
    });
    battle.Play(5);
    EXPECT_THAT(offers(), testing::UnorderedElementsAre(600200, 602900));
}

}  // namespace
}  // namespace game
