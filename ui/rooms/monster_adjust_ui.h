#pragma once

#include <cstdint>

#include "ui/base/basic_ui_screen.h"

namespace game {

struct RoomRules;
struct RoomView;

// The leader of a room can make its battle shorter here.
class MonsterAdjustUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const RoomRules& rules, const RoomView& room);
    void Close() { Object().SetActive(false); }

    Widget<Toggle> enemy_interval_toggle, enemy_speed_toggle;
    Widget<Button> confirm_button, close_button;

  private:
    const RoomRules* rules_ = nullptr;
    int32_t room_id_ = 0;
};

}  // namespace game
