#pragma once

#include <array>
#include <cstdint>

#include "base/event.h"
#include "ui/battle/hud/cost_view.h"
#include "ui/battle/hud/own_player_view.h"

namespace game::EVENT_DEFINE {

EVENT(CHOOSE_GOLD_TOWER_LEVEL, int32_t)  // the tower whose price the player sees now

}  // namespace game::EVENT_DEFINE

namespace game {

// A tower that the player can build: it pays gold once so many enemies have fallen.
class GoldTowerItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(int32_t level, bool is_chosen);

    Widget<Button> btn_choose;
    Widget<Text> txt_name, txt_desc;
    Widget<CostView> cost;

  private:
    void Choose();

    int32_t gold_tower_level_ = -1;
};

// All towers that the player can build. He chooses one and pays for it. He has one at a time: until it has
// paid, it stands in their place.
class GoldTowerUI : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<SceneObject> no_gold_tower;
    std::array<Widget<GoldTowerItem>, 6> goldTowerItems;
    Widget<Button> buy_button;
    Widget<CostView> chosed_cost;
    Widget<SceneObject> has_gold_tower;
    Widget<Text> current_gold_name, current_gold_desc, killed_monsters_number;

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    void ShowOffers(const PlayerInGameVO& me);
    void Choosed(int32_t level);
    void BuyGoldTower();

    int32_t current_choosed_level_ = 0;
};

// The way to the towers; once one stands, it tells how many enemies still have to fall.
class GoldTowerButton : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;

    Widget<SceneObject> gold_tower_obj;
    Widget<Text> killed_monsters_number;
    Widget<ProgressBar> killed_monsters_number_progress;

  protected:
    void Refresh(const PlayerInGameVO& me) override;
};

}  // namespace game
