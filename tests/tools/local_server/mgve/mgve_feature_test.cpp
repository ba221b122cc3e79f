#include <gmock/gmock.h>
#include <vector>

#include "config/managers/lookup.h"
#include "config/records/mode_campaigns.h"
#include "net/messages/account.h"
#include "net/messages/mail.h"
#include "net/messages/mgve.h"
#include "net/messages/rooms.h"
#include "tests/tools/local_server/together.h"
#include "tools/local_server/calendar.h"
#include "tools/local_server/goods.h"
#include "tools/local_server/mgve/mgve_runs.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

TEST_F(Together, TurnToAnotherBossForPractice) {
    constexpr int32_t bosses[] = {2, 3};
    const int32_t of_the_week = anna.Ask(ask::MGVE_INFO, answer::MGVE_INFO).info.current_boss;
    const int32_t other = of_the_week == bosses[0] ? bosses[1] : bosses[0];
    const auto fight = [&](int32_t waves, int32_t end = ask::MGVE_BATTLE_RESULT) {
        anna.Ask(ask::MGVE_START_BATTLE);
        for (Guest* guest : {&anna, &ben}) {
            guest->Reconnect();
            guest->Ask(ask::MGVE_READY_FINISH);
        }
        for (Guest* guest : {&anna, &ben}) guest->AskById(end, C2S_SendGVEBattleResult{.wave_index = waves});
        for (Guest* guest : {&anna, &ben}) guest->Ask(ask::OBTAIN_ROOM_INFO);
        return anna.Ask(ask::MGVE_INFO, answer::MGVE_INFO).info.max_wave;
    };
    anna.Ask(ask::MGVE_CREATE_ROOM, {.level = of_the_week});
    ben.Ask(ask::MGVE_JOIN_ROOM, {.room_id = anna.Told(answer::MGVE_ROOM_INFO).room_id});
    ben.Ask(ask::MGVE_PLAYER_READY, {.is_ready = true});
    EXPECT_EQ(fight(3), 3);
    ben.Ask(ask::MGVE_PLAYER_READY, {.is_ready = true});
    EXPECT_EQ(fight(5, ask::MGVE_QUIT_BATTLE), 5) << "who leaves has got as far, too";

    ben.Ask(ask::MGVE_PLAYER_READY, {.is_ready = true});
    ben.Ask(ask::MODIFY_MGVE_ROOM_INFO, {.level = other});
    EXPECT_EQ(anna.Told(answer::MGVE_ROOM_INFO).level, of_the_week) << "he doesn't lead the room";
    anna.Ask(ask::MODIFY_MGVE_ROOM_INFO, {.level = other});
    const S2C_MGVERoomInfo room = anna.Told(answer::MGVE_ROOM_INFO);
    EXPECT_EQ(room.level, other);
    EXPECT_FALSE(room.player_state_list[1].is_ready) << "he has agreed to fight the first one";
    ben.Ask(ask::MGVE_PLAYER_READY, {.is_ready = true});
    EXPECT_EQ(fight(9), 5) << "only the boss of the week counts";
}

// The first tick in a new week.
TEST_F(Together, ArePaidForTheirPlacesWhenTheWeekIsOver) {
    const int64_t last_week = Calendar::ThisWeek() - 1;
    const auto& table = service.tables.Get<MGveLevelCampaignConfigVO>();
    const auto& waves = table.wave_reward;
    const MGveWaveRewardVO& untaken = *RowAt(waves, 0);
    players.Change([&](Changes& all) {
        all.Of(Common<C2S_IntHolder>{"mgve_week"}).int_value = static_cast<int32_t>(last_week);
        MgveRuns& runs = all.Of(anna.id, mgve_runs);
        runs.week = last_week;
        runs.best = {.session_id = anna.id, .wave_index = 12, .damage = engine::BigInt(2'000'000)};
        for (const MGveWaveRewardVO& wave : waves) {
            if (wave.wave != untaken.wave) runs.received_wave_rewards.push_back(wave.wave);
        }
    });
    for (int time = 0; time < 2; ++time) Pass(std::chrono::milliseconds(33));
    const auto letters = [](Guest& guest) {
        std::vector<S2C_MailVO> mails = guest.Ask(ask::MAIL_GET_ALL, answer::MAIL_GET_ALL).mails;
        std::erase_if(mails, [](const S2C_MailVO& mail) { return mail.title != "MGVE_MAIL_TITLE"; });
        return mails;
    };
    EXPECT_TRUE(letters(ben).empty());
    ASSERT_EQ(letters(anna).size(), 1u);
    const MGveRankRewardVO& first = *RowAt(table.current_server_reward, 0);
    Goods earned = GoodsOf(first.resource_rewards, first.item_rewards);
    AddUp(earned, GoodsOf(untaken.resource_rewards, untaken.item_rewards));
    EXPECT_EQ(letters(anna)[0].resources, earned.resources);
    EXPECT_EQ(letters(anna)[0].item_rewards, earned.items);
    anna.AskById(ask::GET_USER_DATA, C2S_GetUserInfo());
    const S2C_MGVEAllServerRewards won = anna.Told(answer::MGVE_ALL_SERVER_REWARDS);
    EXPECT_EQ(won.rank, 1);
    EXPECT_EQ(won.ornaments.ornaments.size(), 2u);
}

}  // namespace
}  // namespace game
