#include "battle/raid/raid_data.h"
#include "battle/raid/raid_message.h"
#include "battle/raid/raid_sync.h"
#include "config/constants/frame_sync_action_type.h"
#include "tests/ui/battle/hud_test.h"
#include "ui/battle/chat/user_quick_chat_emoji_show_ui.h"
#include "ui/battle/hud/battle_board.h"
#include "ui/battle/raid/level_4/raid_level4_phase1_ui.h"
#include "ui/battle/raid/level_4/raid_level4_phase2_ui.h"
#include "ui/battle/raid/level_4/raid_level4_phase3_ui.h"
#include "ui/battle/raid/raid_rooms.h"

namespace game {
namespace {

// What the player decides in a recorded battle.
using Choice = FrameSyncActionType;

bool IsOwn(const std::vector<int32_t>& command, Choice choice) {
    constexpr int32_t own = 1;  // session id
    constexpr auto places_tile = static_cast<int32_t>(SyncMeaasgeType::Treasure_Map_Submit_Fragment);
    return command.size() > 2 && command[1] == own && command[2] == static_cast<int32_t>(choice) &&
           (choice != Choice::sync_message || command[3] == places_tile);
}

// Somebody comes into a battle that others have begun: when he has to decide something, and hasn't done so.
class RaidLevel4Screens : public HudTest {
  protected:
    RaidLevel4Screens(std::string_view battle, Choice choice)
        : HudTest(Undecided(battle, choice), FrameOf(battle, choice)) {
        GoOn(10);
    }
    RaidLevel4Screens(std::string_view battle, int32_t frame) : HudTest(Recorded(battle), frame) { GoOn(10); }

    template <class Screen>
    Screen& Phase() {
        return dynamic_cast<Screen&>(*BattleHud::Current()->Object().GetBelow<RaidBattlePhaseUI>()->Phase());
    }

  private:
    static int32_t FrameOf(std::string_view battle, Choice choice) {
        for (const std::vector<int32_t>& command : Recorded(battle).commands) {
            if (IsOwn(command, choice)) return command[0];
        }
        return 0;
    }
    static RecordedBattle Undecided(std::string_view battle, Choice choice) {
        RecordedBattle recorded = Recorded(battle);
        std::erase_if(recorded.commands, [&](const auto& command) { return IsOwn(command, choice); });
        return recorded;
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

// The player has beaten his clone.
class RaidHuntScreen : public RaidLevel4Screens {
  protected:
    RaidHuntScreen() : RaidLevel4Screens("raid_4_1_won", Choice::sync_message) {}
};
TEST_F(RaidHuntScreen, TilesArePulledOntoTheMap) {
    auto& screen = Phase<RaidLevel4Phase2UI>();
    EXPECT_FALSE(screen.bossHpUI.Active());
    Press("open_map_button");
    GoOn();
    ASSERT_TRUE(screen.mapUI.Active());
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
    const auto pads = BattleField::Instance().Pads();
    const auto beside = std::ranges::find_if(pads, [](const BattleField::Pad& pad) {
        return PlayerInGameManager::Instance()->ThisDitaiCanPut(pad.index) &&
               BattleBoard::WidgetsAt(PixelOf(pad.index)).empty();
    });
    ASSERT_NE(beside, pads.end());
    Tap(PixelOf(beside->index));
    GoOn();
    EXPECT_TRUE(screen.mapUI.Active()) << "heroes are placed beside it";
    Press(screen.mapUI->close_button);
    GoOn();
    EXPECT_TRUE(screen.open_map_button.Active()) << "there's a way back";
}

TEST_F(RaidHuntScreen, TheMapTellsInWhichRoomEachPlayerIs) {
    BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    const auto rooms = std::exchange(battle.room_states, {1, 1});
    battle.raid_all_players[99] = {.session_id = 99, .name = "阿檀"};
    Press("open_map_button");
    GoOn();
    RaidLevel4MapPlayers& list = *Phase<RaidLevel4Phase2UI>().mapUI->player_list;
    const auto first = [&] {
        const auto* team = RowIn<RaidLevel4MapTeamItem>(list.Object());
        return team ? team->team_txt->Value() : "nothing";
    };
    EXPECT_EQ(first(), "战场1");
    list.ScrollTo(list.GetItemsCount() - 1);
    GoOn();
    EXPECT_EQ(first(), "战场2");
    battle.raid_all_players.Remove(99);
    battle.room_states = rooms;
}

// The rooms vote for the first time.
class RaidFinaleScreen : public RaidLevel4Screens {
  protected:
    RaidFinaleScreen() : RaidLevel4Screens("raid_4_2_won", Choice::raid_l4_p3_vote) {}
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

    constexpr int32_t longest = 600;  // frames
    for (int32_t i = 0; i < longest && !RaidGameDataInBattleManager::Instance().GetCurrentChooses().empty();
         ++i)
        GoOn();
    GoOn(5);
    EXPECT_TRUE(screen.voteUI->IsVoteFinished()) << "also when the room's votes have been counted";

    const auto king_room = [] { return RaidSyncMeaasgeManager::Instance().Now()->GetKingRoom(); };
    for (int32_t i = 0; i < longest && king_room() == -1; ++i) GoOn();
    GoOn(5);
    EXPECT_EQ(screen.countdown_title_text->Value(),
              king_room() == RaidRooms::Own() ? "龙王来了，打倒他" : "龙王在战场2，清分身");
    EXPECT_TRUE(screen.vote_result_gob.Active());
    EXPECT_GT(screen.vote_result_text->Value().size(), std::string_view("投票结果：").size());
}

TEST_F(RaidFinaleScreen, CrystalsOfBothRoomsAreSeen) {
    auto& players = PlayerInGameManager::Instance()->player_info_list;
    const PlayerInGameManager::RoomInfo self =
        PlayerInGameManager::Instance()->GetRoomPlayerInfo(Me().session_id);
    PlayerRoomInfoVO titled = *self;
    titled.ornament_map.Add(OrnamentKind::title, {.id = 401101});
    players.Remove(self);
    players.Add(engine::MakeShared<const PlayerRoomInfoVO>(std::move(titled)));

    auto& screen = Phase<RaidLevel4Phase3UI>();
    EXPECT_TRUE(screen.hpItems[3].Active());
    EXPECT_EQ(screen.hpItems[0]->hp_text->Value(), "60/60");
    Press(screen.team_buttons[1]);
    EXPECT_TRUE(screen.hpItems[3].Active());
    EXPECT_FALSE(BattleHud::Current()->userEmojiShowUI.Active()) << "these are other players";
    Press(screen.team_buttons[0]);
    const auto face = BattleHud::Current()->userEmojiShowUI->GetItemBySessionid(Me().session_id);
    ASSERT_TRUE(face);
    EXPECT_FALSE(face->title_item.Active() || face->name_text.Active()) << "the bars stand there";
}

// Tasks are on offer.
class RaidTasksScreen : public RaidLevel4Screens {
  protected:
    RaidTasksScreen() : RaidLevel4Screens("raid_4_2_won", Choice::accept_available_task) {}
};
TEST_F(RaidTasksScreen, EachOtherTaskCostsWhatItsButtonTells) {
    auto& screen = Phase<RaidLevel4Phase3UI>();
    PlayerInGameVO& player = *PlayerInGameManager::GetPlayer(Me().session_id);
    player.SetSoul(100);
    Press("task_button");
    const Widget<Button>& another = screen.taskMainUI->infoUI->refresh_btn;
    for (const int32_t price : {2, 4, 8}) {
        EXPECT_EQ(another->Label(), engine::Concat("换一个（", price, " 魂火）"));
        Press(another);
        GoOn();
    }
    EXPECT_EQ(player.soul(), 100 - 2 - 4 - 8);
}
TEST_F(RaidTasksScreen, ATaskIsTaken) {
    auto& screen = Phase<RaidLevel4Phase3UI>();
    ASSERT_TRUE(screen.task_button.Active());
    Press("task_button");
    ASSERT_TRUE(screen.taskMainUI->infoUI.Active());
    EXPECT_NE(screen.taskMainUI->infoUI->task_desc_text->Value(), "");
    for (int touch = 0; touch < 2; ++touch) Press(screen.taskMainUI->infoUI->accept_btn);
    EXPECT_FALSE(screen.taskMainUI->infoUI->refresh_btn->Interactable()) << "he would pay for the next one";
    GoOn();
    EXPECT_TRUE(screen.taskMainUI->infoUI->accept_btn->Interactable());
    Press(screen.taskMainUI->task_list_button);
    GoOn();
    EXPECT_EQ(screen.taskMainUI->taskUI->task_num_text->Value(), "1/3") << "nobody has seen the next one";
}
TEST_F(RaidTasksScreen, WhoTapsTwiceTakesOneTask) {
    auto& screen = Phase<RaidLevel4Phase3UI>();
    Press("task_button");
    WaitForNextTap();
    const engine::Vec2 accept = PixelOf(screen.taskMainUI->infoUI->accept_btn->Object());
    for (int tap = 0; tap < 2; ++tap) {
        Tap(accept);
        GoOnAt(accept, false);
    }
    Press(screen.taskMainUI->task_list_button);
    GoOn();
    EXPECT_EQ(screen.taskMainUI->taskUI->task_num_text->Value(), "1/3");
}

}  // namespace
}  // namespace game
