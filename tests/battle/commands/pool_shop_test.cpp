#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/heroes/bench_heroes.h"
#include "battle/commands/heroes/hero_field.h"
#include "battle/commands/heroes/hero_shop.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/modes/pvp_data.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "config/managers/lobby/guild_config_manager.h"
#include "tests/battle/test_battle.h"
#include "tests/battle/test_tables.h"

namespace game {
namespace {

namespace Shop = InGameShopManager;
using ::testing::ElementsAre;
using ::testing::UnorderedElementsAre;

constexpr int32_t rare = 603600, common = 603800;

std::vector<int32_t> OffersTo(int32_t session_id) {
    PlayerInGameVO& player = *PlayerInGameManager::GetPlayer(session_id);
    player.refresh_shop_is_free = true;
    EXPECT_EQ(Shop::RefreshHeroShop(session_id, false, false), Refusal::none);
    std::vector<int32_t> skins;
    for (const HeroShopVO& offer : player.hero_shop.GetReadOnlyArray()) {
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

        // The pads of the sample map are those of the first player's side.
        PlayerInGameManager::GetPlayer(2)->hero_backpack.Set(0, common);
        EXPECT_EQ(Shop::GoBattleFromBackPack(2, 0, 1), Refusal::not_yours);
    });
}

TEST(PoolShop, ColoursWithoutCardsAreReplacedByLowerOnes) {
    EXPECT_THAT(ChancesWith({{common}, {}, {rare}, {}}, {30, 35, 30, 5}), ElementsAre(65, 0, 35, 0));
    EXPECT_THAT(ChancesWith({}, {80, 20}), ElementsAre(80, 20)) << "where nobody counts cards";
}

// Whoever draws by itself stops at a hero of his line-up, unless that one has all his stars.
TEST(PoolShop, DrawsGoOnUntilSomebodyWantedComes) {
    S2C_RoomPlayerState settings{.is_blue_team = true};
    settings.gve_hero_list[common].id = common;
    settings.lineup_hero_info_map[common] = {};
    std::vector<float> seconds;  // until the next draw
    TestBattle battle({.mode = GameMode::pvp_1v1, .players = 2, .room_player = settings});
    battle.Do([&] {
        EVENT_DEFINE::REFRESH_RECOMMEND_HEROES(1).Listen(
            engine::Callback<void(float)>([&](float until) { seconds.push_back(until); }));
        EXPECT_EQ(Shop::RefreshHeroShop(1, true, false), Refusal::none);
        Shop::DoMakeHero(1, common, 4, 0, 0, 0);
        EXPECT_EQ(Shop::RefreshHeroShop(1, true, false), Refusal::none);
    });
    battle.Play(1);
    EXPECT_THAT(seconds, ElementsAre(-1, 0.5F));
}

// Wishes are for friends, who share heroes. They also count where only a card lets the player buy.
TEST(PoolShop, WishesEndDrawsInCoopAlone) {
    S2C_RoomPlayerState settings = TestBattle::Options().room_player;
    settings.gve_hero_list = {};
    settings.gve_hero_list[common].id = common;
    std::vector<float> seconds;
    for (const GameMode mode : {GameMode::gve, GameMode::pvp_train}) {
        TestBattle battle({.mode = mode, .players = 2, .room_player = settings});
        battle.Do([&] {
            EVENT_DEFINE::REFRESH_RECOMMEND_HEROES(1).Listen(
                engine::Callback<void(float)>([&](float until) { seconds.push_back(until); }));
            BattleUserDBManager::Instance().userDB.hero_shop_num = 0;
            PlayerInGameManager::GetPlayer(1)->SetGold(1000);
            EXPECT_EQ(Shop::UpdateNeedHero(1, common), Refusal::none);
            EXPECT_EQ(Shop::RefreshHeroShop(1, true, false), Refusal::none);
            EXPECT_FALSE(PlayerInGameManager::GetPlayer(1)->GetHeroShopVO(common).IsEmpty());
        });
        battle.Play(1);
    }
    EXPECT_THAT(seconds, ElementsAre(-1, 0.5F));
}

// On offer are the looks that heroes wear; a line-up names the heroes.
TEST(PoolShop, AHeroOfTheLineUpIsWantedInEveryLook) {
    constexpr int32_t other_look = 603601;
    S2C_RoomPlayerState settings{.is_blue_team = true};
    settings.gve_hero_list[rare].id = other_look;
    settings.lineup_hero_info_map[rare] = {};
    std::vector<float> seconds;
    TestBattle battle({.mode = GameMode::pvp_1v1, .players = 2, .room_player = settings});
    battle.Do([&] {
        EVENT_DEFINE::REFRESH_RECOMMEND_HEROES(1).Listen(
            engine::Callback<void(float)>([&](float until) { seconds.push_back(until); }));
        EXPECT_EQ(Shop::RefreshHeroShop(1, true, false), Refusal::none);
        EXPECT_FALSE(PlayerInGameManager::GetPlayer(1)->GetHeroShopVO(other_look).IsEmpty());
    });
    battle.Play(1);
    EXPECT_THAT(seconds, ElementsAre(-1));
}

// The same hero again, or one of its bond; whoever buys it gets both.
TEST(PoolShop, GuildSkillsAddToAnOffer) {
    constexpr int32_t friend_of_common = 603900;
    const TestTable<GuildConfigManager, GuildConfigVO> guilds{"guild_config", R"({"guild_skill": {
        "guild_skill_8": {"skill_level_limit": 1, "skill_level_effect": [0, 1]},
        "guild_skill_9": {"skill_level_limit": 1, "skill_level_effect": [0, 1]}}})"};
    S2C_RoomPlayerState settings{.is_blue_team = true};
    for (const int32_t hero : {rare, common}) settings.gve_hero_list[hero].id = hero;
    TestBattle battle({.mode = GameMode::pvp_1v1, .players = 2, .room_player = settings});
    battle.Do([] {
        PlayerInGameVO& player = *PlayerInGameManager::GetPlayer(1);
        player.guild_skills = {{"guild_skill_8", 1}, {"guild_skill_9", 1}};
        player.SetGold(1000);
        const auto draw_until = [&](bool (HeroShopVO::*has_gift)() const) {
            for (int32_t tries = 0; tries < 100; ++tries) {
                OffersTo(1);
                const HeroShopVO offer = player.GetHeroShopVO(common);
                if (!offer.IsEmpty() && (offer.*has_gift)()) return true;
            }
            return false;
        };
        const auto buy = [&] {
            EXPECT_EQ(Shop::BuyHero(1, common), Refusal::none);
            const auto bench = player.hero_backpack.GetReadOnlyArray();
            std::vector<int32_t> heroes;
            for (int32_t place = 0; place < bench.Count(); ++place) {
                if (bench[place] == PlayerInGameVO::empty_place) continue;
                heroes.push_back(bench[place]);
                Shop::SellHeroFromBackPack(1, place);
            }
            return heroes;
        };
        ASSERT_TRUE(draw_until(&HeroShopVO::IsZaiLaiYIPing));
        EXPECT_EQ(buy(), (std::vector{common, common}));
        ASSERT_TRUE(draw_until(&HeroShopVO::IsTianXuanZhiRen));
        EXPECT_EQ(buy(), (std::vector{common, friend_of_common}));
    });
}

}  // namespace
}  // namespace game
