#pragma once

#include <cstdint>
#include <string>

#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/row_pool.h"

namespace game {

class PlayerInGameVO;
struct Bond;

// A bond that a hero can be a part of. A touch tells what each of its heroes gets.
class ShopOperationFetterItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const Bond& bond);

    Widget<Button> btn_click;
    Widget<Text> fetter_name, ready_count_text;
    Widget<Text> members_text;  // their names, pale while they aren't on the field
    int32_t owner = 0;          // of the heroes; nobody: the own player

  private:
    void OpenTips() const;

    std::string fetter_id_;
};
using ShareFetterItem = ShopOperationFetterItem;
using GveFetterIconItem = ShopOperationFetterItem;

// All bonds of one hero, side by side.
class HeroBonds : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    // Shows the bonds of this hero, and which of their heroes the owner has on the field. Hides without any.
    void Show(int32_t skin, const PlayerInGameVO& owner);

    engine::Template<ShopOperationFetterItem> fetter_template;

  private:
    RowPool<ShopOperationFetterItem> shopOperationFetterItems_;
};

}  // namespace game
