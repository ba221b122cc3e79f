#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/ui/input_field.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// Opens a room on a level of the abyss: with a password or for everybody, and for those who come by
// themselves or for those who ask first. Where a key opens a door, the room follows when that has closed
// behind the player.
class EndlessCreatRoomUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t level, bool is_play_animton, bool secret_flag);
    void Close() { Object().SetActive(false); }
    void ChooseLevel(int32_t level);
    void CreatRoom();
    // Sends what was chosen when the player pressed: once.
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
