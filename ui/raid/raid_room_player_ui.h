#pragma once

#include <array>
#include <cstddef>

#include "ui/gve/gve_room_setting_ui.h"
#include "ui/rooms/room_screen.h"

namespace game {

// The room of a raid. It has several parts, which fight at the same time; one of them is shown. Each player
// chooses his seat.
class RaidRoomPlayerUI final : public RoomScreen {
  public:
    static constexpr size_t most_parts = 3;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<Text> level_name, level_desc, reward_note;
    std::array<Widget<Button>, most_parts> part_buttons;  // with how many are there
    Widget<Button> btn_open_room_setting;                 // for the leader
    Widget<GVERoomSettingUI> roomSettingUI;

  protected:
    void Refresh(const RoomView& room) override;

  private:
    void ShowPart(size_t part);

    size_t part_ = 0;      // the part that is shown
    size_t own_part_ = 0;  // where the player was the last time
};

}  // namespace game
