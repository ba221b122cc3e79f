#include "app/settlement/settlement_parts.h"

#include <algorithm>

#include "app/game.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/text/text_of.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "engine/core/main_thread.h"

namespace game {

std::string NameOfLevel(const BattleEnd&) {
    const BattleConfigVO* level = BattleConfigManager::Instance().GetBattleConfigVO();
    return TextOf(FieldOf(level, &BattleConfigVO::name));
}

std::string NameOfPractice(const BattleEnd&) {
    return TextOf("SETTLEMENT_PRACTICE");
}

const S2C_UserReward* OwnReward(const std::vector<S2C_UserReward>& players) {
    const auto own =
        std::ranges::find(players, Store<UserCurrentDBVO>().session_id, &S2C_UserReward::session_id);
    return own == players.end() ? nullptr : &*own;
}

C2S_TowerBattleResult ResultOf(const BattleEnd& end) {
    return {.battle_uid = BattleReadyManager::Instance().battle_uid, .is_win = end.IsWon(), .hp = end.hp};
}

void FinishForced(GameMode mode, int32_t request, const Payload& result) {
    if (BattleUserDBManager::Instance().userDB.current_game_mode != mode) return;
    engine::MainThread::Post([request, result] {
        const Game* game = Game::Instance();
        if (game && !game->battle_server_ip_address.empty()) Server::SendById(request, result);
    });
}

C2S_GetBattleResult OfRoom() {
    return {.room_id = BattleReadyManager::Instance().room_id};
}

void ChooseFirstLevel() {
    CampaignProgress& campaign = Store<CampaignProgress>();
    campaign.currentSelectLevel() = Store<UserCurrentDBVO>().normalLevelStartID;
    campaign.currentSelectChapter =
        LevelCampaignConfigManager::Instance().getChapterByLevel(campaign.currentSelectLevel());
    campaign.SaveGveData();
}

}  // namespace game
