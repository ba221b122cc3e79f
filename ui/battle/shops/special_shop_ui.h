#pragma once

#include <array>
#include <cstdint>

#include "ui/battle/heroes/battle_hero_face.h"
#include "ui/battle/hud/cost_view.h"
#include "ui/battle/hud/own_player_view.h"

namespace game {

class SpecialShopUI;

class SpecialShopItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(int32_t skin, bool is_chosen);

    Widget<SpecialShopUI> specialShopUI;  // around it
    Widget<BattleHeroFace> face;
    Widget<CostView> cost;
    Widget<class MergeMark> level_up;
    Widget<Button> operation_button;  // opens his details

  private:
    void OnClickSelect();
    void OpenOperation();
};

// Four heroes of whom the player may buy one, once in a battle.
class SpecialShopUI : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }
    // Chooses a hero; the same one again drops the choice.
    void OnItemSelected(int32_t skin);

    Widget<SceneObject> window_gob;
    Widget<Button> close_button, btn_buy;
    std::array<Widget<SpecialShopItem>, 4> shopItems;

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    void BuySpecialHero();

    int32_t choose_skin_id_ = -1;
};

// Opens the special shop; hidden when that has no heroes.
class SpecialShopButton : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<Button> btn_open_special_shop;

  protected:
    void Refresh(const PlayerInGameVO& me) override;
};

}  // namespace game
