#include <gmock/gmock.h>

#include "app/battles/lessons.h"
#include "app/tutorials/tutorial_battle_manager.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "app/tutorials/tutorial_events.h"
#include "battle/loop/time_utils.h"
#include "config/constants/frame_sync_action_type.h"
#include "engine/core/log.h"
#include "net/messages/account.h"
#include "tests/ui/battle/hud_test.h"
#include "ui/tutorial/teach_overlay.h"

namespace game {
namespace {

using testing::Contains;

// The first level of the prologue, from its first frame on, for somebody who has never played.
class FirstLessonTest : public HudTest {
  protected:
    FirstLessonTest() : HudTest(FirstLevel(), 0) {
        TutorialDBManager::is_on = true;
        TutorialDBManager::Instance().SetDataStep({});
        // As the battle's view does it.
        Hear(EVENT_DEFINE::TUTORIAL_PAUSE, engine::Callback<void(bool)>([this](bool is) { is_paused = is; }));
        const auto go_on = engine::Callback<void(FrameSyncActionType)>(
            [this](FrameSyncActionType) { is_paused = false; });
        OwnPlayer::Current().acted.Add(go_on);
        end_ = [go_on] { OwnPlayer::Current().acted.Remove(go_on); };
        lessons.Prepare({.game_mode = GameMode::single_prologue, .battle_level = 1});
        lessons.Begin();
    }
    ~FirstLessonTest() override {
        end_();
        TutorialDBManager::is_on = false;
    }
    static RecordedBattle FirstLevel() {
        RecordedBattle battle = Recorded();
        battle.room.battle_level = 1;
        battle.commands.clear();
        battle.frames = 0;
        return battle;
    }

    void Pass(int frames) {
        for (int frame = 0; frame < frames; ++frame) {
            if (!is_paused) run->PlayOn();
            lessons.Update();
            BattleStage::Instance().Update();
            runtime.Frame(1.0 / 30);
        }
    }
    // As the player does whom the hand leads. Answers whether there was something to do.
    bool FollowTheHand() {
        for (int frame = 0; frame < 60 * 30; ++frame) {
            if (const auto pull = TeachOverlay::NextPull()) {
                Hold(pull->from);
                Hold((pull->from + pull->to) / 2);
                Hold(pull->to);
                Hover(pull->to);
                return true;
            }
            if (const auto place = TeachOverlay::NextTouch()) {
                Tap(*place);
                return true;
            }
            Pass(1);
        }
        return false;
    }
    static std::string Step() {
        const LessonStep* step = lesson.GetCurrentStep();
        return step ? step->name : "";
    }
    static bool IsOver() { return TutorialDBManager::Instance().IsFinishGroup(TutorialType::BASE, 0); }

    static inline TutorialBattleManager& lesson = TutorialBattleManager::Instance();
    Lessons lessons;
    bool is_paused = false;

  private:
    std::function<void()> end_;
};

TEST_F(FirstLessonTest, TheHandLeadsThroughAllOfIt) {
    const engine::LogCapture log;
    std::vector<std::string> steps;
    while (lesson.isRuning() && steps.size() < 20) {
        ASSERT_TRUE(FollowTheHand()) << Step();
        if (steps.empty() || steps.back() != Step()) steps.push_back(Step());
        std::cout << "did " << Step() << " frame " << TimeUtils::GetCurrentTimeIndex() << " gold " << Me().gold().ToInt() << "\n";
        Pass(15);
    }
    for (const auto& line : log.Lines()) if (line.level != engine::LogLevel::Info) std::cout << line.message << "\n";
    EXPECT_TRUE(IsOver());
    EXPECT_THAT(sent, Contains(C2S_MESSAGE_TYPE::UPDATE_TUTORIAL));
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);
    EXPECT_EQ(log.Count(engine::LogLevel::Warning), 0);
}

}  // namespace
}  // namespace game
