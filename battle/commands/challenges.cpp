#include "battle/commands/challenges.h"

#include <cstdint>
#include <optional>
#include <string_view>

#include "base/string_data.h"
#include "battle/commands/actor.h"
#include "battle/commands/challenges_commands.h"
#include "battle/commands/command_tables.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/angels/angels_data.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/players/player_events.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/records/shared.h"

// What players pay for to earn more: enemies that are worth something, and a tower that makes kills pay.
namespace game {

namespace {

constexpr int32_t levels_apart = 5;
constexpr int32_t cooldown_shown = 60;  // frames
constexpr int32_t alchemy = 1;          // type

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
static_assert(std::size(challenge_types) == PlayerInGameVO::challenge_types);

}  // namespace

int32_t InGameShopManager::NextChallenge(const PlayerInGameVO& player, int32_t type) {
    const ChanllengeVO* challenge = BattleConfigManager::Instance().GetChanllengeConfigVO(type);
    if (!challenge || static_cast<size_t>(type) >= std::size(challenge_types)) return 0;
    const auto shorter_wait = challenge_types[type].shorter_wait;
    const int32_t less = shorter_wait ? player.GetBuffValue(*shorter_wait).ToInt() : 0;
    return player.challengeLevels[type].last_challenge_time_index + challenge->cd - less;
}

namespace {

// Calls it, once that is paid, with how many of the type there were before. The tip says whether it's news
// for the mates.
template <class Call>
Refusal Buy(int32_t session_id, int32_t type, bool is_news, const Call& call) {
    const Actor actor(session_id);
    const ChanllengeVO* challenge = BattleConfigManager::Instance().GetChanllengeConfigVO(type);
    if (!actor) return Refusal::no_such_player;
    if (!challenge || !challenge->cost || static_cast<size_t>(type) >= std::size(challenge_types))
        return Refusal::not_on_offer;
    const ChallengeType& row = challenge_types[type];
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    const ChallengeLevel last = actor.vo->challengeLevels[type];
    if (now < InGameShopManager::NextChallenge(*actor.vo, type)) return Refusal::too_early;
    if (!actor.vo->Pay(challenge->cost->type, challenge->cost->count)) return TooPoor(challenge->cost->type);

    actor.vo->challengeLevels.Set(type, {last.level + 1, now});
    call(*actor.vo, last.level);
    actor.Refresh();
    Show(EVENT_DEFINE::BATTLE_TIP_CHALLENGE, session_id, tolvi::StringData::Instance().GetString(row.name),
         is_news ? 1 : 0);
    actor.Tell(EVENT_DEFINE::GVE_CHALLENGE_CD, now + cooldown_shown);
    return Refusal::none;
}

}  // namespace

// Each one of a type brings stronger enemies than the one before. Duels know others: there it brings none.
Refusal InGameShopManager::Chanllenge(int32_t session_id, int32_t type) {
    return Buy(session_id, type, true, [&](const PlayerInGameVO& player, int32_t last_level) {
        const bool has_more = type == alchemy && player.alchemy;
        const bool is_endless = IsMode(player.game_mode, ModeFamily::endless);
        const auto& bought =
            is_endless ? EVENT_DEFINE::ENDLESS_MAKE_SP_ENEMY_GROUP : EVENT_DEFINE::MAKE_SP_ENEMY_GROUP;
        bought.Raise({.session_id = session_id,
                      .type = type,
                      .level = levels_apart * last_level + 1,
                      .enemy_extra_count = has_more ? player.alchemy->enemy_extra_count : 0});
    });
}

// As strong as those of this wave. Where two sides fight in rounds they come with the next one: bought during
// a fight they would never come, and it would never end.
Refusal InGameShopManager::PvpNormalChanllenge(int32_t session_id, int32_t type, int32_t wave_enemy_index) {
    const GameMode mode = BattleUserDBManager::Instance().userDB.current_game_mode;
    if (IsMode(mode, ModeFamily::angels) && !AngleAndDemonGameDataInBattleManager::Instance().IsReadyState())
        return Refusal::too_early;
    return Buy(session_id, type, type != alchemy, [&](const PlayerInGameVO& player, int32_t) {
        EVENT_DEFINE::PVP_MAKE_SP_ENEMY_GROUP.Raise({.session_id = session_id,
                                                     .type = type,
                                                     .wave_index = wave_enemy_index,
                                                     .is_blue = player.is_blue_team});
    });
}

// In place of the one that the player has.
Refusal InGameShopManager::BuyGoldTower(int32_t session_id, int32_t gold_tower_level) {
    const Actor actor(session_id);
    const GoldTowerVO* tower = ShopConfigManager::Instance().GetGoldTowerVOByLevel(gold_tower_level);
    if (!actor) return Refusal::no_such_player;
    if (!tower) return Refusal::not_on_offer;
    if (!actor.vo->Pay(tower->cost_type, tower->cost)) return TooPoor(tower->cost_type);
    actor.vo->gold_tower_level = gold_tower_level;
    actor.vo->killed_monsters_number = tower->killed_monsters_number;
    actor.Refresh();
    return Refusal::none;
}

namespace command_rows {

constexpr CommandRow challenges_rows[] = {
    {command::challenge, (coop | versus) & ~(bsyz | jskp), cmd<&InGameShopManager::Chanllenge>},
    {command::pvp_normal_challenge, pvp, cmd<&InGameShopManager::PvpNormalChanllenge>},
    {command::angle_and_demon_normal_challenge, angels, cmd<&InGameShopManager::PvpNormalChanllenge>},
    {command::buy_gold_tower, coop & ~bsyz, cmd<&InGameShopManager::BuyGoldTower>},
};
extern const CommandRows challenges = challenges_rows;

}  // namespace command_rows

}  // namespace game
