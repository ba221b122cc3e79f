#pragma once

#include <cstdint>
#include <map>
#include <string_view>

#include "app/rooms/room_rules.h"
#include "app/rooms/room_view.h"
#include "app/stores/store.h"
#include "net/messages/payload.h"

namespace game {

// A state in which the player stands in a room: app/rooms/room_state.h.
class IRoomState {
  public:
    virtual ~IRoomState() = default;
    // The server has told of the room again.
    virtual void RefreshRoomInfo(const Payload& room) = 0;
};

struct RoomsData {
    std::map<const tolvi::RecordType*, Payload> records;  // the latest of each type
    const RoomRules* current = nullptr;
    RoomView room;
    int64_t called_at = 0;  // when the player has last called others into it, in ms
    int32_t entered = 0;    // the number of the one whose screen he has seen last
    bool is_away = false;   // for its server he still reads the result of a battle
};

// The rooms that the server tells of. A mode hands its messages over with rows of its feature:
//
//     constexpr MessageHandler handlers[] = {
//         On<answer::ROOM_INFO, Rooms::Take<gve_room, S2C_RoomInfo>>(),
//         On<answer::QUIT_ROOM_FINISH, Rooms::Leave<gve_room>>(),
//         On<answer::PLAYER_BE_KICKED, Rooms::BeKicked<gve_room>>(),
//     };
//
// A record that comes while the player is in the hall leads him into the room; there it refreshes the screen,
// or opens it anew when it's another room. In a battle it's ignored, and while he reads the result of one
// only kept. Main thread only.
class Rooms : public RoomsData {
  public:
    // The latest record of a mode's room, as Of<S2C_RoomInfo>(). An empty one when the player has left it.
    template <class Record>
    static const Record& Of() {
        static const Record none;
        const auto& records = Store<Rooms>().records;
        const auto kept = records.find(&Record::Type);
        return kept == records.end() ? none : kept->second.template Get<Record>();
    }
    // The rules of the room that the player is in, whether he sees it or not. Null: he is in none.
    static const RoomRules* Current();
    // And that room, whatever its mode.
    static const RoomView& Present() { return Store<Rooms>().room; }

    // Null for modes without rooms.
    static const RoomRules* RulesOf(GameMode mode);
    // Of those into which somebody calls others in the chat.
    static const RoomRules* CalledAs(RecordChatGameMode chat);
    // Of the mode whose players wait in this state.
    static const RoomRules* PreparedIn(std::string_view state);
    // Of the room on the screen: the player's own, or one that he still waits for. Null elsewhere.
    static const RoomRules* Seen();

    template <const RoomRules& rules, class Record>
    static void Take(const Record& room) {
        Store<Rooms>().Keep(rules, room, ViewOf(room));
    }
    template <const RoomRules& rules>
    static void Leave() {
        Leave(rules);
    }
    static void Leave(const RoomRules& rules) { Store<Rooms>().End(rules, Ending::Left); }
    template <const RoomRules& rules>
    static void BeKicked() {
        Store<Rooms>().End(rules, Ending::Kicked);
    }

    // After a battle: asks for the room, whose record follows. Until then its server begins no other one.
    static void ComeBack();
    // What the server has said of his battle and his room may not have reached him. Leads him there, or out
    // of a room that has closed.
    static void AskAgain();
    // He fights a battle of his own: the others see that he isn't ready, and he comes back afterwards.
    static void FightElsewhere();
    // The server says nothing of it any more.
    static void Forget();
    // It doesn't know the player's room, or has given his place away: he is led out.
    static void Lose();

  private:
    enum class Ending { Left, Kicked, Lost };

    void Keep(const RoomRules& rules, const Payload& record, const RoomView& view);
    void Show(const RoomRules& rules, const Payload& record, bool is_another) const;
    void End(const RoomRules& rules, Ending ending);
};

}  // namespace game
