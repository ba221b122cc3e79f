#pragma once

#include <string>
#include <vector>

#include "app/chat/voice/game_voice_runtime.h"

namespace game {

// Says what it's told.
class ToldEngine final : public IGameVoiceRuntime {
  public:
    explicit ToldEngine(std::vector<std::string>& told) : told_(told) {}

    void Init() override {}
    void EnterRoom(const std::string& room, const std::string&) override { told_.push_back("enter " + room); }
    void ExitRoom() override { told_.emplace_back("exit"); }
    bool IsRoomEntered() const override { return true; }
    void EnableMic(bool is_on) override { told_.emplace_back(is_on ? "mic" : "no mic"); }
    int32_t GetMicState() const override { return 0; }
    void EnableSpeaker(bool is_on) override { told_.emplace_back(is_on ? "speaker" : "no speaker"); }
    int32_t GetSpeakerState() const override { return 0; }
    void SetMicVolume(float) override {}
    void SetSpeakerVolume(float) override {}
    void AddAudioBlackList(const std::string&) override {}
    void RemoveAudioBlackList(const std::string&) override {}
    int32_t GetOthersVolume(const std::string&) const override { return 0; }

  private:
    std::vector<std::string>& told_;
};

}  // namespace game
