#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "ui/heroes/attribute_panel.h"
#include "ui/heroes/detail/hero_info_pop_ui.h"
#include "ui/heroes/growth/growth_button.h"
#include "ui/heroes/handbook/gve_hero_crown_ui.h"
#include "ui/heroes/handbook/handbook_list.h"
#include "ui/heroes/handbook/hero_handbook_item.h"
#include "ui/heroes/hero_traits.h"

namespace game {

// All heroes, and beside them the chosen one, who can be raised there. A touch opens his window.
class HeroHandbookUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Opens with this hero chosen; without one, with the first who can be raised.
    void Open(int32_t hero = 0);
    int32_t Chosen() const { return chosen_; }
    void Close();

    void Choose(int32_t hero);  // and opens his window
    void OnOpenHeroInfo(int32_t hero_id, int32_t current_page);
    // The argument is for a second kind of window, for the rarest heroes, which doesn't exist.
    const Widget<HeroInfoPopUI>& GetHeroInfoPopUI(int32_t) const { return heroInfoPopUI; }
    // Draws the list anew, as something about the player's heroes has changed.
    void UpdateGvePackageHero();
    bool IsInBattleArray(int32_t hero) const;
    // Whether the fire can improve one of the hero's souls: the one in slot `pos`, or with -1 any.
    static bool IsShowHeroSoulRed(int32_t skin_id, int32_t pos);

    std::vector<int32_t> choose_card_list;  // heroes in the order of the list

    Widget<Button> btn_close, collection_button;
    ScriptButton switch_button{"OpenHeroStarSwitch"};  // exchanges the stars of two heroes
    Widget<SceneObject> hero_list_gob;
    Widget<Text> count_text, hero_all_level_text, hero_exp_pool_text, hero_crown_add_text;
    Widget<Button> hero_exp_button, crown_button;
    std::array<Widget<Button>, 5> attribute_buttons;  // all, and then by HeroDataVO::main_attribute
    Widget<Button> colour_button, type_button, sort_button, has_toggle;
    std::array<Widget<Button>, 5>
        battle_array_buttons;  // mark those of a line-up, in the order of BattleArray
    Widget<HeroHandbookGridAdapter> heroHandbookGridAdapter;

    Widget<SceneObject> chosen_gob;
    Widget<HeroChangeUI> heroChangeUI;
    Widget<HeroTraitsAdapter> infoSkill;
    Widget<AttributePanel> infoAttr;
    Widget<Button> detail_button;
    Widget<GrowthButton> growthButton;
    Widget<Button> ways_button;  // in its place, as long as he isn't the player's
    Widget<HeroInfoPopUI> heroInfoPopUI;
    Widget<GveHeroCrownUI> gveHeroCrownUI;

  private:
    enum BattleArray : int32_t { all_heroes = 0, first_saved = 1, last_saved = 3, common = 4 };

    static void AskForNews();
    void RefreshHeroList();
    void UpdateHeroList(bool is_sort);
    void FillGrid(bool is_sort);
    void ShowChosen();
    void ShowFilter();
    void OpenDetail();
    void SetAttributePage(int32_t attribute);
    void ChooseBattleArray(int32_t battle_array);
    void SetBattleArray(int32_t battle_array);

    HandbookFilter filter_;
    std::vector<int32_t> all_hero_list_;
    int32_t chosen_ = 0;
    int32_t current_battle_array_ = all_heroes;
    std::vector<int32_t> battle_array_list_;
};

}  // namespace game
