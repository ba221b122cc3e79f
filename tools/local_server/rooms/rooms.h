#pragma once

#include <atomic>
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
#include "tools/far_end/voice_relay.h"
#include "tools/local_server/refusals.h"
#include "tools/local_server/rooms/battle_relay.h"
#include "tools/local_server/rooms/referee.h"
#include "tools/local_server/say.h"

namespace game {

class GameService;
class LevelPace;
struct Asked;
struct Room;
struct RoomMember;
struct S2C_SyncVoiceStates;
struct Settled;

// What differs between the rooms of the modes. Each mode has a constant beside its answers (room_answers.h).
struct RoomKind {
    // The number of players; 0 if there is no such level.
    int32_t (*seats)(const GameService& service, GameMode mode, int32_t level);
    // The message about the room that members get after each change.
    Said (*info)(GameService& service, const Room& room, int32_t reader);
    // The message that leads a member into the battle.
    Said (*start)(const GameService& service, const Room& room, int32_t reader);
    // The players and all else that the battle begins with. It's made once, and the same for all.
    Payload (*players)(GameService& service, const Room& room);
    // The message with that data for one member, and with the frames that were played already.
    Said (*tell_players)(const Payload& players, int32_t reader, S2C_FrameSupplement played);
    // Gives a member the rewards of the battle. Null: the same as in most modes.
    Settled (*settle)(const Asked& asked, const Room& room, const RoomMember& self) = nullptr;
    // Keeps how far a player has come, which decides what he is paid, from the request that he is answered
    // for: it tells how the battle has ended.
    void (*keep_run)(const Asked& asked, const Room& room, bool is_won) = nullptr;
    // MeetEnemies with the table of the mode's levels. Null: there are no enemies, only other players.
    void (*meet)(const Asked& asked, int32_t level, int32_t waves) = nullptr;
    // Whether the mode's own answers pay for the battle, as those of duels, which are judged first. Else each
    // is paid as soon as he has told of its end.
    bool pays_by_itself = false;
    // How fast the level can be fought, for rooms without a referee. Null: the server can't say.
    LevelPace (*pace)(const GameService& service, const Room& room) = nullptr;
    // Whether a victory opens the next level, and whether cards and the first hero that were paid for count.
    bool opens_next_level = false;
    bool has_cards = false, has_first_hero = false;
    // Makes the referee of the battle. Null: the server believes the clients.
    std::unique_ptr<Referee> (*referee)(GameService& service, const Room& room) = nullptr;
    // What is still to do about the latest battle when a player leaves the room. Null: nothing.
    void (*leave)(const Asked& asked) = nullptr;
    // How many seats fight one battle together, if the room has several at once; 0 if it has only one.
    int32_t battle_seats = 0;
    // How long the battle keeps the place of who has lost his connection, while others fight on, or in a duel
    // among strangers. Then his heroes leave: nobody guards his gate, so that all who fight at his side would
    // lose with him.
    std::chrono::seconds longest_absence{120};
    // Whether sample players may join somebody who waits alone (company.h).
    bool has_company = false;
    // Whether they only come when they are invited.
    bool is_private = false;
};

struct RoomMember {
    enum class Stage : uint8_t {
        Waiting,  // in the room
        Loading,  // on his way into the battle
        Ready,    // has loaded the battle and waits for others
        Fighting,
        Done,  // the battle is over, but the player isn't back in the room
    };

    int32_t player = 0;
    bool is_ready = false;  // to begin; a leader always is
    Stage stage = Stage::Waiting;
    // A sample player. His stage is always Waiting, and he leaves at `stays_until`.
    bool is_company = false;
    bool reads_result = false;  // of a battle in another room, from which he has been called here
    int32_t voice_state = 0;    // 1: talks; 2: only listens
    std::chrono::steady_clock::time_point stays_until;
    Payload own;  // record of the mode, kept as long as he's in the room

    // These are about the latest battle.
    bool has_played_cards = false;
    bool is_won = false;
    int32_t wave_index = 0;
    int32_t last_frame = 0;     // the last one that was sent to him
    int32_t there_until = 0;    // the last one before he lost his connection
    bool is_paid = false;       // since his friends have won without him
    bool is_told_lost = false;  // the others have read that he isn't there

    bool IsInBattle() const {
        return stage == Stage::Loading || stage == Stage::Ready || stage == Stage::Fighting;
    }
    // Who still reads the result of a battle can't begin another one, nor can a leader.
    bool CanBegin() const { return is_ready && stage == Stage::Waiting; }
};

// A room in which players meet, to fight side by side or against each other.
struct Room {
    int32_t id = 0;
    const RoomKind* kind = nullptr;
    GameMode mode = GameMode::no_in_game;
    int32_t level = 1;
    std::string name;      // given by the leader; empty: the level's name is shown
    std::string password;  // empty: everybody may come in
    int32_t leader = 0;
    int64_t call_time = 0;                // when he has last called others, in ms; 0: never
    std::vector<int32_t> speed_up{0, 0};  // whether the next wave comes earlier, and enemies are faster
    Payload own;                          // record of the mode
    std::vector<int32_t> sites;           // players by seat; 0 is a free seat
    std::vector<RoomMember> members;      // the first ones first
    int32_t visits = 0;                   // of sample players so far
    int32_t invited = 0;                  // the one who comes next; 0: whoever has time
    std::set<int32_t> put_out;            // by the leader: they come back only when they are invited
    std::chrono::steady_clock::time_point next_visit;

    // These are about the latest battle.
    std::string battle_uid;
    bool is_alone = false;  // one player has begun it; others may have left since
    int32_t random_seed = 0;
    Payload players;                              // none until it begins
    std::chrono::steady_clock::time_point asked;  // when the first one was there
    std::vector<Room> parts;                      // rooms whose players have met only for that
    std::shared_ptr<Referee> referee;             // null: nobody
    int32_t end_frame = 0;                        // the first one in which somebody has reported its end
    int32_t told_after = 0;                       // so many frames after it
    std::vector<RoomMember> dropped_out;          // whose connection is lost, and now their place, too

    RoomMember* Find(int32_t player);
    const RoomMember* Find(int32_t player) const { return const_cast<Room*>(this)->Find(player); }
    bool Has(RoomMember::Stage stage) const;
    bool HasBattle() const;
    // Whether another player can join. Sample players make room for him.
    bool HasPlace() const;
    // How many battles the room has at once, and in which one a player fights (RoomKind::battle_seats).
    int32_t BattleCount() const;
    int32_t BattleOf(int32_t player) const;
    // The number under which those talk who fight one of several battles together. All of them do under `id`.
    int32_t NumberOfBattle(int32_t player) const;
    // Whether its players fight each other.
    bool HasSides() const;
};

// All rooms. A player can only be in one. Members are told of each change.
class RoomService {
  public:
    explicit RoomService(GameService& service);

    static constexpr size_t longest_password = 40;  // bytes

    // Opens a room with this player as its leader. Null if there is no such level, or the password is too
    // long.
    Room* Open(const RoomKind& kind, GameMode mode, int32_t level, int32_t player, std::string password = {},
               Payload own = {});
    enum class Entry : uint8_t { Open, NoSuchRoom, WrongPassword, Full, Fighting, PutOut };
    Entry Join(const RoomKind& kind, int32_t id, int32_t player, const std::string& password = {});
    // The next member becomes the leader. Without members the room is closed.
    void Leave(int32_t player);
    // Closes a room whose members have moved elsewhere together, without telling them.
    void Close(int32_t id);
    // Returns false if `leader` doesn't lead the player's room, or if the player is there and fights.
    bool Kick(int32_t leader, int32_t player);
    void HandOver(int32_t leader, int32_t player);
    void SetReady(int32_t player, bool is_ready);
    // Without a password the old one stays. Returns the reason if it refuses, or else Refused::No.
    Refused Rename(int32_t leader, const std::string& name, const std::optional<std::string>& password);
    // Changes to another level with as many seats, if the mode allows it. The other members have to confirm
    // anew that they are ready.
    void ChangeLevel(int32_t leader, int32_t level);
    // Exchanges two seats.
    void ChangeSites(int32_t leader, int32_t from, int32_t to);

    // The player's room, or null.
    Room* Of(int32_t player);
    // The room in which the player has fought last, even if he has left it. Used to answer requests for the
    // result.
    const Room* FoughtIn(int32_t player);
    const std::map<int32_t, Room>& All() const { return rooms_; }  // by id
    // Whether the player may read the chat of a room or battle: he is in the room, has just fought there, or
    // nobody is there. `place` is the number of a room or the id of a battle, followed by "_blue" or "_red"
    // for the chat of one side. Can be called on any thread.
    bool MayHear(int32_t player, std::string_view place) const;

    // Tells all members, or all but one, of a change that a mode has made itself.
    void TellAll(const Room& room, int32_t but = 0);
    // Tells all members who of them talks, and who only listens: nobody whose connection is lost.
    void TellVoices(const Room& room, Reply<S2C_SyncVoiceStates> told);

    // Sends all members into a battle, if the leader asks for it and all are ready.
    void Start(Room& room, int32_t player);
    // Does the same for the players of several rooms, on these seats. Robots fight for sample players. After
    // the battle each player is back in his own room.
    void StartTogether(const std::vector<int32_t>& rooms, std::vector<int32_t> sites);
    // Called when a player has loaded the battle. It begins when all have, or when the first one has waited
    // long enough. Who comes later gets the frames that were played without him.
    void Enter(Room& room, int32_t player);
    // Called when a player has started his client anew: that hasn't loaded the battle yet.
    void SignIn(int32_t player);
    // Ends the battle for a player. If he leaves while the others fight on, his heroes leave, too.
    enum class End : uint8_t { Fought, Left };
    void Finish(int32_t player, End end, bool is_won = false, int32_t wave_index = 0);
    // Brings a player back into the room after a battle.
    void ComeBack(Room& room, int32_t player);
    // Whether a player who fights has no connection, or has signed in again but isn't back in his battle yet.
    bool IsLost(int32_t player) const;
    // Removes players who are lost, from waiting rooms at once and from battles after a while
    // (RoomKind::longest_absence).
    void Tick();

    // Learns where each player may talk. Null: nobody can.
    far_end::VoiceRelay* voices = nullptr;

    // The address of the battle server that clients get.
    std::string ip_address;
    int32_t port = 0;

    BattleRelay relay;
    // Whether results only count if there was time for them. Off for who ends battles by hand, as tests do.
    std::atomic<bool> wants_time = true;

  private:
    void BeginWhenAllAreThere(Room& room);
    void Begin(Room& room);
    void TellPlayers(const Room& room, int32_t player);
    void GoHome(const Room& room, int32_t player);
    bool HasGone(const Room& room, const RoomMember& member) const;
    // Notes the places whose chat the player may read, and whose voices he may hear. Called when he has
    // joined or left one.
    void NotePlaces(int32_t player);

    GameService& service_;
    int32_t opened_ = 0;
    std::map<int32_t, Room> rooms_;
    std::map<int32_t, Room> left_;  // after a battle, by player, until his next one
    mutable std::mutex places_mutex_;
    std::map<int32_t, std::set<std::string, std::less<>>> places_;  // of each player
};

}  // namespace game
