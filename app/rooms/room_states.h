#pragma once

#include <cstdint>
#include <vector>

#include "app/chat/state_poll.h"
#include "app/stores/store.h"
#include "net/messages/rooms_records.h"

namespace game {

// Whether rooms that others call into are still open.
class RoomStates final : public StatePoll<int32_t, S2C_RoomStateInfo> {
  public:
    static RoomStates& Instance() { return Store<RoomStates>(); }

    void OnGetRoomState(const S2C_GetRoomState& told);

  private:
    bool IsFinal(const S2C_RoomStateInfo& state) const override;
    void Ask(std::vector<int32_t> rooms) const override;
};

}  // namespace game
