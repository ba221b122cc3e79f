#pragma once

#include <chrono>
#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "config/constants/game_mode.h"
#include "net/messages/payload.h"
#include "tools/local_server/refusals.h"
#include "tools/local_server/rooms/battle_relay.h"
#include "tools/local_server/rooms/referee.h"
#include "tools/local_server/say.h"

namespace game {

class GameService;
struct Asked;
struct Room;
struct RoomMember;
struct Settled;

// What differs between the rooms of the modes: a constant beside the mode's answers (room_answers.h).
struct RoomKind {
    // For how many players there is room. 0: there is no such level.
    int32_t (*seats)(const GameService& service, GameMode mode, int32_t level);
    // What the room looks like, as its members are told after each change.
    Said (*info)(GameService& service, const Room& room, int32_t reader);
    // The way into its battle, as this member is told.
    Said (*start)(const GameService& service, const Room& room, int32_t reader);
    // Who fights there, and all else that the battle begins with. Made once, and the same for all.
    Payload (*players)(GameService& service, const Room& room);
    // That, to one of them, with what has been played already.
    Said (*tell_players)(const Payload& players, int32_t reader, S2C_FrameSupplement played);
    // What the end of its battle brings to a member. Null: the same as in most rooms.
    Settled (*settle)(const Asked& asked, const Room& room, const RoomMember& self) = nullptr;
    // MeetEnemies with the table of the mode's levels. Null: there one fights other players.
    void (*meet)(const Asked& asked, int32_t level, int32_t waves) = nullptr;
    // What a victory or a purchase counts for.
    bool opens_next_level = false;
    bool has_cards = false, has_first_hero = false;
    // Who fights along for the server, where it has to know what happens. Null: nobody.
    std::unique_ptr<Referee> (*referee)(GameService& service, const Room& room) = nullptr;
    // Where a room fights several battles at once, so many seats have one together. 0: it's only one.
    int32_t battle_seats = 0;
    // Robots can fight there, so that who waits alone gets company (company.h).
    bool has_company = false;
    // But nobody comes there who hasn't been asked.
    bool is_private = false;
};

struct RoomMember {
    enum class Stage : uint8_t {
        Waiting,  // in the room
        Loading,  // on his way into the battle
        Ready,    // there, while others still load
        Fighting,
        Done,  // his battle is over, and he hasn't come back yet
    };

    int32_t player = 0;
    bool is_ready = false;  // to begin; a leader always is
    Stage stage = Stage::Waiting;
    // A sample player, for whom a robot fights. He always waits, and stays until then.
    bool is_company = false;
    int32_t voice_state = 0;  // 1: talks; 2: only listens
    std::chrono::steady_clock::time_point stays_until;
    Payload own;  // what else the mode keeps of him, as long as he is in the room

    // Of the latest battle.
    bool has_played_cards = false;
    bool is_won = false;
    int32_t wave_index = 0;
    int32_t last_frame = 0;  // that he has been told

    bool IsInBattle() const {
        return stage == Stage::Loading || stage == Stage::Ready || stage == Stage::Fighting;
    }
};

// Where players meet, to fight side by side or against each other.
struct Room {
    int32_t id = 0;
    const RoomKind* kind = nullptr;
    GameMode mode = GameMode::no_in_game;
    int32_t level = 1;
    std::string name;      // that its leader has given it; empty: that of the level
    std::string password;  // empty: everybody may come in
    int32_t leader = 0;
    int64_t call_time = 0;                // when he has last called others, in ms; 0: never
    std::vector<int32_t> speed_up{0, 0};  // whether the next wave comes earlier, and enemies are faster
    Payload own;                          // what else the mode keeps of it
    std::vector<int32_t> sites;           // who sits where; 0: nobody
    std::vector<RoomMember> members;      // the first ones first
    int32_t visits = 0;                   // of sample players so far
    int32_t invited = 0;                  // the one who comes next; 0: whoever has time
    std::chrono::steady_clock::time_point next_visit;

    // The latest battle.
    std::string battle_uid;
    int32_t random_seed = 0;
    Payload players;                              // none until it begins
    std::chrono::steady_clock::time_point asked;  // when the first one was there
    std::vector<Room> parts;                      // rooms whose players have met only for that
    std::shared_ptr<Referee> referee;             // null: nobody

    RoomMember* Find(int32_t player);
    const RoomMember* Find(int32_t player) const { return const_cast<Room*>(this)->Find(player); }
    bool Has(RoomMember::Stage stage) const;
    bool HasBattle() const;
    // For one more player: sample players give theirs away.
    bool HasPlace() const;
    // How many battles it fights at once, and in which of them he sits (RoomKind::battle_seats).
    int32_t BattleCount() const;
    int32_t BattleOf(int32_t player) const;
};

// All of them. A player is in one at most. Members are told of each change.
class RoomService {
  public:
    explicit RoomService(GameService& service);

    static constexpr size_t longest_password = 40;  // bytes

    // With the player as its leader. Null when there is no such level, and with a longer password.
    Room* Open(const RoomKind& kind, GameMode mode, int32_t level, int32_t player, std::string password = {},
               Payload own = {});
    enum class Entry : uint8_t { Open, NoSuchRoom, WrongPassword, Full, Fighting };
    Entry Join(const RoomKind& kind, int32_t id, int32_t player, const std::string& password = {});
    // The next one leads it then. One without members is gone.
    void Leave(int32_t player);
    // All have gone elsewhere together: nobody is told.
    void Close(int32_t id) { rooms_.erase(id); }
    // False when he doesn't lead the other one's room, or the other one is there and fights.
    bool Kick(int32_t leader, int32_t player);
    void HandOver(int32_t leader, int32_t player);
    void SetReady(int32_t player, bool is_ready);
    // Without a password that stays as it is. Why not, or Refused::No.
    Refused Rename(int32_t leader, const std::string& name, const std::optional<std::string>& password);
    // To another level with as many seats, where the mode lets its leader do so. Others have to agree anew.
    void ChangeLevel(int32_t leader, int32_t level);
    // Who sits in these seats changes places.
    void ChangeSites(int32_t leader, int32_t from, int32_t to);

    // Null for who is in none.
    Room* Of(int32_t player);
    // The same for who asks how his battle has ended: also the room that he has left since.
    const Room* FoughtIn(int32_t player);
    const std::map<int32_t, Room>& All() const { return rooms_; }  // by id
    // Whether what is said there is for him: he is in this room, or has just fought there, or nobody is. A
    // place is the number of a room, or the id of its battle; "_blue" or "_red" behind it means one side.
    // From any thread.
    bool MayHear(int32_t player, std::string_view place) const;

    // After a change that was made from outside.
    void TellAll(const Room& room);

    // Sends all of them into a battle, when the leader asks and everybody is ready.
    void Start(Room& room, int32_t player);
    // The same for players of several rooms, on these seats. Robots fight for sample players among them. Who
    // comes back stands in his own room again.
    void StartTogether(const std::vector<int32_t>& rooms, std::vector<int32_t> sites);
    // He is there. The battle begins when all are, or when the first one has waited long enough. Who comes
    // late hears what was played without him.
    void Enter(Room& room, int32_t player);
    // It's over for him. Who leaves while the others fight on takes his heroes along.
    enum class End : uint8_t { Fought, Left };
    void Finish(int32_t player, End end, bool is_won = false, int32_t wave_index = 0);
    // He stands in the room again.
    void ComeBack(Room& room, int32_t player);
    // Who has gone leaves a waiting room, but keeps his place in a battle: as long as others fight, ten
    // minutes at most, and otherwise one.
    void Tick();

    // Where clients find the battles.
    std::string ip_address;
    int32_t port = 0;

    BattleRelay relay;

  private:
    void BeginWhenAllAreThere(Room& room);
    void Begin(Room& room);
    void TellPlayers(const Room& room, int32_t player);
    void GoHome(const Room& room, int32_t player);
    bool HasGone(const Room& room, const RoomMember& member) const;
    // After he has come or gone.
    void NotePlaces(int32_t player);

    GameService& service_;
    int32_t opened_ = 0;
    std::map<int32_t, Room> rooms_;
    std::map<int32_t, Room> left_;  // after a battle, by player
    mutable std::mutex places_mutex_;
    std::map<int32_t, std::set<std::string, std::less<>>> places_;  // of each player
};

}  // namespace game
