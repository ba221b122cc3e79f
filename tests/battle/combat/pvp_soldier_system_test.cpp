#include "battle/combat/soldiers/pvp_soldier_system.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <string>

#include "battle/combat/attack/attack_commond.h"
#include "battle/combat/attack/hit_resolution.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/soldiers/instantiate_ecs_manager.h"
#include "battle/combat/soldiers/pvp_soldier_events.h"
#include "battle/commands/heroes/hero_field.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/lasting_news.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/pvp_data.h"
#include "battle/units/ecs_data_manager.h"
#include "config/managers/battles/enemy_config_manager.h"
#include "config/managers/battles/parallel_behavior_config_manager.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "tests/battle/sample_tables.h"
#include "tests/battle/test_battle.h"
#include "tests/battle/test_tables.h"
#include "tools/pack_content/sample_content.h"

namespace game {
namespace {

using engine::Fixed;
using engine::FixedVec3;
using ::testing::ElementsAre;
using BehaviourTable = TestTable<ParallelBehaviorConfigManager, PBehaveManagerVO>;

// Player 1 is blue, player 2 is red. Its waves come only when a test says so.
class Duel : public TestBattle {
  public:
    explicit Duel(BattleSpawnsConfigVO spawns = WithoutWaves(), Fixed game_speed = 1)
        : TestBattle({.mode = GameMode::pvp_1v1,
                      .players = 2,
                      .spawns = std::move(spawns),
                      .game_speed = game_speed}) {}

    static BattleSpawnsConfigVO WithoutWaves() {
        BattleSpawnsConfigVO spawns = SampleSpawns();
        spawns.spawns = {};
        return spawns;
    }

    int32_t Make(std::string_view id, int32_t session_id = 1) {
        return Do([&] {
            EnemySpawn spawn;
            spawn.config = BattleConfigManager::Instance().GetEnemyDataByID(id);
            spawn.owner_session_id = session_id;
            spawn.group =
                session_id == 1 ? EnemyConfigComponent::BLUE_GROUP : EnemyConfigComponent::RED_GROUP;
            spawn.init_frame = TimeUtils::GetCurrentTimeIndex();
            spawn.once_path_id = "p0";
            spawn.total_hp = 100;
            return InstantiateEcsManager::Instance().InstantiatePVPEnemy(spawn);
        });
    }
    HpComponentData& Health(int32_t smid) {
        return *Do([&] { return ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(smid); });
    }
    PVPSoliderData& Soldier(int32_t smid) {
        return *Do([&] { return PVPSoldierSystem::Instance().soldier_data_list.TryGetRefValue(smid); });
    }
    // Where it has been born, and so hard that nobody fells it.
    int32_t MakeToStay(std::string_view id, int32_t session_id) {
        const int32_t smid = Make(id, session_id);
        Soldier(smid).is_can_move = false;
        Health(smid).hp = 1000000;
        return smid;
    }
    std::vector<int32_t> Alive() {
        return Do([] {
            const auto alive = PVPSoldierSystem::Instance().GetAllSoilder();
            return std::vector<int32_t>(alive.begin(), alive.end());
        });
    }
};

constexpr std::string_view duel_levels[] = {"v1", "v2"};

// Those of content/, without their waves.
BattleSpawnsConfigVO EnemiesOf(std::string_view level) {
    LoadSampleTables();
    auto spawns = TableOf<BattleSpawnsConfigVO>(
        SampleContent().Resource(engine::Concat("battle_spawns/", level, ".bytes")));
    spawns.spawns = {};
    return spawns;
}

// Each player has a hero, who has no skill and so keeps his energy.
class DuelOfHeroes : public Duel {
  public:
    explicit DuelOfHeroes(std::string_view level) : Duel(EnemiesOf(level)) {
        constexpr int32_t ready = 40;  // frames
        for (const int32_t player : {1, 2}) {
            heroes_[player - 1] = Do([&] {
                return InGameShopManager::MakeHeroGoBattle(player,
                                                           {.skin_id = 600200, .ditai_index = player - 1});
            });
        }
        Play(ready);
    }
    // What player 1's has, and that of player 2.
    template <class Value>
    std::vector<int32_t> OfHeroes(const Value& value) const {
        return Do([&] {
            std::vector<int32_t> values;
            for (const int32_t hero : heroes_)
                values.push_back(value(*BasicHeroManager::Instance().GetHero(hero)));
            return values;
        });
    }
    std::vector<int32_t> Silence() const {
        return OfHeroes([](const BasicHero& hero) { return hero.silence_finish_time.Get(); });
    }
    std::vector<int32_t> Energy() const {
        return OfHeroes([](const BasicHero& hero) { return hero.current_mp().ToInt(); });
    }

  private:
    int32_t heroes_[2];
};

// Each tick in which a tree comes to ACTION_RECOVER_HP gives the enemy one more health.
TEST(PVPSoldierSystem, TreesAreFollowed) {
    struct Case {
        std::string_view tree;
        int32_t healed;  // in six ticks
    };
    for (
        const Case& one : std::initializer_list<Case>{
            {R"(["COMPOSITE_SEQUENCE", ["ACTION_WAIT_FRAME", 99], ["ACTION_RECOVER_HP", 1]])", 6},
            {R"(["COMPOSITE_SELECTOR", ["ACTION_WAIT_FRAME", 99], ["ACTION_RECOVER_HP", 1]])", 6},
            {R"(["COMPOSITE_SELECTOR", ["CONDITION_CAN_MOVE"], ["ACTION_RECOVER_HP", 1]])", 0},
            {R"(["COMPOSITE_MEM_SEQUENCE", ["ACTION_WAIT_FRAME", 2], ["ACTION_RECOVER_HP", 1]])", 2},
            {R"(["COMPOSITE_MEM_PARALLEL", ["CONDITION_DIZZY"], ["ACTION_RECOVER_HP", 1], ["ACTION_WAIT_FRAME", 2]])",
             2},
            {R"(["COMPOSITE_MEM_SELECTOR", ["CONDITION_DIZZY"], ["ACTION_RECOVER_HP", 1], ["ACTION_WAIT_FRAME", 2]])",
             6},
            {R"(["COMPOSITE_SEQUENCE", ["DECORATOR_INVERTER", ["ACTION_WAIT_FRAME", 99]], ["ACTION_RECOVER_HP", 1]])",
             0},
            {R"(["NODE_ROOT", ["ACTION_RECOVER_HP", 1], ["ACTION_RECOVER_HP", 1]])", 0},
            {R"(["COMPOSITE_SEQUENCE", ["SUB_TREE_NODE"], ["ACTION_RECOVER_HP", 1]])", 6},
            // keys: fewer than three times; 7 / 0 is 0
            {R"(["COMPOSITE_SEQUENCE", ["CONDITION_KEY_VALUE_OPERATION", [1, 2, 0, 3]],
                 ["ACTION_KEY_VALUE_OPERATION", [1, 1, 0, 1]], ["ACTION_RECOVER_HP", 1]])",
             3},
            {R"(["COMPOSITE_SEQUENCE", ["ACTION_KEY_VALUE_OPERATION", [1, 0, 0, 7], [1, 4, 0, 0]],
                 ["CONDITION_KEY_VALUE_OPERATION", [1, 0, 0, 0]], ["ACTION_RECOVER_HP", 1]])",
             6},
            {R"(["COMPOSITE_SEQUENCE", ["CONDITION_HP_LESS_THAN_PERCENT", 12], ["ACTION_RECOVER_HP", 1]])",
             2},
            // a node without its numbers fails, and nothing else
            {R"(["COMPOSITE_PARALLEL", ["ACTION_DEAD"], ["ACTION_RECOVER_HP", 1]])", 6}}) {
        SCOPED_TRACE(one.tree);
        const engine::LogCapture log;
        const BehaviourTable trees("behavior/pvp", engine::Concat(R"({"trees": [)", one.tree, "]}"));
        Duel battle;
        const int32_t enemy = battle.Make("e1");
        battle.Health(enemy).hp = 10;
        battle.Play(6);
        EXPECT_EQ(battle.Health(enemy).hp, 10 + one.healed);
    }
}

// One that is not done is entered again, without those before it.
TEST(PVPSoldierSystem, SkillsAreTreesToo) {
    const BehaviourTable trees("behavior/pvp", R"({"trees": [
        ["NODE_ROOT", ["SUB_TREE_NODE"]],
        ["NODE_ROOT", ["ACTION_RECOVER_HP", 1]],
        ["NODE_ROOT", ["COMPOSITE_MEM_SEQUENCE", ["ACTION_WAIT_FRAME", 2], ["ACTION_RECOVER_HP", 10]]],
        ["NODE_ROOT", ["SUB_TREE_NODE"]]]})");
    BattleSpawnsConfigVO spawns = Duel::WithoutWaves();
    EnemyVO& enemy = spawns.enemys.Add("clever");
    enemy.id = "clever";
    enemy.life_time = -1;
    enemy.skill_list = {1, 2, 3, 77};
    Duel battle(spawns);
    const int32_t smid = battle.Make("clever");
    battle.Health(smid).hp = 10;
    battle.Play(3);
    EXPECT_EQ(battle.Health(smid).hp, 21);
    battle.Play(3);
    EXPECT_EQ(battle.Health(smid).hp, 32);
}

// More of them than there was room for at first.
TEST(PVPSoldierSystem, ManyEnemiesRememberTheirOwn) {
    const BehaviourTable trees("behavior/pvp", R"({"trees": [["NODE_ROOT", ["COMPOSITE_SEQUENCE",
        ["ACTION_KEY_VALUE_OPERATION", [1, 1, 0, 1]], ["CONDITION_KEY_VALUE_OPERATION", [1, 0, 0, 2]],
        ["ACTION_RECOVER_HP", 1]]]]})");
    Duel battle;
    std::vector<int32_t> enemies;
    for (int i = 0; i < 600; ++i) {
        enemies.push_back(battle.Make("e1"));
        battle.Health(enemies.back()).hp = 10;
    }
    battle.Play(5);
    for (const int32_t enemy : enemies) ASSERT_EQ(battle.Health(enemy).hp, 11);
}

// Both sides have theirs at the same time, and his blow breaks any crystal: without this equals would lose
// them in the same frame.
TEST(PVPSoldierSystem, TheLastBossComesLaterToWhoHitsHimMore) {
    for (const std::string_view level : duel_levels) {
        Duel battle(EnemiesOf(level));
        const int32_t hit = battle.Make("warlord", 1), other = battle.Make("warlord", 2);
        battle.Play(5);
        battle.Do([&] {
            const auto& units = ECSDataManager::Instance().soliderConfigDataDict;
            EVENT_DEFINE::HURT_SOLDIER_COUNT.Raise(units.TryGetRefValue(hit)->bucket_id);
        });
        battle.Play(5);
        EXPECT_LT(battle.Soldier(hit).dist, battle.Soldier(other).dist) << level;
    }
}

TEST(PVPSoldierSystem, AHowlerSilencesAHeroOfItsSideForAWhile) {
    for (const std::string_view level : duel_levels) {
        DuelOfHeroes battle(level);
        battle.MakeToStay("howler_7", 2);
        std::vector<int32_t> silent_frames = {0, 0};
        int32_t times = 0;
        for (int32_t frame = 0, last = 0; frame < 400; ++frame) {
            battle.Play(1);
            const std::vector<int32_t> silence = battle.Silence();
            for (size_t i = 0; i < silence.size(); ++i) silent_frames[i] += silence[i] > 0;
            times += silence[1] > last;
            last = silence[1];
        }
        EXPECT_THAT(silent_frames, ElementsAre(0, 120)) << level;
        EXPECT_EQ(times, 2) << level;
    }
}

TEST(PVPSoldierSystem, ALeechTakesEnergyThatComesBack) {
    for (const std::string_view level : duel_levels) {
        DuelOfHeroes battle(level);
        battle.MakeToStay("leech_9", 1);
        battle.Play(59);
        EXPECT_THAT(battle.Energy(), ElementsAre(100, 100)) << level;
        battle.Play(2);
        EXPECT_THAT(battle.Energy(), ElementsAre(80, 100)) << level;
        battle.Play(120);
        EXPECT_THAT(battle.Energy(), ElementsAre(100, 100)) << level;
    }
}

TEST(PVPSoldierSystem, ATuskersShieldBreaks) {
    for (const std::string_view level : duel_levels) {
        Duel battle(EnemiesOf(level));
        const int32_t tusker = battle.Make("tusker_8");
        battle.Soldier(tusker).is_can_move = false;
        const auto hit = [&](int32_t damage) {
            battle.Do(
                [&] { ResolveHit({.target_smid = tusker, .damage = damage, .attacker_session_id = 1}); });
            const HpComponentData& health = battle.Health(tusker);
            return std::vector<int64_t>{health.shield->ToLong(), health.hp->ToLong()};
        };
        battle.Play(2);
        EXPECT_THAT(hit(15), ElementsAre(5, 100)) << level;
        EXPECT_THAT(hit(15), ElementsAre(0, 90)) << level;
        battle.Play(300);
        EXPECT_EQ(battle.Health(tusker).shield, 0) << level;
    }
}

// It goes to the other side when it has fallen for good, and doesn't come back from the crystal.
TEST(PVPSoldierSystem, AnUndeadComesBackOnce) {
    for (const std::string_view level : duel_levels) {
        Duel battle(EnemiesOf(level));
        const auto fell = [&](int32_t smid) {
            battle.Health(smid).hp = 0;
            battle.Play(1);
            EXPECT_TRUE(battle.Alive().empty()) << level;
            battle.Play(60);
            return battle.Alive();
        };
        const auto owner = [&](int32_t smid) {
            return battle.Do([&] {
                return ECSDataManager::Instance().soliderConfigDataDict.TryGetRefValue(smid)->owner_smid;
            });
        };
        const int32_t undead = battle.Make("undead_10");
        battle.Play(2);
        const std::vector<int32_t> risen = fell(undead);
        ASSERT_EQ(risen.size(), 1u) << level;
        EXPECT_EQ(owner(risen[0]), 1) << level;
        EXPECT_LE(battle.Health(risen[0]).hp, 50) << level;
        const std::vector<int32_t> sent = fell(risen[0]);
        ASSERT_EQ(sent.size(), 1u) << level;
        EXPECT_EQ(owner(sent[0]), 2) << level;
        EXPECT_TRUE(fell(sent[0]).empty()) << level;

        const int32_t arrived = battle.Make("undead_10");
        battle.Play(2);
        battle.Soldier(arrived).is_loop_move = true;
        battle.Play(60);
        EXPECT_TRUE(battle.Alive().empty()) << level;
    }
}

TEST(PVPSoldierSystem, EscortsWalkAheadAndFallenOnesComeBack) {
    const TestTable<EnemyConfigManager, EnemyConfigVO> table(
        "enemy_config", R"({"enemy_summon_info": [{"enemy_id": "e1"}]})");
    const BehaviourTable trees("behavior/pvp", R"({"trees": [["NODE_ROOT", ["COMPOSITE_SEQUENCE",
        ["CONDITION_HP_ZERO"], ["ACTION_REVIVE", 10, 50, 0], ["ACTION_ENEMY_SUMMON_SELF_HP", 0, 2, 30],
        ["ACTION_DEAD", 2]]]]})");
    Duel battle;
    const int32_t enemy = battle.Make("e1");
    battle.Soldier(enemy).dist = 2;
    battle.Health(enemy).hp = 0;
    battle.Play(2);
    const std::vector<int32_t> escorts = battle.Alive();
    ASSERT_EQ(escorts.size(), 2u);
    EXPECT_EQ(battle.Soldier(escorts[0]).dist, Fixed::Of("3.5"));
    EXPECT_EQ(battle.Soldier(escorts[1]).dist, 5);
    EXPECT_EQ(battle.Health(escorts[1]).total_hp, 30);
    battle.Play(10);
    const std::vector<int32_t> all = battle.Alive();
    ASSERT_EQ(all.size(), 3u);
    EXPECT_EQ(battle.Health(all[2]).hp, 50);
    EXPECT_EQ(battle.Health(all[2]).total_hp, 100);
}

TEST(PVPSoldierSystem, WhatFollowsFromADeathDependsOnTheEnemy) {
    struct Case {
        EnemyType::TYPE type;
        int32_t dead_type;
        int32_t hurt;
        int32_t clones;
    };
    constexpr int32_t killed = 0, arrived = 1, eaten = 2;
    for (const Case& one : std::initializer_list<Case>{
             {EnemyType::NORMAL, killed, 0, 1},
             {EnemyType::NORMAL, arrived, 1, 0},
             {EnemyType::NORMAL, eaten, 0, 0},
             {EnemyType::SOUL_BOSS, killed, 0, 1},
             {EnemyType::PVP_CHARGE_BOSS_ATTAKC, killed, 0, 0},
             {EnemyType::PVP_CHARGE_BOSS_BASE, arrived, 0, 0},
             {EnemyType::GOLD_BOSS, arrived, 0, 0},
             {EnemyType::RANDOM_BOSS, arrived, 1, 0},
         }) {
        SCOPED_TRACE(engine::Concat(static_cast<int32_t>(one.type), " ", one.dead_type));
        const BehaviourTable trees("behavior/pvp", engine::Concat(R"({"trees": [["COMPOSITE_SEQUENCE",
                ["CONDITION_HP_LESS_THAN_PERCENT", 50], ["ACTION_DEAD", )",
                                                                  one.dead_type, "]]]}"));
        BattleSpawnsConfigVO spawns = Duel::WithoutWaves();
        EnemyVO& enemy = spawns.enemys.Add("one");
        enemy.id = "one";
        enemy.type = one.type;
        enemy.attack = 1;
        enemy.life_time = -1;
        Duel battle(spawns);
        battle.Health(battle.Make("one")).hp = 1;
        battle.Play(1);
        battle.Do([&] {
            const PVPGameDataInBattleManager& rules = PVPGameDataInBattleManager::Instance();
            EXPECT_EQ(rules.blue_hp_total - rules.current_blue_hp, one.hurt);
            EXPECT_EQ(rules.red_hp_total, rules.current_red_hp);
        });
        EXPECT_TRUE(battle.Alive().empty());
        battle.Play(51);
        const std::vector<int32_t> clones = battle.Alive();
        ASSERT_EQ(static_cast<int32_t>(clones.size()), one.clones);
        if (clones.empty()) continue;
        battle.Do([&] {
            const EnemyConfigComponent* clone =
                ECSDataManager::Instance().soliderConfigDataDict.TryGetRefValue(clones[0]);
            EXPECT_TRUE(clone->is_clone_enemy());
            EXPECT_EQ(clone->owner_smid, 2);
            EXPECT_EQ(clone->group, EnemyConfigComponent::RED_GROUP);
        });
    }
}

// Each side walks by its own path to its own crystal; whose breaks first has lost.
TEST(PVPSoldierSystem, ACrystalBreaks) {
    std::vector<bool> blue_wins;
    Duel battle;
    battle.Do([&] {
        EVENT_DEFINE::PVP_BATTLE_RESULT.Listen(engine::Callback<void(C2S_PVPBattleStatistics)>(
            [&](const C2S_PVPBattleStatistics& result) { blue_wins.push_back(result.is_blue_win_team); }));
    });
    for (int i = 0; i < 25; ++i) battle.Make("e1", 2);
    battle.Play(320);
    EXPECT_THAT(blue_wins, ElementsAre(true));
}

TEST(PVPSoldierSystem, WhatTheOpponentsBossEatsIsNotShownForTheOwn) {
    const BehaviourTable trees("behavior/pvp", R"({"trees": [["ACTION_BOSS_SOUL_EATER", 0]]})");
    std::vector<int64_t> shown;
    Duel battle;
    battle.Do([&] {
        EVENT_DEFINE::PVP_UPDATE_BOSS_HP.Listen(engine::Callback<void(engine::BigInt, engine::BigInt)>(
            [&](const engine::BigInt& hp, const engine::BigInt&) { shown.push_back(hp.ToLong()); }));
    });
    battle.Health(battle.Make("e1", 1)).hp = 10;
    battle.Health(battle.Make("e1", 2)).hp = 20;
    battle.Play(2);
    EXPECT_THAT(shown, ElementsAre(10, 10));
}

// As in training, when the player clears the field.
TEST(PVPSoldierSystem, ASoulThatIsKilledGoesToNobody) {
    LoadSampleTables();
    constexpr int32_t charged = 900;  // frames
    BattleSpawnsConfigVO spawns = Duel::WithoutWaves();
    EnemyVO soul = spawns.enemys["e1"];
    soul.type = EnemyType::PVP_CHARGE_BOSS_BASE;
    soul.behavior_id = 3;
    spawns.enemys.Add("e1") = soul;
    std::vector<int32_t> calm;  // whose pet glows no more
    Duel battle(spawns);
    battle.Do([&] {
        EVENT_DEFINE::PET_RESET_LOCALSCALE(1).Listen(engine::Callback<void()>([&] { calm.push_back(1); }));
    });
    battle.Make("e1");
    battle.Play(10);
    EXPECT_THAT(calm, ElementsAre());
    battle.Do([] { EVENT_DEFINE::KILL_ALL_ENEMY.Raise(); });
    battle.Play(2);
    EXPECT_THAT(calm, ElementsAre(1));
    battle.Play(charged);
    EXPECT_EQ(battle.Do([] { return PVPSoldierSystem::Instance().GetAllSoilder().Count(); }), 0);
}

// Until the boss has sent away the last one, or closes it itself.
TEST(PVPSoldierSystem, WhoComesBackSeesAPortalThatIsStillOpen) {
    for (const std::string_view end :
         {R"(["ACTION_SUMMON_CHARGING_TO_ENEMY", 0, 0])", R"(["ACTION_CHARGE_PORTAL_EFFECT", 1, 0])"}) {
        const BehaviourTable trees("behavior/pvp", engine::Concat(R"({"trees": [["COMPOSITE_MEM_SEQUENCE",
            ["ACTION_CHARGE_BOSS_READY", 0], ["ACTION_CHARGE_PORTAL_EFFECT", 1, 1], ["ACTION_WAIT_FRAME", 5], )",
                                                                  end, R"(, ["ACTION_WAIT_FRAME", 99]]]})"));
        std::vector<int32_t> shown;  // whose
        Duel battle;
        battle.Do([&] {
            EVENT_DEFINE::PVP_CHARGE_DOOR_EFFECT_SHOW.Listen(engine::Callback<void(int32_t, FixedVec3)>(
                [&](int32_t owner, const FixedVec3&) { shown.push_back(owner); }));
        });
        const auto come_back = [&] {
            battle.Do([] { LastingNews::Instance().TellAgain(); });
            battle.Play(1);
        };
        battle.Make("e1", 2);
        battle.Play(2);
        come_back();
        EXPECT_THAT(shown, ElementsAre(2, 2)) << end;
        battle.Play(10);
        come_back();
        EXPECT_THAT(shown, ElementsAre(2, 2)) << end;
    }
}

// The same frames at full speed, with nothing shown.
TEST(PVPSoldierSystem, WhatIsShownDecidesNothing) {
    Duel shown(TestBattle::SampleSpawns()), skipped(TestBattle::SampleSpawns(), 30);
    for (int i = 0; i < 400; ++i) {
        shown.Play(1);
        skipped.Play(1);
        ASSERT_EQ(shown.Digest(), skipped.Digest()) << i;
    }
}

}  // namespace
}  // namespace game
