#pragma once

#include <cstdint>

#include "config/constants/game_mode.h"
#include "engine/ui/input_field.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

struct S2C_Lobby_Error;

// A room of a list or of a line of the chat, whatever its mode.
struct RoomDoor {
    GameMode mode = GameMode::gve;
    int32_t room_id = 0;
    int32_t level = 0;
    bool has_password = false;
    bool is_new_room = false;
    bool asks_leader = false;  // who lets others in himself
};
// The player wants to come in. He's told why he can't, or asked for what is needed.
void AskToJoin(const RoomDoor& door);

// The door of a room with a password. It stays until that is right.
class RoomPasswordUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // The action follows when the player is in.
    void OpenPassword(int32_t room_id, GameMode game_mode, const Callback<void()>& action = {});
    void ClosePassword();
    void Close();

    // What becomes of all joins, for the handlers of every mode: he is in, or reads why not, here while he is
    // at the door.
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

// A question about a room for players who are new to the game: whoever comes in helps them.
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

// Before the player comes in: how often he can still help.
class NewRoomJoinTipUI final : public NewRoomTip {
  public:
    void Open(int32_t room_id, bool has_password, GameMode game_mode);
};
// Before he makes somebody else its leader.
class NewRoomTransferTipUI final : public NewRoomTip {
  public:
    void Open(int32_t session_id);
};
// What such a room is.
class NewRoomTipUI final : public NewRoomTip {
  public:
    void Open();
};

}  // namespace game
