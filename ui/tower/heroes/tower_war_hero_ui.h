#pragma once

#include <cstdint>

#include "ui/tower/heroes/tower_equip_ui.h"
#include "ui/tower/heroes/tower_line_up_ui.h"

namespace game {

// The heroes of a climb and their equipment. Before a battle the screen also has the button that begins it.
class TowerWarHeroUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(bool is_battle);
    void Close() { Object().SetActive(false); }
    void ChooseHero(int32_t hero);
    // Shows the climb as it is now.
    void Refresh();

    Widget<TowerHeroGridAdapter> heroGridAdapter;
    Widget<SceneObject> no_gob;
    Widget<TowerWarHeroBackPackUI> heroBackPackUI;
    Widget<Picture> portrait;
    Widget<Text> name_text, facts_text, desc_text;
    Widget<Button> start_button, close_button;
    Widget<Button> edit_button;  // stays hidden: all fight
    Widget<TowerWarHeroTeamUI> heroTeamUI;

  private:
    void UpdateHeroList();
    void TakeLineUp();
    void Fill();
    void StartClick();
    bool ShowsHero(engine::Vec2 point);

    int32_t choose_hero_id_ = -1;
};

}  // namespace game
