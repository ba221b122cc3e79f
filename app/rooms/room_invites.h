#pragma once

#include <cstdint>
#include <map>

#include "app/stores/store.h"

namespace game {

// Whom the player has asked into his room, and who doesn't want to come: by player, in ms of the server's
// clock.
struct RoomInvitesData {
    std::map<int32_t, int64_t> friends_invite_time, friends_refuse_time;
};

// The way from the player's room to others, whatever its mode. Each can be asked again after ten seconds.
class RoomInvites : public RoomInvitesData {
  public:
    static RoomInvites& Instance() { return Store<RoomInvites>(); }

    enum class State { Free, Invited, Refused, InRoom };
    State StateOf(int32_t player) const;
    int32_t SecondsLeft(int32_t player) const;

    // Whether others can be asked into the room at all, and now. Who is in a room for one can try, and reads
    // why not.
    static bool CanInvite();
    static bool CanInviteNow();
    // False when he isn't asked, and the player reads why.
    bool Invite(int32_t player);
    // The server has asked nobody, as the room is full.
    void TakeBackLatest();
    // With all refusals, which have the same field.
    template <class Refusal>
    void Refuse(const Refusal& refusal) {
        TakeRefusal(refusal.refuse_session_id);
    }

  private:
    void TakeRefusal(int32_t player);
};

}  // namespace game
