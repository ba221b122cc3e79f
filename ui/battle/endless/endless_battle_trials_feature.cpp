// For --screen: what only endless battles have on their screen.
#include "app/feature.h"
#include "battle/commands/equipment/alchemy.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/modes/endless/endless_skip_waves.h"
#include "battle/players/endless_players.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"
#include "ui/battle/hud/battle_ui.h"
#include "ui/battle/hud/own_player.h"

namespace game {

namespace {

// Gives the player a key, as if somebody had brought it.
void ShowKeys(BattleUI& hud) {
    const EndlessLevelCampaignConfigManager& table = EndlessLevelCampaignConfigManager::Instance();
    auto* me = dynamic_cast<EndlessPlayerInGameVO*>(
        PlayerInGameManager::GetPlayer(BattleUserDBManager::Instance().current_session_id));
    if (!me || table.GetKeyInfos().Empty()) return;
    me->endless_key_info_dict = {
        {0, {.goods_id = table.GetKeyInfos()[0].id, .burden_entry_ids = table.GetEndlessKeyDeBuffList()}}};
    OwnPlayer::Current().changed.Raise();
    hud.BattleSceneFind("btn_key_info")->Get<Button>()->clicked.Raise();
}
// Asks for the skip that is offered behind the fourth wave.
void AskForSkip(BattleUI&) {
    EndlessSkipWaveManager& votes = EndlessSkipWaveManager::Instance();
    votes.Init(BattleUserDBManager::Instance().userDB.battle_level);
    votes.UpdateWave(4);
    votes.FrameUpdate();
}
// Gives the player his first pieces for alchemy.
void BringAlchemy(BattleUI&) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me || !me->alchemy) return;
    for (const int32_t id : {9001, 9004})
        me->alchemy->alchemy_equipment_backpack.Add(InGameShopManager::CreatAlchemyEquipmentVO(id));
    OwnPlayer::Current().changed.Raise();
}

constexpr TrialRow trials[] = {
    Trial<BattleUI, BringAlchemy>("endless/alchemy"),
    Trial<BattleUI, ShowKeys>("endless/keys", "abyss_won"),
    Trial<BattleUI, AskForSkip>("endless/skip"),
};

}  // namespace

namespace features {
extern const Feature endless_battle_trials{.trials = trials};
}

}  // namespace game
