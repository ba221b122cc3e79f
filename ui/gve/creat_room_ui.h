#pragma once

#include <cstdint>
#include <string>

#include "engine/ui/input_field.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// Opens a room for a level, with a password or for everybody. For a weekly level it tells how many attempts
// are left.
class CreatRoomUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Opens a room at once, without showing this screen.
    static void CreatRoom(int32_t level, const std::string& password);

    void Open(int32_t level);
    void Close() { Object().SetActive(false); }

    Widget<Text> room_chapter, room_name;
    Widget<engine::InputField> room_password;
    Widget<SceneObject> week_challenge_gob;
    Widget<Text> week_challenge_count_text;
    Widget<Button> creat_room_button, close_button;

  private:
    void SetCreatState();  // nobody presses twice

    int32_t level_ = 0;
};
using CreatRoomWeekUI = CreatRoomUI;

}  // namespace game
