#include <gtest/gtest.h>

#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/commands/heroes/hero_field.h"
#include "tests/battle/combat/hero_on_pad.h"

namespace game {
namespace {

// What a passive skill gives to everybody near comes from one hero, whatever his stars were when they came.
TEST(PassiveSkills, HelpWhoStandsNearAsLongAsTheirHeroIsThere) {
    HeroOnPad battle(600200);
    const auto speed_of = [&](int32_t smid) {
        battle.Play(2);
        return battle.Do([&] {
            engine::Fixed speed;
            BuffManagerV2::Instance().GetBuffValue(smid, TriggerBuffType::add_attack_speed, speed);
            return speed;
        });
    };
    const engine::Fixed with_one_star = speed_of(battle.smid);
    EXPECT_GT(with_one_star, 0);
    battle.WithHero([](const BasicHero& hero) {
        BasicHero& bearer = *BasicHeroManager::Instance().GetHero(hero.SMID());
        bearer.SetStar(4);
        InGameShopManager::UpdateBuffByHeroPassiveSkill(bearer);
    });
    const engine::Fixed with_five_stars = speed_of(battle.smid);
    EXPECT_GT(with_five_stars, with_one_star);

    const int32_t other = battle.Do([] { return InGameShopManager::DoMakeHero(1, 600300, 0, 0, 0, 1); });
    EXPECT_EQ(speed_of(other), with_five_stars);
    EXPECT_EQ(speed_of(battle.smid), with_five_stars);

    battle.Do([&] { InGameShopManager::DeleteHero(1, battle.smid); });
    EXPECT_EQ(speed_of(other), 0);
}

}  // namespace
}  // namespace game
