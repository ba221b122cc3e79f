#include "app/chat/chat_data_manager.h"
#include "app/rooms/rooms.h"
#include "app/states/state_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/store.h"
#include "app/stores/tower/tower_db_manager.h"
#include "app/text/text_of.h"
#include "battle/loop/time_utils.h"
#include "config/constants/frame_sync_action_type.h"
#include "net/messages/friends.h"
#include "net/messages/rooms.h"
#include "net/messages/tower.h"
#include "tests/app/road/together_test.h"
#include "tests/ui/seen_rows.h"
#include "tools/local_server/tower/team_climbs.h"
#include "ui/battle/field/camera_move.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/notices/tips_label_layer.h"
#include "ui/canvases/hall_screens.h"
#include "ui/chat/chat_send_group.h"
#include "ui/chat/chat_ui.h"
#include "ui/rooms/invitation_ui.h"
#include "ui/settlement/settlement_ui.h"
#include "ui/tower/rooms/tower_room_player_ui.h"
#include "ui/tower/rooms/tower_rooms.h"
#include "ui/tower/tower_main_ui.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

class TowerOfTwoRoadTest : public TogetherTest {
  protected:
    static void Begin(const Guest& guest) {
        Servers().Game().Do([&] {
            const C2S_Message_VO nothing;
            BeginTogether({Servers().Service(), Servers().GetPlayers(), 0, guest.id, nothing}, Self(), 0, 1);
        });
    }
    // Both have come as far as the guard of the first chapter.
    static void Climb(const Guest& guest) {
        for (const int32_t player : {Self(), guest.id}) {
            Servers().GetPlayers().Change(player, team_climbs, [](TeamClimbs& climbs, Player&) {
                S2C_TowerInfo& climb = climbs.all.at(0).record.climb;
                climb.start_sign = true;
                climb.chapter_level = 4;
                climb.hp = 10'000;  // however long a busy machine lets them fight
                climb.step_choose_history[1].int_arr = {111, 121, 131, 141};
            });
        }
    }
    static int32_t Self() { return Store<UserCurrentDBVO>().session_id; }
};

// From an invitation to the first floor, into the room before a battle, and back.
TEST_F(TowerOfTwoRoadTest, WhoIsInvitedClimbsAlong) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    const int32_t self = Store<UserCurrentDBVO>().session_id;
    Guest ben(Servers(), "ben");
    ben.Ask(ask::TOWER_CREATE_TEAM_ROOM, {.archive_index = 0, .difficulty = 1});
    ASSERT_TRUE(Await([&] {
        const auto there = ben.Ask(ask::GET_RECENTLY_FRIEND_LIST, answer::GET_RECENTLY_FRIEND_LIST);
        return there.friend_list.at(0).pannel.session_id == self;
    }));
    ben.Ask(ask::TOWER_INVITE_FRIEND_JOIN_ROOM, {.int_value = self});
    ASSERT_TRUE(Await([] { return HallScreens::Held<InvitationAllUI>().Active(); }));
    Touch(HallScreens::Held<InvitationAllUI>()->ok_button);
    ASSERT_TRUE(Await([] { return HallScreens::Held<TowerRoomPlayerUI>().Active(); }));
    const Widget<BasicRoomUI>& room = HallScreens::Held<TowerRoomPlayerUI>()->roomUI;
    EXPECT_EQ(room->seats[0]->player_session_id(), ben.id) << "who leads it";
    Touch(room->ready_button);
    ASSERT_TRUE(Await([] { return Rooms::Present().IsAllReady(); }));

    // He looks at the other one's page when it begins.
    EVENT_DEFINE::INDIVIDUA_OPEN_MAIN_PAGE_UI.Raise(ben.id, true);
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_INDIVIDUAL_MAIN_PAGE"); }));
    ben.Ask(ask::TOWER_TEAM_START);
    ASSERT_TRUE(Await([&] {
        return IsThere("GAME_STATE_TOWER_MAIN") && HallScreens::Held<TowerMainUI>()->prepareUI.Active();
    }));
    EXPECT_TRUE(TowerDBManager::Instance().towerInfo.is_team);
    EXPECT_EQ(Rooms::Current(), nullptr);
    const Widget<TowerHomeUI>& home = HallScreens::Held<TowerMainUI>()->homeUI;
    ASSERT_TRUE(Await([&] { return home->right_gob.Active(); })) << "it knows how things stand";
    EXPECT_FALSE(home->archivedUI.Active()) << "over the climb";

    // Before a battle that needs both; here one outside of the climb.
    Server::Send(ask::TOWER_BATTLE_CREATE_TEAM_ROOM, {.archive_index = TowerDBManager::alone});
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_TOWER_PREPARE"); }));
    ASSERT_TRUE(Await([] { return HallScreens::Held<TowerRoomPlayerUI>().Active(); }));
    ASSERT_TRUE(Await([&] { return room->start_game_button->Interactable(); }))
        << "who helps him comes at once";
    EXPECT_TRUE(HallScreens::Held<TowerRoomPlayerUI>()->war_hero_button.Active());
    Touch(room->quit_button);
    ASSERT_TRUE(Await([&] {
        return IsThere("GAME_STATE_TOWER_MAIN") && HallScreens::Held<TowerMainUI>()->prepareUI.Active();
    })) << "the climb goes on where it was";

    // Ben calls him, who has started the game anew and is in the hall.
    Climb(ben);
    Game::Instance()->SetState("GAME_STATE_MAIN");
    ASSERT_TRUE(Settle());
    EXPECT_FALSE(ChatDataManager::Instance().Find(ChatChannels::GetTowerCommonChannelID(), false))
        << "it's left with the tower's page";
    TowerDBManager::Instance().team_archive_index = TowerDBManager::alone;
    ben.Ask(ask::TOWER_TEAM_CHOOSE_PATH, {.path_id = 151, .archive_index = 0});
    ben.Ask(ask::TOWER_BATTLE_CREATE_TEAM_ROOM, {.archive_index = 0});
    ben.Ask(ask::TOWER_INVITE_2P_ROOM, {.target_session_id = self, .archive_index = 0});
    ASSERT_TRUE(Await([] { return HallScreens::Held<InvitationAllUI>().Active(); }));
    Touch(HallScreens::Held<InvitationAllUI>()->ok_button);
    EXPECT_TRUE(Await([] {
        const auto screen = HallScreens::Held<TowerRoomPlayerUI>();
        return screen.Active() && screen->war_hero_button.Active();
    })) << "he can prepare the heroes of their climb";
    EXPECT_EQ(TowerDBManager::Instance().towerInfo.current_event.battle_event.battle_id, 1113);
}

// He has closed his client in the middle of it.
TEST_F(TowerOfTwoRoadTest, WhoComesBackIntoTheFightReadsOfAllOfIt) {
    constexpr int32_t guard = 151, place = 0, fought = 600;  // frames
    ASSERT_NO_FATAL_FAILURE(Enter());
    Guest dora(Servers(), "dora");
    Begin(dora);
    Climb(dora);
    dora.Ask(ask::TOWER_TEAM_CHOOSE_PATH, {.path_id = guard, .archive_index = place});
    Server::Send(ask::TOWER_TEAM_CONTINUE_ARCHIVE, {.int_value = place});
    Server::Send(ask::TOWER_TEAM_CHOOSE_PATH, {.path_id = guard, .archive_index = place});
    Server::Send(ask::TOWER_BATTLE_CREATE_TEAM_ROOM, {.archive_index = place});
    ASSERT_TRUE(Await([] { return HallScreens::Held<TowerRoomPlayerUI>().Active(); }));
    dora.Ask(ask::TOWER_BATTLE_CREATE_TEAM_ROOM, {.archive_index = place});
    dora.Ask(ask::PLAYER_READY, {.is_ready = true});
    const Widget<BasicRoomUI>& room = HallScreens::Held<TowerRoomPlayerUI>()->roomUI;
    ASSERT_TRUE(Await([&] { return Rooms::Present().members.size() == 2 && Rooms::Present().IsAllReady(); }));
    ASSERT_TRUE(Await([&] { return room->start_game_button->Interactable(); }));
    Servers().Service().rooms.relay.speed = 20;
    Touch(room->start_game_button);
    bool has_begun = false;
    ASSERT_TRUE(Await([&] {
        const std::vector<int32_t> told = dora.Listen();
        return has_begun |= std::ranges::count(told, answer::TOWER_START_BATTLE_INFO.id) > 0;
    }));
    dora.AskById(ask::TOWER_READY_FINISH);
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_PLAYING"); }));
    BattleStage::Instance().Clear();
    dora.Command({static_cast<int32_t>(FrameSyncActionType::make_enemy)});
    ASSERT_TRUE(Await([] {
        const BaseGameDataInBattleManager& battle = *BaseGameDataInBattleManager::Of(GameMode::tower);
        return battle.IsFirstWaveKnown() && TimeUtils::GetCurrentTimeIndex() > battle.FirstWaveAt() + fought;
    }));
    Servers().Service().rooms.relay.speed = 1;

    CloseClient();
    BattleReadyManager::Instance().battle_uid.clear();
    Start();
    int frame = 0;
    const auto plays = [] {
        return BattleSyncFrameManager::Instance().state() == SyncFrameState::NORMAL &&
               !BattleReadyManager::Instance().battle_uid.empty();
    };
    ASSERT_TRUE(Await([&] {
        if (!plays() && frame++ % 4 == 0) MakeMove();
        return plays();
    }));
    ASSERT_TRUE(Await([] { return BattleHud::Current() && !CameraMove::IsOpening(); }));
    Tap(engine::Area::Of(*BattleHud::Current()->BattleSceneFind("chat_button"))->ScreenRect().Center());
    ASSERT_TRUE(Await([] { return ChatUI::IsOpen(); }));
    EXPECT_TRUE(ChatUI::HasTab(ChatFromUI::BATTLE, ChatChannelType::Chat_Channel_Team));
    // What the window refuses is told in front of it.
    Tap(engine::Area::Of(HallScreens::Held<ChatUI>()->chat_send_group_obj->send_button->Object())
            ->ScreenRect()
            .Center());
    const SceneObject& tips = BattleHud::Current()->tipUI->Object();
    EXPECT_TRUE(
        RowIn<Text>(tips, [](const Text& tip) { return tip.Value() == TextOf("CHAT_EMPTY_MESSAGE"); }));
    EXPECT_EQ(tips.Parent(), HallScreens::Held<ChatUI>()->Object().Parent()->Parent());
    HallScreens::Held<ChatUI>()->Close();

    BattleStage::Instance().Clear();
    RunInBattle([] { BaseGameDataInBattleManager::Of(GameMode::tower)->Gameover(true); });
    ASSERT_TRUE(Await([] {
        const auto result = HallScreens::Held<SettlementUI>();
        return result && result->battleCleanUI->btn_continue.Active();
    }));
    const BattleCleanUI& result = *HallScreens::Held<SettlementUI>()->battleCleanUI;
    EXPECT_EQ(result.level_name->Value(), TextOf("SETTLEMENT_FLOOR", {"5"}));
    EXPECT_GE(result.time_text->Value(), "00:20");
}

// One of each kind: they share their screen, and are left in different ways.
TEST_F(TowerOfTwoRoadTest, WhoGoesFromOneRoomToAnotherCanLeaveIt) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    const auto screen = [] { return HallScreens::Held<TowerRoomPlayerUI>(); };
    Server::Send(ask::TOWER_CREATE_TEAM_ROOM, {.archive_index = 0, .difficulty = 1});
    ASSERT_TRUE(Await([&] { return screen().Active(); }));
    Server::Send(ask::TOWER_BATTLE_CREATE_TEAM_ROOM, {.archive_index = TowerDBManager::alone});
    ASSERT_TRUE(Await([&] {
        return Rooms::Current() == &tower_battle_room &&
               screen()->roomUI->Room().room_id == Rooms::Present().room_id;
    }));
    Touch(screen()->roomUI->quit_button);
    EXPECT_TRUE(Await([&] { return IsThere("GAME_STATE_TOWER_MAIN"); }));
}

}  // namespace
}  // namespace game
