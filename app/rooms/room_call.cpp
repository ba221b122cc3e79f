#include "app/rooms/room_call.h"

#include <algorithm>

#include "app/chat/chat_data_manager.h"
#include "app/rooms/rooms.h"
#include "app/services/sound_play_manager.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "base/serialization/record_fields.h"
#include "base/storage/json_manager.h"
#include "net/messages/rooms.h"
#include "ui/base/ui_utils.h"

namespace game {

const tolvi::RecordType RoomInfoVO::Type = [] {
#define FIELD(name) \
    { #name, offsetof(RoomInfoVO, name), tolvi::value_type < decltype(RoomInfoVO::name)> }
    static constexpr tolvi::Field fields[] = {FIELD(room_id),
                                              FIELD(room_name),
                                              FIELD(level),
                                              FIELD(is_60fps),
                                              FIELD(has_password),
                                              FIELD(room_leader_session_id),
                                              FIELD(player_state_list_count),
                                              FIELD(game_mode),
                                              FIELD(is_new_room),
                                              FIELD(raid_phase),
                                              FIELD(key_goods_id),
                                              FIELD(select_apply_flag),
                                              FIELD(mainland_level)};
#undef FIELD
    return tolvi::MakeRecordType<RoomInfoVO>("RoomInfoVO", fields);
}();

RoomInfoVO CallOf(const RoomRules& rules, const RoomView& room) {
    return {.room_id = room.room_id,
            .room_name = rules.level(room.level).name,
            .level = room.level,
            .is_60fps = room.is_60fps,
            .has_password = room.has_password,
            .room_leader_session_id = room.leader,
            .player_state_list_count = static_cast<int32_t>(room.members.size()),
            .game_mode = static_cast<int32_t>(rules.chat),
            .is_new_room = room.is_new_room};
}

namespace {

constexpr int64_t pause = 30'000;  // ms between two calls

}  // namespace

int64_t CallUpRests() {
    return std::clamp<int64_t>(Store<Rooms>().called_at + pause - Server::Now(), 0, pause);
}

bool CallUp(const RoomRules& rules, const RoomView& room, CallChannel channel) {
    constexpr int32_t function = 32, sound = 340;
    if (CallUpRests() > 0) return false;
    if (std::string why; !Store<FunctionOpening>().IsFunctionTipsOpen(function, why)) {
        UIUtils::ShowTip(why);
        return false;
    }
    Store<Rooms>().called_at = Server::Now();
    ChatDataManager::Instance().SendCallUp(channel == CallChannel::Guild,
                                           tolvi::JsonManager::JsonVoToString(CallOf(rules, room)));
    Server::Send(C2S_MESSAGE_TYPE::ROOM_CALL_UP, {.int_value = static_cast<int32_t>(channel)});
    SoundPlayManager::Instance().PlayFunctionSound(sound);
    return true;
}

}  // namespace game
