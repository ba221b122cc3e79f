#pragma once

#include <cstdint>

#include "ui/battle/hud/own_player_view.h"

namespace game {

// Opens and closes the backpack, and tells how much is in it. It comes with the first item. The bin takes its
// place.
class EquipmentButton : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void OnStep() override;

    // A stone for formations has come, and the player hasn't looked at them since.
    bool HasNewAnima() const { return has_new_anima_; }

    Widget<SceneObject> bg_gob;
    Widget<Button> open_button;
    Widget<Text> equipment_backpack_count;

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    static void OpenEquipment();
    void SetAnimaRedDot(bool is_new);
    void ShowNews();

    bool is_needed_ = false;  // from the first item on
    bool has_new_anima_ = false;
    bool has_new_items_ = false;  // the player hasn't opened the backpack since
    int32_t count_ = 0;
};

}  // namespace game
