#pragma once

#include <cstdint>

#include "config/records/shared.h"
#include "ui/heroes/hero_face.h"
#include "ui/lists/list_adapter.h"

namespace game {

// One of the heroes whom the player may choose.
class BattlePassSelectHeroItem : public HeroFace {
  public:
    struct SelectHeroModel {
        ItemRewardConfigVO hero;
        int32_t index = 0;
        bool is_chosen = false;
    };
    void SetData(const SelectHeroModel& shown);
    void OnClickAction() override { OnClickSelect(); }
    void OnClickSelect();

  private:
    int32_t index_ = -1;
};
struct BattlePassSelectHeroGridAdapter
    : GridOf<BattlePassSelectHeroItem::SelectHeroModel, BattlePassSelectHeroItem> {};

// The player chooses the hero that a level of the paid pass brings.
class BattlePassSelectHeroUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    void Open();
    void Close() { Object().SetActive(false); }

    Widget<Button> close_button, btn_sure;
    Widget<BattlePassSelectHeroGridAdapter> selectGridAdapter;

  private:
    void UpdateSelectHero(int32_t index);
    void FillHeroes();
    void Sure();

    int32_t selectHeroIndexID_ = -1;
};

}  // namespace game
