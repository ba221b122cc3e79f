#pragma once

#include "ui/rooms/room_voice_buttons.h"

namespace game {

struct S2C_SyncVoiceStates;

// The same in a battle, for those with whom the player has come.
class VoiceButtons : public RoomVoiceButtons {
  public:
    static constexpr bool starts_hidden = true;
    // Whether the player fights beside friends, on the server.
    static bool AreThere();

    void OnShow() override;
    void OnHide() override;

  protected:
    bool Enter() const override;

  private:
    static void OnSyncVoiceStates(const S2C_SyncVoiceStates& message);
};

}  // namespace game
