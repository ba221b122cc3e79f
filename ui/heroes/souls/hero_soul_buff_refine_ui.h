#pragma once

#include <cstdint>

#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/heroes/soul_rows.h"
#include "ui/rewards/currency_item.h"

namespace game {

// A buff before or after purifying.
class HeroSoulBuffRefineItem : public SoulBuffRow {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    struct Shown {
        SoulBuffRow::Shown place;
        bool is_chosen = false;
        int32_t gain = 0;         // of its score
        Callback<void()> choose;  // of those before
    };
    void SetData(const Shown& shown);
    // Plays on a buff that has just been purified.
    void ShowRuneEffect() { StartRoutine(Flash(rune_effect)); }

    Widget<ChosenRing> choose_gob, rune_effect;
    Widget<Picture> arrow;  // from the buff as it was before
    Widget<Text> add_score_text;
    Widget<Button> button_choose;

  private:
    Callback<void()> choose_;
};

// Makes a red buff better, step by step, until none is better.
class HeroSoulBuffRefineUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t hero_id, int32_t soul_index);
    void Close() { Object().SetActive(false); }
    void ChooseBuff(int32_t buff_index);

    engine::Template<HeroSoulBuffRefineItem> old_item, new_item;
    Widget<SceneObject> full_score_gob;
    Widget<CurrencyItem> refine_cost_1_item, refine_cost_2_item, refine_cost_3_item;
    Widget<Button> refine_button, close_button;

  private:
    void Draw();
    void UpdateCostInfo();
    void RefineClick();
    void Refresh();
    SoulState Stored() const;

    int32_t hero_id_ = 0, soul_index_ = 0, soul_id_ = 0;
    int32_t choose_buff_index_ = 0;
    SoulState before_, now_;
    bool is_enough_ = false;
    RowPool<HeroSoulBuffRefineItem> old_item_list_, new_item_list_;
};

}  // namespace game
