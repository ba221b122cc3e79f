#pragma once

#include <chrono>
#include <cstdint>
#include <memory>
#include <set>
#include <string>

#include "app/chat/voice/game_voice_runtime.h"
#include "app/chat/voice/heard_voices.h"
#include "app/chat/voice/said_voice.h"
#include "engine/core/ref.h"

namespace tolvi {
class VoiceLine;
}

namespace game {

struct S2C_VoicePass;

// Voices over the relay that the game server names. After a cut it comes back by itself, as long as the
// server lets the player in. Main thread only; nothing of it waits.
class GameVoiceRuntimeSdk final : public IGameVoiceRuntime, public engine::Referable {
  public:
    GameVoiceRuntimeSdk();
    ~GameVoiceRuntimeSdk() override;

    void Init() override {}
    void Poll() override;
    void EnterRoom(const std::string& room_id, const std::string& user_id) override;
    void ExitRoom() override;
    bool IsRoomEntered() const override { return is_entered_; }
    void EnableMic(bool is_enabled) override;
    void ReleaseMic() override { said_.CloseNow(); }
    int32_t GetMicState() const override { return said_.IsOpen(); }
    void EnableSpeaker(bool is_enabled) override;
    int32_t GetSpeakerState() const override { return is_speaker_open_; }
    void SetMicVolume(float value) override;
    void SetSpeakerVolume(float value) override;
    void AddAudioBlackList(const std::string& user_id) override;
    void RemoveAudioBlackList(const std::string& user_id) override;
    int32_t GetOthersVolume(const std::string& open_id) const override;

  private:
    void PassTime();
    void AskForPass();
    void TakePass(const S2C_VoicePass& pass);
    void CloseLine();
    void Fail();
    void TellChanges(const std::set<int32_t>& members);

    SaidVoice said_;
    HeardVoices heard_;
    std::unique_ptr<tolvi::VoiceLine> line_;  // ends before both

    // Seconds in which there have been frames: while the game loads something, nobody loses patience.
    double time_ = 0;
    std::chrono::steady_clock::time_point polled_;

    int32_t room_ = 0;     // 0: none
    double began_ = 0;     // to enter it
    double asked_ = 0;     // for a pass, last
    int32_t asks_ = 0;     // only the answer to the last one counts
    int32_t refusal_ = 0;  // the number of its text; 0: none
    bool is_entered_ = false;
    bool has_left_ = false;  // to be told
    bool is_speaker_open_ = false;
    std::set<int32_t> members_, talkers_;  // as it has been told
};

}  // namespace game
