#include "app/feature.h"
#include "battle/loop/battle_user_db_manager.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/canvases/hall_screens.h"
#include "ui/endless/endless_enemy_ui.h"

namespace game {

// Tells who comes in this level.
class LevelEnemiesButton final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<Button> btn_enemy;
};
FIELDS(LevelEnemiesButton, btn_enemy);

void LevelEnemiesButton::OnShow() {
    BasicUIScreen::OnShow();
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    Object().SetActive(battle.current_game_mode == GameMode::gve);  // nobody asks while he watches one again
    Listen(btn_enemy, [level = battle.battle_level] {
        HallScreens::OpenAnywhere<EndlessEnemyUI>([level](EndlessEnemyUI& screen) { screen.Open(level); });
    });
}

namespace {

constexpr HudPartRow hud_parts[] = {HudPart<LevelEnemiesButton>(ModeFamily::gve, "buttons")};

}  // namespace

namespace features {
extern const Feature gve_battle{.hud_parts = hud_parts};
}

}  // namespace game
