#pragma once

#include <cstdint>
#include <vector>

#include "app/rooms/room_view.h"
#include "base/event.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/input_field.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

namespace EVENT_DEFINE {
EVENT(GVE_ROOM_UPDATE_LEVEL, int32_t)  // the leader has chosen another level
}

struct S2C_Lobby_Error;

// The leader renames his room and sets its password; where there are several bosses, he also chooses one.
// Shared by all modes whose rooms can be changed.
class GVERoomSettingUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const RoomView& room);
    void Close() { Object().SetActive(false); }

    Widget<Text> room_id, room_chapter_name;
    Widget<SceneObject> level_gob;
    Widget<engine::DropDown> dropdown;  // of bosses
    Widget<engine::InputField> room_name, room_password;
    Widget<Button> btn_update, btn_close;

  private:
    void UpdateData();
    void OnSelect();
    void UpdateChooseLevel(int option);

    std::vector<int32_t> levels_;  // levels in the order of the options
    int32_t level_ = 0;
    bool is_update_password_ = false;  // the leader has touched the field for the password
};
using MGVERoomSettingUI = GVERoomSettingUI;
using YLQYRoomSettingUI = GVERoomSettingUI;
using BSYZRoomSettingUI = GVERoomSettingUI;

}  // namespace game
