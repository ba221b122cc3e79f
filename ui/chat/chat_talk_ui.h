#pragma once

#include "app/chat/chat_sender.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/chat/voice_wave.h"

namespace game {

// How loud the player is.
class SoundRecordAnimationUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    Widget<VoiceWave> animationObj;

  private:
    void Move();
};

// What is seen while the player speaks into the chat: as long as he holds a button, but no more than ten
// seconds. Who pulls away from the button has said nothing.
class ChatTalkUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnHide() override;
    void OnStep() override;

    // Of the button, and for whom he speaks.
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
