#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "app/chat/voice/game_voice_runtime.h"
#include "app/services/setting_manager.h"
#include "engine/scene/kept_component.h"

namespace game {

// The player's microphone and speaker in a room or a battle. The others hear of both from the server.
//
//     RoomVoice& voice = RoomVoice::Current();
//     if (voice.Enter({.room = room_id, .members = 3})) voice.SetMic(true);
class RoomVoice final : public engine::Component {
  public:
    static RoomVoice& Current() { return engine::KeptComponent<RoomVoice>(); }

    // He comes into a room or a battle, with both closed. The server tells him who talks there when it has
    // heard that.
    void Arrive(bool is_battle);
    // After a cut: nobody was told what he has switched meanwhile, nor he what the others have.
    void TellAgain() { is_to_be_told_ = true; }

    struct Place {
        int32_t room = 0;
        int32_t members = 0;  // players who are there
        bool is_battle = false;
    };
    // False when he would talk to himself. It takes a while, and may fail: then the player is told, and both
    // are closed.
    bool Enter(const Place& place);
    // What he has opened stays known: the next place may open it again.
    void Leave();

    // The microphone needs the speaker: closing that one closes both. Both need a room. If he can't speak, he
    // is told why, and only hears the others. What he switches off in the settings is closed, too. Both
    // rest while the window is minimized.
    void SetMic(bool is_open);
    void SetSpeaker(bool is_open);
    bool MicOpen() const { return is_mic_open_; }
    bool SpeakerOpen() const { return is_speaker_open_; }
    // Both in one number, as the others hear of it: 1 talks, 2 only listens, 0 neither.
    int32_t State() const { return is_mic_open_ ? 1 : is_speaker_open_ ? 2 : 0; }

    engine::Signal<> state_changed;
    engine::Signal<std::string_view> trouble;  // the key of a tip that says why it doesn't work

    void UseEngine(std::unique_ptr<IGameVoiceRuntime> engine);

    void OnCreate() override;
    void OnStep() override;

  private:
    void Change(bool is_mic_open, bool is_speaker_open);
    bool HearsVoices() const;
    void Keep() const;
    void Apply();
    void ApplyAgain() {
        if (place_.room != 0) Apply();
    }
    void TakeSetting(Option);
    void TakeVolume(Volume) { ApplyAgain(); }
    void LendMic();
    void TakeEntered(int32_t code);
    void TakeExited();
    void TakeMicRefused();

    std::unique_ptr<IGameVoiceRuntime> engine_;
    Place place_;  // room 0: none
    bool is_mic_open_ = false;
    bool is_speaker_open_ = false;
    bool is_to_be_told_ = false;  // to the server, once a frame
    bool is_recording_ = false;   // something for the chat
    bool is_away_ = false;        // the window is minimized
};

}  // namespace game
