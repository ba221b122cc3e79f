// For --screen: the list of who gets how much gold, when the boss has just fallen.
#include "app/feature.h"
#include "battle/modes/wave_events.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "ui/battle/hud/battle_ui.h"

namespace game {

namespace {

void PayGold(BattleUI&) {
    EVENT_DEFINE::GOLD_BOSS_COMMING.Raise();
    int32_t gold = 90;
    for (const int32_t player : PlayerInGameManager::Instance()->player_session_ids.GetReadOnlyArray()) {
        EVENT_DEFINE::GOLD_HURT_RANK.Raise(engine::BigInt(gold * 3400), engine::Fixed(gold), player);
        gold /= 2;
    }
}

constexpr TrialRow trials[] = {
    Trial<BattleUI, PayGold>("gve/gold_boss", "gve_won"),
};

}  // namespace

namespace features {
extern const Feature gold_boss_trials{.trials = trials};
}

}  // namespace game
