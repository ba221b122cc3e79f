#include "ui/gve/room_list_ui.h"

#include <algorithm>
#include <gmock/gmock.h>

#include "app/rooms/joining.h"
#include "app/stores/progress/campaign_progress.h"
#include "engine/templates/view_template.h"
#include "net/messages/rooms.h"
#include "tests/ui/screen_test.h"
#include "tests/ui/seen_rows.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/rooms/room_password_ui.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

constexpr int32_t listed_level = 4;

class RoomListTest : public ScreenTest {
  protected:
    RoomListTest() {
        LoadScene("main");
        Store<CampaignProgress>().gveLevelInfo.unlock_gve_level = {0b11111};
        engine::SceneObject& object =
            engine::SceneObject::Make("rooms", MainSceneCanvasUI::Instance()->Object());
        list = engine::MakeView<RoomListUI>(object);
        object.SetActive(true);
        runtime.Frame();
        list->InitData(listed_level, 1, true);
    }
    std::vector<std::string> Listed() {
        for (int frame = 0; frame < 3; ++frame) runtime.Frame();
        std::vector<std::string> rooms;
        for (const RoomListItem* row : RowsIn<RoomListItem>(list->Object()))
            rooms.push_back(row->room_id_text->Value());
        return rooms;
    }

    Widget<RoomListUI> list;
};

TEST_F(RoomListTest, FullerRoomsComeFirstAndThenTheLatestCalls) {
    constexpr int64_t month = 30LL * 24 * 3600 * 1000;
    EXPECT_FALSE(list->no_room_gob.Active()) << "nobody has answered yet";
    list->GetRoomListFinish(
        {.room_list = {{.room_id = 1, .level = listed_level, .player_count = 1, .call_time = 5},
                       {.room_id = 2, .level = listed_level, .player_count = 1, .call_time = month},
                       {.room_id = 3, .level = listed_level, .player_count = 2}}});
    EXPECT_THAT(Listed(), ElementsAre("房间 3", "房间 2", "房间 1"));
    // What comes late, of another kind, isn't taken; one that was found always is.
    list->SetSelectType(ROOMLIST_SELECTTYPE::FRIEND);
    list->GetRoomListFinish({.list_type = 1});
    EXPECT_EQ(Listed().size(), 3u);
    list->GetRoomListFinish({.room_list = {{.room_id = 9, .level = 3}}});
    EXPECT_THAT(Listed(), ElementsAre("房间 9"));
    list->GetRoomListFinish({.list_type = 3});
    EXPECT_THAT(Listed(), IsEmpty());
    EXPECT_TRUE(list->no_room_gob.Active());
}

TEST_F(RoomListTest, ALockedRoomIsFoundByItsNumberAndJoinedByItsPassword) {
    sent.clear();
    list->room_id_input->SetValue("12a");
    Press(list->find_button);
    EXPECT_THAT(sent, IsEmpty());
    list->room_id_input->SetValue("12");
    Press(list->find_button);
    EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::FIND_ROOM.id));
    list->GetRoomListFinish({.room_list = {{.room_id = 12, .has_password = true, .level = listed_level}}});
    ASSERT_EQ(Listed().size(), 1u);
    Press(RowIn<RoomListItem>(list->Object())->join_button);
    ASSERT_TRUE(Wait([] { return HallScreens::Held<RoomPasswordUI>().Active(); }));
    const Widget<RoomPasswordUI> door = HallScreens::Held<RoomPasswordUI>();
    door->password_input->SetValue("wrong");
    Press(door->join_button);
    EXPECT_THAT(sent, Contains(C2S_MESSAGE_TYPE::JOIN_ROOM.id));
    RoomPasswordUI::JoinRefused({.error_code = 9765});
    EXPECT_EQ(door->error_text->Value(), "房间密码不对。");
    EXPECT_TRUE(MainSceneCanvasUI::Instance()->error_ui.Active());
    MainSceneCanvasUI::Instance()->error_ui.SetActive(false);
    door->password_input->SetValue("open");
    EXPECT_EQ(door->error_text->Value(), "");
    RoomPasswordUI::JoinFinished();
    EXPECT_FALSE(door.Active());
    RoomPasswordUI::JoinRefused({.error_code = 9765});
    EXPECT_TRUE(MainSceneCanvasUI::Instance()->error_ui.Active());
}

TEST_F(RoomListTest, WhoPressesARoomDoesNotJoinTheOneThatTakesItsPlace) {
    const auto place = [&] {
        return engine::Area::Of(RowIn<RoomListItem>(list->Object())->join_button->Object())
            ->ScreenRect()
            .Center();
    };
    const auto tell = [&](int32_t first) {
        list->GetRoomListFinish({.room_list = {{.room_id = first, .level = listed_level, .player_count = 2},
                                               {.room_id = 2, .level = listed_level, .player_count = 1}}});
    };
    tell(1);
    ASSERT_THAT(Listed(), ElementsAre("房间 1", "房间 2"));
    for (const int32_t first : {1, 3}) {
        WaitForNextTap();
        sent.clear();
        Hold(place());
        tell(first);
        for (int frame = 0; frame < 3; ++frame) Hold(place());
        Hover(place());
        EXPECT_EQ(std::ranges::count(sent, C2S_MESSAGE_TYPE::JOIN_ROOM.id), first == 1);
    }
}

// The call into it was older than its password.
TEST_F(RoomListTest, ARoomThatHasBeenLockedMeanwhileAsksForItsPassword) {
    LastAsked() = {.mode = GameMode::gve, .room = 12};  // by a line of the chat
    AskToJoin({.mode = GameMode::gve, .room_id = 12, .level = listed_level});
    RoomPasswordUI::JoinRefused({.error_code = 9765});
    ASSERT_TRUE(Wait([] { return HallScreens::Held<RoomPasswordUI>().Active(); }));
    const Widget<RoomPasswordUI> door = HallScreens::Held<RoomPasswordUI>();
    EXPECT_EQ(door->error_text->Value(), "房间密码不对。");
    EXPECT_FALSE(MainSceneCanvasUI::Instance()->error_ui.Active());

    door->Close();
    Join(GameMode::bsyz, 13);  // as whoever agrees to an invitation
    RoomPasswordUI::JoinRefused({.error_code = 9765});
    EXPECT_TRUE(MainSceneCanvasUI::Instance()->error_ui.Active());
    EXPECT_FALSE(door.Active());
}

TEST_F(RoomListTest, WhoHelpsNewPlayersIsAskedFirst) {
    list->GetRoomListFinish({.room_list = {{.room_id = 12, .level = listed_level, .is_new_room = true}}});
    ASSERT_EQ(Listed().size(), 1u);
    sent.clear();
    Press(RowIn<RoomListItem>(list->Object())->join_button);
    ASSERT_TRUE(Wait([] { return HallScreens::Held<NewRoomJoinTipUI>().Active(); }));
    EXPECT_THAT(sent, IsEmpty());
    Press(HallScreens::Held<NewRoomJoinTipUI>()->ok_button);
    EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::JOIN_ROOM.id));
}

}  // namespace
}  // namespace game
