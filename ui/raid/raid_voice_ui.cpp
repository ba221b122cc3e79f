#include "ui/raid/raid_voice_ui.h"

#include <algorithm>

#include "app/chat/voice/room_voice.h"
#include "app/stores/people/friends.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "battle/raid/raid_events.h"
#include "net/messages/chat.h"

namespace game {

namespace {

constexpr int32_t silent = 0, talks = 1;

}  // namespace

void RaidVoiceUI::OnShow() {
    if (!is_next_room_) {
        RoomVoice::Current().Leave();
        Store<Friends>().mic_state = silent;
    }
    RoomVoiceButtons::OnShow();
    Listen(S2C_MESSAGE_TYPE::SYNC_VOICE_STATES, Bind<&RaidVoiceUI::OnSyncVoiceStates>(this));
    Listen(EVENT_DEFINE::REFRESH_RAID_ROOM_VOICE_DATA, Bind<&RaidVoiceUI::RefreshVoiceData>(this));
    const auto tell = Bind<&RaidVoiceUI::UpdateMyMicState>();
    RoomVoice::Current().state_changed.Add(tell);
    WhenItEnds([tell] { RoomVoice::Current().state_changed.Remove(tell); });
}

void RaidVoiceUI::SetVoiceData(int32_t room_id, int32_t player_list_count, bool is_next_room) {
    is_next_room_ = is_next_room;
    RefreshVoiceData(room_id, player_list_count);
}

void RaidVoiceUI::RefreshVoiceData(int32_t room_id, int32_t player_list_count) {
    room_id_ = room_id;
    SetMembers(player_list_count);
}

void RaidVoiceUI::InitVoiceState() {
    RoomVoice& voice = RoomVoice::Current();
    const int32_t saved = is_next_room_ ? Store<Friends>().mic_state : voice.State();
    if (saved == silent) voice.Arrive(false);
    if (saved == silent || !is_next_room_) return UpdateMyMicState();
    if (!TryOpenVoice()) return;
    voice.SetSpeaker(true);
    voice.SetMic(saved == talks);
}

void RaidVoiceUI::UpdateMyMicState() {
    EVENT_DEFINE::RAID_SYNC_VOICE_STATE_TO_HOT.Raise(Store<UserCurrentDBVO>().session_id,
                                                     RoomVoice::Current().State());
}

void RaidVoiceUI::OnSyncVoiceStates(const S2C_SyncVoiceStates& message) {
    voice_states_ = message.states;
    for (const S2C_SyncVoiceState& state : voice_states_)
        EVENT_DEFINE::RAID_SYNC_VOICE_STATE_TO_HOT.Raise(state.session_id, state.state);
}

int32_t RaidVoiceUI::GetVoiceStateBySessionId(int32_t session_id) const {
    const auto state = std::ranges::find(voice_states_, session_id, &S2C_SyncVoiceState::session_id);
    return state == voice_states_.end() ? silent : state->state;
}

}  // namespace game
