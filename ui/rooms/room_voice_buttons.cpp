#include "ui/rooms/room_voice_buttons.h"

#include "app/chat/voice/room_voice.h"
#include "app/states/state_events.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "engine/templates/fields.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(RoomVoiceButtons, mic_button, speaker_button);

namespace {

void StopTalking() {
    RoomVoice::Current().SetSpeaker(false);
}

}  // namespace

void RoomVoiceButtons::OnShow() {
    BasicUIScreen::OnShow();
    Listen(mic_button, Bind<&RoomVoiceButtons::SwitchMic>(this));
    Listen(speaker_button, Bind<&RoomVoiceButtons::SwitchSpeaker>(this));
    Listen(EVENT_DEFINE::RECONNECT_SUCCESS, Bind<&RoomVoice::TellAgain>(&RoomVoice::Current()));
    const auto draw = Bind<&RoomVoiceButtons::Draw>(this);
    RoomVoice::Current().state_changed.Add(draw);
    const auto tell = Bind<&UIUtils::ShowTip>();
    RoomVoice::Current().trouble.Add(tell);
    WhenItEnds([draw, tell] {
        RoomVoice::Current().state_changed.Remove(draw);
        RoomVoice::Current().trouble.Remove(tell);
    });
    Draw();
}

// He may be in another room before he has been alone for long enough.
void RoomVoiceButtons::OnHide() {
    CancelCalls();
    BasicUIScreen::OnHide();
}

void RoomVoiceButtons::SetMembers(int32_t members) {
    constexpr float patience = 5;  // seconds
    members_ = members;
    if (members > 1) return CancelCalls();
    if (!IsCallPending(Bind<&StopTalking>())) CallLater(patience, Bind<&StopTalking>());
}

int32_t RoomVoiceButtons::RoomId() const {
    return BattleReadyManager::Instance().room_id;
}

bool RoomVoiceButtons::Enter() const {
    return RoomVoice::Current().Enter({.room = RoomId(), .members = members_});
}

bool RoomVoiceButtons::TryOpenVoice() const {
    const bool is_open = Enter();
    if (!is_open) UIUtils::ShowTip("SYSTEM_TIPS_655");
    return is_open;
}

void RoomVoiceButtons::SwitchMic() {
    RoomVoice& voice = RoomVoice::Current();
    if (voice.MicOpen() || TryOpenVoice()) voice.SetMic(!voice.MicOpen());
}

void RoomVoiceButtons::SwitchSpeaker() {
    RoomVoice& voice = RoomVoice::Current();
    if (voice.SpeakerOpen() || TryOpenVoice()) voice.SetSpeaker(!voice.SpeakerOpen());
}

void RoomVoiceButtons::Draw() {
    const RoomVoice& voice = RoomVoice::Current();
    mic_button->SetStyle(voice.MicOpen() ? Button::Style::Main : Button::Style::Quiet);
    speaker_button->SetStyle(voice.SpeakerOpen() ? Button::Style::Main : Button::Style::Quiet);
}

}  // namespace game
