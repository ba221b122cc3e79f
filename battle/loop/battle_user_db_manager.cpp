#include "battle/loop/battle_user_db_manager.h"

#include <utility>

namespace game {

bool BattleUserDB::CanShare() const {
    constexpr uint32_t families =
        ModeFamily::gve | ModeFamily::endless | ModeFamily::mgve | ModeFamily::bsyz | ModeFamily::raid;
    return IsMode(current_game_mode, families) || current_game_mode == GameMode::pvp_train;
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
