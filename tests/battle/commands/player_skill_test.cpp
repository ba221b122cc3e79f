#include "battle/commands/player_skill.h"

#include <gmock/gmock.h>

#include "battle/commands/equipment/equipment.h"
#include "battle/commands/heroes/hero_shop.h"
#include "battle/commands/vip.h"
#include "tests/battle/prologue_battle.h"

namespace game {
namespace {

using ::testing::ElementsAre;

constexpr int32_t none = PlayerInGameVO::empty_place;

class PlayerSkill : public ::testing::Test {
  protected:
    using Kind = PlayerSkillVO::SKILL_TYPE;

    static void Learn(PlayerInGameVO& player, Kind kind, int32_t number = 1) {
        static PlayerSkillLvUpVO levels[2];
        PlayerSkillLvUpVO& level = levels[number - 1];
        level.cd = 100;
        level.number = number;
        level.gve_info = {};
        PlayerSkillInfo& chances = level.gve_info.Add();
        chances.index = 99;
        chances.number = {0, 0, 100};  // orange
        player.player_skill.skill_id = 1;
        player.player_skill.skill_type = static_cast<int32_t>(kind);
        player.player_skill.playerSkillLvUpVO = &level;
        player.player_skill.next_can_use_time_index = 0;
    }
    static Refusal Use(int32_t target = -1) { return Shop::PlayerUseSkill(1, 1, target, 0); }

    const PrologueTables tables{};
};

TEST_F(PlayerSkill, ChangesTheBench) {
    PrologueBattle battle;
    PlayerInGameVO& player = battle.Player();
    battle.Do([&] {
        const auto bench = [&] { return player.hero_backpack.GetReadOnlyArray(); };
        Learn(player, Kind::FU_ZHI, 2);
        EXPECT_EQ(Use(), Refusal::none);  // nobody to copy, and no cooldown
        EXPECT_THAT(bench(), ElementsAre(none, none, none, none, none, none));
        Shop::DoMakeHero(1, 600200, 0, 0, 0, 0);
        EXPECT_EQ(Use(), Refusal::none);
        EXPECT_THAT(bench(), ElementsAre(600200, 600200, none, none, none, none));
        EXPECT_EQ(Use(), Refusal::too_early);

        Learn(player, Kind::ZHAO_BING);
        EXPECT_EQ(Use(), Refusal::none);
        EXPECT_THAT(bench(), ElementsAre(600200, 600200, 600100, none, none, none));

        Learn(player, Kind::YING_XIONG_ZHI_HUAN);
        for (const int32_t nobody : {-1, 5, 6, 2147483647}) EXPECT_EQ(Use(nobody), Refusal::none);
        EXPECT_EQ(Use(0), Refusal::none);
        EXPECT_THAT(bench(), ElementsAre(600100, 600200, 600100, none, none, none));
    });
}

TEST_F(PlayerSkill, AHeroIsTakenOnceAndOnlyForTheCardThatHeWasOfferedFor) {
    PrologueBattle battle;
    PlayerInGameVO& player = battle.Player();
    const auto offer_for = [&](int32_t place) {
        Learn(player, Kind::YING_XIONG_ZHI_HUAN);
        player.player_skill.is_wake = true;
        EXPECT_EQ(Use(place), Refusal::none);
    };
    const auto take = [](int32_t place, int32_t hero) { return Shop::UpdateHeroReplace(1, place, hero); };
    battle.Do([&] {
        EXPECT_EQ(take(0, 600300), Refusal::not_on_offer);
        for (int copy = 0; copy < 2; ++copy) Shop::PutHeroCardInHand(1, 600200);
        offer_for(0);
        EXPECT_EQ(take(0, 600300), Refusal::not_on_offer);
        EXPECT_EQ(take(1, 600100), Refusal::not_on_offer);
        EXPECT_EQ(take(0, 600100), Refusal::none);
        EXPECT_EQ(take(0, 600100), Refusal::not_on_offer);
        EXPECT_THAT(player.hero_backpack.GetReadOnlyArray(),
                    ElementsAre(600100, 600200, none, none, none, none));

        offer_for(1);
        EXPECT_EQ(Shop::SellHeroFromBackPack(1, 1), Refusal::none);
        EXPECT_EQ(take(1, 600100), Refusal::not_on_offer);
    });
    // Two clients that disagree about it are told apart.
    const uint64_t offered = battle.Digest();
    player.hero_replacement = {};
    EXPECT_NE(battle.Digest(), offered);
}

TEST_F(PlayerSkill, FindsAndRecastsEquipment) {
    PrologueBattle battle;
    PlayerInGameVO& player = battle.Player();
    battle.Do([&] {
        Learn(player, Kind::ZHUANG_BEI_CHONG_ZHU);
        const Equipment old = Shop::CreatEqipment(2), same_kind = Shop::CreatEqipment(1);
        for (const Equipment& item : {old, same_kind}) player.equipment_backpack.Add(item);
        EXPECT_EQ(Use(-1), Refusal::none);
        EXPECT_EQ(Use(old->smid), Refusal::none);
        EXPECT_THAT(battle.ItemsOf(player.equipment_backpack), ElementsAre(1, 11));
        player.player_skill.next_can_use_time_index = 0;
        EXPECT_EQ(Use(same_kind->smid), Refusal::none);  // there is no other kind
        EXPECT_THAT(battle.ItemsOf(player.equipment_backpack), ElementsAre(1, 11));
    });
}

TEST_F(PlayerSkill, VipHeroesWaitForThePlayer) {
    PrologueBattle battle;
    PlayerInGameVO& player = battle.Player();
    battle.Do([&] {
        EXPECT_EQ(Shop::BuyFirstCharge(1, {600300, 999}), Refusal::none);
        for (const int32_t nobody : {-1, 1})
            EXPECT_EQ(Shop::ReceiveVipHero(1, nobody), Refusal::not_on_offer);
        EXPECT_EQ(Shop::ReceiveVipHero(1, 0), Refusal::none);
        EXPECT_EQ(player.hero_backpack[0], 600300);
        EXPECT_EQ(Shop::ReceiveVipHero(1, 0), Refusal::not_on_offer);
    });
}

}  // namespace
}  // namespace game
