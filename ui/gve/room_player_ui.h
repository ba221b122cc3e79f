#pragma once

#include "ui/rooms/room_screen.h"

namespace game {

// The room of those who fight side by side: also what a victory costs.
class RoomPlayerUI final : public RoomScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<SceneObject> current_energy_gob;
    Widget<Text> current_energy_text;
    Widget<Button> buy_power_button;
    Widget<Text> cost_energy_text;

  protected:
    void Refresh(const RoomView& room) override;

  private:
    void SetEnergy();
};

}  // namespace game
