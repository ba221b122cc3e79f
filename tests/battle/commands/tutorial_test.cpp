#include "battle/commands/tutorial.h"

#include <gmock/gmock.h>

#include "base/lazy_state_machine_guid_utils.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/commands/equipment/equipment_drops.h"
#include "battle/commands/heroes/hero_shop.h"
#include "battle/commands/sharing.h"
#include "battle/tutorials/battle_tutorial_manager.h"
#include "battle/tutorials/tutorial_reports.h"
#include "battle/tutorials/tutorial_waves.h"
#include "battle/units/ecs_data_manager.h"
#include "tests/battle/prologue_battle.h"

namespace game {
namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;
using ::testing::SizeIs;

const PlayerInGameVO& Player(int32_t session_id = 1) {
    return *PlayerInGameManager::GetPlayer(session_id);
}

TEST(Tutorial, GivesWhatItsStepsSay) {
    const PrologueTables tables{};
    TestBattle battle({.mode = GameMode::single_prologue, .players = 2, .spawns = {}});
    battle.Play(1);
    battle.Do([] {
        using namespace InGameShopManager;
        EXPECT_EQ(TutorialSetGold(1, 300), Refusal::none);
        EXPECT_EQ(TutorialSetSoul(1, 20), Refusal::none);
        EXPECT_EQ(Player().gold(), 300);
        EXPECT_EQ(Player().soul(), 20);
        EXPECT_EQ(TutorialSetPopulation(1, 999), Refusal::no_such_thing);
        EXPECT_EQ(TutorialSetPopulation(1, 0), Refusal::none);

        EXPECT_EQ(TutorialMakeHeroShop(1, 2, {600100}), Refusal::not_yours);
        EXPECT_EQ(TutorialMakeHeroShop(1, 1, {600100, 7}), Refusal::no_such_thing);
        EXPECT_EQ(TutorialMakeHeroShop(1, 1, {600100, 600200}), Refusal::none);
        EXPECT_EQ(Player().hero_shop[1].hero_skin_id, 600200);

        EXPECT_EQ(GuideReceiveTaskHero(1, 0), Refusal::not_on_offer);
        EXPECT_EQ(GuideMakeTaskHero(1, 600200), Refusal::none);
        EXPECT_EQ(GuideReceiveTaskHero(1, 0), Refusal::none);
        EXPECT_EQ(Player().hero_backpack[0], 600200);

        EXPECT_EQ(GuideMakeHero(1, 600900, 2, {0}), Refusal::no_such_thing) << "there is only a skin";
        EXPECT_EQ(GuideMakeHero(1, 600100, 2, {0}), Refusal::none);
        EXPECT_EQ(GuideMakeHero(1, 600200, 0, {0}), Refusal::pad_taken);
        EXPECT_EQ(GuideMakeHero(1, 600200, 0, {0, 99}), Refusal::no_such_thing);
        EXPECT_EQ(GuideMakeHero(1, 600200, 0, {0, 1}), Refusal::none);
        ASSERT_EQ(Player().heroInBattleSMID.Count(), 2);
        EXPECT_EQ(BasicHeroManager::Instance().GetHero(Player().heroInBattleSMID[0])->star, 2);
    });
}

TEST(Tutorial, DecidesWhatTheShopAndBossesGive) {
    BattleTutorialManager& tutorial = BattleTutorialManager::Instance();
    const PrologueTables tables{};
    TestBattle battle({.mode = GameMode::single_prologue, .spawns = {}});
    battle.Play(1);
    tutorial.isRuning = true;
    tutorial.enemy_equip.Set({1});
    battle.Do([] {
        using namespace InGameShopManager;
        EXPECT_EQ(RefreshHeroShop(1, false, false), Refusal::none);
        EXPECT_FALSE(Player().hero_shop[0].IsEmpty()) << "in the prologue the player may always look";
        DropEquipsByBoss(1, {}, {});
    });
    battle.Play(100);  // it falls
    battle.Do([] {
        const auto offer = Player().equipment_key.GetReadOnlyArray();
        ASSERT_GT(offer.Count(), 0);
        EXPECT_EQ((*Player().equipment_dict.TryGetRefValue(offer[0]))->equipment_config_id, 1);
    });
    EXPECT_TRUE(tutorial.enemy_equip.Get()->empty());

    tutorial.enemy_equip.Set({0});
    battle.Do([] { InGameShopManager::DropEquipsByBoss(1, {}, {}); });
    battle.Play(100);
    battle.Do([] { EXPECT_EQ(Player().equipment_key.Count(), 8) << "it leaves what it always does"; });
    tutorial.isRuning = false;
}

// The player and his companion, each with a door of his own.
class Lesson : public ::testing::Test {
  protected:
    struct Enemy {
        std::string id;
        int32_t owner;

        friend bool operator==(const Enemy&, const Enemy&) = default;
        friend void PrintTo(const Enemy& enemy, std::ostream* out) {
            *out << enemy.id << " of " << enemy.owner;
        }
    };
    std::vector<Enemy> Enemies() const {
        return battle.Do([] {
            std::vector<Enemy> enemies;
            for (const int32_t smid : GVESoldierSystem::Instance().GetAllSoilder()) {
                const auto* enemy = ECSDataManager::Instance().soliderConfigDataDict.TryGetRefValue(smid);
                enemies.push_back({std::string(enemy->config->config_id), enemy->owner_smid});
            }
            return enemies;
        });
    }
    static WaveSVO Wave(const char* enemy, int32_t count) {
        WaveSVO wave;
        wave.enemy_id = enemy;
        wave.wave = 1;
        wave.count = count;
        wave.interval = 45;
        wave.spawn_enemy_time = 30;
        return wave;
    }

    const PrologueTables tables{};
    const TestTable<GveBattleConfigManager, GveBattleConfigVO> level{"gve_battle_config", R"({
        "level_info": {"1": {
            "map_key": "m1", "spawns_path": "t1", "gold": 100, "battle_condition_id": -1,
            "population_shop": [{"exp": 99999999, "population_up": 9, "hero_step": [0, 100, 0, 0]}]}},
        "equipment_gacha_list": [[1], [11], [], [], [], [51]]})"};
    TestBattle battle{{.mode = GameMode::tutorial, .players = 2}};
};

TEST_F(Lesson, NobodyComesUnlessAStepSaysSo) {
    using namespace InGameShopManager;
    battle.Play(300);
    EXPECT_THAT(Enemies(), IsEmpty());
    battle.Do([] {
        EXPECT_EQ(TutotialMakeEnemy(2, Wave("nobody", 1)), Refusal::no_such_thing);
        EXPECT_EQ(TutotialMakeEnemy(2, Wave("e1", 3)), Refusal::none);
    });
    battle.Play(90);
    EXPECT_THAT(Enemies(), IsEmpty());
    battle.Play(1);
    EXPECT_THAT(Enemies(), ElementsAre(Enemy{"e1", 2}));
    battle.Play(45);
    EXPECT_THAT(Enemies(), SizeIs(2));
    battle.Do([] { TutorialKillAllEnemy(1); });
    battle.Play(100);
    EXPECT_THAT(Enemies(), IsEmpty());  // the third one, too
    battle.Do([&] { GVETutotialWaveMakeEnemy(1, Wave("e1", 1), battle.Frame() + 20); });
    battle.Play(110);
    EXPECT_THAT(Enemies(), IsEmpty());
    battle.Play(1);
    EXPECT_THAT(Enemies(), ElementsAre(Enemy{"e1", 1}));
    battle.Do([] { TutorialKillAllEnemy(1); });
    battle.Play(100);

    // They change doors.
    const auto doors = [&] {
        return battle.Do([] {
            const TutorialMakeEnemyManager& waves = TutorialMakeEnemyManager::Instance();
            return std::pair{waves.GetDoorData(1, 0), waves.GetDoorData(2, 0)};
        });
    };
    const auto [own, other] = doors();
    battle.Do([] { TutorialMakeEnemyManager::Instance().GVETutotialSetPlayerPos(1, 1); });
    EXPECT_EQ(doors(), std::pair(other, own));
}

TEST_F(Lesson, StepsPlaceDressAndShare) {
    battle.Play(1);
    battle.Do([] {
        using namespace InGameShopManager;
        EXPECT_EQ(TutotialGoToBattle(2, 600100, 3, 5, 99), Refusal::no_such_thing);
        EXPECT_EQ(TutotialGoToBattle(2, 600100, 3, 5, 0), Refusal::none);
        EXPECT_EQ(TutotialGoToBattle(1, 600100, 0, 4, 1), Refusal::none);
        const auto hero = [](int32_t session_id) {
            return BasicHeroManager::Instance().GetHero(Player(session_id).heroInBattleSMID[0]);
        };
        EXPECT_EQ(hero(2)->star, 2);
        EXPECT_EQ(hero(1)->star, 1);

        const int32_t last_id = tolvi::LazyStateMachineGuidUtils::CurrentGuid();
        EXPECT_EQ(TutorialLoadEquipment(1, 600200, 1), Refusal::no_such_thing);
        EXPECT_EQ(Player().equipment_backpack.Count(), 1);
        EXPECT_EQ(tolvi::LazyStateMachineGuidUtils::CurrentGuid(), last_id);
        EXPECT_EQ(TutorialLoadEquipment(1, 600100, 1), Refusal::none);
        EXPECT_EQ(hero(1)->equipment_backpack.Count(), 1);

        EXPECT_EQ(TutorialShareEquip(2, 1), Refusal::none);
        for (int32_t shared = 0; shared < 4; ++shared)
            EXPECT_EQ(TutorialShareBackPackHero(2, 600200), Refusal::none);
        EXPECT_EQ(TutorialShareBackPackHero(2, 600200), Refusal::shares_full);
        const int32_t offer = PlayerInGameManager::Instance()->share_hero_list[0].share_herosmid;
        EXPECT_EQ(ReceiveShareHero(1, offer), Refusal::none);
        EXPECT_EQ(Player().hero_backpack[0], 600200);

        // A price that the companion can't pay.
        EXPECT_EQ(TutorialGVELoadBuyHeroCard(1, {600200}), Refusal::none);
        TutorialSetGold(2, 1);
        EXPECT_EQ(BuyShareHero(2, 1, 0, 600200), Refusal::no_gold);
        EXPECT_EQ(TutorialBuyShopShareHero(2, 1, 0, 600200), Refusal::none);
        EXPECT_EQ(Player(2).gold(), 0);
        EXPECT_EQ(Player(2).hero_backpack[0], 600200);

        EXPECT_EQ(TutorialSellHeroFromBattle(1, 600200), Refusal::no_such_thing);
        EXPECT_EQ(TutorialSellHeroFromBattle(1, 600100), Refusal::none);
        EXPECT_EQ(Player().heroInBattleSMID.Count(), 0);
        EXPECT_EQ(TutorialChangeHero(1, {600100}), Refusal::none);
        EXPECT_EQ(Player().GetHeroLevel(600100), 0);
    });
}

TEST_F(Lesson, TheShopWaitsForItsSteps) {
    BattleTutorialManager& tutorial = BattleTutorialManager::Instance();
    battle.Play(1);
    tutorial.isRuning = true;
    tutorial.isCanRefreshShop = false;
    battle.Do([&] {
        InGameShopManager::RefreshHeroShop(1, false, false);
        EXPECT_TRUE(Player().hero_shop[0].IsEmpty());
        tutorial.isCanRefreshShop = true;
        InGameShopManager::RefreshHeroShop(1, false, false);
        EXPECT_FALSE(Player().hero_shop[0].IsEmpty());
    });
    tutorial.isRuning = tutorial.isCanRefreshShop = false;
}

// What steps wait for is told of the own player alone, and only to who waits.
TEST_F(Lesson, StepsHearOfThePlayer) {
    BattleTutorialManager& tutorial = BattleTutorialManager::Instance();
    std::vector<std::pair<int32_t, int32_t>> placed;
    battle.Play(1);
    battle.Do([&] {
        EVENT_DEFINE::TUTORIAL_GOBATTLE_HERO.Listen(engine::Callback<void(int32_t, int32_t)>(
            [&](int32_t skin, int32_t pad) { placed.emplace_back(skin, pad); }));
        for (const int32_t player : {1, 2}) {
            PlayerInGameManager::GetPlayer(player)->hero_backpack.Set(0, 600100);
            PlayerInGameManager::GetPlayer(player)->hero_backpack.Set(1, 600200);
        }
    });
    tutorial.isRuning = true;
    battle.Script("2 2 4 0 0\n2 1 4 0 1");
    battle.Play(3);
    tutorial.isRuning = false;
    battle.Script("5 1 3 1");
    battle.Play(3);
    EXPECT_THAT(placed, ElementsAre(std::pair(600100, 1)));
}

}  // namespace
}  // namespace game
