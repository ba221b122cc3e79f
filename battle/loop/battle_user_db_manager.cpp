#include "battle/loop/battle_user_db_manager.h"

#include <utility>

namespace game {

bool BattleUserDB::is_pvp() const {
    return (current_game_mode >= GameMode::pvp_1v1 && current_game_mode <= GameMode::pvp_fair) ||
           current_game_mode == GameMode::pvp_train;
}

bool BattleUserDB::is_gve() const {
    switch (current_game_mode) {
        case GameMode::gve:
        case GameMode::gve_replay:
        case GameMode::tutorial:
        case GameMode::train:
            return true;
        default:
            return false;
    }
}

bool BattleUserDB::is_endless() const {
    switch (current_game_mode) {
        case GameMode::endless:
        case GameMode::endless_replay:
        case GameMode::endless_train:
            return true;
        default:
            return false;
    }
}

bool BattleUserDB::is_bsyz() const {
    return current_game_mode == GameMode::bsyz || current_game_mode == GameMode::bsyz_train;
}

bool BattleUserDB::is_single_prologue() const {
    return current_game_mode == GameMode::single_prologue ||
           current_game_mode == GameMode::single_prologue_guide;
}

bool BattleUserDB::CanShare() const {
    return is_gve() || is_endless() || is_mgve() || is_bsyz() || is_raid() ||
           current_game_mode == GameMode::pvp_train;
}

void BattleUserDBManager::SetBattleFunctions(std::vector<const BattleFounctionVO*> functions) {
    std::erase(functions, nullptr);
    functions_ = std::move(functions);
}

BattleUserDBManager::ButtonFunction BattleUserDBManager::GetBattleFunctionByType(
    ButtonFunctionType type) const {
    for (const BattleFounctionVO* function : functions_) {
        if (function->type != static_cast<int32_t>(type)) continue;
        return {static_cast<ButtonFunctionValue>(function->state), function->buttonpath, function->tips};
    }
    return {};
}

std::string_view BattleUserDBManager::GetBattleFunctionLockTip(std::string_view buttonpath) const {
    for (const BattleFounctionVO* function : functions_) {
        if (function->state == static_cast<int32_t>(ButtonFunctionValue::LOCK) && function->tips != "empty" &&
            function->buttonpath == buttonpath) {
            return function->tips;
        }
    }
    return {};
}

}  // namespace game
