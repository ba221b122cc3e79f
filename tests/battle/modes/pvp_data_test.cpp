#include "battle/modes/pvp_data.h"

#include <gmock/gmock.h>
#include <initializer_list>
#include <optional>

#include "battle/combat/effect_events.h"
#include "battle/combat/unit_events.h"
#include "battle/loop/battle_events.h"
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

// Where nobody has placed a hero, the first enemies of both sides get through in the same frame.
TEST(PvpData, TheFirstCrystalThatFallsDecides) {
    const auto winner = [](std::initializer_list<bool> fallen) {
        TestBattle battle({.mode = GameMode::pvp_1v1, .players = 2});
        battle.Play(1);
        std::optional<bool> is_blue;
        battle.Do([&] {
            EVENT_DEFINE::PVP_BATTLE_RESULT.Listen(engine::Callback<void(const C2S_PVPBattleStatistics&)>(
                [&](const C2S_PVPBattleStatistics& result) { is_blue = result.is_blue_win_team; }));
            for (const bool side : fallen) EVENT_DEFINE::PVP_PLAYER_UNDER_ATTACK_BY_ENEMY.Raise(side, 1000);
        });
        battle.Play(2);
        return is_blue;
    };
    constexpr bool blue = true, red = false;  // the player is blue
    EXPECT_EQ(winner({red}), blue);
    EXPECT_EQ(winner({blue}), red);
    EXPECT_EQ(winner({blue, red}), red);
    EXPECT_EQ(winner({red, blue}), blue);
}

}  // namespace
}  // namespace game
