#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "ui/lists/list_adapter.h"
#include "ui/team_preparation/team_editor.h"

namespace game {

class BattleArrayEditUI;

// The list of all heroes of the season. A touch lets a hero join the team, or leave it.
class BattleArrayPoolUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }
    // Fills the list: heroes of the team first, then those that the player owns, then the rarest. With
    // `is_sort` false nobody moves, so that a hero who was touched stays where he is.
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

// A hero of the team without a pad. He can be dragged onto one; a touch takes him out of the team.
class BattleArrayEditItem : public HeroFace {
  public:
    void OnShow() override;

    void SetData(int32_t hero);

  private:
    int32_t choose_id_ = -1;
};
struct BattleArrayHeroListAdapter : ListOf<int32_t, BattleArrayEditItem> {};

}  // namespace game
