#pragma once

#include <cstdint>
#include <string>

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

// Shown while the player speaks into the chat: as long as he holds a button, but no more than ten seconds.
// His voice is sent, unless he pulls away from the button; or, with another button, what he says becomes
// text.
class ChatTalkUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;
    void OnStep() override;

    // The player presses the button, and speaks to `to`.
    void TalkDown(const ChatAddress& to);
    void TalkExit();
    void TalkUp();
    // The one for text. Wherever he pulls to, it's there when he lets go.
    void TalkToTextDown(const ChatAddress& to);
    void TalkToTextUp();

    // The latest file whose text is still to come; empty: nobody waits for one.
    std::string awaited_text;

    Widget<SoundRecordAnimationUI> talk_down_animation_ui, talk_to_text_go_animation_ui;
    Widget<Text> leftTime_Text;
    Widget<SceneObject> talk_down, talk_up;  // what happens when he lets go: it's sent, or it isn't
    Widget<SceneObject> talk_to_text_go;     // the same, until there are words
    Widget<Text> text_talk_to;

  private:
    enum class Then { Sent, Dropped, Text };

    void Begin(const ChatAddress& to, Then then);
    void StartRecording();
    void Show(Then then);
    void ShowWords(const std::string& text);
    void End(bool is_kept);

    bool isdown_ = false;
    Then then_ = Then::Sent;
    double down_time_ = 0;  // by the clock's real time
    ChatAddress to_;
};

}  // namespace game
