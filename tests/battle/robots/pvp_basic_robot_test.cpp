#include "battle/robots/pvp_basic_robot.h"

#include <gtest/gtest.h>
#include <memory>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/equipment/equipment_drops.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/recordings/battle_replay.h"
#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/io/files.h"
#include "tests/battle/sample_tables.h"
#include "tests/battle/test_battle.h"
#include "tools/pack_content/sample_content.h"

namespace game {
namespace {

// Two robots at the Two Banks.
class Duel {
  public:
    Duel(int32_t seed, int32_t first_level, int32_t second_level)
        : run_(ReplayRun::Begin(Battle(seed, first_level, second_level),
                                [](std::string_view path) { return SampleContent().Resource(path); })) {}

    void Play(int32_t seconds) {
        for (int32_t frame = 0; frame < seconds * 30; ++frame) run_->Step();
    }
    // What the heroes of the first player have.
    static int32_t Stars() {
        return Sum([](const BasicHero& hero) { return hero.star.Get(); });
    }
    static int32_t Items() {
        return Sum([](const BasicHero& hero) { return hero.equipment_backpack.Count(); });
    }
    bool FirstWins() {
        while (run_->Step()) {
        }
        return run_->Outcome().result == static_cast<int32_t>(ExitGameType::Win);
    }

  private:
    static RecordedBattle Battle(int32_t seed, int32_t first_level, int32_t second_level) {
        RecordedBattle battle = RecordedBattle::Read(
            engine::ReadTextFile(ContentFolder() + "/battles/pvp_robots.json").value_or(""));
        battle.room.reandom_seed = seed;
        battle.room.players.at(0).player.robot_level = first_level;
        battle.room.players.at(1).player.robot_level = second_level;
        return battle;
    }
    template <class Count>
    static int32_t Sum(const Count& count) {
        int32_t sum = 0;
        for (const int32_t smid : PlayerInGameManager::GetPlayer(1)->heroInBattleSMID.GetReadOnlyArray()) {
            sum += count(*BasicHeroManager::Instance().GetHero(smid));
        }
        return sum;
    }

    const engine::WorldScope world_{std::make_shared<engine::World>()};
    std::unique_ptr<ReplayRun> run_;
};

TEST(PvpRobots, AreBetterWhenTheyThinkFaster) {
    LoadSampleTables();
    const engine::LogCapture log;
    int32_t wins = 0;
    for (const int32_t seed : {1, 2, 3, 4}) wins += Duel(seed, 3, 1).FirstWins() ? 1 : 0;
    for (const int32_t seed : {1, 2, 3, 4}) wins += Duel(seed, 1, 3).FirstWins() ? 0 : 1;
    EXPECT_GE(wins, 6);
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);
}

TEST(PvpRobots, MergeHeroesAndWearWhatIsOffered) {
    LoadSampleTables();
    Duel duel(1, 3, 1);
    duel.Play(60);
    EXPECT_GE(duel.Stars(), 3);
    EXPECT_EQ(duel.Items(), 0);
    InGameShopManager::DropEquipsByBoss(1, {1, 0}, {});
    duel.Play(20);
    EXPECT_EQ(duel.Items(), 1);
}

}  // namespace
}  // namespace game
