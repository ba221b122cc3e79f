#pragma once

#include <array>

#include "battle/modes/jskp/jskp_data.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/jskp/door_items.h"
#include "ui/battle/jskp/enemy_cards.h"
#include "ui/battle/jskp/monster_manual.h"

namespace game {

// Buys a level: better monsters and more gold from then on.
class MonsterLevelButton : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<Button> population_level_up_button;
    std::array<Widget<Picture>, 2> icons;
    Widget<Text> population_level_text;
    Widget<Text> soul_add_text;          // the income
    Widget<Text> population_limit_text;  // at the highest level
    Widget<CostView> cost;

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    void Rise();
};

// The hud of a player who leads monsters against cities: what is left of the city under attack, how long the
// monsters' morale lasts, and who can be sent.
class JSKPBattleUI : public BattleHud {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    const HudRules& Rules() const override;

    Widget<Text> gve_level_text;  // what the level is called
    Widget<Text> battle_level_text, current_hp_text, current_morale_text;
    Widget<ProgressBar> current_hp_bar, morale_bar;
    Widget<MonsterLevelButton> monster_level;
    Widget<JSKPEnemyBackPackUI> jskpEnemyBackPackUI;
    engine::Template<JSKPMakeEmenyDoorItem> door_template;
    Widget<JSKPMonsterManualUI> monsterManualUI;
    Widget<Button> btn_open_monster_manual, btn_open_instructions;
    Widget<SceneObject> choose_first;  // while the battle waits for whoever has drawn heroes

  private:
    void ShowMood(MonsterMood mood) const;  // how the defenders stand to it

    RowPool<JSKPMakeEmenyDoorItem> doors_;  // one for each lane
};

}  // namespace game
