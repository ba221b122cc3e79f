#include <cstdint>
#include <optional>
#include <string_view>

#include "base/string_data.h"
#include "battle/commands/actor.h"
#include "battle/commands/in_game_shop_manager.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/battle_data.h"
#include "battle/players/player_events.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/records/shared.h"

// What players pay for to earn more: enemies that are worth something, and a tower that makes kills pay. And
// the end of it all.
namespace game {

namespace {

constexpr int32_t levels_apart = 5;
constexpr int32_t cooldown_shown = 60;  // frames

struct ChallengeType {
    std::optional<TriggerBuffType> shorter_wait;
    std::string_view name;  // a text
};
constexpr ChallengeType challenge_types[] = {
    {TriggerBuffType::reduce_gold_challenge_cd, "GOLD_CHALLENGE"},
    {{}, "ALCHEMY_CHALLENGE"},
    {TriggerBuffType::reduce_soul_challenge_cd, "SOUL_CHALLENGE"},
    {TriggerBuffType::reduce_equip_challenge_cd, "EQI_CHALLENGE"},
};

}  // namespace

// Each one of a type brings stronger enemies than the one before.
int32_t InGameShopManager::Chanllenge(int32_t session_id, int32_t type) {
    const Actor actor(session_id);
    const ChanllengeVO* challenge = BattleConfigManager::Instance().GetChanllengeConfigVO(type);
    if (!actor || !challenge || static_cast<size_t>(type) >= std::size(challenge_types)) return 0;
    const ChallengeType& row = challenge_types[type];
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    const ChallengeLevel last = actor.vo->challengeLevels[type];
    const int32_t less = row.shorter_wait ? actor.vo->GetBuffValue(*row.shorter_wait).ToInt() : 0;
    if (now - last.last_challenge_time_index < challenge->cd - less) return 0;
    if (!challenge->cost || !actor.vo->Pay(challenge->cost->type, challenge->cost->count)) return 0;

    actor.vo->challengeLevels.Set(type, {last.level + 1, now});
    EVENT_DEFINE::MAKE_SP_ENEMY_GROUP.Raise(
        {.session_id = session_id, .type = type, .level = levels_apart * last.level + 1});
    actor.Refresh();
    Show(EVENT_DEFINE::BATTLE_TIP_CHALLENGE, session_id, tolvi::StringData::Instance().GetString(row.name),
         1);
    actor.Tell(EVENT_DEFINE::GVE_CHALLENGE_CD, now + cooldown_shown);
    return 1;
}

// In place of the one that the player has.
int32_t InGameShopManager::BuyGoldTower(int32_t session_id, int32_t gold_tower_level) {
    const Actor actor(session_id);
    const GoldTowerVO* tower = ShopConfigManager::Instance().GetGoldTowerVOByLevel(gold_tower_level);
    if (!actor || !tower || !actor.vo->Pay(tower->cost_type, tower->cost)) return 0;
    actor.vo->gold_tower_level = gold_tower_level;
    actor.vo->killed_monsters_number = tower->killed_monsters_number;
    actor.Refresh();
    return 1;
}

int32_t InGameShopManager::SinglePrologueQuitGame(int32_t session_id) {
    const Actor actor(session_id);
    BattleData* rules = actor ? BattleData::Of(actor.vo->game_mode) : nullptr;
    if (!rules) return 0;
    rules->Gameover(false);
    return 1;
}

}  // namespace game
