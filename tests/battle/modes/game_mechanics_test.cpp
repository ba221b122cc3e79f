#include "battle/modes/game_mechanics.h"

#include <gmock/gmock.h>

#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/players/player_events.h"
#include "battle/units/ecs_data_manager.h"
#include "tests/battle/prologue_battle.h"

namespace game {
namespace {

using ::testing::SizeIs;

class GameMechanics : public ::testing::Test {
  protected:
    static TestBattle::Options WithThings() {
        TestBattle::Options options;
        options.spawns.spawns = {};
        for (const char* id : {"ice", "virtual_enemy_door", "virtual_enemy_heal"}) {
            EnemyVO thing = options.spawns.enemys["e1"];
            thing.id = id;
            thing.move_speed = 0;
            options.spawns.enemys.Add(id) = thing;
        }
        return options;
    }
    static std::vector<int32_t> Enemies() {
        const auto all = GVESoldierSystem::Instance().GetAllSoilder();
        return {all.begin(), all.end()};
    }

    const PrologueTables tables{};
};

TEST_F(GameMechanics, HeroesStandInIceUntilItBreaks) {
    PrologueBattle battle(WithThings());
    const std::vector<int32_t> heroes = battle.Do([] {
        return std::vector{Shop::DoMakeHero(1, 600200, 0, 0, 0, 0), Shop::DoMakeHero(1, 600300, 0, 0, 1, 0)};
    });
    battle.Play(60);
    const auto frozen = [&] {
        return battle.Do([&] {
            return std::count_if(heroes.begin(), heroes.end(), [](int32_t smid) {
                return BasicHeroManager::Instance().GetHero(smid)->IsState(BasicHero::HERO_STATE_FREEZE);
            });
        });
    };
    battle.Do([] { GameMechanicsFreezeHeroManager::Instance().SetRandomHero(100, 50, 1, "ice"); });
    battle.Play(3);
    EXPECT_EQ(frozen(), 1);
    battle.Do([] { GameMechanicsFreezeHeroManager::Instance().SetRandomHero(30, 50, 2, "ice"); });
    battle.Play(3);
    EXPECT_EQ(frozen(), 2);
    battle.Play(120);
    EXPECT_EQ(frozen(), 0);
}

TEST_F(GameMechanics, ThingsLieOnTheWayOfEachPlayer) {
    TestBattle::Options options = WithThings();
    options.players = 2;
    PrologueBattle battle(options);
    battle.Play(1);
    battle.Do([] {
        const MechanicsPlace place{.min = 3, .max = 3, .game_mode = GameMode::single_prologue};
        GameMechanicsTransferDoorManager::Instance().InstantiateDoor(50, 20, place);
        GameMechanicsInstantiateEnemyManager::Instance().InstantiateEnemy("e1", place);
        GameMechanicsInstantiateEnemyManager::Instance().InstantiateEnemy("nobody", place);
    });
    battle.Play(2);
    battle.Do([] {
        const std::vector<int32_t> enemies = Enemies();
        ASSERT_THAT(enemies, SizeIs(4));
        for (const int32_t smid : enemies) {
            const ECSDataManager& units = ECSDataManager::Instance();
            EXPECT_NEAR(units.unitTransformDataDict.TryGetRefValue(smid)->Position.Get().x.ToDouble(), 3,
                        0.1);
        }
        EXPECT_EQ(ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(enemies[0])->hp.Get(), 20);
    });
    battle.Play(60);
    EXPECT_THAT(battle.Do(Enemies), SizeIs(2)) << "the doors are gone";
}

}  // namespace
}  // namespace game
