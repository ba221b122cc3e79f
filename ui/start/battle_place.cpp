#include "ui/start/battle_place.h"

#include <algorithm>
#include <string_view>

#include "app/feature.h"
#include "app/game.h"
#include "app/settlement/settlement_state.h"
#include "app/text/text_of.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_rows.h"
#include "ui/main/hall_mode.h"

namespace game {

namespace {

// Its own card, or that of its family: practice and replays have none.
const HallMode* CardOf(const BattleMode& wanted) {
    if (wanted.card) return wanted.card;
    for (const Feature* feature : Features()) {
        if (!std::ranges::count(feature->modes, wanted.mode, &BattleMode::mode)) continue;
        const auto other = std::ranges::find_if(feature->modes, &BattleMode::card);
        return other == feature->modes.end() ? nullptr : other->card;
    }
    return nullptr;
}

// As its result will call it. BattleMode::settlement is only for the end: it also finishes what the battle
// teaches.
std::string NameOfBattle(const BattleMode& mode, int32_t level) {
    const std::string state(FindModeRow(mode.mode)->settlement.state);
    const auto* settlement = Game::Instance()->GetState<SettlementState>(state);
    return settlement ? settlement->NameOf({.mode = mode.mode, .level = level}) : std::string();
}

}  // namespace

BattlePlace BattlePlace::Next() {
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    const BattleMode* mode = FindBattleMode(battle.current_game_mode);
    if (!mode) return {};
    BattlePlace place{.level = NameOfBattle(*mode, battle.battle_level)};
    if (place.level.empty())
        place.level =
            TextOf(FieldOf(BattleConfigManager::Instance().GetBattleConfigVO(), &BattleConfigVO::name));
    const HallMode* card = CardOf(*mode);
    if (!card) return place;
    place.landscape = card->landscape;
    place.note = TextOf(card->note);
    (place.level.empty() ? place.level : place.mode) = card->Name();
    if (place.mode == place.level) place.mode.clear();
    return place;
}

}  // namespace game
