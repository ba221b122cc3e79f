#pragma once

#include "ui/base/basic_ui_screen.h"

namespace game {

// Buttons for the player's microphone and speaker in a room. Others are for battles and raids.
class RoomVoiceButtons : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    // The number of players in the room: the microphone closes when the player has been alone for a while.
    void SetMembers(int32_t members);

    Widget<Button> mic_button, speaker_button;  // gold while they are on

  protected:
    virtual int32_t RoomId() const;
    // False when nobody is there to talk to.
    virtual bool Enter() const;
    // The same; the player is told so.
    bool TryOpenVoice() const;

  private:
    void SwitchMic();
    void SwitchSpeaker();
    void Draw();

    int32_t members_ = 0;
};

}  // namespace game
