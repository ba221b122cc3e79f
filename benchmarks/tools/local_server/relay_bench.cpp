// The room service holds 50 battles of four, whose players are connected over TCP: seconds that its thread
// works for a second of all of them. It may take one core at most. A raid of twelve friends in three rooms
// may take a tenth of one, besides the thread on which the server fights it along. When 200 players sign in
// at once, no frame of ten battles may come more than 50 ms after it is due. Nor may one when another battle
// ends, on a disk that takes 10 ms longer for each sync.
#include <arpa/inet.h>
#include <chrono>
#include <ctime>
#include <iterator>
#include <map>
#include <memory>
#include <mutex>
#include <netinet/tcp.h>
#include <poll.h>
#include <set>
#include <sqlite3.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

#include "benchmarks/pairs.h"
#include "engine/core/text.h"
#include "net/messages/account.h"
#include "net/messages/battle.h"
#include "net/messages/friends.h"
#include "net/messages/gve.h"
#include "net/messages/raid.h"
#include "net/messages/rooms.h"
#include "tests/support/guest.h"
#include "tests/support/temporary_folder.h"
#include "tools/local_server/raids/raid_battles.h"
#include "tools/pack_content/sample_content.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
using Clock = std::chrono::steady_clock;

constexpr int seats = 4, level = 4;
constexpr int checked = 31;  // frames, as clients tell of them

// A request, as it goes over TCP: its length before it, and room for a stamp and a digest behind it.
std::vector<uint8_t> Framed(const C2S_Message_VO& request) {
    constexpr size_t header = 4, trailer = 24;
    tolvi::ByteBuf bytes(request.bit_length());
    request.write(bytes);
    const engine::ByteView content = bytes.GetRaw();
    const size_t length = content.size() + trailer;
    std::vector<uint8_t> framed(header);
    for (size_t i = 0; i < header; ++i) framed[i] = static_cast<uint8_t>(length >> 8 * (header - 1 - i));
    framed.insert(framed.end(), content.begin(), content.end());
    framed.resize(header + length);
    return framed;
}

// Somebody in a battle, who does something every second and hears all frames.
class Player {
  public:
    Player(int port, std::string pass) : socket_(socket(AF_INET, SOCK_STREAM, 0)), pass_(std::move(pass)) {
        sockaddr_in server{};
        server.sin_family = AF_INET;
        server.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        server.sin_port = htons(static_cast<uint16_t>(port));
        if (connect(socket_, reinterpret_cast<const sockaddr*>(&server), sizeof server) != 0)
            throw std::runtime_error("no connection");
    }
    ~Player() { close(socket_); }
    Player(const Player&) = delete;
    Player& operator=(const Player&) = delete;

    int Socket() const { return socket_; }
    size_t Heard() const { return heard_; }  // bytes
    // When each frame has come.
    const std::vector<Clock::time_point>& Frames() const { return frames_; }
    bool HasHeard(int32_t type) const { return types_.contains(type); }
    void Hear() {
        char bytes[65536];
        const ssize_t count = recv(socket_, bytes, sizeof bytes, MSG_DONTWAIT);
        if (count <= 0) return;
        heard_ += static_cast<size_t>(count);
        unread_.insert(unread_.end(), bytes, bytes + count);
        size_t at = 0;
        for (size_t length = 0; unread_.size() - at >= 4; at += length) {
            length = 4;
            for (size_t i = 0; i < 4; ++i) length += size_t{unread_[at + i]} << 8 * (3 - i);
            if (unread_.size() - at < length) break;
            tolvi::ByteBuf buffer({&unread_[at + 4], length - 4}, tolvi::ByteBuf::Content::Borrowed);
            int32_t type = 0;
            buffer.Read(type);
            types_.insert(type);
            if (type == S2C_MESSAGE_TYPE::SYNC_PLAYER_ACTION) frames_.push_back(Clock::now());
        }
        unread_.erase(unread_.begin(), unread_.begin() + static_cast<std::ptrdiff_t>(at));
    }
    // What a client says until it shows the hall.
    void SignIn() {
        Say(ask::LOGIN, C2S_ChannelLoginVO{.token = pass_});
        Say(ask::GET_SERVER_LIST, C2S_EmptyVO());
        Say(ask::GAME_LOGIN, C2S_GameLoginVO());
        Say(ask::GET_USER_DATA, C2S_GetUserInfo());
        Say(ask::GET_FRIEND_LIST, C2S_EmptyVO());
        Say(ask::PING, C2S_EmptyVO());
    }
    // What a client says in a second.
    void Speak() {
        C2S_FrameVerifys checks;
        for (int i = 0; i < checked; ++i)
            checks.verify_infos.push_back({.frame = ++frame_, .values = {frame_, 7, 1, 2, 3, 4, 5, 6}});
        Say(ask::FRAME_VERIFY, checks);
        Say(ask::SYNC_PLAYER_ACTION, C2S_SyncAction{.action = {.cmds = {.args = {4, 2, 1}}}});
        Say(ask::PING, C2S_EmptyVO());
    }
    void EndBattle() {
        C2S_SendGVEBattleResult result{.is_win = true, .wave_index = 13, .end_frame = frame_};
        result.statistics[1] = {};
        Say(ask::BATTLE_RESULT, result);
    }

  private:
    void Say(int32_t type, Payload data) {
        const std::vector<uint8_t> bytes = Framed({.token = pass_, .type = type, .data = std::move(data)});
        if (send(socket_, bytes.data(), bytes.size(), 0) != std::ssize(bytes))
            throw std::runtime_error("cut off");
    }

    const int socket_;
    const std::string pass_;
    int32_t frame_ = 0;
    size_t heard_ = 0;
    std::vector<uint8_t> unread_;
    std::set<int32_t> types_;
    std::vector<Clock::time_point> frames_;
};

using Crowd = std::vector<std::unique_ptr<Player>>;

// Takes what has come to them, for so long.
void Hear(const std::vector<const Crowd*>& all, Clock::duration time) {
    std::vector<pollfd> sockets;
    std::vector<Player*> players;
    for (const Crowd* const some : all) {
        for (const auto& player : *some) {
            sockets.push_back({player->Socket(), POLLIN, 0});
            players.push_back(player.get());
        }
    }
    for (const auto end = Clock::now() + time; Clock::now() < end;) {
        poll(sockets.data(), sockets.size(), 5);
        for (size_t i = 0; i < sockets.size(); ++i) {
            if (sockets[i].revents != 0) players[i]->Hear();
        }
    }
}

// All of them are in their battles.
template <int battles>
Crowd Begin(LocalServer& server) {
    Crowd players;
    for (int battle = 0; battle < battles; ++battle) {
        std::vector<std::unique_ptr<Guest>> guests;
        int32_t room = 0;
        for (int seat = 0; seat < seats; ++seat) {
            Guest& guest = *guests.emplace_back(
                std::make_unique<Guest>(server, engine::Concat("player", battle, '_', seat)));
            if (seat == 0) {
                room = guest.Ask(ask::CREATOR_ROOM, S2C_MESSAGE_TYPE::CREATOR_ROOM, {.level = level}).room_id;
            } else {
                guest.Ask(ask::JOIN_ROOM, {.room_id = room});
                guest.Ask(ask::PLAYER_READY, {.is_ready = true});
            }
        }
        guests[0]->Ask(ask::START_BATTLE);
        for (const auto& guest : guests) {
            guest->Ask(ask::READY_FINISH);
            players.push_back(std::make_unique<Player>(server.Game().Port(), guest->Token()));
            players.back()->Speak();
        }
    }
    return players;
}

// Twelve who are in one raid.
Crowd BeginRaid(LocalServer& server) {
    static constexpr RoomKind friends{
        .seats = RaidBattles::Seats,
        .info = [](GameService&, const Room& room,
                   int32_t) { return Say(S2C_MESSAGE_TYPE::CREATOR_ROOM, {.room_id = room.id}); },
        .start = RaidBattles::Start,
        .players = RaidBattles::PlayersOf,
        .tell_players = RaidBattles::TellPlayers,
        .referee = RaidBattles::FightAlong,
        .battle_seats = RaidBattles::seats_of_room};
    constexpr int three_rooms = 2110, all_seats = 12;
    std::vector<std::unique_ptr<Guest>> guests;
    for (int seat = 0; seat < all_seats; ++seat)
        guests.push_back(std::make_unique<Guest>(server, engine::Concat("raider", seat)));
    server.Game().Do([&] {
        RoomService& rooms = server.Service().rooms;
        const int32_t room = rooms.Open(friends, GameMode::raid, three_rooms, guests[0]->id)->id;
        for (const auto& guest : guests) {
            rooms.Join(friends, room, guest->id);
            rooms.SetReady(guest->id, true);
        }
        rooms.Start(*rooms.Of(guests[0]->id), guests[0]->id);
    });
    Crowd players;
    for (const auto& guest : guests) {
        guest->Ask(ask::RAID_READY_FINISH);
        players.push_back(std::make_unique<Player>(server.Game().Port(), guest->Token()));
        players.back()->Speak();
    }
    const auto has_begun = [&] {
        int32_t frame = 0;
        server.Game().Do([&] { frame = server.Service().rooms.relay.FrameOf(guests[0]->id); });
        return frame > 0;
    };
    while (!has_begun()) std::this_thread::yield();
    return players;
}

// Of the calling thread.
double Worked() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

// What the server's thread works in a second.
template <auto begin>
void Relay(benchmark::State& state) {
    constexpr std::chrono::seconds second(1);
    static LocalServer server({.packed = &SampleContent()});
    static const auto players = begin(server);
    static std::atomic<double> worked = 0;
    server.Game().WorkWith([&] {
        server.Service().Tick(Clock::now(), std::chrono::milliseconds(2));
        worked = Worked();
        return server.Service().Pause();
    });
    while (worked == 0) std::this_thread::yield();
    for (auto _ : state) {
        const auto begun = Clock::now();
        const double before = worked;
        for (const auto& player : players) player->Speak();
        Hear({&players}, second);
        const double passed = std::chrono::duration<double>(Clock::now() - begun).count();
        state.SetIterationTime((worked - before) / passed);
    }
    constexpr size_t least_frame = 20;  // bytes
    for (const auto& player : players) {
        if (player->Heard() < least_frame * 25) state.SkipWithError("a player doesn't hear his battle");
    }
}

// How late a frame has come since then, at most.
Clock::duration Lateness(const Crowd& players, Clock::time_point since) {
    constexpr std::chrono::microseconds pause(33'000);
    Clock::duration most{};
    for (const auto& player : players) {
        const std::vector<Clock::time_point>& frames = player->Frames();
        Clock::time_point first = Clock::time_point::max(), last;  // when the battle would have begun
        for (size_t i = 0; i < frames.size(); ++i) {
            const Clock::time_point begin = frames[i] - i * pause;
            first = std::min(first, begin);
            if (frames[i] >= since) last = std::max(last, begin);
        }
        most = std::max(most, last - first);
    }
    return most;
}

// All come back at once, as after a new start of the server.
void Rush(benchmark::State& state) {
    constexpr int newcomers = 200;
    constexpr std::chrono::milliseconds moment(50), patience(30'000);
    static const test::TemporaryFolder folder;
    static LocalServer server({.players = folder / "players.json", .packed = &SampleContent()});
    static const Crowd fighters = Begin<10>(server);
    std::vector<std::string> passes;
    for (int i = 0; i < newcomers; ++i) {
        game::Players& players = server.GetPlayers();
        const int32_t id = players.ByPhone(engine::Concat(13'800'000'000 + i));
        players.Change(id, [&](game::Player& player) { player.character.is_init_finish = true; });
        passes.push_back(players.PassFor(id));
    }
    for (auto _ : state) {
        Crowd crowd;
        for (const std::string& pass : passes)
            crowd.push_back(std::make_unique<Player>(server.Game().Port(), pass));
        Hear({&fighters}, 10 * moment);
        const auto begun = Clock::now();
        for (const auto& player : crowd) player->SignIn();
        const auto is_in = [](const auto& player) { return player->HasHeard(S2C_MESSAGE_TYPE::PONG); };
        for (auto next = begun; !std::ranges::all_of(crowd, is_in); Hear({&fighters, &crowd}, moment)) {
            if (Clock::now() >= next) {
                for (const auto& player : fighters) player->Speak();
                next += std::chrono::seconds(1);
            }
            if (Clock::now() > begun + patience) return state.SkipWithError("somebody isn't let in");
        }
        Hear({&fighters, &crowd}, 10 * moment);
        state.counters["all are in after"] = std::chrono::duration<double>(Clock::now() - begun).count();
        state.SetIterationTime(std::chrono::duration<double>(Lateness(fighters, begun)).count());
    }
}

// Files that are opened while it lives are on a disk that takes longer.
class SlowDisk {
  public:
    SlowDisk() {
        slow_ = *usual_;
        slow_.zName = "slow";
        slow_.xOpen = Open;
        sqlite3_vfs_register(&slow_, 1);
    }
    ~SlowDisk() { sqlite3_vfs_register(usual_, 1); }
    SlowDisk(const SlowDisk&) = delete;
    SlowDisk& operator=(const SlowDisk&) = delete;

  private:
    static int Open(sqlite3_vfs*, const char* name, sqlite3_file* file, int flags, int* opened) {
        const int result = usual_->xOpen(usual_, name, file, flags, opened);
        if (result != SQLITE_OK || !file->pMethods) return result;
        const std::lock_guard lock(mutex_);
        const auto [known, is_new] = methods_.try_emplace(file->pMethods, *file->pMethods);
        if (is_new) known->second.xSync = Sync;
        usual_sync_ = file->pMethods->xSync;
        file->pMethods = &known->second;
        return result;
    }
    static int Sync(sqlite3_file* file, int flags) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        return usual_sync_(file, flags);
    }

    static inline sqlite3_vfs* const usual_ = sqlite3_vfs_find(nullptr);
    static inline sqlite3_vfs slow_;
    static inline std::mutex mutex_;
    static inline std::map<const sqlite3_io_methods*, sqlite3_io_methods> methods_;
    static inline int (*usual_sync_)(sqlite3_file*, int) = nullptr;
};

// All four of a battle report its end at once, while nine others go on.
void End(benchmark::State& state) {
    constexpr std::chrono::milliseconds moment(500);
    const test::TemporaryFolder folder;
    const SlowDisk disk;
    LocalServer server({.players = folder / "players.json", .packed = &SampleContent()});
    server.Service().rooms.wants_time = false;
    Crowd fighters = Begin<10>(server);
    const Crowd ending(std::make_move_iterator(fighters.end() - seats),
                       std::make_move_iterator(fighters.end()));
    fighters.resize(fighters.size() - seats);
    for (auto _ : state) {
        Hear({&fighters, &ending}, moment);
        const auto begun = Clock::now();
        for (const auto& player : ending) player->EndBattle();
        Hear({&fighters, &ending}, moment);
        for (const auto& player : ending) {
            if (!player->HasHeard(S2C_MESSAGE_TYPE::BATTLE_FINISH_REPLY))
                state.SkipWithError("somebody's battle doesn't end");
        }
        state.SetIterationTime(std::chrono::duration<double>(Lateness(fighters, begun)).count());
    }
}

BENCHMARK(Relay<Begin<50>>)->Name("relay/ours")->UseManualTime()->Iterations(1);
BENCHMARK(MayTake<1'000'000>)->Name("relay/peer")->UseManualTime()->Iterations(1);
BENCHMARK(Relay<BeginRaid>)->Name("relay_raid/ours")->UseManualTime()->Iterations(1);
BENCHMARK(MayTake<100'000>)->Name("relay_raid/peer")->UseManualTime()->Iterations(1);
BENCHMARK(Rush)->Name("relay_rush/ours")->UseManualTime()->Iterations(1);
BENCHMARK(MayTake<50'000>)->Name("relay_rush/peer")->UseManualTime()->Iterations(1);
BENCHMARK(End)->Name("relay_end/ours")->UseManualTime()->Iterations(1);
BENCHMARK(MayTake<50'000>)->Name("relay_end/peer")->UseManualTime()->Iterations(1);

}  // namespace
}  // namespace game
