#include "ui/rooms/room_voice_buttons.h"

#include "app/chat/voice/room_voice.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "engine/templates/fields.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(RoomVoiceButtons, mic_button, speaker_button);

void RoomVoiceButtons::OnShow() {
    BasicUIScreen::OnShow();
    Listen(mic_button, Bind<&RoomVoiceButtons::SwitchMic>(this));
    Listen(speaker_button, Bind<&RoomVoiceButtons::SwitchSpeaker>(this));
    const auto draw = Bind<&RoomVoiceButtons::Draw>(this);
    RoomVoice::Current().state_changed.Add(draw);
    WhenItEnds([draw] { RoomVoice::Current().state_changed.Remove(draw); });
    Draw();
}

void RoomVoiceButtons::SetMembers(int32_t members) {
    constexpr float patience = 5;  // seconds
    const bool is_alone = members < 2;
    if (members_ >= 0 && is_alone == (members_ < 2)) return;
    members_ = members;
    CancelCalls();
    if (!is_alone) return;
    CallLater(patience, [] { RoomVoice::Current().SetSpeaker(false); });
}

int32_t RoomVoiceButtons::RoomId() const {
    return BattleReadyManager::Instance().room_id;
}

bool RoomVoiceButtons::TryOpenVoice() const {
    const bool is_open = RoomVoice::Current().Enter({.room = RoomId(), .members = members_});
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
