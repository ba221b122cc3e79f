#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/heroes/bench_heroes.h"
#include "battle/commands/heroes/hero_field.h"
#include "battle/commands/heroes/hero_shop.h"
#include "battle/modes/pvp_data.h"
#include "battle/players/player_in_game_manager.h"
#include "tests/battle/test_battle.h"

namespace game {
namespace {

namespace Shop = InGameShopManager;
using ::testing::UnorderedElementsAre;

constexpr int32_t rare = 603600, common = 603800;

std::vector<int32_t> OffersTo(int32_t session_id) {
    EXPECT_EQ(Shop::RefreshHeroShop(session_id, false, true), Refusal::none);
    std::vector<int32_t> skins;
    for (const HeroShopVO& offer : PlayerInGameManager::GetPlayer(session_id)->hero_shop.GetReadOnlyArray()) {
        if (!offer.IsEmpty()) skins.push_back(offer.hero_skin_id);
    }
    return skins;
}

int32_t CopiesLeft(int32_t skin_id) {
    PVPGameDataInBattleManager& rules = PVPGameDataInBattleManager::Instance();
    int32_t copies = 0;
    for (; rules.HasHeroInPool(skin_id); ++copies) rules.RemoveHeroInPool(skin_id);
    rules.AddHeroInPool(skin_id, copies);
    return copies;
}

// What one player is offered, or has, is missing to the other.
TEST(PoolShop, PlayersDrawOnOnePool) {
    S2C_RoomPlayerState player{.is_blue_team = true};
    for (const int32_t hero : {rare, common}) player.gve_hero_list[hero].id = hero;
    TestBattle battle({.mode = GameMode::pvp_1v1, .players = 2, .room_player = player});
    battle.Do([] {
        PVPGameDataInBattleManager& rules = PVPGameDataInBattleManager::Instance();
        while (CopiesLeft(rare) > 1) rules.RemoveHeroInPool(rare);
        const int32_t copies = CopiesLeft(common);

        EXPECT_THAT(OffersTo(1), UnorderedElementsAre(rare, common));
        EXPECT_THAT(OffersTo(2), UnorderedElementsAre(common));
        EXPECT_EQ(CopiesLeft(common), copies - 2);
        EXPECT_EQ(Shop::BuyHero(1, common), Refusal::none);  // the other one goes back
        EXPECT_THAT(OffersTo(2), UnorderedElementsAre(rare, common));
        EXPECT_EQ(Shop::SellHeroFromBackPack(1, 0), Refusal::none);
        EXPECT_EQ(CopiesLeft(common), copies - 1);

        const int32_t hero = Shop::DoMakeHero(1, common, 2, 0, 0, 0);
        EXPECT_EQ(Shop::SellHeroFromBattle(2, hero), Refusal::not_yours);
        EXPECT_EQ(Shop::SellHeroFromBattle(1, hero), Refusal::none);
        EXPECT_EQ(CopiesLeft(common), copies + 2);
    });
}

}  // namespace
}  // namespace game
