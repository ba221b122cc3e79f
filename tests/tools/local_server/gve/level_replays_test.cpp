#include <random>

#include "net/messages/account.h"
#include "net/messages/battle.h"
#include "net/messages/gve.h"
#include "net/messages/rooms.h"
#include "net/socket_utils.h"
#include "tests/tools/local_server/together.h"
#include "tools/local_server/gve/level_records.h"
#include "tools/local_server/gve/refusals.h"
#include "tools/local_server/new_day.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;
using std::chrono_literals::operator""ms;

class LevelReplays : public Together {
  protected:
    LevelReplays() { Meet(); }

    void End(int32_t wave) {
        for (Guest* guest : {&anna, &ben}) {
            guest->AskById(ask::BATTLE_RESULT,
                           C2S_SendGVEBattleResult{.is_win = true,
                                                   .wave_index = wave,
                                                   .heroes = {{anna.id, {.heroes = {{600100, 2}}}}},
                                                   .end_frame = 300});
        }
        for (Guest* guest : {&anna, &ben}) guest->Ask(ask::OBTAIN_ROOM_INFO);
        ben.Ask(ask::PLAYER_READY, {.is_ready = true});
    }
    S2C_GVELevelRecordRank Told() {
        return ben.Ask(ask::GVE_LEVEL_RECORD_RANK, answer::GVE_LEVEL_RECORD_RANK, {.level = four_seats});
    }
};

TEST_F(LevelReplays, HaveAllThatWasPlayed) {
    const std::vector<int32_t> command = {0, 0, 0};
    Begin();
    Pass(200ms);
    anna.Command(command);
    Pass(200ms);
    End(13);

    const S2C_GVELevelRecordRank battles = Told();
    ASSERT_EQ(battles.record_2p.size(), 1u) << "once for both; robots don't count";
    const S2C_GVEBattleInfo& info = battles.record_2p[0];
    EXPECT_EQ(info.stage, 12) << "the last one came for points";
    ASSERT_EQ(info.players.size(), 2u);
    EXPECT_EQ(info.players[0].name, "anna");
    EXPECT_EQ(info.players[0].heroes.heroes.size(), 1u);

    Guest carl(service, players, "carl");
    const auto told = carl.Ask(ask::GVE_RECORD_LOAD, answer::GVE_RECORD_LOAD, {.id = info.id});
    const auto replay = SocketUtils::ReadClassDataByGzip<S2C_ReplayData>(told.replay_data);
    const auto began = anna.ToldPacked<S2C_ReadyFinishData>(answer::READY_FINISH);
    EXPECT_EQ(told.players, began.sites);
    EXPECT_EQ(replay.players, began.players);
    EXPECT_EQ(replay.reandom_seed, began.reandom_seed);
    ASSERT_EQ(replay.replay_data.size(), 1u);
    EXPECT_GT(replay.replay_data[0].frame_index, 5);
    EXPECT_EQ(replay.replay_data[0].actions.at(0).cmds.args, command);

    carl.Ask(ask::GVE_RECORD_LOAD, {.id = "another"});
    EXPECT_EQ(carl.Told(answer::GVE_RECORD_LOAD_ERROR).error_code, static_cast<int>(refused::NoSuchReplay));
}

TEST_F(LevelReplays, AreTheLatestThatCanBeWatched) {
    for (int32_t wave = 1; wave <= 5; ++wave) {
        Begin();
        End(wave);
    }
    std::vector<int32_t> waves;
    for (const S2C_GVEBattleInfo& info : Told().record_2p) waves.push_back(info.stage);
    EXPECT_EQ(waves, (std::vector{5, 4, 3}));

    // Through whose eyes it would be seen.
    Begin();
    anna.Ask(ask::QUIT_GAME);
    Pass(100ms);
    ben.AskById(ask::BATTLE_RESULT, C2S_SendGVEBattleResult{.is_win = true, .wave_index = 6});
    EXPECT_EQ(Told().record_2p.at(0).stage, 5);
}

TEST_F(LevelReplays, AreGoneWhenTheTablesChange) {
    Begin();
    End(3);
    ASSERT_EQ(Told().record_2p.size(), 1u);
    PackedContent other = SampleContent();
    for (auto& [path, file] : other.files) {
        if (path.ends_with("battle_spawns/g1.bytes")) file.push_back({});
    }
    service.tables = ServerTables(other);
    EXPECT_TRUE(Told().record_2p.empty()) << "they'd go another way";
}

// All players' data are in one file, which each change writes.
TEST_F(LevelReplays, AreNoneOfWhatIsTooLong) {
    constexpr int32_t most_at_once = 16;
    Begin();
    std::mt19937 random;
    for (int frame = 0; frame < 4000; ++frame) {
        std::vector<int32_t> numbers(most_at_once);
        for (int32_t& number : numbers) number = static_cast<int32_t>(random() >> 1);
        anna.Command(numbers);
        Pass(33ms);
    }
    End(5);
    EXPECT_TRUE(Told().record_2p.empty());
}

TEST_F(Together, HelpWhoeverIsNewAndGetSomethingForIt) {
    constexpr int64_t for_ten_waves = 200;
    players.Change(ben.id, [](Player& player) { player.character.level = 20; });
    const int32_t room = anna.Ask(ask::CREATOR_ROOM, answer::CREATOR_ROOM, {.level = four_seats}).room_id;
    const auto listed = [](Guest& guest) {
        return guest.Ask(ask::GET_ROOM_LIST, answer::GET_ROOM_LIST, {.level = four_seats}).room_list.at(0);
    };
    Guest carl(service, players, "carl");
    EXPECT_TRUE(listed(ben).is_new_room);
    EXPECT_FALSE(listed(carl).is_new_room) << "he needs help himself";
    ben.Ask(ask::JOIN_ROOM, {.room_id = room});
    EXPECT_TRUE(ben.Told(answer::ROOM_INFO).is_new_room);
    ben.Ask(ask::PLAYER_READY, {.is_ready = true});

    Begin();
    for (Guest* guest : {&anna, &ben})
        guest->AskById(ask::BATTLE_RESULT, C2S_SendGVEBattleResult{.wave_index = 11});
    const auto help = [](Guest& guest) {
        guest.Ask(ask::GET_BATTLE_RESULT);
        return guest.Told(answer::GET_BATTLE_RESULT).users_reward.at(0).assist_resource;
    };
    EXPECT_TRUE(help(anna).empty());
    for (int times = 0; times < 2; ++times) {
        ASSERT_EQ(help(ben).size(), 1u);
        EXPECT_EQ(help(ben)[0].count, for_ten_waves);
    }
    const auto helped_today = [&] { return players.Find(ben.id)->character.assist_times; };
    EXPECT_EQ(helped_today(), 1) << "paid once";
    const auto next_day = [&] {
        players.Change(ben.id, level_records, [](LevelRecords& records, Player& player) {
            --records.help_day;
            player.character.assist_times = 1;
        });
    };
    EXPECT_EQ(ben.Told(answer::UPDATE_USER_DATA).assist_times, 1);
    next_day();
    --service.Remember<KnownDay>().day;
    Pass(33ms);
    EXPECT_EQ(ben.Told(answer::UPDATE_USER_DATA).assist_times, 0) << "he is there at midnight";
    next_day();
    ben.AskById(ask::GET_USER_DATA, C2S_GetUserInfo());  // he comes back
    EXPECT_EQ(helped_today(), 0);

    anna.Ask(ask::OBTAIN_ROOM_INFO);
    ben.Ask(ask::OBTAIN_ROOM_INFO);
    anna.Ask(ask::TRANSFER_ROOM_LEADER, {.player_id = ben.id});
    EXPECT_FALSE(anna.Told(answer::ROOM_INFO).is_new_room);
}

}  // namespace
}  // namespace game
