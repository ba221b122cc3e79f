#include "ui/battle/hud/own_player.h"

#include <utility>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "config/managers/heroes/hero_utils.h"

namespace game {

using engine::Bind;

const PlayerInGameVO* OwnPlayer::Vo() {
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    return players ? players->GetCurrentPlayerVO() : nullptr;
}

bool OwnPlayer::CanPay(const Price& price) {
    const PlayerInGameVO* me = Vo();
    return me && me->HasRes(static_cast<int32_t>(price.type), price.amount);
}

int32_t OwnPlayer::MergesWith(int32_t skin) {
    const PlayerInGameVO* me = Vo();
    if (!me) return -1;
    return me->heroInBattleSMID.GetReadOnlyArray().FindIndex([&](int32_t smid) {
        const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        return hero && hero->heroConfigData && hero->star < BATTLE_DEFINE::HERO_MAX_STAR &&
               HeroUtils::HeroCanLevelUp(hero->heroConfigData->index, skin);
    });
}

void OwnPlayer::OnStep() {
    const int32_t own = BattleUserDBManager::Instance().current_session_id;
    if (std::exchange(session_id_, own) != own) ListenTo(own);
    if (std::exchange(is_changed_, false)) changed.Raise();
}

void OwnPlayer::ListenTo(int32_t session_id) {
    EndListening();
    const auto handler = Bind<&OwnPlayer::SetChanged>(this);
    Listen(EVENT_DEFINE::REFRESH_PLAYER_IN_DATA_VO(session_id), handler);
    Listen(EVENT_DEFINE::REFRESH_PLAYER_SHOP(session_id), handler);
    Listen(EVENT_DEFINE::REFRESH_PLAYER_RESOURCE, handler);
    is_changed_ = true;
}

bool SendCommand(std::vector<int32_t> command) {
    if (!BattleSyncFrameManager::Instance().SendPlayerAction({.args = std::move(command)})) return false;
    OwnPlayer::Current().acted.Raise();
    return true;
}

}  // namespace game
