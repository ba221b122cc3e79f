#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "config/constants/game_mode.h"
#include "engine/ui/input_field.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

struct RoomRules;

// The number of a room that the player has typed.
std::optional<int32_t> RoomNumberIn(const engine::InputField& field);

// Opens a room of a mode, with a password or for everybody. Where rooms have names, the player gives it one.
class CreateRoomPopUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(GameMode mode, int32_t level);
    void Close() { Object().SetActive(false); }

    Widget<engine::InputField> room_name, room_password;
    Widget<Button> creat_room_button, close_button;

  private:
    void CreatRoom();

    const RoomRules* rules_ = nullptr;
    int32_t level_ = 0;
};
using BSYZCreateRoomPopUI = CreateRoomPopUI;
using MGVECreateRoomPopUI = CreateRoomPopUI;

// Joins any room of a level, or one by its number.
class JoinRoomUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(GameMode mode, int32_t level);
    void Close() { Object().SetActive(false); }
    // Joins any room of a level without opening this screen. The button is locked until the answer.
    static void QuickJoin(GameMode mode, int32_t level, const Widget<Button>& button);

    Widget<engine::InputField> room_id_input, room_password_input;
    Widget<Button> btn_quick, btn_join, btn_close;

  private:
    void JoinRoom();

    GameMode mode_{};
    int32_t level_ = 0;
};
using BSYZJoinRoomUI = JoinRoomUI;
using MGVEJoinRoomUI = JoinRoomUI;

}  // namespace game
