#pragma once

#include <cstdint>

#include "config/constants/game_mode.h"
#include "engine/ui/input_field.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

struct S2C_Lobby_Error;

// A room that the player wants to join, from a list or from the chat.
struct RoomDoor {
    GameMode mode = GameMode::gve;
    int32_t room_id = 0;
    int32_t level = 0;
    bool has_password = false;
    bool is_new_room = false;
    bool asks_leader = false;  // the leader decides who may join
};
// Joins a room, or tells the player why he can't. Asks for a password if one is needed.
void AskToJoin(const RoomDoor& door);

// Asks for the password of a room, until it's right.
class RoomPasswordUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // `action` is called when the player has joined.
    void OpenPassword(int32_t room_id, GameMode game_mode, const Callback<void()>& action = {});
    void ClosePassword();
    void Close();

    // Handlers for the answer to any request to join. A refusal is shown here while the dialog is open.
    static void JoinFinished();
    static void JoinRefused(const S2C_Lobby_Error& error);

    Widget<Text> room_text, error_text;
    Widget<engine::InputField> password_input;
    Widget<Button> join_button, close_button;

  private:
    void JoinRoom();

    int32_t room_id_ = -1;
    GameMode game_mode_ = GameMode::gve;
    Callback<void()> action_;
};

// Base of the questions about rooms for new players, in which others help them.
class NewRoomTip : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Close() { Object().SetActive(false); }

    Widget<Text> desc_text;
    Widget<Button> cancel_button, ok_button;

  protected:
    void Ask(std::string_view text, int32_t number, const Callback<void()>& agreed);

  private:
    Callback<void()> agreed_;
};

// Shown before a player joins such a room: how often he can still help.
class NewRoomJoinTipUI final : public NewRoomTip {
  public:
    void Open(const RoomDoor& door);
};
// Shown before the leader hands the room over.
class NewRoomTransferTipUI final : public NewRoomTip {
  public:
    void Open(int32_t session_id);
};
// Explains such rooms.
class NewRoomTipUI final : public NewRoomTip {
  public:
    void Open();
};

}  // namespace game
