#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/ui/input_field.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// Opens a room for a level of the abyss: with a password or without, and for everybody or only for players
// who ask first. Where a key opens a door, the room is made when the door has closed behind the player.
class EndlessCreatRoomUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t level, bool is_play_animton, bool secret_flag);
    void Close() { Object().SetActive(false); }
    void ChooseLevel(int32_t level);
    void CreatRoom();
    // Sends the choice that the player had made when he pressed the button; further calls do nothing.
    void EndlessCreateRoom();

    Widget<Text> room_chapter;
    Widget<SceneObject> secret_obj;
    Widget<engine::InputField> room_password;
    Widget<SceneObject> join_gob;
    Widget<Toggle> quick_toggle, apply_toggle;
    Widget<Button> creat_room_button, close_button;

  private:
    void CheckQuick(bool on);
    void CheckApply(bool on);

    int32_t level_ = 0;
    bool is_play_animton_ = false, is_select_apply_flag_ = false;
    struct Wanted {
        int32_t level;
        std::string password;
        bool is_by_application;
    };
    std::optional<Wanted> wanted_;
};

}  // namespace game
