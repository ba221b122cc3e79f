#pragma once

#include "ui/rooms/room_screen.h"
#include "ui/tower/heroes/tower_war_hero_ui.h"

namespace game {

// The room of two who climb the tower together: before the climb, and before a battle that needs both. Then
// it also has the heroes of the climb.
class TowerRoomPlayerUI final : public RoomScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<Text> level_name, level_desc;
    Widget<Button> war_hero_button;
    Widget<TowerWarHeroUI> warHeroUI;

  protected:
    void Refresh(const RoomView& room) override;
};

}  // namespace game
