#pragma once

#include <array>
#include <cstdint>

#include "ui/battle/hud/cost_view.h"
#include "ui/battle/hud/own_player_view.h"

namespace game {

// A tower on offer: it pays once so many enemies have fallen. Touching it builds it.
class GoldTowerItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(int32_t level);

    Widget<Button> btn_choose;
    Widget<Text> txt_name, txt_desc;
    Widget<CostView> cost;

  private:
    void BuyGoldTower();

    int32_t gold_tower_level_ = -1;
};

// All towers that the player may build.
class GoldTowerUI : public OwnPlayerView {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }

    Widget<Button> close_button;
    std::array<Widget<GoldTowerItem>, 4> goldTowerItems;

  protected:
    void Refresh(const PlayerInGameVO& me) override;
};

// Opens them. With a tower it counts the enemies who are still to fall.
class GoldTowerButton : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<Button> gold_tower_obj;
    Widget<Picture> tower_icon;
    Widget<Text> killed_monsters_number;

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    static void ShowTowers();
};

}  // namespace game
