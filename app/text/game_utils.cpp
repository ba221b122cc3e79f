#include "app/text/game_utils.h"

#include <ctime>
#include <random>

#include "app/scenes/scene_dialogs.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/store.h"
#include "battle/loop/battle_user_db_manager.h"
#include "config/constants/define.h"
#include "engine/core/text.h"

namespace game {

std::string GameUtils::GetBattleChannelID(int32_t type) {
    // All others are those of player against player, where each side has its own.
    static constexpr struct {
        GameMode mode;
        const char* name;
    } shared[] = {{GameMode::gve, "gve_"},
                  {GameMode::endless, "endless_"},
                  {GameMode::mgve, "mgve_"},
                  {GameMode::tower, "tower_"},
                  {GameMode::bsyz, "bsyz_"},
                  {GameMode::single_prologue, "tutorial_"},
                  {GameMode::single_prologue_guide, "tutorial_"},
                  {GameMode::raid, "raid_"},
                  {GameMode::ylqy, "ylqy_"}};
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    const std::string prefix = DEFINE::CHAT_PREFIX;
    const int32_t room = BattleReadyManager::Instance().room_id;

    GameMode mode = battle.current_game_mode;
    if (mode == GameMode::no_in_game && type != 1 && type != 2) mode = GameMode::gve;
    for (const auto& row : shared) {
        if (row.mode == mode) return engine::Concat(prefix, row.name, room);
    }
    if (mode == GameMode::tutorial || mode == GameMode::train || mode == GameMode::endless_train) {
        // Nobody else is there.
        return engine::Concat(prefix, "train_", Store<UserCurrentDBVO>().session_id);
    }
    return engine::Concat(prefix, mode == GameMode::pvp_train ? "pvp_train_" : "pvp_", room,
                          battle.is_blue_team ? "_blue" : "_red");
}

std::string GameUtils::GenerateOrderNumber() {
    const std::tm now = GetDateTime(GetCurrentSecond());
    char time[16];
    std::strftime(time, sizeof time, "%Y%m%d%H%M%S", &now);
    return engine::Concat(time, now.tm_min, now.tm_sec, std::random_device()() % 256 + 1);
}

void GameUtils::RequestPermissionsTips(std::string_view key) {
    SceneDialogs::ShowTip(key);
}

int32_t GameUtils::GetRandomValue(const std::vector<int32_t>& values, int32_t otherwise) {
    if (values.empty()) return otherwise;
    static std::minstd_rand random{std::random_device()()};
    return values[std::uniform_int_distribution<size_t>(0, values.size() - 1)(random)];
}

}  // namespace game
