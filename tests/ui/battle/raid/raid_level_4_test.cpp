#include "battle/raid/raid_message.h"
#include "tests/ui/battle/hud_test.h"
#include "ui/battle/raid/level_4/raid_level4_phase1_ui.h"
#include "ui/battle/raid/level_4/raid_level4_phase2_ui.h"
#include "ui/battle/raid/level_4/raid_level4_phase3_ui.h"

namespace game {
namespace {

// Who comes into a battle that others have begun.
class RaidLevel4Screens : public HudTest {
  protected:
    RaidLevel4Screens(std::string_view battle, int32_t frames) : HudTest(Recorded(battle), frames) {
        GoOn(10);
    }
    template <class Screen>
    Screen& Phase() {
        return dynamic_cast<Screen&>(*BattleHud::Current()->Object().GetBelow<RaidBattlePhaseUI>()->Phase());
    }
};

// The king's clones are there.
class RaidKingScreen : public RaidLevel4Screens {
  protected:
    RaidKingScreen() : RaidLevel4Screens("raid_4_0_won", 1450) {}
};
TEST_F(RaidKingScreen, TellsWhoComesLateHowThingsStand) {
    const auto& screen = Phase<RaidLevel4Phase1UI>();
    EXPECT_TRUE(screen.bossHpUI->is_open());
    EXPECT_EQ(screen.bossHpUI->state_text->Value(), "还有 2 条命");
    EXPECT_TRUE(screen.bossHpUI->tex_gob.Active());
    EXPECT_TRUE(screen.kill_boss_gob.Active());
    EXPECT_TRUE(screen.kill_boss_progress_text->Value().ends_with("/4"));
    EXPECT_GT(screen.EndFrame(), 1450);
}

// The player's clone falls, and he sees his tiles.
class RaidHuntScreen : public RaidLevel4Screens {
  protected:
    RaidHuntScreen() : RaidLevel4Screens("raid_4_1_won", BeforeHisTile()) {}

  private:
    static int32_t BeforeHisTile() {
        constexpr int32_t before = 20, player = 1;  // frames, session id
        constexpr auto places = static_cast<int32_t>(SyncMeaasgeType::Treasure_Map_Submit_Fragment);
        for (const std::vector<int32_t>& command : Recorded("raid_4_1_won").commands) {
            if (command.size() > 4 && command[1] == player && command[3] == places)
                return command[0] - before;
        }
        return 0;
    }
};
TEST_F(RaidHuntScreen, TilesArePulledOntoTheMap) {
    auto& screen = Phase<RaidLevel4Phase2UI>();
    EXPECT_FALSE(screen.bossHpUI.Active());
    ASSERT_TRUE(screen.mapUI.Active()) << "it opens when his clone falls";
    EXPECT_FALSE(screen.open_map_button.Active());
    ASSERT_TRUE(screen.mapUI->CanMove());
    const auto middle = [](std::string_view name) {
        return engine::Area::Of(*Seen(name))->ScreenRect().Center();
    };
    const engine::Vec2 tile = middle("drag_gob"), cell = middle("choose_gob");
    for (const engine::Vec2 place : {tile, (tile + cell) * 0.5f, cell}) Hold(place);
    Hover(cell);
    GoOn(10);
    EXPECT_FALSE(screen.mapUI->CanMove()) << "it lies there";
    Press(screen.mapUI->close_button);
    GoOn();
    EXPECT_TRUE(screen.open_map_button.Active()) << "there's a way back";
}

// The rooms vote for the first time.
class RaidFinaleScreen : public RaidLevel4Screens {
  protected:
    RaidFinaleScreen() : RaidLevel4Screens("raid_4_2_won", 2150) {}
};
TEST_F(RaidFinaleScreen, AVoteIsChosenAndThenGiven) {
    auto& screen = Phase<RaidLevel4Phase3UI>();
    ASSERT_TRUE(screen.voteUI.Active());
    EXPECT_FALSE(screen.voteUI->vote_btn->Interactable());
    Press(screen.voteUI->vote_items[1]->choose_button);
    EXPECT_TRUE(screen.voteUI->vote_btn->Interactable());
    Press(screen.voteUI->switch_btn);
    EXPECT_FALSE(screen.voteUI->vote_btn.Active()) << "that's for the other room";
    Press(screen.voteUI->switch_btn);
    Press(screen.voteUI->vote_items[1]->choose_button);
    Press(screen.voteUI->vote_btn);
    GoOn();
    EXPECT_TRUE(screen.voteUI->IsVoteFinished());
    Press(screen.voteUI->close_button);
    GoOn();
    EXPECT_TRUE(screen.open_vote_button.Active());
}

TEST_F(RaidFinaleScreen, CrystalsOfBothRoomsAreSeen) {
    auto& screen = Phase<RaidLevel4Phase3UI>();
    EXPECT_TRUE(screen.hpItems[3].Active());
    EXPECT_EQ(screen.hpItems[0]->hp_text->Value(), "60/60");
    Press(screen.team_buttons[1]);
    EXPECT_TRUE(screen.hpItems[3].Active());
}

// Tasks are on offer.
class RaidTasksScreen : public RaidLevel4Screens {
  protected:
    RaidTasksScreen() : RaidLevel4Screens("raid_4_2_won", 160) {}
};
TEST_F(RaidTasksScreen, ATaskIsTaken) {
    auto& screen = Phase<RaidLevel4Phase3UI>();
    ASSERT_TRUE(screen.task_button.Active());
    Press("task_button");
    ASSERT_TRUE(screen.taskMainUI->infoUI.Active());
    EXPECT_NE(screen.taskMainUI->infoUI->task_desc_text->Value(), "");
    Press(screen.taskMainUI->infoUI->accept_btn);
    GoOn();
    Press(screen.taskMainUI->task_list_button);
    GoOn();
    EXPECT_EQ(screen.taskMainUI->taskUI->task_num_text->Value(), "1/3");
}

}  // namespace
}  // namespace game
