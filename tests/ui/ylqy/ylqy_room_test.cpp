#include <gmock/gmock.h>

#include "app/game.h"
#include "app/rooms/rooms.h"
#include "app/states/way_back.h"
#include "net/messages/rooms_records.h"
#include "net/messages/win_or_die.h"
#include "tests/ui/screen_test.h"
#include "ui/canvases/hall_screens.h"
#include "ui/ylqy/ylqy_room_player_ui.h"

namespace game {
namespace {

using testing::ElementsAre;

constexpr int32_t self = 812, other = 5;

class YlqyScreenTest : public ScreenTest {
  protected:
    YlqyScreenTest() {
        LoadScene("main");
        HallScreens::Open<YLQYRoomPlayerUI>(
            [](YLQYRoomPlayerUI& screen) { screen.Open(*Rooms::RulesOf(GameMode::ylqy)); });
        EXPECT_TRUE(Wait([] { return HallScreens::Held<YLQYRoomPlayerUI>().Active(); }));
    }
    void Show(int32_t leader, bool is_separate) {
        S2C_YingLingRoomInfo room{.room_id = 7, .difficulty = 1, .room_leader_session_id = leader};
        room.players = {{.session_id = self, .is_ready = true}, {.session_id = other, .is_ready = true}};
        room.sites = {other, self};
        room.geziweizhan = is_separate;
        Store<Rooms>().records[&S2C_YingLingRoomInfo::Type] = room;
        Store<Rooms>().current = Rooms::RulesOf(GameMode::ylqy);
        screen().UpdatePlayerUI(ViewOf(room), false);
        runtime.Frame();
        sent.clear();
    }
    static YLQYRoomPlayerUI& screen() { return *HallScreens::Held<YLQYRoomPlayerUI>(); }
};

TEST_F(YlqyScreenTest, ItsLeaderChoosesHowTheyFight) {
    Show(self, true);
    EXPECT_TRUE(screen().separately_gob.Active());
    EXPECT_FALSE(screen().cooperation_gob.Active());
    EXPECT_FALSE(screen().roomUI->seats[2].Active()) << "the level has two";
    Press(screen().change_battle_button);
    Press(screen().btn_open_room_setting);
    Press(screen().roomSettingUI->btn_update);
    EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::YING_LING_CHANGE_GEZIWEIZHAN.id,
                                  C2S_MESSAGE_TYPE::YING_LING_MODIFY_ROOM_INFO.id));
    screen().roomSettingUI->Close();
    Press(screen().roomUI->start_game_button);
    EXPECT_EQ(sent.back(), C2S_MESSAGE_TYPE::YING_LING_START_BATTLE.id);

    Show(other, false);
    EXPECT_FALSE(screen().battle_type_gob.Active());
    EXPECT_FALSE(screen().btn_open_room_setting.Active());
    EXPECT_NE(screen().level_desc->Value(), "") << "others read it";
}

}  // namespace
}  // namespace game
