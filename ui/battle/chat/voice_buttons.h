#pragma once

#include "ui/base/basic_ui_screen.h"

namespace game {

struct S2C_SyncVoiceStates;

// Buttons for the player's microphone, and for hearing those with whom he has come.
class VoiceButtons : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;
    // Whether the player fights beside or against friends, on the server.
    static bool AreThere();

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    Widget<Button> mic_button, speaker_button;  // gold while they are on

  private:
    // Opens the microphone. False when nobody is there to talk to.
    static bool TryOpenVoice();
    static void SwitchMic();
    static void SwitchSpeaker();
    void Draw();
    static void OnSyncVoiceStates(const S2C_SyncVoiceStates& message);
    static void OnMemberTalks(int32_t session_id, bool talks);
};

}  // namespace game
