/*
 * Plays short battles with summoned fighters and checks how long they live, whom they strike and
 * when, how many may stand at once and with what numbers they are made. The fixture loads its
 * tables, puts one hero on a pad, raises his summon limit and then lets him rest, so that the
 * blows counted are those of the summons. Summon orders fighters through the hero and plays a tick
 * before it reads the list, because new ones appear there only then. The last test needs no
 * fixture: it plays one battle with a thread and one without, and expects equal digests.
 */
#include <gmock/gmock.h>

#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/skills/skill_in_game_manager.h"
#include "battle/combat/soldiers/instantiate_ecs_manager.h"
#include "battle/combat/soldiers/summon_solider_system.h"
#include "battle/commands/heroes/hero_field.h"
#include "battle/loop/delay_frame_manager.h"
#include "battle/loop/run_in_battle.h"
#include "config/managers/battles/enemy_config_manager.h"
#include "config/managers/heroes/skill_config_manager.h"
#include "tests/battle/combat/hero_on_pad.h"
#include "tests/battle/sample_tables.h"
#include "tests/battle/test_tables.h"

namespace game {
namespace {

using engine::Fixed;
using ::testing::ElementsAre;
using ::testing::IsEmpty;
using ::testing::SizeIs;

// A wolf that bites, a guard that also holds enemies, and an archer that shoots at three.
constexpr const char* fighters = R"({"level_diff_reduce_damage": [0], "summon_info": {
            "wolf": {"id": "wolf", "prefab": "wolf", "move_speed": 300, "size": 1, "base_damage": 7, "life_time": 300,
                     "damage_add_value": [0, 0, 0], "attack_range": 1, "attack_speed": 0.5, "hp": 3},
            "guard": {"id": "guard", "prefab": "guard", "move_speed": 300, "size": 1, "base_damage": 7,
                      "damage_add_value": [0, 0, 0], "attack_range": 1, "attack_speed": 1, "hp": 3, "resist_enemy": 1},
            "archer": {"id": "archer", "prefab": "archer", "size": 1, "base_damage": 7, "life_time": 300,
                       "damage_add_value": [0, 0, 0], "attack_range": 9, "attack_speed": 1, "hp": 3,
                       "attack_mode": 1, "bullet_id": "b1", "skill_id": [0]}},
            "summon_skill": [{"type": 2, "args": [2]}]})";

// A hero at (3, 1) who rests.
class Summons : public ::testing::Test {
  protected:
    // The buff brings the whole allowance: GiveWayToNewerOnes finds exactly 4 alive after 6 were
    // ordered.
    static constexpr int32_t limit = 4;

    Summons() {
        // The battle is built last, so that it starts with the sample tables and this fixture's
        // enemy table already in place.
        LoadSampleTables();
        tables_.emplace("enemy_config", fighters);
        battle_.emplace(600100);
        battle().Do([&] {
            BuffManagerV2::Instance().AddBuff({.source = 1,
                                               .target = battle().smid,
                                               .type = TriggerBuffType::add_summon_limit,
                                               .BuffValue = limit});
        });
        battle().Play(40);
        battle().WithHero(
            [](BasicHero& hero) { hero.is_ready_to_kill_angel_and_demons = true; });  // it rests
    }

    HeroOnPad& battle() { return *battle_; }
    // Answers those who are there in the next tick.
    std::vector<int32_t> Summon(const char* kind, int32_t count) {
        // The answer is the whole list, earlier summons included, so a test that wants only the
        // new ones must look at its end.
        battle().WithHero([&](BasicHero& hero) { hero.SummonSoilder(hero.SMID(), kind, count, 0, ""); });
        battle().Play(1);
        return All();
    }
    std::vector<int32_t> All() {
        // The ids are copied out, so a test can still compare them after later ticks have changed
        // the list.
        return battle().Do([] {
            const auto all = SummonSoliderSystem::Instance().GetSummonSolidList();
            return std::vector<int32_t>(all.begin(), all.end());
        });
    }
    // The summon must still have its entry, because the result is dereferenced as it comes. It is
    // the stored data and not a copy, so fetch it again after playing on.
    const SummonSoliderData& DataOf(int32_t summon) {
        return *battle().Do(
            [&] { return ECSDataManager::Instance().summonSoliderDataDict.TryGetRefValue(summon); });
    }
    // The enemy is pinned and placed before the next tick, so its distance from the summons stays
    // what the test chose.
    int32_t EnemyAt(Fixed x) {
        const int32_t enemy = battle().MakeEnemy("boss");
        battle().Do([&] {
            GVESoldierSystem::Instance().soldier_data_list.TryGetRefValue(enemy)->is_can_move = false;
            ECSDataManager::Instance().unitTransformDataDict.TryGetRefValue(enemy)->Position =
                engine::FixedVec3{x, 0, 0};
        });
        return enemy;
    }
    // The frames in which an enemy is hurt.
    std::vector<int32_t> HitsIn(int32_t frames, int32_t enemy) {
        // Plays one frame at a time and compares health with that of the frame before. Two blows
        // in one frame therefore count once, and the numbers are frames of the battle, not offsets
        // from the call.
        std::vector<int32_t> hits;
        engine::BigInt last = battle().HealthOf(enemy);
        for (int32_t i = 0; i < frames; ++i) {
            battle().Play(1);
            if (battle().HealthOf(enemy) != last) hits.push_back(battle().Frame());
            last = battle().HealthOf(enemy);
        }
        return hits;
    }

  private:
    // Members are destroyed in reverse order, so the battle goes while its table still stands.
    // Both are optional because they may only be made after LoadSampleTables has run in the
    // constructor's body.
    std::optional<TestTable<EnemyConfigManager, EnemyConfigVO>> tables_;
    std::optional<HeroOnPad> battle_;
};

TEST_F(Summons, BiteInTheirRhythm) {
    const int32_t enemy = EnemyAt(3);
    battle().Play(3);
    ASSERT_THAT(Summon("wolf", 1), SizeIs(1));
    // It's born for a second, begins, and bites after half of its 15 frames; then every 17.
    EXPECT_THAT(HitsIn(80, enemy), ElementsAre(91, 108, 125));
    EXPECT_EQ(battle().HealthOf(enemy), 1000 - 3 * 7);
}

TEST_F(Summons, AreComparedByWhomTheyBite) {
    const std::vector<int32_t> all = Summon("wolf", 1);
    ASSERT_THAT(all, SizeIs(1));
    const uint64_t before = battle().Digest();
    battle().Do([&] {
        // No tick is played between the two digests, so only this field can make them differ. The
        // id 777 just has to be another than the present target.
        ECSDataManager::Instance().summonSoliderDataDict.TryGetRefValue(all[0])->attack_target_smid = 777;
    });
    EXPECT_NE(battle().Digest(), before);
}

TEST_F(Summons, LeaveWhenTheirTimeIsUp) {
    const std::vector<int32_t> all = Summon("wolf", 2);
    EXPECT_THAT(all, SizeIs(2));
    Summon("guard", 1);
    // Two ticks have passed inside the calls of Summon, so this makes 300 since the wolves were
    // ordered, which is their life_time, and they are still listed. Three ticks later they are
    // gone, while the guard, whose record has no life_time, stays.
    battle().Play(298);
    EXPECT_THAT(All(), SizeIs(3));
    battle().Play(3);
    EXPECT_THAT(All(), SizeIs(1));
    battle().Do([&] { EXPECT_FALSE(ECSDataManager::Instance().unitTransformDataDict.ContainsKey(all[0])); });
    EXPECT_EQ(battle().WithHero([](const BasicHero& hero) { return hero.currentSummonNumber; }), 1);
}

TEST_F(Summons, LeaveWithTheirHero) {
    const std::vector<int32_t> old = Summon("guard", 2);
    // These have just been made, and are in no list yet.
    battle().WithHero([](BasicHero& hero) { hero.SummonSoilder(hero.SMID(), "guard", 2, 0, ""); });
    // Two guards are listed and two are only ordered when the hero goes; both pairs have to vanish
    // with him.
    battle().Do([&] { InGameShopManager::DeleteHero(1, battle().smid); });
    battle().Play(2);
    EXPECT_THAT(All(), IsEmpty());
    // The list alone would not show a record left behind, so the dictionary is counted too.
    battle().Do([] { EXPECT_EQ(ECSDataManager::Instance().summonSoliderConfigDataDict.Count(), 0); });
}

TEST_F(Summons, GiveWayToNewerOnes) {
    const std::vector<int32_t> old = Summon("guard", limit);
    ASSERT_THAT(old, SizeIs(limit));
    // Four stand and two more come, so old[0] and old[1] must leave. The list keeps the order of
    // arrival, which makes old[2] the new front.
    Summon("guard", 2);
    battle().Play(1);
    const std::vector<int32_t> now = All();
    EXPECT_THAT(now, SizeIs(limit));
    EXPECT_EQ(now.front(), old[2]);
}

TEST_F(Summons, HoldAnEnemyEach) {
    const int32_t first = EnemyAt(3), second = EnemyAt(4);
    battle().Play(3);
    const std::vector<int32_t> all = Summon("guard", 3);
    battle().Do([&] {
        // The dictionary leads from an enemy to the guard that holds it. Three guards meet two
        // enemies: the first two take one each, and the third finds none free.
        const auto& held = ECSDataManager::Instance().soldier_look_summon;
        EXPECT_EQ(*held.TryGetRefValue(first), all[0]);
        EXPECT_EQ(*held.TryGetRefValue(second), all[1]);
    });
    EXPECT_EQ(DataOf(all[2]).move_target_smid, first);  // the third helps
    // The enemy strikes back, if it can.
    battle().Do(
        [&] { ECSDataManager::Instance().soliderConfigDataDict.TryGetRefValue(first)->damage_summon = 1; });
    battle().Play(40);
    // A guard starts with 3 hp and each blow was set to cost 1, so this asks for at least one blow
    // without fixing how many.
    EXPECT_LT(DataOf(all[0]).hp, 3);
}

TEST_F(Summons, ShootAtSeveral) {
    // All four are within the archer's range of 9, so it is the number of targets that spares the
    // last one. Seen from the hero at (3, 1) it is also the farthest: the squared distances are 2,
    // 1, 2 and 5.
    const std::vector<int32_t> enemies = {EnemyAt(2), EnemyAt(3), EnemyAt(4), EnemyAt(5)};
    battle().Play(3);
    Summon("archer", 1);
    battle().Play(60);
    std::vector<bool> hurt;
    for (const int32_t enemy : enemies) hurt.push_back(battle().HealthOf(enemy) < 1000);
    EXPECT_THAT(hurt, ElementsAre(true, true, true, false));
}

TEST_F(Summons, StandAroundTheHeroWhoseSkillCallsThem) {
    const TestTable<SkillConfigManager, SkillConfigVO> skills(
        "skill_config", R"({"skill_map": {"call": {"timeline": [{"events": [
            {"from": 1, "to": 1, "ssummon_oilder": {"summon_id": "wolf", "count": 4, "need_random_offset": true,
                                                    "effect_prefab_path": "empty"}}]}]}}})");
    battle().WithHero(
        [](BasicHero& hero) { SkillInGameManager::Instance().HandSpellSkill(hero, "call", 1, {}); });
    battle().Play(2);
    std::vector<engine::FixedVec2> places;
    for (const int32_t summon : All()) {
        engine::FixedVec2 place;
        battle().Do([&] { ECSDataManager::Instance().GetEcsDataPos2D(summon, place); });
        // Places are taken relative to the hero, so each must have length 2 whatever its
        // direction.
        places.push_back(place - engine::FixedVec2{3, 1});
        EXPECT_NEAR(Length(places.back()).ToFloat(), 2, 1e-4);
        EXPECT_EQ(DataOf(summon).damage, 7);
    }
    ASSERT_THAT(places, SizeIs(4));
    // No fixed angle is expected, so the places are compared with each other. Neighbours are a
    // quarter turn apart, which gives a product of 0; the first and third are opposite, which
    // gives 2 * 2 * -1 = -4.
    EXPECT_NEAR(Dot(places[0], places[1]).ToFloat(), 0, 1e-3);
    EXPECT_NEAR(Dot(places[0], places[2]).ToFloat(), -4, 1e-3);
}

// By their record and what the hero adds.
TEST_F(Summons, AreMadeWithWhatTheHeroAdds) {
    // The percentage lengthens only the record's life, and the flat frames come after it: 1000 +
    // 300 * 1.25 + 30 = 1405, where the other order would give 1412. An attack of 0.5 seconds is
    // 15 frames; adding 1 halves it to 7.5, cut to 7, while adding 4 would give 3 but stops at 6.
    // Speed is 300 * (1 - 0.5) = 150.
    struct {
        SummonSpawn spawn;
        int32_t dead_frame, attack_frames, speed;
    } const cases[] = {
        {{.init_frame = 1000, .add_life_time = 30, .add_duartion_time_percentage = Fixed::Of("0.25")},
         1405,
         15,
         300},
        {{.attack_speed_add_percent = 1}, 300, 7, 300},
        {{.attack_speed_add_percent = 4}, 300, 6, 300},
        {{.move_speed_add_percent = Fixed::Of("-0.5")}, 300, 15, 150},
    };
    for (const auto& one : cases) {
        SummonSpawn spawn = one.spawn;
        spawn.config_id = "wolf";
        spawn.summon_hero_smid = spawn.fellow_target_smid = battle().smid;
        const int32_t dead_frame =
            battle().Do([&] { return InstantiateEcsManager::Instance().SummonSoilder(spawn); });
        battle().Play(1);
        // The newest summon is the last in the list. Its last frame is checked twice, as the
        // answer of the call and as stored.
        const SummonSoliderData& data = DataOf(All().back());
        EXPECT_EQ(dead_frame, one.dead_frame);
        EXPECT_EQ(data.dead_frame, one.dead_frame);
        EXPECT_EQ(data.attack_speed_frame, one.attack_frames);
        EXPECT_EQ(data.move_speed, one.speed);
    }
}

// Screens show where they are and how they are.
TEST(SummonsThreads, AreSeenWhileTheyFight) {
    LoadSampleTables();
    // Declared before the battles, so it outlives both of them.
    const TestTable<EnemyConfigManager, EnemyConfigVO> tables("enemy_config", fighters);
    TestBattle quiet, watched({.has_thread = true});
    int64_t seen = 0;
    for (TestBattle* battle : {&quiet, &watched}) {
        battle->Script("1 1 4 600100 0\n30 1 309");
        battle->Do([] {
            RunInBattle([] {
                // This makes 18 rounds, at frames 40 to 380. Each orders 3 wolves but raises the
                // limit by only 2, so arrivals, evictions and ends of life overlap while the list
                // is being watched.
                for (int32_t frame = 40; frame < 400; frame += 20) {
                    DelayFrameManager::Instance().AddAction(frame, [] {
                        const int32_t smid = PlayerInGameManager::Instance()->GetHeroInBattleSMID(0);
                        BuffManagerV2::Instance().AddBuff({.source = smid,
                                                           .target = smid,
                                                           .type = TriggerBuffType::add_summon_limit,
                                                           .BuffValue = 2});
                        BasicHeroManager::Instance().GetHero(smid)->SummonSoilder(smid, "wolf", 3, 1, "");
                    });
                }
            });
        });
        battle->Digest();  // it has heard of it
        battle->Play(400, [&] {
            const ECSDataManager& units = ECSDataManager::Instance();
            for (const int32_t smid : SummonSoliderSystem::Instance().GetSummonSolidList()) {
                const SummonSoliderData* data = units.summonSoliderDataDict.TryGetRefValue(smid);
                engine::FixedVec3 place;
                // A listed summon may lack its data or its place at the moment of looking, so both
                // are tried before they are read.
                if (data && units.GetEcsDataPos(smid, place)) seen += data->state + data->hp->ToLong();
            }
        });
    }
    // Shows that the watching really read something; without it the equal digests would prove
    // little.
    EXPECT_GT(seen, 0);
    EXPECT_GT(quiet.Do([] { return SummonSoliderSystem::Instance().GetSummonSolidList().Count(); }), 9);
    EXPECT_EQ(watched.Digest(), quiet.Digest());
}

}  // namespace
}  // namespace game
