#include "ui/battle/bench/bench_pads.h"

#include <algorithm>
#include <string>
#include <vector>

#include "app/services/setting_manager.h"
#include "app/services/sound_play_manager.h"
#include "app/tutorials/tutorial_events.h"
#include "app/tutorials/tutorial_gates.h"
#include "battle/commands/heroes/bench_heroes_commands.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "config/constants/sound_define.h"
#include "ui/battle/bench/placing.h"
#include "ui/battle/field/placing_view.h"
#include "ui/battle/hud/own_player.h"

namespace game {

namespace {

// Behind the last seat for whoever only looks on.
size_t OwnSeat() {
    const BattleUserDBManager& battle = BattleUserDBManager::Instance();
    const std::vector<int32_t>& sites = battle.userDB.sites;
    return static_cast<size_t>(std::ranges::find(sites, battle.current_session_id.Get()) - sites.begin());
}

}  // namespace

bool BenchPads::IsFor(int32_t slot, int32_t pad, bool is_show_tips) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    return me && players && players->IsCanGotoBattle(me->session_id, slot, pad, is_show_tips);
}

const BattleField::Pad* BenchPads::Planned(int32_t skin) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const int32_t place =
        me && SettingManager::Instance().Is(Option::is_pos_guide_type) ? me->GetTargetDitaiIndex(skin) : -1;
    return place < 0 ? nullptr : BattleField::Instance().FindPad(First() + place);
}

int32_t BenchPads::First() {
    const int32_t parts = BattleConfigManager::Instance().GetBattleSubSceneCount();
    const size_t own = OwnSeat();
    if (parts <= 1 || own == BattleUserDBManager::Instance().userDB.sites.size()) return 0;
    const auto pads = static_cast<int32_t>(BattleField::Instance().Pads().size());
    return static_cast<int32_t>(own) * (pads / parts);
}

void BenchPads::Place(int32_t slot, int32_t pad) {
    if (!TutorialGates::Instance().MayPlace(pad) || !IsFor(slot, pad, true)) return;
    SoundPlayManager::Instance().PlayFunctionSound(SOUND_DEFINE::function_wujiangshangzhen);
    const int32_t skin = OwnPlayer::Vo()->hero_backpack[slot];
    const bool is_sent = SendCommand(command::shangzhen_from_backpack, slot, pad);
    PlacedHero::Hide();
    if (!is_sent) return;
    PlacingView::Instance().AwaitHero(skin, pad);
    EVENT_DEFINE::TUTORIAL_ARROWFINISH.Raise(std::to_string(pad));
}

}  // namespace game
