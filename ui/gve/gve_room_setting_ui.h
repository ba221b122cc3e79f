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
EVENT(GVE_ROOM_UPDATE_LEVEL, int32_t)  // which one the leader has chosen
}

struct S2C_Lobby_Error;

// The leader renames his room, and says who may come in, and where there are several bosses, which one they
// fight. The same for all modes in which he can.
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

    std::vector<int32_t> levels_;  // as they are offered
    int32_t level_ = 0;
    bool is_update_password_ = false;  // he has touched the field
};
using MGVERoomSettingUI = GVERoomSettingUI;
using YLQYRoomSettingUI = GVERoomSettingUI;
using BSYZRoomSettingUI = GVERoomSettingUI;

}  // namespace game
