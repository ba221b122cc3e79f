#pragma once

#include "ui/base/basic_ui_screen.h"

namespace game {

// The player's microphone and speaker while he waits in a room. Where nothing carries voices they aren't
// seen.
class RoomVoiceButtons : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // How many are there: who is left alone for a while talks to nobody.
    void SetMembers(int32_t members);

    Widget<Button> mic_button, speaker_button;  // gold while they are on

  protected:
    virtual int32_t RoomId() const;
    // False, and he reads why, when nobody is there to talk to.
    bool TryOpenVoice() const;

  private:
    void SwitchMic();
    void SwitchSpeaker();
    // Who talks here goes on there.
    static void KeepForBattle();
    void Draw();

    int32_t members_ = -1;  // nobody has told yet
};

}  // namespace game
