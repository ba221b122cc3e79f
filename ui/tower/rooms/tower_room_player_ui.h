#pragma once

#include "ui/rooms/room_screen.h"
#include "ui/tower/heroes/tower_war_hero_ui.h"

namespace game {

// The room of two players who climb together, before the climb and before battles that need both. For a
// battle it also lists the heroes of the climb.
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
