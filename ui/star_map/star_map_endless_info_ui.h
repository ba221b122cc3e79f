#pragma once

#include <cstdint>

#include "ui/star_map/star_lights.h"
#include "ui/star_map/talent_summary.h"

namespace game {

class StarMapUI;

// The panel beside the star map: the part or the star that the player looks at, what the star would change,
// and the sum of all that is lit.
class StarMapEndlessInfoUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open() { Object().SetActive(true); }
    void Close() { Object().SetActive(false); }

    // Shows the part that the player looks at, without a star.
    void SetProgressUI();
    void SetSelectNodeUI();
    void RefreshProgress();
    void SetCurrentInfo(int32_t skill_id, StarMapType type);
    // Lists the bonuses of all stars that are lit in this part, added up.
    void SetData(const StarPages::Levels& levels);

    int32_t current_skill_id = -1;

    Widget<Picture> part_icon, star_icon;
    Widget<ChosenStar> star_disc;
    Widget<SceneObject> all_info_node, all_info_starmap_node, current_info_node;
    Widget<Text> part_name, part_desc;
    Widget<Text> level, progress_lv, own_num;
    Widget<ProgressBar> exp_progress;
    Widget<Text> current_name, current_desc;
    // The bonus without the star and with it.
    Widget<SceneObject> change_gob;
    Widget<Text> before_text, before_value, before_name, after_text, after_value, after_name;
    Widget<Text> total_text, stars_text;
    Widget<EndlessBookListAdapter> listAdapter;
    Widget<Text> activate_own_num, state_text;
    Widget<Button> get_from_button, help_button, activate_button;
    Widget<StarMapUI> starMapUI;

  private:
    void ShowChange(const SecretDictionTalentUp& talent, int32_t level);
    void ActivateCurrentSkill();
    void OnClickGetFrom();
    static void OnClickHelp();
};

}  // namespace game
