#pragma once

#include <cstdint>
#include <vector>

#include "net/messages/chat_records.h"
#include "ui/rooms/room_voice_buttons.h"

namespace game {

// The voice buttons of a raid, whose players wait in one room after the other and go on talking. Scripts show
// them, and hear the state of each player.
class RaidVoiceUI : public RoomVoiceButtons {
  public:
    void OnShow() override;

    void SetVoiceData(int32_t room_id, int32_t player_list_count, bool is_next_room);
    void RefreshVoiceData(int32_t room_id, int32_t player_list_count);
    // Keeps the microphone as it was, when the player comes from another room of the raid.
    void InitVoiceState();
    int32_t GetVoiceStateBySessionId(int32_t session_id) const;  // 0 for whoever hasn't said anything

  protected:
    int32_t RoomId() const override { return room_id_; }

  private:
    static void UpdateMyMicState();
    void OnSyncVoiceStates(const S2C_SyncVoiceStates& message);

    int32_t room_id_ = 0;
    bool is_next_room_ = false;
    std::vector<S2C_SyncVoiceState> voice_states_;
};

}  // namespace game
