#include <algorithm>
#include <cstdlib>
#include <gtest/gtest.h>
#include <iterator>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "battle/commands/quitting_commands.h"
#include "battle/raid/raid_sync.h"
#include "config/constants/frame_sync_action_type.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "tests/battle/raid/test_raid.h"
#include "tests/battle/random/random_players.h"
#include "tests/battle/random/random_tables.h"

// The players of a raid do whatever comes to their minds, lose their connection and come back, and yet all of
// them have to see the same raid.
namespace game {
namespace {

constexpr int32_t players = 2;  // of each room
constexpr int32_t raid_frames = 1200;

// Every client of every room, and the server between them. What a client tells the other rooms comes to all
// with the next frame.
class Clients {
  public:
    Clients(const TestRaid::Options& raid, int32_t rooms)
        : raid_(raid), scripts_(static_cast<size_t>(rooms)) {
        Dice dice(static_cast<uint64_t>(raid.seed));
        for (int32_t session_id = 1; session_id <= rooms * players; ++session_id)
            people_[session_id] = AnyPlayer(dice, TestBattle::SampleRoomPlayer());
    }

    int32_t RoomOf(int32_t session_id) const { return (session_id - 1) / players; }

    // He may come late, or come back.
    void Join(int32_t session_id) {
        TestBattle::Options options = TestRaid::RoomOf(raid_, RoomOf(session_id));
        options.client = session_id;
        options.unlike = people_;
        options.missed_frames = frame_;
        options.missed_script = ScriptOf(session_id);
        clients_[session_id] = std::make_unique<TestBattle>(options);
    }
    void Leave(int32_t session_id) { clients_.erase(session_id); }
    bool IsThere(int32_t session_id) const { return clients_.contains(session_id); }
    // From now on what clients tell the other rooms also comes again, late, or as that of another room.
    void Trouble(Dice& dice) { trouble_ = &dice; }

    // With the next frame.
    void Command(int32_t session_id, const std::vector<int32_t>& numbers) {
        const bool is_for_all = numbers[0] == static_cast<int32_t>(FrameSyncActionType::sync_message);
        std::string line = engine::Concat(frame_ + 1, ' ', session_id);
        for (const int32_t number : numbers) line += engine::Concat(' ', number);
        line += '\n';
        for (size_t room = 0; room < scripts_.size(); ++room) {
            if (is_for_all || static_cast<int32_t>(room) == RoomOf(session_id)) scripts_[room] += line;
        }
        for (const auto& [client, battle] : clients_) {
            if (is_for_all || RoomOf(client) == RoomOf(session_id))
                battle->Command(frame_ + 1, session_id, {numbers});
        }
    }
    void Play() {
        ++frame_;
        std::vector<std::pair<int32_t, D2D_CommondVO>> told;
        for (const auto& [client, battle] : clients_) {
            battle->Play(1);
            for (D2D_CommondVO& command : battle->Net().NewCommands())
                told.emplace_back(client, std::move(command));
        }
        for (const auto& [client, command] : told) Deliver(client, command.args);
        const auto [first, last] = late_.equal_range(frame_);
        for (auto one = first; one != last; ++one) Command(one->second.first, one->second.second);
        late_.erase(first, last);
    }

    TestBattle& Of(int32_t session_id) { return *clients_.at(session_id); }
    const std::map<int32_t, std::unique_ptr<TestBattle>>& All() const { return clients_; }

  private:
    void Deliver(int32_t session_id, const std::vector<int32_t>& numbers) {
        constexpr int32_t latest = 120, most_rooms = 40;  // frames; more than there are
        const auto later = [&](std::vector<int32_t> what) {
            late_.emplace(frame_ + trouble_->Roll(1, latest), std::pair(session_id, std::move(what)));
        };
        if (trouble_ && trouble_->Percent(10)) return later(numbers);
        Command(session_id, numbers);
        if (!trouble_) return;
        if (trouble_->Percent(10)) later(numbers);
        if (!trouble_->Percent(5)) return;
        constexpr size_t room = 3;  // behind the command, its kind and frame
        std::vector<int32_t> wrong = numbers;
        if (wrong.size() > room) wrong[room] = trouble_->Roll(-1, trouble_->Percent(50) ? 2 : most_rooms);
        later(std::move(wrong));
    }
    const std::string& ScriptOf(int32_t session_id) const {
        return scripts_[static_cast<size_t>(RoomOf(session_id))];
    }

    const TestRaid::Options raid_;
    std::map<int32_t, S2C_RoomPlayerState> people_;  // by session id
    int32_t frame_ = 0;
    Dice* trouble_ = nullptr;
    std::multimap<int32_t, std::pair<int32_t, std::vector<int32_t>>> late_;  // by frame: whose, and what
    std::vector<std::string> scripts_;                                       // all that a room has heard
    std::map<int32_t, std::unique_ptr<TestBattle>> clients_;
};

// What all rooms decide together, which is the same in each.
uint64_t BoardOf(const TestBattle& battle) {
    return battle.Do([] {
        StateDigest board;
        RaidSyncMeaasgeManager::Instance().AddTo(board);
        return board.Value();
    });
}

using Said = std::multimap<int32_t, std::pair<int32_t, std::vector<int32_t>>>;  // by frame: who, and what
using RaidTrail = std::map<int32_t, std::vector<std::vector<ManagerDigest>>>;   // by frame and room

void ExpectOneBoard(const Clients& clients, int32_t frame) {
    const uint64_t board = BoardOf(*clients.All().begin()->second);
    for (const auto& [client, battle] : clients.All())
        ASSERT_EQ(BoardOf(*battle), board) << "frame " << frame << ", player " << client;
}

// One client for each room, which tells what its room has to say. Only here the players think.
RaidTrail InventRaid(const TestRaid::Options& raid, int32_t rooms, Dice& dice, Said& said) {
    Clients clients(raid, rooms);
    for (int32_t room = 0; room < rooms; ++room) clients.Join(room * players + 1);
    const int32_t quitter = dice.Roll(1, rooms) * players, quits = dice.Roll(raid_frames / 2, raid_frames);
    RaidTrail trail;
    for (int32_t frame = 1; frame <= raid_frames; ++frame) {
        const auto command = [&](int32_t session_id, std::vector<int32_t> numbers) {
            if (numbers.empty()) return;
            clients.Command(session_id, numbers);
            said.emplace(frame, std::pair(session_id, std::move(numbers)));
        };
        for (int32_t session_id = 1; session_id <= rooms * players; ++session_id) {
            if (!dice.Percent(frame < 60 ? 50 : 10)) continue;
            TestBattle& room = clients.Of(clients.RoomOf(session_id) * players + 1);
            command(session_id, room.Do([&] { return Choose(dice, GameMode::raid, session_id); }));
        }
        if (frame == quits) command(quitter, command::quit_game().args);
        clients.Play();
        if (frame % frames_between_looks != 0) continue;
        ExpectOneBoard(clients, frame);
        for (const auto& [client, battle] : clients.All()) trail[frame].push_back(battle->DigestByManager());
    }
    return trail;
}

// The same with everybody's client, so that all is told several times. The first of each room stays; the
// others come late, leave, and come back.
void FightAgain(const TestRaid::Options& raid, int32_t rooms, Dice& dice, const Said& said,
                const RaidTrail& trail) {
    Clients clients(raid, rooms);
    for (int32_t room = 0; room < rooms; ++room) clients.Join(room * players + 1);
    for (int32_t frame = 1; frame <= raid_frames; ++frame) {
        for (int32_t session_id = 1; session_id <= rooms * players; ++session_id) {
            constexpr int32_t changes = 300;  // one in so many frames
            if (session_id % players == 1 || dice.Roll(1, changes) != 1) continue;
            if (clients.IsThere(session_id)) {
                clients.Leave(session_id);
            } else {
                clients.Join(session_id);
            }
        }
        const auto [first, last] = said.equal_range(frame);
        for (auto one = first; one != last; ++one) clients.Command(one->second.first, one->second.second);
        clients.Play();
        if (frame % frames_between_looks != 0) continue;
        ExpectOneBoard(clients, frame);
        for (const auto& [client, battle] : clients.All()) {
            const auto& expected = trail.at(frame)[static_cast<size_t>(clients.RoomOf(client))];
            const auto own = battle->DigestByManager();
            for (size_t i = 0; i < own.size(); ++i) {
                ASSERT_EQ(own[i].digest, expected[i].digest)
                    << "frame " << frame << ", player " << client << ": " << own[i].name;
            }
        }
    }
}

TestRaid::Options AnyRaid(int32_t level, int32_t phase, Dice& dice) {
    return {.level = level,
            .phase = phase,
            .players = players,
            .seed = dice.Roll(1, 100'000),
            .heroes = {std::begin(RandomTables::heroes), std::end(RandomTables::heroes)}};
}

// For a long run: RANDOM_BATTLES=500 build/release/test_battle --gtest_filter=RandomBattles*Raids*
uint64_t BattlesWanted(uint64_t usual) {
    const char* wanted = std::getenv("RANDOM_BATTLES");
    return wanted ? std::strtoull(wanted, nullptr, 10) : usual;
}

// What reaches one room has to count in all of them, or in none.
class RaidsOfThreeRooms : public testing::TestWithParam<std::pair<int32_t, int32_t>> {};  // level, phase

TEST_P(RaidsOfThreeRooms, BearMessagesThatComeAgainLateOrFromElsewhere) {
    constexpr int32_t rooms = 3;
    const RandomTables tables;
    for (uint64_t seed = 0; seed < BattlesWanted(1); ++seed) {
        SCOPED_TRACE(engine::Concat("seed ", seed));
        const engine::LogCapture log;
        Dice dice(seed);
        Clients clients(AnyRaid(GetParam().first, GetParam().second, dice), rooms);
        for (int32_t session_id = 1; session_id < rooms * players; ++session_id) clients.Join(session_id);
        clients.Trouble(dice);
        for (int32_t frame = 1; frame <= raid_frames; ++frame) {
            for (int32_t session_id = 1; session_id <= rooms * players; ++session_id) {
                if (!dice.Percent(10)) continue;
                TestBattle& room = clients.Of(clients.RoomOf(session_id) * players + 1);
                const std::vector<int32_t> chosen =
                    room.Do([&] { return Choose(dice, GameMode::raid, session_id); });
                if (!chosen.empty()) clients.Command(session_id, chosen);
            }
            if (frame == raid_frames / 2) clients.Join(rooms * players);  // hears all of it at once
            clients.Play();
            if (frame % frames_between_looks == 0) {
                ASSERT_NO_FATAL_FAILURE(ExpectOneBoard(clients, frame));
            }
        }
    }
}
INSTANTIATE_TEST_SUITE_P(RandomBattles, RaidsOfThreeRooms, testing::Values(std::pair(2, 1), std::pair(3, 2)));

TEST(RandomBattles, RaidsAreTheSameInAllRoomsAndForAllClients) {
    struct Phase {
        int32_t level, phase;
    };
    // Those with several rooms first: a usual run has only them.
    static constexpr Phase phases[] = {{2, 1}, {3, 2}, {1, 2}, {2, 2}, {3, 1}, {4, 2},
                                       {1, 0}, {1, 1}, {2, 0}, {3, 0}, {4, 0}, {4, 1}};
    constexpr uint64_t usual = 6;
    const RandomTables tables;
    const uint64_t battles = BattlesWanted(usual);
    for (uint64_t seed = 0; seed < battles; ++seed) {
        const engine::LogCapture log;  // nonsense is refused with a word
        const Phase& phase = phases[seed % std::size(phases)];
        SCOPED_TRACE(engine::Concat("seed ", seed, ", phase ", phase.level, '.', phase.phase));
        Dice dice(seed);
        const TestRaid::Options raid = AnyRaid(phase.level, phase.phase, dice);
        const int32_t rooms = TestRaid::RoomOf(raid, 0).raid.RoomCount();
        Said said;
        const RaidTrail trail = InventRaid(raid, rooms, dice, said);
        if (HasFatalFailure()) continue;
        FightAgain(raid, rooms, dice, said, trail);
    }
}

}  // namespace
}  // namespace game
