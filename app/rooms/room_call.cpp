#include "app/rooms/room_call.h"

#include <algorithm>

#include "app/chat/chat_sender.h"
#include "app/rooms/rooms.h"
#include "app/scenes/scene_dialogs.h"
#include "app/services/sound_play_manager.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "config/constants/game_function.h"
#include "config/constants/sound_define.h"
#include "net/messages/rooms.h"

namespace game {

RoomInfoVO CallOf(const RoomRules& rules, const RoomView& room) {
    return {.room_id = room.room_id,
            .room_name = rules.level(room.level).name,
            .level = room.level,
            .is_60fps = room.is_60fps,
            .has_password = room.has_password,
            .room_leader_session_id = room.leader,
            .player_state_list_count = static_cast<int32_t>(room.members.size()),
            .game_mode = static_cast<int32_t>(rules.calls.as),
            .is_new_room = room.is_new_room,
            .key_goods_id = room.key_goods_id,
            .select_apply_flag = room.select_apply_flag,
            .mainland_level = room.mainland_level};
}

namespace {

constexpr int64_t call_pause = 30'000;  // ms between two calls

}  // namespace

int64_t CallUpRests() {
    return std::clamp<int64_t>(Store<Rooms>().called_at + call_pause - Server::Now(), 0, call_pause);
}

bool CallUp(const RoomRules& rules, const RoomView& room, CallChannel channel) {
    constexpr int32_t sound = SOUND_DEFINE::function_dianjizhengzhao;
    if (CallUpRests() > 0) return false;
    if (std::string why; !Store<FunctionOpening>().IsFunctionTipsOpen(GameFunction::room_calls, why)) {
        SceneDialogs::ShowTip(why);
        return false;
    }
    const std::string_view why_not =
        ChatSender::SendCallUp(channel == CallChannel::Guild, CallOf(rules, room), rules.calls);
    if (!why_not.empty()) {
        SceneDialogs::ShowTip(why_not);
        return false;
    }
    Store<Rooms>().called_at = Server::Now();
    if (channel == CallChannel::Uncounted) {
        SceneDialogs::ShowTip("CALL_TO_WORD_1");
        return true;
    }
    Server::Send(C2S_MESSAGE_TYPE::ROOM_CALL_UP, {.int_value = static_cast<int32_t>(channel)});
    SoundPlayManager::Instance().PlayFunctionSound(sound);
    return true;
}

}  // namespace game
