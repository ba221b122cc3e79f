/*
 * Sends hits at enemies in a small test battle and checks what is left of them, which attackers
 * are reported and what the player earns. A hit is first created, which gives a bucket id, and is
 * then done by that id, either at once or by a bullet that arrives later. Health changes only as
 * the battle plays on, so each test sets up, plays at least a frame and then looks. Where buffs
 * are involved, one more frame has to pass before the hit. Work on the battle's singletons goes
 * through battle.Do.
 */
#include <gmock/gmock.h>

#include "base/game_event_manager.h"
#include "battle/combat/attack/attack_commond_system.h"
#include "battle/combat/attack/bullet_in_game_system_manager.h"
#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/units/ecs_data_manager.h"
#include "config/managers/battles/enemy_config_manager.h"
#include "config/records/heroes.h"
#include "tests/battle/test_battle.h"
#include "tests/battle/test_tables.h"

namespace game {
namespace {

using engine::BigInt;
using ::testing::ElementsAre;
using ::testing::IsEmpty;
using ::testing::Pair;
using Utils = AttackCommondUtils;

// One flag from each of three groups, so a buff against physic, normal or near hits applies, and
// one against magic or far hits does not.
constexpr int32_t physic = Utils::TYPE::PHYSIC | Utils::ACTION_TYPE::NORMAL | Utils::ACTION_MODE::NEAR;

// Hits of player 1, from heroes who need not be there.
class Attacks : public ::testing::Test {
  protected:
    // The hit is taken by value because the session is filled in here. The bucket id is all that
    // DoAttack or a bullet needs to deliver the hit later; until then nobody is hurt.
    int32_t Take(AttackCommond hit) {
        hit.attacker_session_id = 1;
        return battle.Do([&] { return AttackCommondSystem::Instance().CreateAttackCommond(hit).bucket_id; });
    }
    // This only issues the hit. Callers have to play on before they look at the health.
    void Hit(const AttackCommond& hit) {
        const int32_t id = Take(hit);
        battle.Do([&] { AttackCommondSystem::Instance().DoAttack(id); });
    }
    // The enemy must have its health component, because the pointer is used unchecked. It can
    // still be read right after the enemy's death, which the rows that end at 0 need.
    HpComponentData& HealthOf(int32_t enemy) {
        return *battle.Do([&] { return ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(enemy); });
    }

    // An enemy of level 12 joins the sample ones before the battle starts, so that a test can ask
    // for a level beyond the end of its damage table.
    TestBattle battle{{.spawns = [] {
        BattleSpawnsConfigVO spawns = TestBattle::SampleSpawns();
        EnemyVO& old = spawns.enemys.Add("old");
        old.id = "old";
        old.hp = 100;
        old.life_time = -1;
        old.level = 12;
        return spawns;
    }()}};
};

TEST_F(Attacks, TakeWhatTheEnemyLetsThrough) {
    // With three entries, level 12 lies past the end and the last one, 50, counts as a percentage:
    // 20 of 40 damage get through, and 80 of 100 health remain.
    const TestTable<EnemyConfigManager, EnemyConfigVO> table("enemy_config",
                                                             R"({"level_diff_reduce_damage": [0, 10, 50]})");
    // Armor is a percentage too: a hit of 30 takes 15 against 50, nothing against 100 and 45
    // against -50. REAL_DAMAGE ignores it. The shield is used up first: 80 against a shield of 50
    // leaves 30 for the health, which stops at 0. KILL_SMALL_ENEMY kills e1 but takes only the
    // plain damage of 1 from the boss, who has 1000; ALL_KILL kills the boss as well.
    struct {
        std::string_view enemy;
        int32_t type_value, damage, armor, shield;
        int32_t hp_left, shield_left;
    } const cases[] = {
        {"e1", physic, 30, 0, 0, 70, 0},
        {"e1", physic, 30, 50, 0, 85, 0},
        {"e1", physic, 30, 100, 0, 100, 0},
        {"e1", physic, 30, -50, 0, 55, 0},
        {"e1", Utils::TYPE::REAL_DAMAGE, 30, 100, 0, 70, 0},
        {"e1", physic, 80, 0, 50, 70, 0},
        {"e1", physic, 50, 0, 80, 100, 30},
        {"e1", physic, 500, 0, 0, 0, 0},
        {"e1", physic, 0, 0, 0, 100, 0},
        {"old", physic, 40, 0, 0, 80, 0},  // beyond the table: its last entry
        {"e1", physic | Utils::TYPE::KILL_SMALL_ENEMY, 1, 0, 0, 0, 0},
        {"boss", physic | Utils::TYPE::KILL_SMALL_ENEMY, 1, 0, 0, 999, 0},
        {"boss", physic | Utils::TYPE::ALL_KILL, 1, 0, 0, 0, 0},
    };
    for (const auto& one : cases) {
        const int32_t enemy = battle.MakeEnemy(one.enemy);
        HpComponentData& health = HealthOf(enemy);
        // Written straight into the component of a fresh enemy, so no row sees the armor or shield
        // of another.
        health.armor = one.armor;
        health.shield = one.shield;
        Hit({.target_smid = enemy, .damage = one.damage, .type_value = one.type_value, .hero_smid = 7});
        battle.Play(1);
        // The pointer difference is the index of the row, and tells which one failed.
        EXPECT_EQ(health.hp, one.hp_left) << &one - cases;
        EXPECT_EQ(health.shield, one.shield_left) << &one - cases;
    }
}

TEST_F(Attacks, AreChangedByBuffs) {
    using Buff = TriggerBuffType;
    // Player and Hero are the ids that the hits carry, and buffs can be put on them although no
    // such hero is there. Enemy is only a mark, replaced below by the id of the enemy made for the
    // row.
    enum Owner : int32_t { Enemy = 0, Player = 1, Hero = 7 };
    // Differs from physic in all three groups, so one hit serves the magic, skill and far buffs.
    constexpr int32_t magic = Utils::TYPE::MAGIC | Utils::ACTION_TYPE::SKILL | Utils::ACTION_MODE::FAR;
    constexpr int32_t critical = physic | Utils::CRITICAL_TYPE::YES;
    // A buff that does not fit the flags of the hit leaves the plain 60, as the one for far hits
    // does with a near one. With 25 percent less, 30 get through and 70 remain; with 50 percent
    // more, 60 do and 40 remain. A reduction of 150 percent ends at no damage and does not heal.
    // Taking 50 from an armor of 0 makes it -50, which again turns 40 into 60.
    struct {
        Buff type;
        int32_t value;
        Owner owner;
        int32_t type_value, hp_left;  // of 100, when 40 are to go
    } const cases[] = {
        {Buff::invincible, 1, Enemy, physic, 100},
        {Buff::miss_physic_prob, 100, Enemy, physic, 100},
        {Buff::miss_magic_prob, 100, Enemy, physic, 60},
        {Buff::miss_skill_prob, 100, Enemy, magic, 100},
        {Buff::miss_far_prob, 100, Enemy, magic, 100},
        {Buff::reduce_physic_damage_percentage, 25, Enemy, physic, 70},
        {Buff::reduce_normal_damage_percentage, 25, Enemy, physic, 70},
        {Buff::reduce_near_damage_percentage, 25, Enemy, physic, 70},
        {Buff::reduce_far_damage_percentage, 25, Enemy, physic, 60},
        {Buff::reduce_physic_damage_percentage, 150, Enemy, physic, 100},
        {Buff::reduce_critical_damage_percentage, 50, Enemy, critical, 80},
        {Buff::reduce_critical_damage_percentage, 50, Enemy, physic, 60},
        {Buff::add_enemy_magic_damage_percentage, 50, Enemy, magic, 40},
        {Buff::add_enemy_magic_damage_percentage, 50, Enemy, physic, 60},
        {Buff::gold_increase_damage, 50, Player, physic, 40},
        {Buff::add_final_damage_percentage, 50, Player, physic, 40},
        {Buff::add_final_damage_percentage, 50, Hero, physic, 40},
        {Buff::reduce_final_damage_percentage, 50, Enemy, physic, 80},
        {Buff::reduce_enemy_armor, 50, Enemy, physic, 40},
        {Buff::enemy_buff_only_1_hp, 1, Enemy, physic, 99},
    };
    for (const auto& one : cases) {
        const int32_t enemy = battle.MakeEnemy("e1");
        constexpr int32_t source = 9000;
        battle.Do([&] {
            BuffManagerV2::Instance().AddBuff({.source = source,
                                               .target = one.owner == Enemy ? enemy : one.owner,
                                               .type = one.type,
                                               .BuffValue = one.value});
        });
        // A buff counts only from the next buff step on, so the hit must not be sent before this
        // frame has passed.
        battle.Play(1);
        Hit({.target_smid = enemy, .damage = 40, .type_value = one.type_value, .hero_smid = Hero});
        battle.Play(1);
        EXPECT_EQ(HealthOf(enemy).hp, one.hp_left) << &one - cases;
        // Player 1 and hero 7 are shared by all rows, so a buff left on them would change the
        // results after it. The removal needs a frame as well.
        battle.Do([&] { BuffManagerV2::Instance().RemoveBuff(source); });
        battle.Play(1);
    }
}

TEST_F(Attacks, BecomeOneWhenTheyAreAlike) {
    const int32_t enemy = battle.MakeEnemy("boss");
    std::vector<std::pair<int32_t, BigInt>> hits;  // by whom
    battle.Do([&] {
        // The event comes once for each resolved hit, with its hero and damage, so the list shows
        // which hits were put together.
        tolvi::GameEventManager::Instance().RegisterEvent(
            "STATISTICS_ADD_LOG",
            engine::Callback<void(int64_t, BigInt, bool, bool, int32_t, int32_t)>(
                [&](int64_t attacker, const BigInt& damage, bool, bool, int32_t, int32_t) {
                    hits.emplace_back(static_cast<int32_t>(attacker), damage);
                }));
    });
    // The three hits of hero 7 are alike and become one of 300. The one of hero 8 differs only in
    // the hero, and that is enough to keep it apart.
    for (const int32_t hero : {7, 8, 7, 7}) {
        Hit({.target_smid = enemy, .damage = 100, .type_value = physic, .hero_smid = hero});
    }
    battle.Play(1);
    EXPECT_THAT(hits, ElementsAre(Pair(7, 300), Pair(8, 100)));
    // Thousands at once find their places too.
    hits.clear();
    for (int32_t hero = 1; hero <= 2000; ++hero) {
        for (int i = 0; i < 2; ++i) Hit({.target_smid = enemy, .damage = 1, .hero_smid = hero});
    }
    battle.Play(1);
    // The boss has 600 of its 1000 left after the first part, and at 2 a hit 300 heroes use that
    // up. The hits of the other 1700 find it dead and are not reported.
    EXPECT_EQ(hits.size(), 300u);  // by then it was dead
    // A damage of 2 throughout shows that no two alike hits were taken apart among so many.
    EXPECT_THAT(hits, ::testing::Each(Pair(::testing::_, 2)));
}

// A hit that answers each hit: of the same kind it is lost, another one comes in the next tick.
TEST_F(Attacks, ThatAreCausedByHitsEnd) {
    for (const bool is_alike : {true, false}) {
        const int32_t enemy = battle.MakeEnemy("boss");
        int32_t answers = 0;
        // Only the first call answers, or hits could cause hits without end. The callback has a
        // name because the same one must be handed back to unregister it.
        const engine::Callback<void(int32_t)> answer([&](int32_t) {
            if (++answers > 1) return;
            Hit({.target_smid = enemy, .damage = 100, .type_value = physic, .hero_smid = is_alike ? 7 : 8});
        });
        battle.Do([&] { tolvi::GameEventManager::Instance().RegisterEvent("HURT_SOLDIER_COUNT", answer); });
        Hit({.target_smid = enemy, .damage = 100, .type_value = physic, .hero_smid = 7});
        battle.Play(1);
        // Whatever its kind, the answer does not land in the tick that caused it.
        EXPECT_EQ(HealthOf(enemy).hp, 900);
        battle.Play(1);
        EXPECT_EQ(HealthOf(enemy).hp, is_alike ? 900 : 800);
        // The battle goes on into the next round, while the callback refers to variables of this
        // one, so it has to be gone before they are.
        battle.Do([&] { tolvi::GameEventManager::Instance().UnRegisterEvent("HURT_SOLDIER_COUNT", answer); });
    }
}

TEST_F(Attacks, PayForTheDead) {
    const int32_t enemy = battle.MakeEnemy("e1");
    battle.Do([&] {
        // The reward is set on this one enemy, so the result does not hang on the sample tables.
        EnemyConfigComponent* config = ECSDataManager::Instance().soliderConfigDataDict.TryGetRefValue(enemy);
        config->coin = 5;
        config->soul = 2;
    });
    // 100 is all the health of e1, so the first hit kills. The second comes from another hero, or
    // the two would become one hit and prove nothing.
    Hit({.target_smid = enemy, .damage = 100, .type_value = physic, .hero_smid = 7});
    Hit({.target_smid = enemy, .damage = 100, .type_value = physic, .hero_smid = 8});  // too late
    battle.Play(1);
    battle.Do([] {
        // Paid once: a second payment would make 10 and 4.
        EXPECT_EQ(PlayerInGameManager::GetPlayer(1)->gold(), 5);
        EXPECT_EQ(PlayerInGameManager::GetPlayer(1)->soul(), 2);
    });
}

TEST_F(Attacks, FlyAsTheirBulletsDo) {
    struct {
        int32_t trajectory, frames;  // until it hits; 0: in this tick, -1: never
    } const cases[] = {{0, 15}, {1, 15}, {2, 0}, {4, 0}, {5, 30}, {6, -1}};
    BulletConfigVO bullet;
    // The way is 15 units long, so at 30 a second it takes half a second, which is 15 frames.
    bullet.speed = 30;
    for (const auto& one : cases) {
        bullet.trajectory_type = one.trajectory;
        const int32_t enemy = battle.MakeEnemy("boss");
        // The hit is only created here. The bullet gets its id and does the attack on arrival.
        const int32_t hit = Take({.target_smid = enemy, .damage = 100, .type_value = physic, .hero_smid = 7});
        battle.Do([&] {
            BulletInGameSystemManager::Instance().BulletDoAttack(true, 7, enemy, &bullet, {0, 1, 0},
                                                                 {15, 1, 0}, hit);
        });
        int32_t frames = 0;
        // 1000 is the full health of the boss. The limit ends the wait for a bullet that never
        // hits, with the count at 41.
        while (HealthOf(enemy).hp == 1000 && frames <= 40) {
            battle.Play(1);
            ++frames;
        }
        // Even a hit in the same tick needs one frame to be resolved, hence at least 1.
        EXPECT_EQ(frames, one.frames == -1 ? 41 : std::max(1, one.frames)) << one.trajectory;
    }
}

TEST_F(Attacks, SpringFromOneEnemyToTheNext) {
    // Unlike the other tests this one needs a real hero, because the targets for the springs are
    // set on it.
    battle.Script("1 1 4 600100 0");
    battle.Play(1);
    const int32_t hero = battle.Do([] { return PlayerInGameManager::Instance()->GetHeroInBattleSMID(0); });
    const std::vector<int32_t> enemies = {battle.MakeEnemy("boss"), battle.MakeEnemy("boss")};
    battle.Play(1);
    BulletConfigVO bullet;
    bullet.trajectory_type = 2;
    // Two springs after the first hit make three hits: on the first enemy, the second, and the
    // first again.
    bullet.ejection_count = 2;
    const int32_t hit = Take({.target_smid = enemies[0], .damage = 100, .hero_smid = hero});
    battle.Do([&] {
        BasicHeroManager::Instance().GetHero(hero)->attack_enemy_targets = {enemies[0], enemies[1]};
        BulletInGameSystemManager::Instance().BulletDoAttack(true, hero, enemies[0], &bullet, {}, {}, hit);
        // This trajectory hits at once, but the bullet stays in the list while it has springs
        // left.
        EXPECT_EQ(BulletInGameSystemManager::Instance().GetBulletsList().Count(), 1);
    });
    // Long enough for both springs, after which the bullet must have left the list.
    battle.Play(12);
    EXPECT_EQ(HealthOf(enemies[0]).hp, 800);  // the first and the last of three
    EXPECT_EQ(HealthOf(enemies[1]).hp, 900);
    battle.Do([] { EXPECT_EQ(BulletInGameSystemManager::Instance().GetBulletsList().Count(), 0); });
}

}  // namespace
}  // namespace game
