#pragma once

#include <cstdint>

#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/rewards/reward_item.h"

namespace game {

// A piece of a pet's equipment, in a small square.
class PrePareForWarPetEquipItem final : public RewardItem {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData(const ItemAnyInfo& info);

    Widget<Text> star_text;  // how many an accessory has
};
using PetPrepareEquipSuitItemIcon = PrePareForWarPetEquipItem;

class PetPrepareEquipSuitItem final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(int32_t idx);  // from 0

    Widget<Text> suitNum;
    engine::Template<PetPrepareEquipSuitItemIcon> icon_template;
    Widget<SceneObject> goUsing;
    Widget<Text> txtNoEquip;
    Widget<Button> btnUse;

  private:
    void Use();

    int32_t suit_ = 0;  // from 1
    RowPool<PetPrepareEquipSuitItemIcon> icons_;
};

// The sets of equipment that the player's pet can wear.
class PetPrepareEquipSuitUI final : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open() { Object().SetActive(true); }
    void Close() { Object().SetActive(false); }

    engine::Template<PetPrepareEquipSuitItem> suit_template;
    Widget<Button> close_button;

  private:
    void Refresh();

    RowPool<PetPrepareEquipSuitItem> suits_;
};

}  // namespace game
