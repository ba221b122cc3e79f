#include "ui/settings/battle_setting_ui.h"

#include <algorithm>
#include <iterator>
#include <string>

#include "app/text/text_of.h"
#include "base/string_data.h"
#include "battle/commands/command_tables.h"
#include "battle/commands/quitting_commands.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/statistics/statistics_manager.h"
#include "config/managers/lookup.h"
#include "engine/templates/fields.h"
#include "ui/battle/hud/own_player.h"

namespace game {

void BattleSettingUI::ListFields(engine::FieldList& list) {
    OptionWindow::ListFields(list);
    list.Add(NAMED_FIELDS(gve_level_text, btn_quit_game, quit_note_text, quitGameUI));
}

void BattleSettingUI::OnShow() {
    OptionWindow::OnShow();
    Listen(btn_quit_game, Bind<&BattleSettingUI::QuitGame>(this));
}

void BattleSettingUI::Open(int32_t current_wave) {
    OptionWindow::Open();
    gve_level_text->SetValue(LevelName());
    ShowWayOut(current_wave);
}

std::string BattleSettingUI::LevelName() {
    const BattleConfigVO* level = BattleConfigManager::Instance().GetBattleConfigVO();
    std::string text;
    for (const std::string& key :
         {FieldOf(level, &BattleConfigVO::chapters_name), FieldOf(level, &BattleConfigVO::name)}) {
        const bool is_known = tolvi::StringData::Instance().TryGetStringIndex(key).has_value();
        if (is_known) text += (text.empty() ? "" : "  ") + TextOf(key);
    }
    return text;
}

// Updates the note about leaving, as the wave from which the player may leave can come while the window is
// open.
void BattleSettingUI::OnStep() {
    if (quit_note_text.Active()) ShowWayOut(StatisticsManager::Instance().GetCurrentWave());
}

void BattleSettingUI::ShowWayOut(int32_t current_wave) {
    constexpr int32_t first_wave_to_leave = 6;
    // Only these modes keep players from leaving early; not their replays and trainings.
    constexpr GameMode strict[] = {GameMode::gve, GameMode::mgve, GameMode::endless,
                                   GameMode::single_prologue, GameMode::single_prologue_guide};
    const GameMode mode = BattleUserDBManager::Instance().userDB.current_game_mode;
    const bool may_leave =
        std::ranges::find(strict, mode) == std::end(strict) || current_wave >= first_wave_to_leave;
    const bool is_raid = IsMode(mode, ModeFamily::raid);
    const bool has_way_out = CommandsOf(mode).Find(command::quit_game) && !is_raid;
    btn_quit_game.SetActive(has_way_out);
    btn_quit_game->SetInteractable(may_leave);
    quit_note_text.SetActive(!has_way_out || !may_leave);
    quit_note_text->SetValue(TextOf(has_way_out        ? "QUIT_BATTLE_LATER"
                                    : is_raid          ? "QUIT_RAID_NEVER"
                                    : IsTraining(mode) ? "QUIT_TRAINING_DOOR"
                                                       : "QUIT_BATTLE_NEVER"));
}

void BattleSettingUI::QuitGame() {
    const GameMode mode = BattleUserDBManager::Instance().userDB.current_game_mode;
    quitGameUI->ShowConfirm(TextOf(IsReplay(mode)                      ? "QUIT_REPLAY_QUESTION"
                                   : IsTraining(mode)                  ? "QUIT_TRAINING_QUESTION"
                                   : IsMode(mode, ModeFamily::endless) ? "QUIT_ENDLESS_QUESTION"
                                                                       : "QUIT_BATTLE_QUESTION"),
                            Bind<&BattleSettingUI::ConfrimQuit>(this), TextOf("QUIT_BATTLE"));
}

void BattleSettingUI::ConfrimQuit() {
    Close();
    const GameMode mode = BattleUserDBManager::Instance().userDB.current_game_mode;
    if (!IsReplay(mode)) {
        SendCommand(command::quit_game);
    } else if (BaseGameDataInBattleManager* battle = BaseGameDataInBattleManager::Of(mode)) {
        battle->ForceGameOver();  // a watcher can end the battle, as nobody else is in it
    }
}

}  // namespace game
