#pragma once

#include <cstdint>
#include <vector>

#include "ui/players/player_icon_item.h"

namespace game {

// One side of a duel: its player, and the health of its crystal.
class DuelSide : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnStep() override;

    void SetData(bool is_blue);

    std::vector<Widget<PlayerIconItem>> icon_items{2};
    Widget<Text> name_text;  // "we" or "they"
    Widget<Text> enemy_limit_text;
    Widget<ProgressBar> enemy_limit_bar;

  private:
    void ShowLoss() const;

    bool is_blue_ = true;
    bool is_own_ = true;
    int32_t hp_ = -1;  // as last shown
};

// Both sides of a duel, with the waves between them. The own side comes first.
class DuelSidesUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<DuelSide> own_side, other_side;
    Widget<SceneObject> red_tip;  // once, when little is left of the own crystal

  private:
    void HpChange();

    bool is_warned_ = false;
};

}  // namespace game
