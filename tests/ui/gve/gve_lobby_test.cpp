#include <gmock/gmock.h>

#include "app/stores/player/data_state_manager.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/trials/hear.h"
#include "base/number_set.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "net/messages/gve.h"
#include "net/messages/rooms.h"
#include "tests/ui/let_server_answer.h"
#include "tests/ui/screen_test.h"
#include "tests/ui/seen_rows.h"
#include "ui/base/message_dialogs.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/gve/gve_lobby_events.h"
#include "ui/gve/gve_main_ui.h"

namespace game {
namespace {

using testing::Contains;
using testing::Not;

// Levels 3 to 6 are the first chapter, 7 to 10 the second one, 11 and 12 the hard variant of the first.
class GveLobbyTest : public ScreenTest {
  protected:
    GveLobbyTest() { LoadScene("main"); }

    // Somebody who has passed all levels up to this one.
    DifficultySelectUI& Open(int32_t passed) {
        std::vector<int32_t> levels;
        for (int32_t level = 1; level <= passed; ++level) tolvi::AddNumber(levels, level - 1);
        Store<UserCurrentDBVO>().passed_gve_level = levels;
        tolvi::AddNumber(levels, passed);
        progress.SetGveLevelInfo({.unlock_gve_level = levels, .guide_level_open = true});
        HallScreens::Open<GveMainUI>([](GveMainUI& lobby) { lobby.Open(); });
        EXPECT_TRUE(Wait([] { return HallScreens::Held<GveMainUI>().Active(); }));
        DifficultySelectUI& levels_ui = *HallScreens::Held<GveMainUI>()->difficultySelectUI;
        for (int frame = 0; frame < 5; ++frame) runtime.Frame();
        return levels_ui;
    }
    // The name of a level on the map that is seen.
    static GveDifficultyItem* NameOf(const DifficultySelectUI& levels, int32_t level) {
        return RowIn<GveDifficultyItem>(*levels.chapters_gob, [&](const GveDifficultyItem& item) {
            return item.Object().Name() == "level" + std::to_string(level);
        });
    }

    CampaignProgress& progress = Store<CampaignProgress>();
};

TEST_F(GveLobbyTest, ATouchOnTheMapChoosesALevel) {
    DifficultySelectUI& levels = Open(4);
    EXPECT_EQ(levels.currentLevel, 5) << "the next one";
    EXPECT_TRUE(NameOf(levels, 5)->select_gob.Active());

    Press(NameOf(levels, 3)->unlockButton);
    EXPECT_EQ(levels.levelPanel->Level(), 3);
    EXPECT_TRUE(NameOf(levels, 3)->select_gob.Active());
    EXPECT_FALSE(NameOf(levels, 5)->select_gob.Active());
    EXPECT_FALSE(HallScreens::Held<GveMainUI>()->levelUnLockInfoUI.Active());

    const Widget<Button> pad = NameOf(levels, 4)->Object().Parent()->Get<Button>();
    Press(pad);
    EXPECT_EQ(levels.levelPanel->Level(), 4);

    Press(NameOf(levels, 6)->lockButton);
    EXPECT_EQ(levels.levelPanel->Level(), 6) << "he sees who waits there";
    EXPECT_TRUE(HallScreens::Held<GveMainUI>()->levelUnLockInfoUI.Active()) << "and what it needs";
}

// A friend's call may lead him away from them.
TEST_F(GveLobbyTest, WhatLevelsNeedIsOnlyToldWhenHeAsks) {
    DifficultySelectUI& levels = Open(4);
    GveMainUI& lobby = *HallScreens::Held<GveMainUI>();
    Press(NameOf(levels, 6)->lockButton);
    lobby.levelLockHelpUI->Open();
    ASSERT_TRUE(lobby.levelUnLockInfoUI.Active() && lobby.levelLockHelpUI.Active());
    lobby.Object().SetActive(false);
    lobby.Open();
    EXPECT_FALSE(lobby.levelUnLockInfoUI.Active());
    EXPECT_FALSE(lobby.levelLockHelpUI.Active());
}

TEST_F(GveLobbyTest, ChaptersKeepTheirNextLevel) {
    DifficultySelectUI& levels = Open(7);
    progress.currentSelectLevel() = -1;
    ASSERT_EQ(levels.currentChapter, 1);
    EXPECT_FALSE(levels.chapterbutton_left->Interactable());
    Press(NameOf(levels, 3)->unlockButton);
    Press(levels.chapterbutton_right);
    EXPECT_EQ(levels.currentChapter, 2);
    EXPECT_EQ(levels.levelPanel->Level(), 8);
    EXPECT_FALSE(levels.chapterbutton_right->Interactable());
    Press(levels.hall_button);
    EXPECT_FALSE(progress.isHall) << "this chapter has no hard levels, and says so";
    ASSERT_TRUE(Wait([&] { return NameOf(levels, 8) && !NameOf(levels, 3); }));
    EXPECT_TRUE(NameOf(levels, 8)->select_gob.Active());
    Press(levels.chapterbutton_left);
    EXPECT_EQ(levels.levelPanel->Level(), 6) << "not the one that he has touched";
}

TEST_F(GveLobbyTest, TheMapMarksWhatThePanelShowsAfterAWayElsewhere) {
    DifficultySelectUI& levels = Open(7);
    DataStateManager::Instance().previousSelectChapter = 1;
    DataStateManager::Instance().previousSelectLevel = 3;
    levels.Open();
    for (int frame = 0; frame < 5; ++frame) runtime.Frame();
    ASSERT_EQ(levels.levelPanel->Level(), 3) << "as he has left it";
    Press(levels.chapterbutton_right);
    ASSERT_TRUE(Wait([&] { return NameOf(levels, 8) && !NameOf(levels, 3); }));
    Press(levels.chapterbutton_left);
    ASSERT_TRUE(Wait([&] { return NameOf(levels, 3) && !NameOf(levels, 8); }));
    EXPECT_EQ(levels.levelPanel->Level(), 6);
    EXPECT_TRUE(NameOf(levels, 6)->select_gob.Active());
    EXPECT_FALSE(NameOf(levels, 3)->select_gob.Active());
}

TEST_F(GveLobbyTest, TheChosenMultipleCountsAlsoWhenItsWindowIsClosed) {
    Open(4);
    int32_t told = 0;
    Hear(EVENT_DEFINE::GVE_MULTIPLE_NUM, Callback<void(int32_t)>([&](int32_t multiple) { told = multiple; }));
    const struct : engine::Referable {
    } owner;
    for (const Feature* feature : Features())
        RegisterHandlers(UDPNetManager::Instance(), feature->handlers, owner);
    game::Hear(S2C_MESSAGE_TYPE::GVE_MULTIPLE_REWARD_NUM_CHANGE, {.int_value = 2});
    EXPECT_EQ(progress.gveLevelInfo.multiple_reward_num, 2);
    EXPECT_EQ(told, 2);
}

// Against some enemies half of all heroes are nearly useless: who reads only the first half of that loses.
TEST_F(GveLobbyTest, TheRulesOfALevelAreReadToTheirEnd) {
    GveLevelPanel& panel = *Open(12).levelPanel;
    for (const LevelInfo& level : LevelCampaignConfigManager::Instance().GetLevelInfos()) {
        panel.SetLevel(level.level);
        runtime.Frame();
        EXPECT_EQ(panel.level_desc->FittingBytes(), panel.level_desc->Value().size())
            << panel.level_desc->Value();
    }
}

TEST_F(GveLobbyTest, TheCostTellsForHowMuchOfTheMultipleTheEnergyIsEnough) {
    const GveLevelPanel& panel = *Open(4).levelPanel;
    const struct {
        int32_t energy;
        std::string_view told;
    } rows[] = {{12, "体力 12，胜利后才扣"}, {11, "体力 6，只够奖励 ×1"}, {5, "体力不到 6，胜利只有阅历"}};
    for (const auto& [energy, told] : rows) {
        S2C_GVEInfo info = progress.gveLevelInfo;
        info.multiple_reward_num = 2;
        info.energy = energy;
        progress.SetGveLevelInfo(info);
        EXPECT_EQ(panel.cost_text->Value(), told);
    }
    Press(panel.multipleReward->activate_reward_btn);
    ASSERT_TRUE(Wait([] { return HallScreens::Held<RewardSelectTipUI>().Active(); }));
    const auto* twice = RowIn<RewardSelectItem>(HallScreens::Held<RewardSelectTipUI>()->Object());
    ASSERT_TRUE(twice);
    EXPECT_EQ(twice->energy_text->Value(), "体力至少 12");
}

TEST_F(GveLobbyTest, TheButtonOfTheMultipleTellsWhatIsLeftOfTheTimeAway) {
    const GveLevelPanel& panel = *Open(4).levelPanel;
    for (const auto& [minutes, told] : {std::pair(0, "没有剩余"), std::pair(42, "42分00秒")}) {
        S2C_GVEInfo info = progress.gveLevelInfo;
        info.offline_time_sum = minutes * 60'000;
        progress.SetGveLevelInfo(info);
        EXPECT_THAT(panel.multipleReward->activate_reward_btn->Label(), testing::EndsWith(told));
    }
}

TEST_F(GveLobbyTest, WhatHasOpenedMeanwhileIsShown) {
    DifficultySelectUI& levels = Open(3);
    std::vector<int32_t> open = progress.gveLevelInfo.unlock_gve_level;
    tolvi::AddNumber(open, 4);
    tolvi::AddNumber(Store<UserCurrentDBVO>().passed_gve_level, 3);
    progress.SetGveLevelInfo({.unlock_gve_level = open, .energy = 12});
    runtime.Frame();
    runtime.Frame();
    EXPECT_EQ(levels.levelPanel->Level(), 5);
    EXPECT_TRUE(NameOf(levels, 5)->unlock_gob.Active());
    EXPECT_EQ(levels.current_energy_text->Value(), "12/180");
}

// The server's answer may come after his touch.
TEST_F(GveLobbyTest, WhatHeHasChosenStaysWhenMoreOpens) {
    DifficultySelectUI& levels = Open(7);
    Press(NameOf(levels, 4)->unlockButton);
    std::vector<int32_t> open = progress.gveLevelInfo.unlock_gve_level;
    tolvi::AddNumber(open, 8);
    progress.SetGveLevelInfo({.unlock_gve_level = open});
    runtime.Frame();
    EXPECT_EQ(levels.levelPanel->Level(), 4);
    EXPECT_TRUE(NameOf(levels, 4)->select_gob.Active());
}

TEST_F(GveLobbyTest, AClosedLevelHasNoRooms) {
    DifficultySelectUI& levels = Open(3);
    Press(levels.levelPanel->creatRoomButton);
    EXPECT_TRUE(levels.creatRoomUI.Active());
    levels.creatRoomUI->Close();
    const Widget<LevelLockHelpUI>& help = HallScreens::Held<GveMainUI>()->levelLockHelpUI;
    Press(levels.levelhelpbutton);
    EXPECT_TRUE(help.Active()) << "the form no longer covers it";
    help->Close();

    EVENT_DEFINE::SELECT_GVESELECT.Raise(6);
    EXPECT_EQ(levels.levelPanel->cost_text->Value(), "体力不到 8，胜利只有阅历") << "what it would cost";
    sent.clear();
    Press(levels.levelPanel->creatRoomButton);
    EXPECT_FALSE(levels.creatRoomUI.Active());
    UIUtils::GetErrorUI()->Object().SetActive(false);
    Press(levels.levelPanel->quickButton);
    EXPECT_THAT(sent, Not(Contains(C2S_MESSAGE_TYPE::QUICK_JOIN_ROOM)));
    UIUtils::GetErrorUI()->Object().SetActive(false);

    EVENT_DEFINE::SELECT_GVESELECT.Raise(4);
    Press(levels.levelPanel->quickButton);
    EXPECT_THAT(sent, Contains(C2S_MESSAGE_TYPE::QUICK_JOIN_ROOM));
    EXPECT_EQ(progress.currentSelectLevel(), 4);
    EXPECT_FALSE(levels.levelPanel->quickButton->Interactable()) << "until the server has answered";
}

TEST_F(GveLobbyTest, WhereNobodyWaitsARoomOfHisOwnComesFirst) {
    const GveLevelPanel& panel = *Open(3).levelPanel;
    const auto is_gold = [](const Widget<Button>& button) {
        return button->CurrentStyle() == Button::Style::Main;
    };
    const auto stand_as_ever = [&panel] {
        return engine::Area::Of(panel.creatRoomButton->Object())->Position().x <
               engine::Area::Of(panel.quickButton->Object())->Position().x;
    };
    game::Hear(S2C_MESSAGE_TYPE::GET_ROOM_LIST, {});
    EXPECT_TRUE(is_gold(panel.creatRoomButton));
    EXPECT_FALSE(is_gold(panel.quickButton));
    EXPECT_TRUE(stand_as_ever());
    game::Hear(S2C_MESSAGE_TYPE::GET_ROOM_LIST,
               {.room_list = {{.room_id = 11, .has_password = true, .level = 4}}});
    EXPECT_TRUE(is_gold(panel.creatRoomButton)) << "he doesn't know the password";
    game::Hear(S2C_MESSAGE_TYPE::GET_ROOM_LIST, {.room_list = {{.room_id = 12, .level = 4}}});
    EXPECT_TRUE(is_gold(panel.quickButton));
    EXPECT_TRUE(stand_as_ever());
}

TEST_F(GveLobbyTest, TheRoomsBeginWithThoseThatCallOthers) {
    const GveLevelPanel& panel = *Open(3).levelPanel;
    Press(panel.roombutton);
    EXPECT_EQ(panel.roomListUI->SelectType(), ROOMLIST_SELECTTYPE::CALL);
}

// The server may never answer.
TEST_F(GveLobbyTest, ARoomCanBeAskedForAgain) {
    DifficultySelectUI& levels = Open(3);
    Press(levels.levelPanel->creatRoomButton);
    const Widget<Button>& create = levels.creatRoomUI->creat_room_button;
    Press(create);
    EXPECT_FALSE(create->Interactable());
    LetServerAnswer();
    for (int second = 0; second < 6; ++second) runtime.Frame(1);
    EXPECT_TRUE(create->Interactable());
}

TEST_F(GveLobbyTest, HardLevelsHaveAMapOfTheirOwn) {
    DifficultySelectUI& levels = Open(3);
    Press(levels.hall_button);
    EXPECT_FALSE(progress.isHall) << "not yet";

    std::vector<int32_t>& open = progress.gveLevelInfo.unlock_gve_level;
    tolvi::AddNumber(open, 10);
    Press(levels.hall_button);
    EXPECT_EQ(levels.levelPanel->Level(), 11);
    ASSERT_TRUE(Wait([&] { return NameOf(levels, 11) && !NameOf(levels, 3); }));
    EXPECT_FALSE(levels.current_energy_gob.Active()) << "they cost none";

    // What one of its rewards brings can be put away.
    const auto victory = [&] {
        return RowIn<LevelRewardItem>(
            levels.levelPanel->difficultyRewardUI->Object(),
            [](const LevelRewardItem& row) { return row.title_text->Value() == "首次通关"; });
    };
    ASSERT_TRUE(victory()->hide_reward_button.Active());
    Press(victory()->hide_reward_button);
    runtime.Frame();
    EXPECT_FALSE(victory()->hide_reward_button.Active());
    WaitForNextTap();
    Press(victory()->show_reward_button);
    runtime.Frame();
    EXPECT_TRUE(victory()->hide_reward_button.Active());

    sent.clear();
    Press(levels.levelPanel->difficultyRewardUI->create_room_button);
    EXPECT_THAT(sent, Contains(C2S_MESSAGE_TYPE::CREATOR_ROOM)) << "at once";
    Press(levels.levelPanel->creatRoomButton);
    EXPECT_TRUE(levels.creatRoomUI.Active()) << "with a password, if he wants one";
    levels.creatRoomUI->Close();
    EXPECT_FALSE(levels.chapterbutton_right->Interactable());
    WaitForNextTap();
    Press(levels.normal_button);
    EXPECT_EQ(levels.levelPanel->Level(), 4);
}

TEST_F(GveLobbyTest, AHardLevelCannotBePlayedOnceItIsWon) {
    DifficultySelectUI& levels = Open(3);
    tolvi::AddNumber(Store<UserCurrentDBVO>().passed_gve_level, 10);
    tolvi::AddNumber(progress.gveLevelInfo.unlock_gve_level, 10);
    Press(levels.hall_button);
    ASSERT_TRUE(Wait([&] { return NameOf(levels, 11) && !NameOf(levels, 3); }));
    const auto sign = [&](int32_t level) {
        const GveDifficultyItem& item = *NameOf(levels, level);
        return item.lock_gob.Active() ? item.lock_sign->CurrentSprite().name : "";
    };
    EXPECT_EQ(sign(11), "check-mark");
    EXPECT_EQ(sign(12), "padlock");
    EXPECT_FALSE(levels.levelPanel->difficultyRewardUI->create_room_button.Active());
}

}  // namespace
}  // namespace game
