#include "tools/local_server/endless/abyss.h"

#include <algorithm>
#include <gmock/gmock.h>

#include "base/number_set.h"
#include "net/messages/endless.h"
#include "net/messages/items_records.h"
#include "net/messages/rooms_records.h"
#include "tests/tools/local_server/together.h"
#include "tools/local_server/endless/refusals.h"
#include "tools/local_server/new_day.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;
using testing::ElementsAre;

constexpr int32_t silver = 0, jade = 1, ticket = 100426;

class Abyss : public ServerTest {
  protected:
    S2C_EGVEAlchemyInfo Known() { return Ask<S2C_EGVEAlchemyInfo>(ask::GET_ALCHEMY_INFO); }
    // What the battle has brought, however often she asks.
    S2C_UserReward Fight(int32_t wave, int32_t level = 1, bool leaves = false) {
        AskAll(ask::ENDLESS_GVE_CREATE_ROOM, C2S_CreatorRoom{.level = level});
        AskAll(ask::ENDLESS_START_BATTLE, C2S_StartBattle());
        AskAll(ask::ENDLESS_READY_FINISH, C2S_EmptyVO());
        const C2S_SendEndlessGVEBattleResult result{.wave_index = wave};
        leaves ? AskAll(ask::ENDLESS_QUIT_BATTLE, result) : AskAll(ask::ENDLESS_GVE_BATTLE_RESULT, result);
        const auto report = [&] {
            return Ask<S2C_EndlessGVEBattleReport>(ask::ENDLESS_GVE_BATTLE_REPORT, C2S_GetBattleResult());
        };
        const S2C_UserReward reward = report().users_reward.at(0);
        EXPECT_EQ(report().users_reward.at(0).resources.size(), reward.resources.size());
        AskAll(ask::ENDLESS_GVE_QUIT_ROOM, C2S_QuitRoom());
        return reward;
    }
    static int64_t Won(const S2C_UserReward& reward, int32_t resource) {
        int64_t count = 0;
        for (const S2C_UserResourcesVO& one : reward.resources) count += one.type == resource ? one.count : 0;
        return count;
    }
    int64_t Tickets() const {
        for (const S2C_Item& item : Anna().items.item_package)
            if (item.pid == ticket) return item.num;
        return 0;
    }
    int32_t Sweep(int32_t level) {
        for (const S2C_MessageVO& reply : AskAll(ask::EGVE_REWARD_SWEEP_POWER, C2S_IntHolder{level})) {
            if (reply.type == answer::EGVE_REWARD_SWEEP_POWER_ERROR)
                return reply.GetData<S2C_Lobby_Error>().error_code;
        }
        return 0;
    }
    void NextDay() {
        players.Change(anna, abyss_records, [](AbyssRecords& records, Player&) {
            for (AbyssLevel& level : records.levels) --level.day;
        });
    }
};

TEST_F(Abyss, OpensByWhatThePlayerHasDone) {
    EXPECT_FALSE(tolvi::HasNumber(Known().unlock_level, 0)) << "beginners are told what it needs";
    EXPECT_THAT(Known().level_unlock_info.At(1).is_lock, ElementsAre(1));
    players.Change(anna, [](Player& player) { player.character.level = 10; });
    EXPECT_TRUE(tolvi::HasNumber(Known().unlock_level, 0));
    EXPECT_THAT(Known().level_unlock_info.At(2).is_lock, ElementsAre(0, 1));
    Fight(9);
    EXPECT_FALSE(tolvi::HasNumber(Known().unlock_level, 1));
    Fight(10);
    EXPECT_TRUE(tolvi::HasNumber(Known().unlock_level, 1));
}

TEST_F(Abyss, PaysForWavesOnceADayAndForTheFirstTime) {
    const S2C_UserReward first = Fight(12);
    EXPECT_GT(Won(first, silver), 0);
    EXPECT_GT(Won(first, jade), 0);
    EXPECT_EQ(Won(Fight(12), silver), 0) << "the same day";
    EXPECT_GT(Won(Fight(20), silver), 0) << "for what is further";
    EXPECT_EQ(std::ranges::count(Fight(90, 2).resources, silver, &S2C_UserResourcesVO::type), 1);
    NextDay();
    const S2C_UserReward next_day = Fight(12);
    EXPECT_EQ(Won(next_day, silver), Won(first, silver));
    EXPECT_EQ(Won(next_day, jade), 0) << "that was for the first time";

    const S2C_EGVEAlchemyInfo known = Known();
    EXPECT_EQ(known.level_to_recevied_wave.At(1), 12);
    EXPECT_EQ(known.level_to_stage_info.At(1), 20);
    EXPECT_THAT(known.level_infos.at(0).received_stages, ElementsAre(5, 10, 20));
    EXPECT_FALSE(tolvi::HasNumber(known.passed_level, 0));
    Fight(30);
    EXPECT_TRUE(tolvi::HasNumber(Known().passed_level, 0));
}

TEST_F(Abyss, PaysWhoLeavesLikeWhoIsBeaten) {
    EXPECT_GT(Won(Fight(12, 1, true), jade), 0);
    EXPECT_EQ(Known().level_to_stage_info.At(1), 12);
    EXPECT_EQ(Won(Fight(12), silver), 0) << "once";
}

TEST_F(Abyss, IsSweptOnceADayWhereThePlayerHasBeenAlone) {
    EXPECT_EQ(Sweep(1), static_cast<int32_t>(refused::NotDeepEnough));
    Fight(20);
    const int64_t tickets = Tickets();
    ASSERT_GT(tickets, 0) << "for the first time";
    EXPECT_EQ(Sweep(1), static_cast<int32_t>(refused::NothingToSweep)) << "and it costs nothing";
    EXPECT_EQ(Tickets(), tickets);
    NextDay();
    const int64_t before = Anna().character.resources.at(silver);
    EXPECT_EQ(Sweep(1), 0);
    EXPECT_GT(Anna().character.resources.at(silver), before);
    EXPECT_EQ(Tickets(), tickets - 1);
    EXPECT_EQ(Known().level_to_sweep_info.At(1), 1);
    EXPECT_EQ(Sweep(1), static_cast<int32_t>(refused::SweptToday));
    EXPECT_EQ(Sweep(3), static_cast<int32_t>(refused::NoSweepThere));
    EXPECT_EQ(Sweep(99), static_cast<int32_t>(refused::NoSweepThere));
}

TEST_F(Together, KnowAtMidnightThatTheAbyssPaysAnew) {
    players.Change(anna.id, abyss_records, [](AbyssRecords& records, Player&) {
        AbyssLevel& level = records.Of(1);
        level.furthest = level.paid_today = 20;
        level.sweeps = 1;
        --level.day;
    });
    --service.Remember<KnownDay>().day;
    Pass(std::chrono::milliseconds(33));
    const S2C_EGVEAlchemyInfo told = anna.Told(answer::GET_ALCHEMY_INFO);
    EXPECT_EQ(told.level_to_recevied_wave.At(1), 0);
    EXPECT_EQ(told.level_to_sweep_info.At(1), 0);
}

TEST_F(Abyss, KeysGetBetterWithTheWaves) {
    const auto key = [&] { return Ask<S2C_MapHolder>(ask::ENDLESS_GET_USE_KEY_INFO).map; };
    EXPECT_EQ(key().At(1), -1);
    EXPECT_EQ(key().At(3), 100431);
    Fight(25, 3);
    EXPECT_EQ(key().At(3), 100433);
}

}  // namespace
}  // namespace game
