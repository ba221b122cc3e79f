#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "ui/base/row_pool.h"
#include "ui/lists/list_adapter.h"
#include "ui/team_preparation/team_editor.h"

namespace game {

class BattleArrayEditUI;

// All heroes of the season: whoever is touched joins the team, or leaves it.
class BattleArrayPoolUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }
    // Those of the team come first, then the player's own, then the rarest. Whoever joins or leaves stays
    // where he is until they are sorted again.
    void UpdateCardPoolList(bool is_sort);

    std::vector<int32_t> card_list;

    std::array<Widget<Button>, 4> colour_buttons;
    struct CardList : GridOf<int32_t, TeamHeroCard> {};
    Widget<CardList> card_pool_sv;
    Widget<Button> close_button;
    Widget<BattleArrayEditUI> editUI;

  private:
    void SetColour(int32_t colour);

    int32_t choose_color_ = -1;  // all
};

// Somebody of the team who has no pad yet: he's pulled onto one. Touched, he leaves the team.
class BattleArrayEditItem : public HeroFace {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(int32_t hero);

    Widget<BattleArrayEditUI> editUI;

  private:
    int32_t choose_id_ = -1;
};
using BattleArrayHeroListAdapter = RowPool<BattleArrayEditItem>;

}  // namespace game
