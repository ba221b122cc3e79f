#pragma once

#include "app/chat/chat_sender.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/chat/voice_wave.h"

namespace game {

// Bars that show how loud the player speaks.
class SoundRecordAnimationUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    Widget<VoiceWave> animationObj;

  private:
    void Move();
};

// Shown while the player speaks into the chat: as long as he holds the button, but no more than ten seconds.
// If he pulls away from the button, nothing is sent.
class ChatTalkUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnHide() override;
    void OnStep() override;

    // The player presses the button, and speaks to `to`.
    void TalkDown(const ChatAddress& to);
    void TalkExit();
    void TalkUp();

    Widget<SoundRecordAnimationUI> talk_down_animation_ui;
    Widget<Text> leftTime_Text;
    Widget<SceneObject> talk_down, talk_up;  // what happens when he lets go: it's sent, or it isn't

  private:
    void StartRecording();
    void Show(bool is_sent);
    void End(bool is_sent);

    bool isdown_ = false;
    double down_time_ = 0;  // by the clock's real time
    ChatAddress to_;
};

}  // namespace game
