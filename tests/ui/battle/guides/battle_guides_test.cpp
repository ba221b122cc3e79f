#include <gmock/gmock.h>

#include "app/stores/user_db_manager.h"
#include "app/tutorials/guide_manager.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "app/tutorials/tutorial_events.h"
#include "battle/modes/wave_events.h"
#include "battle/players/room_players.h"
#include "battle/tutorials/tutorial_reports.h"
#include "config/managers/steps/guide_config_manager.h"
#include "tests/battle/test_tables.h"
#include "tests/ui/battle/prepared_battles.h"
#include "ui/battle/bonds/gve_fetter_ui.h"
#include "ui/battle/guides/guide_set_task_ui.h"
#include "ui/battle/hud/challenge_button_ui.h"
#include "ui/battle/notices/notice_events.h"
#include "ui/battle/perks/hykes_select_ui.h"
#include "ui/battle/shops/hero_offers.h"
#include "ui/battle/units/battle_units.h"
#include "ui/tutorial/guide_ui.h"

namespace game {
namespace {

using testing::ElementsAre;

// A level of the prologue that has the hints of the second one.
struct BattleGuidesTest : HudTest {
    BattleGuidesTest() : HudTest(Recorded(), 900) {
        TutorialDBManager::is_on = true;
        UserDBManager::Instance().is_init_main_ui_control = true;
        TutorialDBManager::Instance().SetDataStep({~0});
        guides.RunBattle(2, GuideGameMode::single_prologue);
        EVENT_DEFINE::GUIDE_STARTRUN.Raise();
    }
    ~BattleGuidesTest() override {
        guides.ClearBattle();
        TutorialDBManager::is_on = false;
    }
    GuideManager& guides = GuideManager::Instance();
};

// So that a field of another name is found here.
TEST_F(BattleGuidesTest, EachPathLeadsToAPartOfTheHud) {
    const GuideConfigManager& config = GuideConfigManager::Instance();
    const auto find = [&](const std::string& path) { EXPECT_TRUE(guides.GetFindTransform(path)) << path; };
    constexpr int32_t of_this_hud = 2;  // groups: those behind them have battles of their own, below
    for (const GuideStepVO& step : config.GetStepData()) {
        if (step.group > of_this_hud) continue;
        for (const std::string& id : step.commonds) {
            const ShowArrowVO* arrow = config.GetShowArrowDataByID(id);
            if (arrow && arrow->path != "empty") find(arrow->path);
            if (const ShowBorderVO* border = config.GetShowBorderDataByID(id)) find(border->path);
        }
        for (const GuideFinishVO& finish : step.finishs) {
            if (finish.finish_type == "touch_button") find(finish.finish_value[0]);
        }
        for (const std::string& id : step.conditions) {
            const GuideConditionVO* condition = config.GetConditionDataByID(id);
            ASSERT_TRUE(condition) << id;
            if (condition->condition_type.starts_with("ui")) find(condition->condition_value[0]);
        }
    }
}

TEST_F(BattleGuidesTest, PointsAtWhoComes) {
    constexpr int32_t boss = 4;
    const int32_t smid = BattleUnits::Instance().All().front().smid;
    std::vector<int32_t> shown;
    Hear(EVENT_DEFINE::GUIDE_UI_SHOW,
         Callback<void(GuideGameMode, int32_t, std::string)>(
             [&](GuideGameMode, int32_t step, const std::string&) { shown.push_back(step); }));
    const SceneObject& marks =
        *BattleHud::Current()->Object().FindBelow("GuideUI", true)->Get<GuideUI>()->rootobj;
    const auto count = [&] { return std::ranges::count_if(marks.Children(), &SceneObject::Visible); };
    GoOn();
    const auto before = count();
    EVENT_DEFINE::GUIDE_ENEMY_TYPE.Raise(boss, smid);
    GoOn();
    EXPECT_THAT(shown, ElementsAre(2));
    EXPECT_EQ(count(), before + 1);
    EVENT_DEFINE::GUIDE_SHOW_STATE.Raise(false);
    GoOn();
    EXPECT_FALSE(marks.Visible()) << "he places a hero";
}

struct SomebodyNew {
    SomebodyNew() { TutorialDBManager::is_on = true; }
    ~SomebodyNew() { TutorialDBManager::is_on = false; }
};
struct FirstDuelTest : SomebodyNew, HudTest {
    FirstDuelTest() : HudTest(Idle("pvp_won"), 0) {}
    static RecordedBattle Idle(const char* name) {
        RecordedBattle battle = Recorded(name);
        battle.commands.clear();
        return battle;
    }
};
TEST_F(FirstDuelTest, SaysWhatItIsAbout) {
    const SceneObject& marks =
        *BattleHud::Current()->Object().FindBelow("GuideUI", true)->Get<GuideUI>()->rootobj;
    const auto count = [&] { return std::ranges::count_if(marks.Children(), &SceneObject::Visible); };
    for (int second = 0; second < 60 && count() == 0; ++second) GoOn(30);
    EXPECT_EQ(count(), 1);
}

// Bits are kept in two words.
TEST_F(BattleGuidesTest, StepsComeByModeAndLevel) {
    std::string steps_of_others;
    for (int32_t id = 2; id < 33; ++id) steps_of_others += engine::Concat(R"({"group": 5, "id": )", id, "},");
    const TestTable<GuideConfigManager, GuideConfigVO> table{"guide_config", R"({"openguide": 1,
        "gamemode": [{"game_mode": 101, "level": 3, "group": 1}, {"game_mode": 101, "level": 4, "group": -1}],
        "functionclose": {"x": {"group": 1, "function": [3, 4]}},
        "condition": {"rare": {"condition_type": "playeraction", "condition_value": ["1", "2"]}},
        "clearstep": {"clearstep_a": {"step": 1}},
        "step": [
            {"id": 0, "group": 1, "conditions": ["rare"], "commonds": ["showarrow_a"], "finishs": [["time", ["9"]]]},
            {"id": 1, "group": 1, "conditions": ["rare", "unknown"], "record": 1},
            )" + steps_of_others + R"(
            {"id": 33, "group": 1, "commonds": ["clearstep_a"], "record": 1, "finishs": [["start_finish", []]]}]})"};
    std::vector<int32_t> shown, cleared;
    Hear(EVENT_DEFINE::GUIDE_UI_SHOW,
         Callback<void(GuideGameMode, int32_t, std::string)>(
             [&](GuideGameMode, int32_t step, const std::string&) { shown.push_back(step); }));
    Hear(EVENT_DEFINE::GUIDE_UI_CLEAR,
         Callback<void(int32_t)>([&](int32_t step) { cleared.push_back(step); }));
    guides.ClearBattle();
    EXPECT_FALSE(guides.RunBattle(4, GuideGameMode::gve));
    EXPECT_FALSE(guides.RunBattle(3, GuideGameMode::single_prologue));
    ASSERT_TRUE(guides.RunBattle(3, GuideGameMode::gve));
    EXPECT_TRUE(guides.IsFunctionClose(3));
    EXPECT_FALSE(guides.IsFunctionClose(1));
    EVENT_DEFINE::GUIDE_STARTRUN.Raise();
    EXPECT_THAT(shown, ElementsAre(0));
    EXPECT_THAT(cleared, ElementsAre(33));
    const TutorialDBManager& progress = TutorialDBManager::Instance();
    EXPECT_TRUE(progress.IsFinishGroup(TutorialType::GUIDE_LEVEL2, 1));
    EXPECT_TRUE(progress.IsFinishGroup(TutorialType::GUIDE_LEVEL1, 1)) << "cleared by the other one";

    // What it speaks of is no longer so.
    EVENT_DEFINE::GUIDE_PLAYERACTION.Raise(1);
    guides.Update(1);
    EXPECT_THAT(cleared, ElementsAre(33));
    EVENT_DEFINE::GUIDE_PLAYERACTION.Raise(1);
    guides.Update(1);
    EXPECT_THAT(cleared, ElementsAre(33, 0));
    guides.ClearBattle();
    EXPECT_FALSE(guides.IsFunctionClose(3));
}

// Who comes back into a battle finds both at once.
TEST_F(BattleGuidesTest, WishesWaitForTheChoiceOfAPerk) {
    std::vector<int32_t> shown;
    Hear(EVENT_DEFINE::GUIDE_UI_SHOW,
         Callback<void(GuideGameMode, int32_t, std::string)>(
             [&](GuideGameMode, int32_t step, const std::string&) { shown.push_back(step); }));
    guides.ClearBattle();
    ASSERT_TRUE(guides.RunBattle(3, GuideGameMode::gve));
    const auto& choice = BattleHud::Current()->hykesSelectUI;
    EXPECT_FALSE(choice.Active());
    choice.SetActive(true);
    EVENT_DEFINE::GUIDE_STARTRUN.Raise();
    EVENT_DEFINE::ENEMY_COMMING.Raise(3, 0);
    guides.Update(1);
    EXPECT_THAT(shown, ElementsAre());
    choice.SetActive(false);
    guides.Update(1);
    EXPECT_THAT(shown, ElementsAre(6));
}

// Another perk may come before it's done.
TEST_F(BattleGuidesTest, ATaskWaitsForTheChoiceOfAPerkOnlyOnce) {
    constexpr int32_t to_call = 4;
    int32_t tasks = 0;
    Hear(EVENT_DEFINE::GUIDE_SET_TASK, Callback<void(std::string)>([&](const std::string&) { ++tasks; }));
    const auto& choice = BattleHud::Current()->hykesSelectUI;
    const auto go_on = [&](bool chooses) {
        choice.SetActive(chooses);
        for (int second = 0; second < 20; ++second) guides.Update(1);
    };
    choice.SetActive(true);
    EVENT_DEFINE::ENEMY_COMMING.Raise(4, 0);
    go_on(true);
    EXPECT_EQ(tasks, 0);
    go_on(false);
    EXPECT_EQ(tasks, 1);
    go_on(true);
    EVENT_DEFINE::ON_TUTORIAL_BUTTON_EVENT.Raise(
        "hud/challengesUI/row/soul_challenge/challenge_gob/challenge_button");
    EXPECT_TRUE(TutorialDBManager::Instance().IsFinishGroup(TutorialType::GUIDE_LEVEL1, to_call));
    go_on(false);
    EXPECT_EQ(tasks, 1);
}

TEST_F(BattleGuidesTest, ATaskBringsAHero) {
    const auto* task =
        BattleHud::Current()->Object().FindBelow("GuideSetTaskUI", true)->Get<GuideSetTaskUI>();
    const Widget<ChallengesUI>& challenges = BattleHud::Current()->challengesUI;
    for (int second = 0; second < 120 && !challenges->soul_challenge->challenge_gob.Active(); ++second)
        GoOn(30);
    EVENT_DEFINE::GUIDE_SET_TASK.Raise("settask_call");
    EXPECT_TRUE(task->task_gob.Active());
    Press(task->close_button);
    EXPECT_FALSE(task->task_gob.Active());

    const HeroOffersUI& offers = *BattleHud::Current()->heroOffersUI;
    auto& player =
        dynamic_cast<SingleProloguePlayerInGameVO&>(*PlayerInGameManager::GetPlayer(Me().session_id));
    player.hero_backpack.Set(0, PlayerInGameVO::empty_place);
    EVENT_DEFINE::GUIDE_ADD_TASK_HERO.Raise("addtaskhero_fighter");
    GoOn();
    ASSERT_TRUE(offers.HasOffers());
    Press("buy");
    GoOn();
    EXPECT_FALSE(offers.HasOffers());
    EXPECT_THAT(Bench(), testing::Contains(603500));
}

}  // namespace
}  // namespace game
