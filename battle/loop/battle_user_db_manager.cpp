#include "battle/loop/battle_user_db_manager.h"

#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_start.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/lookup.h"
#include "config/managers/steps/tutorial_config_managers.h"

namespace game {

namespace {

using Functions = std::vector<const BattleFounctionVO*>;

template <class Table>
Functions FunctionsOf(const Table& table, const std::vector<int32_t>& ids) {
    Functions functions;
    for (const int32_t id : ids) {
        if (const BattleFounctionVO* function = table.GetBattleFunctionByID(id))
            functions.push_back(function);
    }
    return functions;
}

template <class Table, class Level>
Functions FunctionsOfLevel(const Table& table, const Level* level) {
    return FunctionsOf(table, FieldOf(level, &Level::button_state));
}

}  // namespace

bool BattleUserDB::CanShare() const {
    constexpr uint32_t families =
        ModeFamily::gve | ModeFamily::endless | ModeFamily::mgve | ModeFamily::bsyz | ModeFamily::raid;
    return IsMode(current_game_mode, families) || current_game_mode == GameMode::pvp_train;
}

void BattleUserDBManager::Begin(const BattleStart& start) {
    userDB = {.battle_level = start.battle_level,
              .current_game_mode = start.game_mode,
              .is_blue_team = start.is_blue_team,
              .pvp_random_event_id = start.random_event};
    is_has_guide = false;
    is_has_hero_tutorial = false;
    is_hero_tutorial_finish = false;
}

const std::string& BattleUserDBManager::GetMapKey() const {
    static const std::string none = "empty";
    const BattleConfigVO* level = BattleConfigManager::Instance().GetBattleConfigVO();
    return level ? level->map_key : none;
}

void BattleUserDBManager::SetBattleFunction(int32_t level, bool is_prologue, TutorialType type,
                                            bool is_channel) {
    functions_.clear();
    if (level == -1) return;
    const auto& tutorials = TutorialBaseConfigManager::Instance();
    if (is_prologue) {
        const auto& prologue = SinglePrologueLevelCampaignConfigManager::Instance();
        functions_ = FunctionsOfLevel(prologue, prologue.GetLevelInfo(level));
    } else if (const std::vector<int32_t>* ids = tutorials.GetButtonFunctionList(type, is_channel)) {
        functions_ = FunctionsOf(tutorials, *ids);
    } else {
        const auto& levels = LevelCampaignConfigManager::Instance();
        functions_ = FunctionsOfLevel(levels, levels.GetLevelInfo(level));
    }
}

BattleUserDBManager::ButtonFunction BattleUserDBManager::GetBattleFunctionByType(
    ButtonFunctionType type) const {
    for (const BattleFounctionVO* function : functions_) {
        if (function->type != static_cast<int32_t>(type)) continue;
        return {static_cast<ButtonFunctionValue>(function->state), function->buttonpath, function->tips};
    }
    return {};
}

std::string_view BattleUserDBManager::IsHasBattleFunctionLockTip(std::string_view buttonpath) const {
    for (const BattleFounctionVO* function : functions_) {
        if (function->state == static_cast<int32_t>(ButtonFunctionValue::LOCK) && function->tips != "empty" &&
            function->buttonpath == buttonpath) {
            return function->tips;
        }
    }
    return {};
}

}  // namespace game

INSTANCE(game::BattleUserDBManager)
