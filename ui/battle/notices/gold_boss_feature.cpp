#include "app/feature.h"
#include "battle/loop/mode_family.h"
#include "battle/modes/wave_events.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "ui/battle/hud/battle_ui.h"
#include "ui/battle/notices/gold_boss_damage_ui.h"

namespace game {

namespace {

constexpr HudPartRow hud_parts[] = {HudPart<GoldBossDamageUI>(ModeFamily::with_cards)};

// Shows the list as it is when the boss has just fallen.
void PayGold(BattleUI&) {
    EVENT_DEFINE::GOLD_BOSS_COMMING.Raise();
    int32_t gold = 90;
    for (const int32_t player : PlayerInGameManager::Instance()->player_session_ids.GetReadOnlyArray()) {
        EVENT_DEFINE::GOLD_HURT_RANK.Raise(engine::BigInt(gold * 3400), engine::Fixed(gold), player);
        gold /= 2;
    }
}
constexpr TrialRow trials[] = {Trial<BattleUI, PayGold>("gve/gold_boss", "gve_won")};

}  // namespace

namespace features {
extern const Feature gold_boss{.hud_parts = hud_parts, .trials = trials};
}

}  // namespace game
