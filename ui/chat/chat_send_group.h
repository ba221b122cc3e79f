#pragma once

#include <cstdint>
#include <string>

#include "app/chat/chat_sender.h"
#include "engine/ui/input_field.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/chat/chat_emoji_ui.h"
#include "ui/chat/chat_talk_ui.h"

namespace game {

// A face that smiles.
class SmileFace final : public engine::Graphic {
  protected:
    void Paint(const engine::Sheet& sheet) override;
};

// The player types a line, speaks it, or chooses an emoji, and sends it to the readers of the open page.
class ChatSendGroup : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    // None, as its window does when it closes: then nothing is open over it either.
    void SetAddress(const ChatAddress& address);
    // What he has said aloud comes into the box: he may mend it before he sends it.
    void TakeText(int32_t code, const std::string& path, const std::string& url, const std::string& text);

    Widget<engine::InputField> inputField;
    Widget<Button> emoji_button;
    Widget<SmileFace> smile;
    Widget<Button> talk_button, talk_to_text_button, world_laba_button, send_button;
    Widget<Text> left_cdtime_txt;
    Widget<ChatEmojiUI> emojiUI;
    Widget<ChatTalkUI> talk_obj;

  private:
    bool HasReader() const;
    void ShowInput();
    void ListenToTalkButtons();
    void SendMessage();
    void SendEmoji(const EmojiGifVO& emoji);
    // True when the line is sent, or can never be; false when it's only too early for it.
    bool Say(const ChatSaying& saying);

    ChatAddress address_;
};

}  // namespace game
