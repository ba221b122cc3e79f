#include "ui/rooms/room_doors.h"

#include <gmock/gmock.h>

#include "net/messages/mgve.h"
#include "net/messages/win_or_die.h"
#include "tests/ui/let_server_answer.h"
#include "tests/ui/screen_test.h"
#include "ui/canvases/hall_screens.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

using RoomDoorsTest = ScreenTest;

// Each mode has messages of its own.
TEST_F(RoomDoorsTest, LeadIntoTheRoomsOfSeveralModes) {
    namespace ask = C2S_MESSAGE_TYPE;
    const struct {
        GameMode mode;
        int32_t any, one;
    } cases[] = {{GameMode::bsyz, ask::BSYZ_QUICK_JOIN_ROOM, ask::BSYZ_JOIN_ROOM},
                 {GameMode::mgve, ask::MGVE_QUICK_JOIN_ROOM, ask::MGVE_JOIN_ROOM}};
    LoadScene("main");
    for (const auto& [mode, any, one] : cases) {
        HallScreens::Open<JoinRoomUI>([mode = mode](JoinRoomUI& door) { door.Open(mode, 1); });
        ASSERT_TRUE(Wait([] { return HallScreens::Held<JoinRoomUI>().Active(); }));
        const JoinRoomUI& door = *HallScreens::Held<JoinRoomUI>();
        sent.clear();
        Press(door.btn_quick);
        Press(door.btn_quick);
        EXPECT_THAT(sent, ElementsAre(any)) << "it waits for the answer";
        sent.clear();
        door.room_id_input->SetValue("1x");
        Press(door.btn_join);
        EXPECT_THAT(sent, IsEmpty());
        door.room_id_input->SetValue("12");
        Press(door.btn_join);
        EXPECT_THAT(sent, ElementsAre(one));
        Press(door.btn_close);
        LetServerAnswer();
    }
}

}  // namespace
}  // namespace game
