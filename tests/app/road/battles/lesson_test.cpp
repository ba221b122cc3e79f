#include <gmock/gmock.h>

#include "app/battles/local_battles.h"
#include "app/trials/auto_fighter.h"
#include "app/tutorials/tutorial_battle_manager.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "app/tutorials/tutorial_events.h"
#include "battle/commands/quitting_commands.h"
#include "tests/app/road/battles/battle_road_test.h"
#include "ui/battle/hud/own_player.h"

namespace game {
namespace {

class LessonRoadTest : public BattleRoadTest {
  protected:
    LessonRoadTest() { TutorialDBManager::is_on = true; }
    ~LessonRoadTest() override { TutorialDBManager::is_on = false; }

    static std::vector<int32_t> Words() {
        std::vector<int32_t> words;
        Servers().Game().Do([&words, player = Store<UserCurrentDBVO>().session_id] {
            words = Servers().GetPlayers().Find(player)->character.tutorial_steps;
        });
        return words;
    }
};

// Before he has seen the hall. The same words stand on the server in the end.
TEST_F(LessonRoadTest, TheFirstBattleTeachesOnceHoweverOftenTheConnectionBreaks) {
    int steps = 0;
    const Callback<void(tolvi::In<TutorialStepVO>)> cut = [&](tolvi::In<TutorialStepVO>) {
        ++steps;
        LoseConnection();
    };
    EVENT_DEFINE::TUTORIAL_BATTLE_STEP_START.Listen(cut);
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Await([] { return CurrentState::Is("GAME_STATE_PLAYING"); })) << "it begins by itself";
    int frame = 0;
    EXPECT_TRUE(Await(
        [&] {
            Meddle();
            if (++frame % 4 == 0) MakeMove();
            return steps > 0 && !BattleLesson::Running();
        },
        60));
    EVENT_DEFINE::TUTORIAL_BATTLE_STEP_START.Ignore(cut);
    EXPECT_EQ(steps, 8);
    SendCommand(command::quit_game);
    ASSERT_TRUE(ComeBack());
    constexpr auto first_battle = static_cast<size_t>(TutorialType::BASE);
    EXPECT_TRUE(Await([&] {
        Meddle();
        return Words().size() > first_battle && Words()[first_battle] == 1;
    }));
    EXPECT_TRUE(Settle()) << "the hall is whole, and leads to no other battle";
}

TEST_F(LessonRoadTest, WhoseFirstBattleCannotBeginComesIntoTheHall) {
    Start();
    ASSERT_EQ(Play(), "");
    NextBattle();  // its answer is lost
    EXPECT_TRUE(Settle());
}

}  // namespace
}  // namespace game
