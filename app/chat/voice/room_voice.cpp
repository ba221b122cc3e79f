#include "app/chat/voice/room_voice.h"

#include <string>
#include <string_view>
#include <utility>

#include "app/chat/voice/game_voice_manager.h"
#include "app/chat/voice/game_voice_runtime_sdk.h"
#include "app/stores/people/friends.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "engine/core/text.h"
#include "engine/render/window_state.h"
#include "net/messages/chat.h"

namespace game {

void RoomVoice::OnCreate() {
    Component::OnCreate();
    SettingManager::Instance().changed.Add(engine::Bind<&RoomVoice::TakeSetting>(this));
    SettingManager::Instance().volume_changed.Add(engine::Bind<&RoomVoice::TakeVolume>(this));
    GameVoiceManager::Instance().Engine().BeforeRecording.Add(engine::Bind<&RoomVoice::LendMic>(this));
    UseEngine(std::make_unique<GameVoiceRuntimeSdk>());
}

void RoomVoice::UseEngine(std::unique_ptr<IGameVoiceRuntime> engine) {
    engine_ = std::move(engine);
    engine_->OnEnterRoomComplete.Add(engine::Bind<&RoomVoice::TakeEntered>(this));
    engine_->OnExitRoomComplete.Add(engine::Bind<&RoomVoice::TakeExited>(this));
    engine_->OnMicRefused.Add(engine::Bind<&RoomVoice::TakeMicRefused>(this));
    engine_->Init();
}

void RoomVoice::Arrive(bool is_battle) {
    Leave();
    place_.is_battle = is_battle;
    is_to_be_told_ = true;
}

bool RoomVoice::Enter(const Place& place) {
    constexpr int32_t least = 2;
    if (place.room <= 0) return false;
    if (place.room == place_.room) return true;  // also when the others have left
    if (place.members < least) return false;
    place_ = place;
    engine_->EnterRoom(std::to_string(place.room), std::to_string(Store<UserCurrentDBVO>().session_id));
    return true;
}

void RoomVoice::Leave() {
    Change(false, false);
    if (std::exchange(place_.room, 0) != 0) engine_->ExitRoom();
}

// Who doesn't is told why.
bool RoomVoice::HearsVoices() const {
    const std::string_view why_not = GameVoiceManager::WhyNotHear();
    if (!why_not.empty()) trouble.Raise(why_not);
    return why_not.empty();
}

void RoomVoice::SetMic(bool is_open) {
    if (is_open && !HearsVoices()) return SetSpeaker(false);
    const std::string_view why_not = is_open ? GameVoiceManager::Instance().WhyNotSpeak() : "";
    if (!why_not.empty()) trouble.Raise(why_not);
    Change(is_open && why_not.empty(), is_speaker_open_ || is_open);
    Keep();
}

void RoomVoice::SetSpeaker(bool is_open) {
    if (is_open && HearsVoices()) {
        Change(is_mic_open_, true);
    } else {
        Leave();
    }
    Keep();
}

// For the battle, and the next room of a raid.
void RoomVoice::Keep() const {
    if (!place_.is_battle) Store<Friends>().mic_state = State();
}

void RoomVoice::Change(bool is_mic_open, bool is_speaker_open) {
    if (place_.room == 0 || (is_mic_open == is_mic_open_ && is_speaker_open == is_speaker_open_)) return;
    is_mic_open_ = is_mic_open;
    is_speaker_open_ = is_speaker_open;
    is_to_be_told_ = true;
    Apply();
    state_changed.Raise();
}

// What he records for the chat isn't for the room.
void RoomVoice::Apply() {
    const SettingManager& settings = SettingManager::Instance();
    engine_->SetMicVolume(settings.Get(Volume::mic_volume));
    engine_->SetSpeakerVolume(settings.Get(Volume::speaker_volume));
    engine_->EnableMic(is_mic_open_ && !is_recording_ && !is_away_);
    engine_->EnableSpeaker(is_speaker_open_ && !is_away_);
}

void RoomVoice::TakeSetting(Option) {
    const SettingManager& settings = SettingManager::Instance();
    if (is_speaker_open_ && !settings.Is(Option::is_has_voice)) SetSpeaker(false);
    if (is_mic_open_ && !settings.Is(Option::is_has_voice_mic)) SetMic(false);
}

// Until the recording is over.
void RoomVoice::LendMic() {
    is_recording_ = true;
    engine_->ReleaseMic();
}

// What the player has switched on his way there counts from now on.
void RoomVoice::TakeEntered(int32_t code) {
    if (code == 0) return Apply();
    SetSpeaker(false);
    trouble.Raise(engine::Concat("KEY_ERROR_", code));
}

// Unless he has left himself.
void RoomVoice::TakeExited() {
    if (place_.room != 0) SetSpeaker(false);
}

void RoomVoice::TakeMicRefused() {
    SetMic(false);
    trouble.Raise("CHAT_NO_MICROPHONE");
}

void RoomVoice::OnStep() {
    engine_->Poll();
    const bool is_recording = GameVoiceManager::Instance().Engine().IsRecording();
    if (std::exchange(is_recording_, is_recording) != is_recording) ApplyAgain();
    const bool is_away = engine::IsWindowMinimized();
    if (std::exchange(is_away_, is_away) != is_away) ApplyAgain();
    if (!std::exchange(is_to_be_told_, false)) return;
    const C2S_ChangeVoiceState state{.state = State()};
    if (place_.is_battle) {
        Server::Send(C2S_MESSAGE_TYPE::CHANGE_VOICE_STATE_BATTLE, state);
    } else {
        Server::Send(C2S_MESSAGE_TYPE::CHANGE_VOICE_STATE, state);
    }
}

}  // namespace game
