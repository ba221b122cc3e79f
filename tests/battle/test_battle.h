#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <ostream>
#include <string_view>
#include <utility>
#include <vector>

#include "battle/game_state_logic_instance.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/raid/raid_vo.h"
#include "config/records/enemies.h"
#include "engine/core/world.h"
#include "net/messages/tower_records.h"

namespace game {

inline void PrintTo(Refusal refusal, std::ostream* out) {
    *out << NameOf(refusal);
}

// The other end of a battle: keeps what was sent, and answers when a test says so.
class TestNet : public INetManager {
  public:
    struct Sent {
        int32_t type;
        Payload data;
    };
    std::vector<Sent> sent;

    void SendById(int32_t type, Payload data) override { sent.push_back({type, std::move(data)}); }
    void RegCallBack(int32_t, const Handler& handler) override { handler_ = handler; }
    void UnRegCallBack(int32_t, const Handler& handler) override {
        if (handler_ == handler) handler_ = Handler();
    }
    bool HasHandler() const { return static_cast<bool>(handler_); }
    // As the server answers to a question for missing frames.
    void SendSupplement(const S2C_FrameSupplement& frames) const;
    // The last one of this type, or a default record.
    template <class Record>
    Record Last(int32_t type) const {
        for (auto one = sent.rbegin(); one != sent.rend(); ++one) {
            if (one->type == type) return one->data.Get<Record>();
        }
        return {};
    }
    int Count(int32_t type) const;
    // What the client's player has done, and what it tells other rooms, since the last call.
    std::vector<D2D_CommondVO> NewCommands();

  private:
    Handler handler_;
    size_t taken_ = 0;
};

// A whole battle without a thread, a server or a screen, in a world of its own: make several and step them in
// turn.
//
//     TestBattle battle({.players = 2});
//     battle.Script("10 1 4 600100 0\n"    // frame 10, player 1: command 4 with 600100 and 0
//                   "12 2 3 17");
//     battle.Play(300);
//     EXPECT_EQ(battle.Digest(), other.Digest());
//     battle.Do([] { EXPECT_EQ(PlayerInGameManager::GetPlayer(1)->gold(), 10); });
//
// Declare what hears its events before it: it still tells of its end.
class TestBattle {
  public:
    struct Options {
        GameMode mode = GameMode::tower;
        int32_t battle_level = 1;
        int32_t seed = 7;
        int32_t players = 1;                                   // session ids 1, 2, 3...
        S2C_TowerBattlePlayerInfo player = SamplePlayer();     // each of them, in a tower
        S2C_RoomPlayerState room_player = SampleRoomPlayer();  // the same in other modes
        std::map<int32_t, S2C_RoomPlayerState> unlike =
            {};                                            // those who aren't like room_player, by session id
        std::vector<S2C_RoomPlayerState> team_mates = {};  // behind them
        int32_t random_event = 0;                          // of a duel (GameRandomEventType)
        std::shared_ptr<const BattleMap> map = SampleMap();
        BattleSpawnsConfigVO spawns = SampleSpawns();
        std::vector<int32_t> season_heroes = {};  // without whom there are no bonds in room modes
        std::vector<std::string> monsters = {};   // of who leads them against cities
        // Which room of a raid it is. Session ids go on from room to room: 1 and 2, 3 and 4...
        RaidRoom raid = {.level = 1, .difficulty = 1, .room_states = {1}};
        engine::Fixed game_speed = 1;  // 30 shows nothing
        // Whether it plays on a thread of its own, as for players, beside whatever the test does with its
        // state.
        bool has_thread = false;
        std::shared_ptr<engine::World> world;  // perhaps that of an earlier battle; null: a new one
        // It joins the others when they have played so many frames, with these commands (see Script).
        int32_t missed_frames = 0;
        std::string_view missed_script = {};
        // Who plays here, by frames of a server that the test is. 0: player 1, by those of Play.
        int32_t client = 0;
    };

    TestBattle() : TestBattle(Options()) {}
    explicit TestBattle(const Options& options);
    // Stops it, unless that has happened.
    ~TestBattle();
    TestBattle(const TestBattle&) = delete;
    TestBattle& operator=(const TestBattle&) = delete;

    // A straight path "p0" of 10 map units, a loop "l0" around a square of 1, two blue pads, and a door for
    // each of four players.
    static std::shared_ptr<const BattleMap> SampleMap();
    // Level 1, with heroes 600100 and 600200 on the bench.
    static S2C_TowerBattlePlayerInfo SamplePlayer(int32_t hp = 10);
    // With heroes 600100 and 600200.
    static S2C_RoomPlayerState SampleRoomPlayer();
    // Three waves of "e1", which has 100 health and walks a map unit a second, and in the last one the
    // "boss", the only final boss.
    static BattleSpawnsConfigVO SampleSpawns();

    // An enemy from the spawns file, at the start of "p0", on the side of player 1.
    int32_t MakeEnemy(std::string_view id);

    // Lines of numbers: frame, session id, command. Several may be for one frame.
    void Script(std::string_view lines);
    void Command(int32_t frame, int32_t session_id, D2D_CommondVO command);
    // With a thread, the screens are drawn again and again until the frames are over.
    void Play(int32_t frames, const std::function<void()>& draw_screens = {});
    void Stop();
    // One tick without commands. Answers how often it has asked for memory (tests/support/allocations.h).
    int AllocationsOfATick();

    // Runs in the battle's world.
    template <class Call>
    auto Do(Call&& call) const {
        const engine::WorldScope scope(world_);
        return std::forward<Call>(call)();
    }
    // All that decides it, as one number.
    uint64_t Digest() const;
    // The same by manager. Only without a thread.
    std::vector<ManagerDigest> DigestByManager() const {
        return Do([&] { return logic_->DigestByManager(); });
    }
    int32_t Frame() const;
    TestNet& Net() { return net_; }

  private:
    static void RunMainThread();
    D2D_SyncFrameAction FrameWithCommands(int32_t index) const;

    std::shared_ptr<engine::World> world_;
    TestNet net_;
    std::unique_ptr<GameStateLogicInstance> logic_;
    std::vector<D2D_SyncFrameAction> commands_;
    const bool has_thread_;
    int64_t now_ = 1000;  // ms
};

}  // namespace game
