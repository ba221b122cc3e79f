#include "app/stores/store.h"
#include "battle/local_server/local_server_manager.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/run_in_battle.h"
#include "battle/loop/time_utils.h"
#include "battle/raid/raid_data.h"
#include "net/messages/raid_alone.h"
#include "tests/app/road/battles/battle_road_test.h"
#include "tools/local_server/social/social.h"
#include "ui/canvases/hall_screens.h"
#include "ui/scripts/hosted_screen_ui.h"

namespace game {
namespace {

struct RaidRoadTest : BattleRoadTest {
    static Presence SeenBySomebody() {
        Presence seen = Presence::Offline;
        Servers().Game().Do(
            [&] { seen = PresenceOf(Servers().Service(), Store<UserCurrentDBVO>().session_id); });
        return seen;
    }
};

TEST_F(RaidRoadTest, RaidsLeadBackToTheirPhases) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    const int64_t silver = Silver();
    Spoil(
        {.name = "lost", .request = C2S_MESSAGE_TYPE::RAID_CHALLENGE_RESULT, .fate = Fate::Lost, .times = 1});
    ASSERT_TRUE(Fight("raid", 10));
    ASSERT_TRUE(Await([] { return TimeUtils::GetCurrentTimeIndex() > 0; }));
    EXPECT_TRUE(Await([] { return SeenBySomebody() == Presence::Fighting; }));
    RunInBattle([] { RaidGameDataInBattleManager::Instance().Gameover(true); });
    ASSERT_TRUE(ComeBack("GAME_STATE_RAID"));
    EXPECT_TRUE(Await([] { return SeenBySomebody() == Presence::Online; }));
    EXPECT_EQ(Store<S2C_RaidProgress>().won, std::vector<int32_t>{1010});
    EXPECT_TRUE(Await([&] { return Silver() == silver + 300; })) << Silver() - silver;
    // The next one is chosen.
    const auto start = [] { return HallScreens::Held<HostedScreenUI>()->start_button; };
    ASSERT_TRUE(Await([&] { return start()->Visible(); }));
    TapOn(*start());
    ASSERT_TRUE(Await([] { return CurrentState::Is("GAME_STATE_PLAYING"); }));
    EXPECT_EQ(BattleUserDBManager::Instance().userDB.phase, 1);
    // Nobody fights it to its end.
    BattleSyncFrameManager::Instance().Stop();
    LocalServerManager::Instance().Stop();
}

}  // namespace
}  // namespace game
