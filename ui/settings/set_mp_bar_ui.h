#pragma once

#include <array>
#include <cstdint>

#include "base/event.h"
#include "base/ordered_set.h"
#include "ui/heroes/hero_face.h"
#include "ui/lists/list_adapter.h"

namespace game {

namespace EVENT_DEFINE {

EVENT(SET_MP_BAR_CHOOSE_HERO)         // others are marked
EVENT_FAMILY(CHANGE_SET_HERO_MP_BAR)  // a player has saved his choice: by his session id

}  // namespace EVENT_DEFINE

class SetMPBarPopUI;

// A hero in the list. If he's marked, his mana isn't shown in battles.
class SetMPBarItem : public HeroFace {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnClickAction() override;

    void SetData(int32_t hero);
    void SetChoose();

    Widget<SetMPBarPopUI> setMPBarPopUI;  // around it

  private:
    int32_t hero_id_ = 0;
};
struct SetMPBarGridAdapter : HoldingEnd<GridOf<int32_t, SetMPBarItem>> {};

// The player chooses the heroes whose mana isn't shown in battles.
class SetMPBarPopUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }

    void ChooseHero(int32_t hero);
    bool IsChooseHero(int32_t hero) const { return choose_hero_list_.Has(hero); }

    Widget<Button> button_close;
    Widget<Button> blue_button, purple_button, yellow_button, red_button;
    Widget<Text> count_text;
    Widget<Button> clean_button, choose_all_button, save_button;
    Widget<SetMPBarGridAdapter> setMPBarGridAdapter;

  private:
    static constexpr int32_t all_colours = -1;

    std::array<Widget<Button>, 4> ColourButtons() const;
    void ChooseColour(int32_t colour);
    void SetPage();
    void UpdateHeroList();
    void ShowChosen();
    void ChooseAllClick();
    void CleanClick();
    void SaveClick();

    int32_t choose_color_ = all_colours;
    std::vector<int32_t> hero_list_;
    tolvi::OrderedSet<int32_t> choose_hero_list_;
};

}  // namespace game
