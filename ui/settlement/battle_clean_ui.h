#pragma once

#include "app/battles/battle_end.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// What is known of a battle at once: how it went, and who was best. It's seen from the banner on, while the
// scenes change, until the server has told the rest.
class BattleCleanUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const BattleEnd& end);
    // Whether the result is there: the button to go on, or word that it's still to come.
    void SetContinue(bool is_continue);

    Widget<SceneObject> win_gob, lose_gob;
    Widget<Text> wave_text, best_hero_text, damage_text;
    Widget<SceneObject> clean_gob;  // while the result is still to come
    Widget<Button> btn_continue;

  private:
    void Close() { Object().SetActive(false); }
};

}  // namespace game
