#include <gmock/gmock.h>

#include "app/rooms/rooms.h"
#include "app/states/state_events.h"
#include "app/stores/people/friends.h"
#include "app/stores/people/guild.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/store.h"
#include "net/messages/developer.h"
#include "net/messages/friends.h"
#include "net/messages/guild.h"
#include "net/messages/presence.h"
#include "net/messages/rooms.h"
#include "tests/app/road/client_test.h"
#include "tests/support/guest.h"
#include "tests/ui/seen_rows.h"
#include "tools/local_server/guilds/guilds.h"
#include "ui/canvases/hall_screens.h"
#include "ui/gve/room_player_ui.h"
#include "ui/main/hall_events.h"
#include "ui/main/level_up_tips.h"
#include "ui/rooms/invitation_ui.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

using InvitingRoadTest = ClientTest;

// Who is invited comes with one touch, whatever the password is; and invites others in his turn.
TEST_F(InvitingRoadTest, PlayersAskEachOtherToCome) {
    constexpr int32_t four_seats = 4;  // a level
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    Server::Send(ask::UNLOCK_ALL_BATTLE_LEVEL);
    // The hall tells of it now, or it might do so over the invitation.
    ASSERT_TRUE(Await([] { return Store<CampaignProgress>().EndlessIsOpenLevel(1); }));
    EVENT_DEFINE::POP_TIPUI_CLOSE.Raise();
    const auto news = [] { return HallScreens::Held<EndlessOpenTipUI>(); };
    ASSERT_TRUE(Await([&] { return news().Active(); }));
    Touch(news()->close_button);
    const int32_t self = Store<UserCurrentDBVO>().session_id;
    Guest ben(Servers(), "ben");
    ben.Ask(ask::CREATOR_ROOM, {.pass_word = "open", .level = four_seats});
    ASSERT_TRUE(Await([&] {
        const auto there = ben.Ask(ask::GET_RECENTLY_FRIEND_LIST, answer::GET_RECENTLY_FRIEND_LIST);
        return there.friend_list.at(0).pannel.session_id == self;
    }));
    ben.Ask(ask::INVITE_FRIEND_JOINROOM,
            {.room_id = ben.Told(answer::CREATOR_ROOM).room_id, .friend_session_id = self});
    ASSERT_TRUE(Await([] { return HallScreens::Held<InvitationAllUI>().Active(); }));
    Touch(HallScreens::Held<InvitationAllUI>()->ok_button);
    ASSERT_TRUE(Await([] { return HallScreens::Held<RoomPlayerUI>().Active(); }));
    EXPECT_NE(Rooms::Present().Find(ben.id), nullptr);
    EXPECT_FALSE(HallScreens::Held<InvitationAllUI>().Active());

    Guest carl(Servers(), "carl");
    const Widget<RoomPlayerUI> screen = HallScreens::Held<RoomPlayerUI>();
    const BasicRoomUI& room = *screen->roomUI;
    Touch(room.seats[2]->invite_button);
    RoomInviteItem* row = nullptr;
    const auto is_seen = [&](auto is_as_wanted) {
        return Await([&] {
            row = RowIn<RoomInviteItem>(room.inviteUI->Object(), [&](const RoomInviteItem& item) {
                return item.friend_name->Value() == "carl" && is_as_wanted(item);
            });
            return row != nullptr;
        });
    };
    const auto can_come = [](const RoomInviteItem& item) { return item.invite_button.Active(); };
    const auto fights = [](const RoomInviteItem& item) {
        return item.state_text.Active() && item.state_text->Value() == "战斗中";
    };
    Touch(room.inviteUI->recently_button);
    ASSERT_TRUE(is_seen(can_come)) << "whoever is online can be asked";
    carl.Ask(ask::ADD_FRIEND, {.session_id = self});
    Server::Send(ask::ADD_FRIEND, {.session_id = carl.id});
    ASSERT_TRUE(Await([&] { return Store<Friends>().IsHasFriend(carl.id); }));
    Touch(room.inviteUI->friend_button);
    ASSERT_TRUE(is_seen(can_come));
    carl.Ask(ask::OWN_BATTLE, {.bool_value = true});
    row->invite_button->clicked.Raise();  // maybe just before the news comes
    ASSERT_TRUE(is_seen(fights)) << "he has begun since the list was made";
    carl.Ask(ask::OWN_BATTLE, {.bool_value = false});
    Touch(room.inviteUI->close_button);
    Touch(room.seats[2]->invite_button);
    ASSERT_TRUE(is_seen(can_come)) << "the list is new each time it's opened";
    Servers().GetPlayers().Change(carl.id, [](Player& player) { player.character.resources[0] = 100'000; });
    carl.Ask(ask::GUILD_CREAT_GUILD, {.guild_name = "夜灯",
                                      .guild_declare = "来吧",
                                      .guild_icon = "guild/lion",
                                      .join_condition = 1,
                                      .guild_restrictions_ids = {6, 1}});
    const int32_t guild = carl.Told(answer::GUILD_UPDATE_SYNC).guild_info.guild_id;
    Server::Send(ask::GUILD_APPLY_JOIN_GUILD, {.guild_id = guild});
    ASSERT_TRUE(Await([] { return Store<Guild>().HasGuild(); }));
    Touch(room.inviteUI->guild_button);
    ASSERT_TRUE(is_seen(can_come));
    Touch(row->invite_button);
    bool is_asked = false;
    ASSERT_TRUE(Await([&] {
        const std::vector<int32_t> told = carl.Listen();
        return is_asked |= std::ranges::count(told, answer::INVITE_FRIEND_JOINROOM.id) > 0;
    }));
    EXPECT_FALSE(row->invite_button.Active());
    const std::string waits = row->state_text->Value();
    carl.Ask(ask::REFUSE_INVITE_JOINROOM, {.room_id = Rooms::Present().room_id, .invate_session_id = self});
    ASSERT_TRUE(Await([&] { return row->state_text->Value() == "没有答应"; })) << waits;
    carl.Ask(ask::JOIN_ROOM, {.room_id = Rooms::Present().room_id, .pass_word = "open"});
    EXPECT_TRUE(Await([&] { return row->state_text->Value() == "已在房间"; }));

    // The next test has the same server.
    for (Guest* guest : {&ben, &carl}) guest->Ask(ask::QUIT_ROOM);
    Servers().GetPlayers().Change([](Changes& all) { all.Of(guilds) = {}; });
    Touch(room.quit_button);
    EXPECT_TRUE(Await([&] { return IsThere("GAME_STATE_GVE_CREATROOM"); }));
}

TEST_F(InvitingRoadTest, WhoLooksForADuelIsReachedToo) {
    constexpr int32_t four_seats = 4;  // a level
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    EVENT_DEFINE::SET_GAME_STATE.Raise("GAME_STATE_RANK_PVP_PREPAER");
    ASSERT_TRUE(Await([&] { return Rooms::Current() && IsThere("GAME_STATE_RANK_PVP_PREPAER"); }));
    Guest ben(Servers(), "ben");
    ben.Ask(ask::CREATOR_ROOM, {.level = four_seats});
    ben.Ask(ask::INVITE_FRIEND_JOINROOM, {.room_id = ben.Told(answer::CREATOR_ROOM).room_id,
                                          .friend_session_id = Store<UserCurrentDBVO>().session_id});
    EXPECT_TRUE(Await([] { return HallScreens::Held<InvitationAllUI>().Active(); }));
    ben.Ask(ask::QUIT_ROOM);
}

}  // namespace
}  // namespace game
