#include "app/feature.h"
#include "battle/loop/battle_user_db_manager.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/canvases/hall_screens.h"
#include "ui/endless/endless_enemy_ui.h"

namespace game {

namespace {

// The level of the lobby that is fought; -1: nobody knows its enemies.
int32_t LevelOf(const BattleUserDB& battle) {
    return battle.current_game_mode == GameMode::endless
               ? EndlessLevelCampaignConfigManager::Instance().GetBattleToLevel(battle.battle_level)
               : battle.battle_level;
}

}  // namespace

// Opens the list of enemies who come in this level.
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
    const int32_t level = LevelOf(battle);
    // The button is only for battles that are fought, not for replays.
    const bool is_fought =
        battle.current_game_mode == GameMode::gve || battle.current_game_mode == GameMode::endless;
    Object().SetActive(is_fought && level != -1);
    const bool is_gve = battle.current_game_mode == GameMode::gve;
    Listen(btn_enemy, [is_gve, level] {
        HallScreens::OpenAnywhere<EndlessEnemyUI>(
            [is_gve, level](EndlessEnemyUI& screen) { screen.Open(is_gve, level); });
    });
}

namespace {

// In the abyss the lives stand where one more button would begin.
constexpr HudPartRow hud_parts[] = {HudPart<LevelEnemiesButton>(ModeFamily::gve, "buttons"),
                                    HudPart<LevelEnemiesButton>(ModeFamily::endless, "offers")};

}  // namespace

namespace features {
extern const Feature gve_battle{.hud_parts = hud_parts};
}

}  // namespace game
