#pragma once

#include "ui/heroes/skins/skin_shop_item.h"

namespace game {

// In place of the shop for skins, which is a script.
class SkinShelf : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();

    Widget<Button> close_button;
    Widget<SkinShopGridAdapter> skin_grid;

  private:
    void Fill();
};

}  // namespace game
