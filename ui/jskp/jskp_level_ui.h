#pragma once

#include <functional>
#include <string>
#include <vector>

#include "base/event.h"
#include "engine/templates/fields.h"
#include "ui/battle/field/field_view.h"
#include "ui/gve/chapter_map.h"
#include "ui/scripts/hosted_screen_ui.h"

namespace game::EVENT_DEFINE {

EVENT(JSKP_LEVEL_SELECT)  // the player has chosen a level, perhaps the same again

}  // namespace game::EVENT_DEFINE

namespace game {

// The name of a level, below its pad on the map. Both can be touched.
class JSKPLevelItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const std::string& name, const std::function<void()>& choose);
    void SetChoose(bool is_chosen);

    Widget<SceneObject> selectani_gob;  // seen when it's the chosen one
    Widget<Text> unlock_name;
    Widget<Button> unlockButton;

  private:
    void OnClickDiffculty() { choose_(); }

    std::function<void()> choose_;
};

// The player chooses the cities that his monsters attack: a map on which his companion hops from one to the
// next, and beside it the panel about the chosen one.
class JSKPLevelUI : public HostedScreenUI {
  public:
    void ListFields(engine::FieldList& list) override;

    // Each row of the page is a level.
    void Open(const HostedPage& levels);
    void ChooseLevel(int place);

    Widget<FieldView> land;
    engine::Template<JSKPLevelItem> level_template;
    Widget<GvePetIcon> pet_icon;

  private:
    void ShowLand();

    std::vector<HostedRow> levels_;
    std::vector<Widget<JSKPLevelItem>> items_;  // by pad
    int current_ = -1;
};

}  // namespace game
