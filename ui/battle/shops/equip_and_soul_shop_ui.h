#pragma once

#include "ui/battle/shops/equip_shop_ui.h"
#include "ui/battle/shops/gold_tower_ui.h"
#include "ui/battle/shops/soul_shop_ui.h"

namespace game {

// The shops of a battle for everything but heroes, behind one button. A mode has the shops whose commands it
// knows.
class EquipAndSoulShopUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }
    void SetChosedUI(int tab);

    // Whether the battle has any of these shops.
    static bool IsThere();
    static bool SellsBoxes();

    Widget<SceneObject> window_gob;
    Widget<Button> btn_equip, btn_soul, btn_gold_tower, btn_close;
    Widget<EquipShopUI> equipShopUI;
    Widget<SoulShopUI> soulShopUI;
    Widget<GoldTowerUI> goldTowerUI;
};

class ShopButton : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    Widget<Button> soulshop_button;

  private:
    bool is_closed_ = false;
};

}  // namespace game
