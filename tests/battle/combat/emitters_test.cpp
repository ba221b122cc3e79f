/*
 * Lets emitters shoot bullets or cast skills at three enemies, and compares the frames and the
 * spread of the hits with a table. Each case gets a new battle, which is brought to frame 59
 * before the emitter is made. Hits are not listened for but worked out from the health that the
 * enemies lose in each frame.
 */
#include "battle/combat/skills/emitters.h"

#include <gmock/gmock.h>

#include "battle/loop/delay_frame_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "tests/battle/combat/hero_on_pad.h"

namespace game {
namespace {

using engine::BigInt;

// A stunned hero, who does nothing by itself, and three enemies in its range.
class Emitters : public ::testing::Test {
  protected:
    // Called for each case and not by the fixture, as the expected frames hold only for a battle
    // at frame 59.
    void SetUpBattle() {
        battle.emplace(600200);
        enemies.clear();
        battle->Play(40);
        // The stun outlasts the test, so the hero's own attacks cannot mix with the hits that are
        // counted.
        battle->Tell("ENEMY_DIZZY_HERO_CALL_BACK", 10000);
        for (int i = 0; i < 3; ++i) {
            enemies.push_back(battle->MakeEnemy("boss"));
            // The enemies stand still at 2, 3 and 4 on the x axis, so all stay in range and keep
            // their order.
            battle->Do([&] {
                GVESoldierSystem::Instance().soldier_data_list.TryGetRefValue(enemies.back())->is_can_move =
                    false;
                ECSDataManager::Instance().unitTransformDataDict.TryGetRefValue(enemies.back())->Position =
                    engine::FixedVec3{2 + i, 0, 0};
            });
        }
        // The emitter is later removed by the owner's id, 77. An interval of 9 makes a round every
        // 10 frames.
        start = {.owner_smid = 77,
                 .hero_smid = battle->smid,
                 .start_pos = {3, 0, 1},
                 .interval = 9,
                 .target_count = 3,
                 .shot_type = 1};
        battle->Play(9);
        ASSERT_EQ(battle->Frame(), 59);
    }

    static const BulletConfigVO* Bullet() { return HeroConfigManager::Instance().GetBulletDataByID("b1"); }

    // In each frame with hits: how often each of the enemies was hit.
    std::vector<std::string> HitsUntil(int32_t frame) {
        std::vector<std::string> hits;
        const BigInt damage = 34;  // of hero 600200
        while (battle->Frame() < frame) {
            std::vector<BigInt> before;
            for (const int32_t enemy : enemies) before.push_back(battle->HealthOf(enemy));
            battle->Play(1);
            std::string line = engine::Concat(battle->Frame(), ':');
            bool has_any = false;
            for (size_t i = 0; i < enemies.size(); ++i) {
                // The loss divided by the damage of one hit gives the number of hits: 102 lost are
                // 3.
                const int64_t count = ((before[i] - battle->HealthOf(enemies[i])) / damage).ToLong();
                line += engine::Concat(' ', count);
                has_any = has_any || count != 0;
            }
            if (has_any) hits.push_back(line);
        }
        return hits;
    }

    // Optional, so that each case can put a new battle in place of the old one.
    std::optional<HeroOnPad> battle;
    std::vector<int32_t> enemies;
    EmitterStart start;
};

TEST_F(Emitters, ShootInTheirRhythm) {
    struct {
        const char* what;
        int32_t shot_type;
        std::function<void(PlayerInGameVO&, const EmitterStart&)> add;
        std::vector<std::string> hits;
    } const cases[] = {
        // Made in frame 59 and taken up in 60, they shoot in 61, and the next attack step hits.
        {"a count, the last ones first",
         1,
         [](auto& player, auto& start) {
             // Five bullets at three targets make a full round and one of two. The second round
             // leaves out the first enemy, not the last.
             player.bulletEmitterManager.AddBulletCountEmitter(start, 9001, Bullet(), 5);
         },
         {"62: 1 1 1", "72: 0 1 1"}},
        {"a count at the first",
         0,
         [](auto& player, auto& start) {
             // The same five bullets, but each round goes to one enemy: 3 and then 2.
             player.bulletEmitterManager.AddBulletCountEmitter(start, 9001, Bullet(), 5);
         },
         {"62: 3 0 0", "72: 2 0 0"}},
        {"a time",
         1,
         [](auto& player, auto& start) {
             // The last number is the frame in which the emitter ends, not a span: 80 allows three
             // rounds, while a span of 80 would bring a fourth hit in 92.
             player.bulletEmitterManager.AddBulletTimeEmitter(start, 9001, Bullet(), 80);
         },
         {"62: 1 1 1", "72: 1 1 1", "82: 1 1 1"}},
        {"until it is removed",
         0,
         [](auto& player, auto& start) {
             // -1 sets no end, so only the removal stops it.
             player.bulletEmitterManager.AddBulletTimeEmitter(start, 9001, Bullet(), -1);
             // Frame 75 lies between the second round and the third, which would hit in 82.
             DelayFrameManager::Instance().AddAction(75,
                                                     [&] { player.bulletEmitterManager.RemoveEmitter(77); });
         },
         {"62: 3 0 0", "72: 3 0 0"}},
        // The sample skill hits all around its hero, five frames after the cast. Taken up in the next tick.
        {"a skill",
         0,
         [](auto& player, auto& start) { player.skillEmitterManager.AddSkillCountEmitter(start, "s1", 1); },
         {"66: 1 1 1"}},
        {"a skill for a time",
         1,
         [](auto& player, auto& start) { player.skillEmitterManager.AddSkillTimeEmitter(start, "s1", 62); },
         {"66: 3 3 3"}},
    };
    for (const auto& one : cases) {
        SetUpBattle();
        start.shot_type = one.shot_type;
        battle->Do([&] { one.add(*PlayerInGameManager::GetPlayer(1), start); });
        // Played well past the last expected hit, so that a round too many would show up.
        EXPECT_EQ(HitsUntil(110), one.hits) << one.what;
    }
}

}  // namespace
}  // namespace game
