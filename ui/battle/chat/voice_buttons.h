#pragma once

#include "ui/base/basic_ui_screen.h"

namespace game {

struct S2C_SyncVoiceStates;

// The player's microphone and what he hears of his team mates. Seen where something carries voices.
class VoiceButtons : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    Widget<Button> mic_button, speaker_button;  // gold while they are on

  private:
    // False when nobody is there to talk to.
    static bool TryOpenVoice();
    static void SwitchMic();
    static void SwitchSpeaker();
    void Draw();
    static void OnSyncVoiceStates(const S2C_SyncVoiceStates& message);
    static void OnMemberTalks(int32_t session_id, bool talks);
};

}  // namespace game
