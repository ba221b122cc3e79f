#include "battle/commands/soul_shop.h"

#include <gmock/gmock.h>
#include <set>

#include "tests/battle/prologue_battle.h"

namespace game {
namespace {

using ::testing::Each;
using ::testing::ElementsAre;
using ::testing::Ge;
using ::testing::SizeIs;

class SoulShopCommands : public ::testing::Test {
  protected:
    const PrologueTables tables{};
};

std::set<int32_t> Offers(const PlayerInGameVO& player) {
    const auto offers = player.soul_buff_shop.GetReadOnlyArray();
    return {offers.begin(), offers.end()};
}

TEST_F(SoulShopCommands, TheSameBuffCostsMoreAndIsWorthMoreEachTime) {
    PrologueBattle battle;
    PlayerInGameVO& player = battle.Player();
    EXPECT_THAT(Offers(player), SizeIs(6));
    EXPECT_THAT(Offers(player), Each(Ge(0)));
    battle.Do([&] {
        player.SetSoul(600);
        for (const int32_t left : {500, 300, 0}) {
            player.soul_buff_shop.Set(2, 5);
            EXPECT_EQ(Shop::AddSoulBuff(1, 2), Refusal::none);
            EXPECT_EQ(player.soul(), left);
        }
        EXPECT_THAT(player.soul_buff.GetReadOnlyArray(), ElementsAre(SoulBuffVO{5, 3, 6}));
        EXPECT_EQ(player.soul_buff_list.Count(), 6);
        player.SetSoul(1000);
        EXPECT_EQ(Shop::AddSoulBuff(1, 2), Refusal::not_on_offer);  // sold
        EXPECT_EQ(Shop::AddSoulBuff(1, 6), Refusal::not_on_offer);
        EXPECT_EQ(player.soul(), 1000);
        EXPECT_EQ(Shop::RemoveSoulBuff(1, 5), Refusal::none);
        EXPECT_EQ(player.soul_buff_list.Count(), 0);
        for (const int32_t buff : {0, 1, 2}) player.soul_buff.Add({.soul_buff_index = buff});
        player.soul_buff_shop.Set(2, 5);
        EXPECT_EQ(Shop::AddSoulBuff(1, 2), Refusal::slots_full);
        EXPECT_EQ(player.soul(), 1000);
    });
}

TEST_F(SoulShopCommands, OffersChangeForSoulsAndWithTime) {
    PrologueBattle battle;
    PlayerInGameVO& player = battle.Player();
    battle.GiveBuff(TriggerBuffType::add_soul_shop_refresh_had_soul_buff_probability, 100);
    battle.Do([&] {
        player.soul_buff.Add({.soul_buff_index = 6, .soul_buff_level = 1, .soul_buff_count = 1});
        EXPECT_EQ(Shop::RefreshSoulShopBySpendSoul(1), Refusal::none);
    });
    EXPECT_EQ(player.soul(), 300);
    EXPECT_EQ(player.soul_buff_shop[0], 6);
    EXPECT_THAT(Offers(player), SizeIs(6));
    EXPECT_EQ(player.next_refresh_soul_shop_index, 901);
    player.soul_buff_shop.Set(0, -1);
    battle.Play(899);
    EXPECT_EQ(player.soul_buff_shop[0], -1);
    battle.Play(1);
    EXPECT_EQ(player.soul_buff_shop[0], 6);
}

TEST_F(SoulShopCommands, RisesToItsLastLevel) {
    PrologueBattle battle;
    PlayerInGameVO& player = battle.Player();
    battle.Do([&] {
        EXPECT_EQ(Shop::SoulShopLevelUP(1), Refusal::none);
        EXPECT_EQ(Shop::SoulShopLevelUP(1), Refusal::highest_level);
    });
    EXPECT_EQ(player.soul_shop_level, 1);
    EXPECT_EQ(player.soul(), 450);
}

}  // namespace
}  // namespace game
