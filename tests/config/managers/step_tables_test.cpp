/*
 * Checks the step tables of tutorials, guides and story dialogues: how a step is found by type and
 * position, and which button keys the steps wait for. A step's finish_type decides whether its
 * finish_value names a button at all. Read fills a manager, and InitButtonDict then gathers the
 * keys for one tutorial or group; the story manager needs only Read.
 */
#include "config/managers/steps/step_tables.h"

#include <gtest/gtest.h>

#include "config/managers/steps/guide_config_manager.h"
#include "config/managers/steps/story_dialogue_config_manager.h"
#include "config/managers/steps/tutorial_config_managers.h"
#include "tests/support/table_file.h"

namespace game {
namespace {

// A template, because steps and the entries of their finishs are different record types that share
// these two members.
template <class Step>
void FinishOn(Step& step, std::string type, std::vector<std::string> values) {
    step.finish_type = std::move(type);
    step.finish_value = std::move(values);
}

TEST(StepTables, SplitTheIdsOfCommands) {
    // The word is what stands before the first underscore, so "a_b_c" gives "a" and "_x" gives an
    // empty word. Without an underscore there is no word at all, which is not the same as an empty
    // one.
    const std::pair<const char*, std::optional<std::string_view>> cases[] = {
        {"makeenemy_1", "makeenemy"}, {"a_b_c", "a"},    {"tips_", "tips"}, {"_x", ""},
        {"pause", std::nullopt},      {"", std::nullopt}};
    for (const auto& [id, word] : cases) EXPECT_EQ(GuideConfigManager::GetCommondTypeByID(id), word) << id;
}

TEST(TutorialBaseConfigManager, KeepsTheStepsOfEachTutorial) {
    TutorialBaseConfigVO table;
    // The groups 1, 2 and 3 show which list a step was taken from.
    table.stepgve.Add().group = 1;
    table.stepgve2.Add().group = 2;
    table.stephero.Add().group = 3;
    table.stepbase.Add().id = 0;
    table.stepbase.Add().id = 1;
    table.opengve2 = 5;
    table.tips.Add("tips_3").name = "teacher";
    TutorialBaseConfigManager tutorials;
    ASSERT_TRUE(tutorials.Read(FileOf(table)));

    using enum TutorialType;
    // The flag chooses between the two GVE lists: stepgve2 when it is set, stepgve when it isn't.
    EXPECT_EQ(tutorials.GetStepConfigByID(0, GVE, true)->group, 2);
    EXPECT_EQ(tutorials.GetStepConfigByID(0, GVE, false)->group, 1);
    EXPECT_EQ(tutorials.GetStepConfigByID(0, HERO_TUTORIAL, false)->group, 3);
    // The hero step is reached through GetStepConfigByID only; GetStepData has nothing for this
    // type.
    EXPECT_EQ(tutorials.GetStepData(HERO_TUTORIAL, false), nullptr);
    for (const int32_t id : {-1, 2}) EXPECT_EQ(tutorials.GetStepConfigByID(id, BASE, false), nullptr);
    // This is the last position and not a count: two base steps give 1, and an empty list gives
    // -1. HERO_TUTORIAL gives -1 too, although stephero holds a step.
    for (const auto& [type, last] : {std::pair{BASE, 1}, {PVP, -1}, {MAIN, -1}, {HERO_TUTORIAL, -1}}) {
        EXPECT_EQ(tutorials.GetMaxStepID(type, false), last);
    }
    // opengve2 is the only switch set. It opens GVE while the flag is on and not while it is off,
    // whereas GUIDE_MAIN and NONE are open without a switch set here.
    for (const auto& [type, open] : {std::pair{PVP, false}, {GVE, true}, {GUIDE_MAIN, true}, {NONE, true}}) {
        EXPECT_EQ(tutorials.GetIsOpenTutorial(type, true), open);
    }
    EXPECT_FALSE(tutorials.GetIsOpenTutorial(GVE, false));
    EXPECT_EQ(tutorials.GetButtonFunctionList(PVP, false), nullptr);
    EXPECT_EQ(tutorials.GetTipsDataByID("tips_3")->name, "teacher");
    EXPECT_EQ(tutorials.GetTipsDataByID("tips_4"), nullptr);
}

TEST(TutorialConfigManagers, WaitForTheButtonsOfTheRunningTutorial) {
    TutorialBaseConfigVO base_table;
    // Only the first value becomes a key, so "fight" is waited for and "other" isn't. The next row
    // has no values and must do no harm, and "click_any" isn't a button type.
    FinishOn(base_table.stepbase.Add(), "click_button", {"fight", "other"});
    FinishOn(base_table.stepbase.Add(), "click_button", {});
    FinishOn(base_table.stepbase.Add(), "click_any", {"any"});
    FinishOn(base_table.stepgve.Add(), "touch_button", {"shop"});
    TutorialBaseConfigManager base;
    ASSERT_TRUE(base.Read(FileOf(base_table)));
    const auto expect_buttons = [&](bool fight, bool shop) {
        EXPECT_EQ(base.IsNeedTutorialCheck("fight"), fight);
        EXPECT_EQ(base.IsNeedTutorialCheck("shop"), shop);
        for (const char* key : {"other", "any", ""}) EXPECT_FALSE(base.IsNeedTutorialCheck(key));
    };
    // Read alone makes no button known.
    expect_buttons(false, false);
    base.InitButtonDict(TutorialType::BASE, false);
    expect_buttons(true, false);
    // Each call starts the keys afresh: "fight" goes when "shop" comes, and a tutorial without
    // steps leaves none.
    base.InitButtonDict(TutorialType::GVE, false);
    expect_buttons(false, true);
    base.InitButtonDict(TutorialType::HERO_TUTORIAL, false);
    expect_buttons(false, false);

    TutorialBattleConfigVO battle_table;
    TutorialStepVO& step = battle_table.step.Add("step");
    // A battle step can have several finishs, and each adds its key. "click_button_false" counts
    // as a button here as well.
    FinishOn(step.finishs.Add(), "touch_button", {"A"});
    FinishOn(step.finishs.Add(), "click_button_false", {"B"});
    TutorialBattleConfigManager battle;
    ASSERT_TRUE(battle.Read(FileOf(battle_table)));
    battle.InitButtonDict();
    EXPECT_TRUE(battle.IsNeedTutorialCheck("A"));
    EXPECT_TRUE(battle.IsNeedTutorialCheck("B"));
}

TEST(TutorialMainConfigManager, ListsGroupsAsTheyComeFirst) {
    TutorialMainConfigVO table;
    // Type 0 has the groups 2, 1 and 2 again, which makes the list 2, 1: repeats are dropped, and
    // the order is that of the rows, not of the numbers.
    for (const auto& [type, group] : {std::pair{0, 2}, {0, 1}, {12, 0}, {0, 2}, {5, 3}, {12, 0}}) {
        StepMainVO& step = table.step.Add();
        step.steptype = type;
        step.group = group;
    }
    table.verupdata.Add();
    TutorialMainConfigManager hall;
    // The second read must give the same lists as the first and not add to them.
    for (int times = 0; times < 2; ++times) ASSERT_TRUE(hall.Read(FileOf(table)));
    EXPECT_EQ(hall.GetTutorialGroup(TutorialType::MAIN), (std::vector{2, 1}));
    EXPECT_EQ(hall.GetTutorialGroup(TutorialType::RAID), std::vector{0});
    EXPECT_EQ(hall.GetTutorialGroup(TutorialType::GUIDE_MAIN), std::vector{0});
    EXPECT_NE(hall.GetVerUpData(0), nullptr);
    for (const int32_t position : {-1, 1}) EXPECT_EQ(hall.GetVerUpData(position), nullptr);
}

TEST(GuideConfigManager, WaitsForTheButtonsOfTheGroup) {
    GuideConfigVO table;
    for (const int32_t group : {3, 4}) {
        GuideStepVO& step = table.step.Add();
        step.group = group;
        FinishOn(step.finishs.Add(), "touch_button", {group == 3 ? "battle3" : "battle4"});
        // Guides don't wait for "click_button", unlike the tutorials above, so this key must never
        // turn up.
        FinishOn(step.finishs.Add(), "click_button", {"clicked"});
        GuideStepVO& in_hall = table.mainstep.Add();
        in_hall.group = group;
        FinishOn(in_hall.finishs.Add(), "touch_button", {group == 3 ? "hall3" : "hall4"});
    }
    for (const char* id : {"first", "second"}) {
        GuideFunctionCloseVO& closed = table.functionclose.Add(id);
        closed.id = id;
        closed.group = 7;
    }
    GuideConfigManager guides;
    ASSERT_TRUE(guides.Read(FileOf(table)));
    // Asks for every key in use and compares the whole list, so that a key too many is noticed
    // like a missing one.
    const auto waited_for = [&] {
        std::vector<std::string> keys;
        for (const char* key : {"battle3", "battle4", "hall3", "hall4", "clicked"}) {
            if (guides.IsNeedButtonCheck(key)) keys.push_back(key);
        }
        return keys;
    };
    // In main mode the group is ignored: group 5 has no steps, yet the hall's keys of groups 3 and
    // 4 both come. In gve mode only the battle steps of the given group count.
    guides.InitButtonDict(GuideGameMode::main, 5);
    EXPECT_EQ(waited_for(), (std::vector<std::string>{"hall3", "hall4"}));
    guides.InitButtonDict(GuideGameMode::gve, 3);
    EXPECT_EQ(waited_for(), std::vector<std::string>{"battle3"});
    // Two rows share group 7, and the earlier one is the answer.
    EXPECT_EQ(guides.GetFunctionClose(7)->id, "first");
    EXPECT_EQ(guides.GetFunctionClose(8), nullptr);
}

TEST(StoryDialogueConfigManager, WaitsForTheButtonsOfAllLevels) {
    StoryDialogueConfigVO table;
    FinishOn(table.step.Add("a"), "touch_button", {"shop"});
    FinishOn(table.step.Add("b"), "delay_finish", {"later"});
    table.level.Add().id = 9;
    StoryDialogueConfigManager story;
    ASSERT_TRUE(story.Read(FileOf(table)));
    EXPECT_TRUE(story.IsNeedButtonCheck("shop"));
    EXPECT_FALSE(story.IsNeedButtonCheck("later"));
    // The level is the row's position and not its id: 0 finds the row whose id is 9.
    EXPECT_EQ(story.GetStepsConfigByLevel(0)->id, 9);
    for (const int32_t level : {-1, 1}) EXPECT_EQ(story.GetStepsConfigByLevel(level), nullptr);
}

}  // namespace
}  // namespace game
