#pragma once

#include <cstdint>
#include <string>

#include "app/rooms/room_rules.h"
#include "app/rooms/room_view.h"
#include "base/serialization/record.h"

namespace game {

// A room as a line of the chat carries it, so that whoever reads it can join.
struct RoomInfoVO {
    int32_t room_id = 0;
    std::string room_name;  // text key
    int32_t level = 0;
    bool is_60fps = false;
    bool has_password = false;
    int32_t room_leader_session_id = 0;
    int32_t player_state_list_count = 0;
    int32_t game_mode = 0;  // a RecordChatGameMode
    bool is_new_room = false;
    int32_t raid_phase = 0;
    int32_t key_goods_id = 0;        // endless
    bool select_apply_flag = false;  // the same: its leader lets them in
    int32_t mainland_level = 0;      // the same

    static const tolvi::RecordType Type;
};
RoomInfoVO CallOf(const RoomRules& rules, const RoomView& room);

// Where somebody is called. The server counts them by these numbers.
enum class CallChannel : int32_t { World = 1, Guild = 2 };

// Calls others into the player's room. False while the last call is too fresh, or the player may not call
// yet, which he reads.
bool CallUp(const RoomRules& rules, const RoomView& room, CallChannel channel);
// Until he may call again.
int64_t CallUpRests();  // ms

}  // namespace game
