#pragma once

#include <cstdint>

#include "ui/battle/hud/own_player_view.h"

namespace game {

// Opens and closes the backpack, and tells how much is in it. The button makes room for the bin while
// something is dragged.
class EquipmentButton : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void OnStep() override;

    // Whether a stone for formations has come since the player last looked at them.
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

    bool has_new_anima_ = false;
    bool has_new_items_ = false;  // the player hasn't opened the backpack since
    int32_t count_ = 0;
};

}  // namespace game
