#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/signal.h"

namespace game {

enum class E_ROOM_VOICE_EVENT : int32_t { ENTER, EXIT, HAS_AUDIO, NO_AUDIO };

// What carries the voices of the players in a room. Rooms and members are named by their ids, as texts.
class IGameVoiceRuntime {
  public:
    virtual ~IGameVoiceRuntime() = default;

    virtual void Init() = 0;
    virtual void Poll() {}  // each frame: all signals are raised here
    virtual void EnterRoom(const std::string& room_id, const std::string& user_id) = 0;
    virtual void ExitRoom() = 0;
    virtual bool IsRoomEntered() const = 0;
    virtual void EnableMic(bool is_enabled) = 0;
    // Disabled, with the device free for others when this returns.
    virtual void ReleaseMic() { EnableMic(false); }
    virtual int32_t GetMicState() const = 0;
    virtual void EnableSpeaker(bool is_enabled) = 0;
    virtual int32_t GetSpeakerState() const = 0;
    virtual void SetMicVolume(float value) = 0;  // 0 to 1
    virtual void SetSpeakerVolume(float value) = 0;
    virtual void AddAudioBlackList(const std::string& user_id) = 0;
    virtual void RemoveAudioBlackList(const std::string& user_id) = 0;
    virtual int32_t GetOthersVolume(const std::string& open_id) const = 0;

    engine::Signal<int32_t> OnEnterRoomComplete;  // 0: it's entered; else why not, as the server's refusals
    engine::Signal<> OnExitRoomComplete;          // also when it ends by itself
    engine::Signal<> OnMicRefused;                // there is none, or others have it
    engine::Signal<E_ROOM_VOICE_EVENT, const std::vector<std::string>&> OnStateUpdate;
};

// Where nothing carries voices: nobody ever enters a room.
class GameVoiceRuntimeNoVoice final : public IGameVoiceRuntime {
  public:
    void Init() override {}
    void EnterRoom(const std::string&, const std::string&) override {}
    void ExitRoom() override {}
    bool IsRoomEntered() const override { return false; }
    void EnableMic(bool) override {}
    int32_t GetMicState() const override { return 0; }
    void EnableSpeaker(bool) override {}
    int32_t GetSpeakerState() const override { return 0; }
    void SetMicVolume(float) override {}
    void SetSpeakerVolume(float) override {}
    void AddAudioBlackList(const std::string&) override {}
    void RemoveAudioBlackList(const std::string&) override {}
    int32_t GetOthersVolume(const std::string&) const override { return 0; }
};

}  // namespace game
