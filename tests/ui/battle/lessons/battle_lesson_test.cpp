#include <functional>
#include <gmock/gmock.h>

#include "app/battles/lessons.h"
#include "app/tutorials/tutorial_battle_manager.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "app/tutorials/tutorial_events.h"
#include "app/tutorials/tutorial_gates.h"
#include "app/tutorials/tutorial_manager.h"
#include "battle/combat/heroes/basic_hero.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/tutorials/tutorial_reports.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/managers/steps/tutorial_config_managers.h"
#include "engine/core/log.h"
#include "net/messages/account.h"
#include "net/messages/battle_records.h"
#include "tests/battle/test_tables.h"
#include "tests/ui/battle/hud_test.h"
#include "ui/battle/lessons/arrow_guide_manager.h"
#include "ui/battle/lessons/battle_lesson_ui.h"
#include "ui/battle/units/battle_units.h"
#include "ui/tutorial/teach_overlay.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;

// A battle that teaches, from its first frame on, for somebody who has never played.
class LessonTest : public HudTest {
  protected:
    LessonTest(const char* battle, GameMode mode, BattleLesson& lesson)
        : HudTest(FirstLevel(battle), 0), lesson(lesson), mode_(mode) {
        TutorialDBManager::is_on = true;
        TutorialDBManager::Instance().SetDataStep({});
        // As the battle's view does it.
        Hear(EVENT_DEFINE::TUTORIAL_PAUSE, engine::Callback<void(bool)>([this](bool is) { is_paused = is; }));
        OwnPlayer::Current().acted.Add(go_on_);
        Begin();
    }
    ~LessonTest() override {
        OwnPlayer::Current().acted.Remove(go_on_);
        TutorialDBManager::is_on = false;
    }
    static RecordedBattle FirstLevel(const char* name) {
        RecordedBattle battle = Recorded(name);
        auto room = battle.start.Get<S2C_ReadyFinishData>();
        room.battle_level = 1;
        battle.start = std::move(room);
        battle.commands.clear();
        battle.frames = 0;
        return battle;
    }
    void Begin() {
        lessons.Prepare({.game_mode = mode_, .battle_level = 1});
        lessons.Begin();
    }

    void Pass(int frames) {
        for (int frame = 0; frame < frames; ++frame) {
            if (!is_paused) run->PlayOn();
            lessons.Update();
            if (!Step().empty() && (steps.empty() || steps.back() != Step())) steps.push_back(Step());
            BattleStage::Instance().Update();
            runtime.Frame(1.0 / 30);
        }
    }
    void Pull(engine::Vec2 from, engine::Vec2 to) {
        Hold(from);
        Hold((from + to) / 2);
        Hold(to);
        Hover(to);
    }
    // As the player does whom the hand leads, until this step is shown.
    void FollowTo(std::string_view step) {
        constexpr int longest = 1500, pause = 15;  // frames
        for (int frame = 0; frame < longest && lesson.isRuning() && Step() != step; ++frame) {
            Pass(1);
            if (frame % pause != 0 || Step() == step) continue;
            if (const auto pull = TeachOverlay::NextPull()) {
                Pull(pull->from, pull->to);
            } else if (const auto place = TeachOverlay::NextTouch()) {
                Tap(*place);
            }
        }
        EXPECT_TRUE(!lesson.isRuning() || Step() == step) << "the hand leads nowhere from " << Step();
        Pass(10);
    }
    std::string Step() const {
        const LessonStep* step = lesson.GetCurrentStep();
        return step ? step->name : "";
    }
    static bool IsDark() { return Seen("teach_mask"); }
    static bool IsOver() { return TutorialDBManager::Instance().IsFinishGroup(TutorialType::BASE, 0); }
    static const BasicHero& FirstHero() {
        return *BasicHeroManager::Instance().GetHero(Me().heroInBattleSMID[0]);
    }

    BattleLesson& lesson;
    Lessons lessons;
    std::vector<std::string> steps;  // that were shown
    bool is_paused = false;

  private:
    const GameMode mode_;
    const engine::Callback<void(FrameSyncActionType)> go_on_ = [this](FrameSyncActionType) {
        is_paused = false;
    };
};

class FirstLessonTest : public LessonTest {
  protected:
    FirstLessonTest()
        : LessonTest("single_prologue", GameMode::single_prologue, TutorialBattleManager::Instance()) {}
};

// Through the real screens, so that a field of another name is found here.
TEST_F(FirstLessonTest, TheHandLeadsThroughAllOfIt) {
    const engine::LogCapture log;
    EXPECT_TRUE(BattleLesson::IsAhead());
    Pass(1);
    EXPECT_FALSE(BattleLesson::IsAhead());
    EXPECT_FALSE(Seen("equip_challenge")) << "before it's spoken of";
    FollowTo("step_8");
    EXPECT_TRUE(Seen("teach_clickany_obj")) << "where nothing else is to be pressed";
    FollowTo("the end");
    EXPECT_FALSE(lesson.isRuning());
    EXPECT_FALSE(BattleLesson::IsAhead());
    EXPECT_THAT(steps,
                ElementsAre("step_1", "step_2", "step_3", "step_4", "step_5", "step_6", "step_7", "step_8"));
    EXPECT_EQ(FirstHero().star, 2);
    EXPECT_TRUE(Seen("equip_challenge"));
    EXPECT_FALSE(is_paused);
    EXPECT_TRUE(IsOver());
    EXPECT_THAT(sent, Contains(C2S_MESSAGE_TYPE::UPDATE_TUTORIAL));
    EXPECT_EQ(log.Count(engine::LogLevel::Warning, "tutorial"), 0);
    EXPECT_EQ(log.Count(engine::LogLevel::Error, "tutorial"), 0);
    Begin();
    EXPECT_TRUE(lesson.IsHasTutorial()) << "who fights it again is led again";
}

// Wherever he goes, and as long as he is there.
TEST_F(FirstLessonTest, PointsAtAnEnemy) {
    const TestTable<TutorialBattleConfigManager, TutorialBattleConfigVO> table{"tutorial_battle_config", R"({
        "openbase": 1, "level": [{}, {"id": 1, "is_save": 1, "steps": ["step_1", "step_2", "step_3"]}],
        "step": {"step_1": {"finishs": [{"finish_type": "click_any"}]},
                 "step_2": {"commonds": ["mask_foe", "showarrow_foe"], "finishs": [{"finish_type": "click_any"}]},
                 "step_3": {"finishs": [{"finish_type": "empty"}]}},
        "mask": {"mask_foe": {"is_solider": 5, "type": "circle", "size": [80, 80]}},
        "showarrow": {"showarrow_foe": {"is_solider": 5, "path": "empty", "type": "uilabel_up_mid"}}})"};
    lesson.Clear();
    Begin();
    const BattleUnits& units = BattleUnits::Instance();
    for (int second = 0; second < 60 && units.All().empty(); ++second) Pass(30);
    ASSERT_FALSE(units.All().empty());
    const int32_t foe = units.All().front().smid;
    EVENT_DEFINE::TUTORIAL_ENEMY_TYPE.Raise(5, foe);
    EVENT_DEFINE::TUTORIAL_ANY_FINISH.Raise();
    Pass(3);
    ASSERT_EQ(Step(), "step_2");
    const TeachOverlay& overlay =
        *BattleHud::Current()->Object().FindBelow("BattleLessonUI", true)->Get<BattleLessonUI>()->overlay;
    EXPECT_FALSE(overlay.notes->marks->IsEmpty());
    EXPECT_TRUE(overlay.teach_mask->ShowsTarget());
    EXPECT_EQ(lesson.GetEnemy(5), -1) << "the next step may mean another one";
    Pass(30);
    EXPECT_TRUE(overlay.teach_mask->ShowsTarget());
}

TEST_F(FirstLessonTest, CanBeSkipped) {
    FollowTo("step_4");
    Press("tutorial_finish_button");
    Pass(60);
    EXPECT_TRUE(is_paused) << "while he is asked";
    Tap(PixelOf("refresh_button"));
    EXPECT_EQ(Step(), "step_4") << "only his answer counts";
    Press(*engine::Ref(Seen("skip_gob"))->FindBelow("btn_confirm")->Get<Button>());
    EXPECT_FALSE(lesson.isRuning());
    EXPECT_TRUE(IsOver());
    EXPECT_FALSE(is_paused);
    Pass(30);
    EXPECT_FALSE(IsDark());
    EXPECT_TRUE(Seen("equip_challenge")) << "all of the hud is his";
}

TEST_F(FirstLessonTest, WhoDoesSomethingElseGoesOnAllTheSame) {
    FollowTo("step_3");
    constexpr int32_t another_pad = 5;
    Pull(PixelOf("heroBackPackItems_1"), PixelOf(another_pad));
    Pass(60);
    EXPECT_EQ(FirstHero().ditai_index, another_pad);
    EXPECT_EQ(Step(), "step_4");
}

// The button is away: he has the screen, and the battle doesn't wait for ever. What he does then counts.
TEST_F(FirstLessonTest, LocksNobodyIn) {
    const engine::LogCapture log;
    FollowTo("step_2");
    EXPECT_TRUE(is_paused);
    SceneObject& card = *engine::Ref(Seen("shopItems_1"));
    card.SetActive(false);
    Pass(30 * 9);
    EXPECT_TRUE(IsDark());
    EXPECT_TRUE(is_paused);
    Pass(30 * 3);
    EXPECT_FALSE(IsDark());
    EXPECT_FALSE(is_paused);
    EXPECT_EQ(log.Count(engine::LogLevel::Warning, "battle step_2"), 1);
    card.SetActive(true);
    Pass(6);
    EXPECT_TRUE(is_paused) << "he can do it again";
    Tap(PixelOf(card));
    Pass(20);
    EXPECT_EQ(Step(), "step_3");
}

TEST_F(FirstLessonTest, HoldsNobodyWhoWasFasterThanItsNextStep) {
    FollowTo("step_2");
    const std::optional<engine::Vec2> card = TeachOverlay::NextTouch();
    ASSERT_TRUE(card);
    Tap(*card);
    EVENT_DEFINE::TUTORIAL_PAUSE.Raise(true);  // before the battle has heard of it
    Pass(30);
    EXPECT_TRUE(is_paused);
    Tap(*card);
    Pass(10);
    EXPECT_FALSE(Me().hero_backpack[0] == PlayerInGameVO::empty_place);
}

// Whoever reads what a card does, or lets it go elsewhere, is still shown what to do with it.
TEST_F(FirstLessonTest, StaysWhileHeOnlyLooks) {
    FollowTo("step_5");
    const engine::Vec2 card = PixelOf("shopItems_1");
    for (int frame = 0; frame < 30; ++frame) Hold(card);
    Hover(card);
    EXPECT_TRUE(Seen("shopOperationUI"));
    Pass(30 * 12);
    EXPECT_TRUE(IsDark());
    Pull(card, {640, 120});
    Pass(30 * 12);
    EXPECT_EQ(Step(), "step_5");
    EXPECT_TRUE(IsDark());
    Tap(card);
    Pass(20);
    EXPECT_EQ(Step(), "step_6");

    FollowTo("step_7");
    const engine::Vec2 caller = TeachOverlay::NextTouch().value();
    for (int frame = 0; frame < 15; ++frame) Hold(caller);
    Hover(caller);
    Pass(30 * 12);
    EXPECT_TRUE(IsDark()) << "as this one explains itself sooner";
}

// Beside a companion, who is made by the steps. Nobody comes unless he's called.
class CompanionLessonTest : public LessonTest {
  protected:
    CompanionLessonTest() : LessonTest("tutorial", GameMode::tutorial, TutorialManager::Instance()) {}
};

TEST_F(CompanionLessonTest, TheHandLeadsThroughAllOfIt) {
    const engine::LogCapture log;
    int ended = 0;
    Hear(EVENT_DEFINE::TUTORIAL_SKIP, engine::Callback<void()>([&] { ++ended; }));
    FollowTo("4");
    EXPECT_EQ(Me().challengeLevels[0].level, 1) << "whom he has called comes";
    FollowTo("the end");
    EXPECT_THAT(steps, ElementsAre("0", "1", "2", "3", "4"));
    EXPECT_EQ(ended, 1) << "the battle ends with it";
    EXPECT_TRUE(TutorialDBManager::Instance().IsFinishGroup(TutorialType::GVE, 0));
    EXPECT_EQ(log.Count(engine::LogLevel::Warning, "tutorial"), 0);
    EXPECT_EQ(log.Count(engine::LogLevel::Error, "tutorial"), 0);
}

LessonStep StepOf(const char* finish, const std::vector<std::string>& values) {
    LessonStep step;
    TutorialFinishVO& one = step.finishs.emplace_back();
    one.finish_type = finish;
    one.finish_value = values;
    return step;
}
class TestLesson final : public BattleLesson {
  public:
    void Begin(LessonPlan plan) {
        Prepare(std::move(plan));
        Start();
        FrameUpdate();
    }
    void Begin(std::vector<LessonStep> steps) { Begin(LessonPlan{.steps = std::move(steps)}); }

  private:
    bool IsPrologue() const override { return false; }
    const ConditionVO* FindCondition(std::string_view) const override { return nullptr; }
    void Show(const std::string&) override {}
    void TellBegin(const LessonStep&) override {}
    void TellEnd(const LessonStep&) override {}
    void ClearUI() override {}
};

TEST(BattleLesson, OnlyWhatIsLeftIsSkippedAtTheEndOfABattle) {
    std::vector<bool> skipped;
    const engine::Callback<void(std::vector<C2S_TutorialStep>, bool)> note(
        [&](const std::vector<C2S_TutorialStep>& steps, bool) {
            for (const C2S_TutorialStep& step : steps) skipped.push_back(step.is_skip);
        });
    EVENT_DEFINE::TUTORIAL_RECORD.Listen(note);
    for (const bool is_done : {true, false}) {
        skipped.clear();
        TestLesson one;
        one.Begin({.steps = {StepOf("click_any", {}), StepOf("click_any", {})},
                   .type = TutorialType::HERO_TUTORIAL,
                   .is_recorded = true});
        for (int touch = 0; is_done && touch < 2; ++touch) {
            EVENT_DEFINE::TUTORIAL_ANY_FINISH.Raise();
            for (int frame = 0; frame < 3; ++frame) one.FrameUpdate();
        }
        EVENT_DEFINE::TUTORIAL_STOP.Raise();
        EXPECT_THAT(skipped, ElementsAre(false, !is_done));
    }
    EVENT_DEFINE::TUTORIAL_RECORD.Ignore(note);
}

TEST_F(CompanionLessonTest, WhoeverDoesSomethingElseIsLedBack) {
    lesson.Clear();
    TestLesson one;
    LessonStep wanted = StepOf("backpack_hero", {"1"});
    wanted.return_step = 0;
    one.Begin({StepOf("click_any", {}), wanted});
    EVENT_DEFINE::TUTORIAL_ANY_FINISH.Raise();
    one.FrameUpdate();
    ASSERT_EQ(one.current_step_id, 1);
    EVENT_DEFINE::TUTORIAL_BACKPACK_HERO.Raise(std::vector{2});
    one.FrameUpdate();
    EXPECT_EQ(one.current_step_id, 0);
    one.Clear();

    wanted.return_step = 1;  // itself
    one.Begin({StepOf("start_finish", {}), wanted});
    one.FrameUpdate();
    ASSERT_EQ(one.current_step_id, 1);
    EVENT_DEFINE::TUTORIAL_CAMERA_MOVE_FINISH.Raise();
    EXPECT_EQ(one.current_step_id, 1) << "it would move the camera again and again";
    one.Clear();
}

// A table may ask for one pad and one hero.
TEST_F(FirstLessonTest, StepsMayWantOnePadAndOneHero) {
    const TutorialGates& gates = TutorialGates::Instance();
    FollowTo("step_4");
    EXPECT_TRUE(gates.MayPlace(3));
    const int32_t hero = FirstHero().SMID();
    const std::string skin = std::to_string(FirstHero().skin_id);
    const struct {
        const char* finish;
        std::vector<std::string> values;
        bool may_place, may_touch, may_wear;
    } rows[] = {
        {"arrowmove_finish", {"3"}, true, true, true},     {"arrowmove_finish", {"4"}, false, true, true},
        {"hero_put_down", {"1", "3"}, true, true, true},   {"hero_put_down", {"1", "4"}, false, true, true},
        {"sharehero", {"1"}, false, true, true},           {"battlehero_put_down", {"1"}, true, false, true},
        {"battlehero_put_down", {skin}, true, true, true}, {"equip_move_finish", {"1"}, true, true, false},
        {"equip_move_finish", {skin}, true, true, true},
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(testing::Message() << row.finish << ' ' << row.values[0]);
        TestLesson one;
        one.Begin({StepOf(row.finish, row.values)});
        EXPECT_EQ(gates.MayPlace(3), row.may_place);
        EXPECT_EQ(TutorialGates::Instance().MayTouch(hero), row.may_touch);
        EXPECT_EQ(TutorialGates::Instance().MayWear(hero), row.may_wear);
        one.LetGo();
        EXPECT_TRUE(gates.MayPlace(3)) << "who can't do it is free";
        one.Clear();
    }
    TestLesson one;
    one.Begin({StepOf("click_any", {})});
    TutorialGates::Instance().SetControl(false);
    EXPECT_FALSE(TutorialGates::Instance().MayTouch(hero)) << "nobody has asked for it";
    one.Clear();

    LessonStep either = StepOf("equip_move_finish", {"1"});
    either.finishs.push_back(StepOf("equip_move_finish", {skin}).finishs.front());
    one.Begin({either});
    EXPECT_TRUE(TutorialGates::Instance().MayWear(hero)) << "one of two";
    one.Clear();
    one.Begin({StepOf("battlehero_put_down", {skin})});
    ++BasicHeroManager::Instance().GetHero(hero)->player_session_id;
    EXPECT_TRUE(TutorialGates::Instance().MayTouch(hero));
    EXPECT_EQ(one.current_step_id, 0) << "a mate's hero ends nothing";
    one.Clear();
}

// Somebody waits on the bench, whom the line-up wants on a pad that is free.
struct PlannedPadTest : HudTest {
    PlannedPadTest() : HudTest(Recorded("gve_won"), 900) {}
};

TEST_F(PlannedPadTest, LightsLeadThereWhileTheCardIsHeld) {
    const ArrowGuideManager& lights = ArrowGuideManager::Instance();
    auto& player = *PlayerInGameManager::GetPlayer(Me().session_id);
    constexpr int32_t hero = 602800;
    player.hero_backpack.Set(0, hero);
    OwnPlayer::Current().changed.Raise();
    GoOn();
    EVENT_DEFINE::ARROWGUIDE_SET_END_POS.Raise(engine::Vec3());
    EXPECT_FALSE(lights.IsShown()) << "they lead from nowhere";
    player.lineup_hero_info_map[HeroUtils::GetHeroOriginalId(hero)].position = FreePad();
    Hold(PixelOf("heroBackPackItems_1"));
    EXPECT_TRUE(lights.IsShown());
    Hold(PixelOf(FreePad()));
    Hold(PixelOf(FreePad()));
    EXPECT_TRUE(lights.IsShown());
    Hover(PixelOf(FreePad()));
    GoOn();
    EXPECT_FALSE(lights.IsShown());
}

}  // namespace
}  // namespace game
