#include "battle/modes/pvp_data.h"

#include <gmock/gmock.h>

#include "battle/combat/effect_events.h"
#include "battle/combat/unit_events.h"
#include "battle/loop/play_effect.h"
#include "battle/units/unit_records.h"
#include "tests/battle/test_battle.h"

namespace game {
namespace {

// The first hit, and each fifth.
TEST(PvpData, BossesShowThatHitsMakeThemStronger) {
    TestBattle battle({.mode = GameMode::pvp_1v1, .players = 2});
    battle.Play(1);
    const int32_t boss = battle.MakeEnemy("boss");
    std::vector<int32_t> shown;
    int32_t hit = 0;
    battle.Do([&] {
        EVENT_DEFINE::EFFECT_CHONGNENG_ADD_HP.Listen(
            engine::Callback<void(const PlayEffectStruct&)>([&](const PlayEffectStruct& effect) {
                EXPECT_EQ(effect.target_smid, boss);
                shown.push_back(hit);
            }));
    });
    for (hit = 1; hit <= 11; ++hit) {
        battle.Do([&] {
            EVENT_DEFINE::UPDATE_ENEMY_ATTACK_BY_ENEMY_TYPE(int32_t{EnemyType::PVP_CHARGE_BOSS_BASE})
                .Queue(boss, 9, 0, 0, true, 1);
        });
        battle.Play(2);
    }
    EXPECT_THAT(shown, testing::ElementsAre(1, 5, 10));
}

}  // namespace
}  // namespace game
