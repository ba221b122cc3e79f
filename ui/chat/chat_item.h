#pragma once

#include <cstdint>
#include <string>

#include "app/chat/chat_lists.h"
#include "app/chat/chat_states.h"
#include "engine/ui/look.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/battle/chat/user_emoji_animation_ui.h"
#include "ui/chat/voice_wave.h"
#include "ui/players/player_icon_item.h"
#include "ui/players/title_icon_item.h"
#include "ui/rooms/chat_room_item.h"

namespace game {

// A line on a page, and when the one before it was said.
struct ChatRow {
    ChatLine line;
    int32_t last_time = 0;  // seconds
};

// The speaker of a line and the time: his face at the left, and above the bubble his name with the ornaments
// that he wears. The player himself is at the right.
class ChatSpeaker final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    // Returns where the bubble begins, in points from the top.
    float SetData(const ChatRow& row, float width);

    Widget<Text> timeText;
    Widget<PlayerIconItem> icon_item;
    Widget<Text> player_name;
    Widget<TitleIconItem> title_item;
    Widget<Picture> achieve_icon;  // in its place, for a title with a badge of its own
    Widget<Picture> guild_icon;    // where several guilds talk
    Widget<Text> guild_name;
};

// A line of the chat with whoever says it. Each kind of lines has a row of its own, which derives from this
// one, adds what stands in the bubble, and says how large that is.
class ChatItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData(const ChatRow& row);

    Widget<ChatSpeaker> speaker;
    Widget<engine::look::Panel> bg_icon;  // the bubble

  protected:
    // Fills the bubble, which can be `room` wide, and returns its size.
    virtual engine::Vec2 Fill(const ChatMessageVO& line, float room) = 0;
};

class ChatTextItem final : public ChatItem {
  public:
    void ListFields(engine::FieldList& list) override;

    Widget<Text> messageText;

  protected:
    engine::Vec2 Fill(const ChatMessageVO& line, float room) override;
};

class ChatGifItem final : public ChatItem {
  public:
    void ListFields(engine::FieldList& list) override;

    Widget<UserEmojiAnimationUI> emoji_animation;

  protected:
    engine::Vec2 Fill(const ChatMessageVO& line, float room) override;
};

// A voice, with its length.
class ChatTalkItem final : public ChatItem {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void OnStep() override;

    Widget<VoiceWave> voice_animation;
    Widget<Text> messageText;
    Widget<Button> talkButton;

  protected:
    engine::Vec2 Fill(const ChatMessageVO& line, float room) override;

  private:
    void ClickTalk();

    std::string record_file_name_, record_file_url_;
};

// A red packet for the player's guild.
class ChatRedPackItem final : public ChatItem {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    Widget<Text> messageText;
    Widget<Button> get_button, redpack_close;

  protected:
    engine::Vec2 Fill(const ChatMessageVO& line, float room) override;

  private:
    void RefreshRedPackState();

    std::string redpack_id_;
    StateWatch<RedpackStates, std::string> state_;
};

// A member of the player's guild asks for help with a task.
class ChatDispatchItem final : public ChatItem {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    Widget<Text> task_name;
    Widget<Button> help_button;
    Widget<SceneObject> btn_close;

  protected:
    engine::Vec2 Fill(const ChatMessageVO& line, float room) override;

  private:
    void RefreshState();

    int32_t session_id_ = 0;
    DispatchInfoVO task_;
    StateWatch<DispatchStates, std::string> state_;
};

// An invitation into the speaker's room.
class ChatNormalRoomItem final : public ChatItem {
  public:
    void ListFields(engine::FieldList& list) override;

    Widget<ChatRoomItem> room_item;

  protected:
    engine::Vec2 Fill(const ChatMessageVO& line, float room) override;
};
using ChatPvpRoomItem = ChatNormalRoomItem;

// A line for everybody on the server, as wide as the whole page.
class ChatHornItem final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData(const ChatRow& row);

    Widget<PlayerIconItem> icon_item;
    Widget<Text> player_name, messageText;
};

// A line without a speaker: one of the system, or a phrase of a battle.
class ChatSystemItem final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData(const ChatRow& row);

    Widget<Text> text;
};

}  // namespace game
