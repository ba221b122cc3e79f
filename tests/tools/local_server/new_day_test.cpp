#include "tools/local_server/new_day.h"

#include <chrono>
#include <gmock/gmock.h>

#include "net/messages/account.h"
#include "net/messages/gve.h"
#include "net/messages/items.h"
#include "net/messages/mgve.h"
#include "net/messages/pvp.h"
#include "net/messages/raid_alone.h"
#include "net/messages/recharge.h"
#include "net/messages/story.h"
#include "net/messages/tower.h"
#include "tests/tools/local_server/together.h"

namespace game {
namespace {

namespace answer = S2C_MESSAGE_TYPE;

TEST_F(Together, HearAtMidnightWhatPagesShowByDayOrWeek) {
    --service.Remember<KnownDay>().day;
    anna.Listen();
    Pass(std::chrono::milliseconds(33));
    EXPECT_THAT(anna.Listen(),
                testing::IsSupersetOf({answer::BATTLEPASS_INFO.id, answer::GVE_INFO.id, answer::MGVE_INFO.id,
                                       answer::PVP_2V2_INFO.id, answer::RAID_PROGRESS.id,
                                       answer::STORY_INFO.id, answer::TOWER_CHALLENGE_INFO.id}));
}

TEST_F(Together, GetWhatAWeekBringsThoughTheyStay) {
    players.Change([&](Changes& all) {
        all.Of(anna.id).character.peerage_info.peerage_level = 2;
        all.Of(anna.id).character.weekly_limit_info[1] = 500;
        all.Of(anna.id, Kept<C2S_IntHolder>{"battles"}) = {};  // no week so far
        all.Of(anna.id, Kept<S2C_MGVEAllServerRewards>{"mgve_won"}).ornaments.ornaments = {{401301, 5}};
    });
    --service.Remember<KnownDay>().day;
    anna.Listen();
    Pass(std::chrono::milliseconds(33));
    EXPECT_THAT(anna.Listen(),
                testing::IsSupersetOf({answer::UPDATE_USER_DATA.id, answer::RESOURCES_CHANGE.id,
                                       answer::MGVE_ALL_SERVER_REWARDS.id}));
    EXPECT_TRUE(players.Find(anna.id)->character.weekly_limit_info.Empty());
}

// Their machines have slept, and the clients go on with the session that they had.
TEST_F(Together, HearOfADayThatBeganWhileTheyWereAway) {
    using namespace std::chrono_literals;
    ben.Part();
    Pass(6s);
    --service.Remember<KnownDay>().day;
    Pass(2s);
    ben.Listen();
    ben.Reconnect();
    ben.Ask(C2S_MESSAGE_TYPE::LOAD_CACHE_MESSAGES);
    Pass(2s);
    EXPECT_THAT(ben.Listen(), testing::IsSupersetOf({answer::MGVE_INFO.id, answer::TOWER_CHALLENGE_INFO.id}));
    Pass(4s);
    EXPECT_THAT(ben.Listen(), testing::Not(testing::Contains(answer::MGVE_INFO.id))) << "once";
}

TEST_F(Together, HearNothingOfTheDayBeforeTheyComeIn) {
    using namespace std::chrono_literals;
    ben.Part();
    Pass(6s);
    --service.Remember<KnownDay>().day;
    ben.Reconnect();
    ben.SignIn();
    ben.Listen();
    Pass(4s);
    EXPECT_THAT(ben.Listen(), testing::Not(testing::Contains(answer::MGVE_INFO.id)));
}

}  // namespace
}  // namespace game
