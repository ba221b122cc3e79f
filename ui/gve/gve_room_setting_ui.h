#pragma once

#include "app/rooms/room_view.h"
#include "engine/ui/input_field.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

struct S2C_Lobby_Error;

// The leader renames his room, and says who may come in. The same for all modes in which he can.
class GVERoomSettingUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const RoomView& room);
    void Close() { Object().SetActive(false); }

    Widget<Text> room_id, room_chapter_name;
    Widget<engine::InputField> room_name, room_password;
    Widget<Button> btn_update, btn_close;

  private:
    void UpdateData();
    void OnSelect();

    int32_t level_ = 0;
    bool is_update_password_ = false;  // he has touched the field
};
using MGVERoomSettingUI = GVERoomSettingUI;
using YLQYRoomSettingUI = GVERoomSettingUI;

}  // namespace game
