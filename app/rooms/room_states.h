#pragma once

#include <cstdint>
#include <map>

#include "app/stores/store.h"
#include "net/messages/rooms.h"

namespace game {

struct RoomStatesData {
    std::map<int32_t, S2C_RoomStateInfo> states;  // what the server has told last, by room
};

// Whether rooms that others call into are still open. Asked for once a second, as long as somebody looks.
class RoomStates : public RoomStatesData {
  public:
    static RoomStates& Instance() { return Store<RoomStates>(); }

    // Each Watch ends with an Ignore.
    void Watch(int32_t room) { ++watched_[room]; }
    void Ignore(int32_t room);
    // Null while it isn't known.
    const S2C_RoomStateInfo* Find(int32_t room) const;

    void Take(const S2C_GetRoomState& told);
    // Once a frame.
    void Update();

  private:
    std::map<int32_t, int> watched_;  // by how many
    int64_t asked_at_ = 0;            // ms
};

}  // namespace game
