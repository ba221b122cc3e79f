#pragma once

#include <cstdint>
#include <vector>

#include "app/stores/belongings/item_any_info.h"
#include "engine/templates/fields.h"
#include "ui/base/quality_frame.h"
#include "ui/base/row_pool.h"
#include "ui/tips/jump_info_ui.h"

namespace game {

// One of the things that heroes need to grow.
class HeroGetItemTypeUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const ItemAnyInfo& info, bool is_chosen);

    Callback<void(const ItemAnyInfo& info)> chosen;

    Widget<Picture> icon;
    Widget<Text> name_text;
    Widget<Button> choose_button;

  private:
    ItemAnyInfo info_;
};

// Opens when the player has too little of something: tells how much is missing and where to get it, and lists
// all else that heroes need.
class HeroGetItemTipsUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const ItemAnyInfo& info);
    void Close() { Object().SetActive(false); }
    void ChooseItem(const ItemAnyInfo& info);
    // Opens the screen; the handler of "SHOW_GET_ITEM_TIPS".
    static void Tell(const ItemAnyInfo& info);

    engine::Template<HeroGetItemTypeUI> item_template;
    Widget<QualityFrame> colour;
    Widget<Picture> icon;
    Widget<Text> name_text, num_text, desc_text;
    Widget<JumpInfoUI> jumpInfoUI;
    Widget<Button> outside_button, close_button;

  private:
    RowPool<HeroGetItemTypeUI> items_;
    std::vector<ItemAnyInfo> things_;
};

// Lists where the player can get a hero whom he hasn't got.
class HeroGetTipsUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const std::vector<int32_t>& jumps) {
        Object().SetActive(true);
        iumpInfoUI->SetData(jumps);
    }
    void Close() { Object().SetActive(false); }

    Widget<JumpInfoUI> iumpInfoUI;
    Widget<Button> close_button;
};

}  // namespace game
