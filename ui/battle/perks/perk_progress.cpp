#include "ui/battle/perks/perk_progress.h"

#include "battle/players/player_in_game_vo.h"
#include "battle/triggers/trigger_game_manager.h"
#include "config/managers/battles/hykes_config_manager.h"
#include "engine/core/text.h"

namespace game {

using engine::Concat;

namespace {

// Places in a trigger's memory for the level and the count of a perk.
constexpr int32_t level_memory = 100, count_memory = 107;
constexpr int32_t with_levels = 0;  // type of a perk

}  // namespace

std::string PerkProgress::Levels(const HykesDataVO& perk, int32_t level) {
    if (perk.hykes_type != with_levels) return "";
    std::string text;
    int32_t shown = 0;
    for (const int32_t value : perk.number) {
        const bool is_lit = ++shown == level;
        text +=
            Concat(text.empty() ? "" : "/", is_lit ? "<color=#ffffff>" : "", value, is_lit ? "</color>" : "");
    }
    return text;
}

std::string PerkProgress::Of(const PlayerInGameVO& player, const HykesDataVO& perk) {
    const bool counts = perk.hykes_type != with_levels;
    engine::Fixed value;
    const bool is_known = TriggerGameManager::TryGetMemoryStorage(
        player.session_id, player.GetHykesTriggerSmid(perk.id), counts ? count_memory : level_memory, value);
    if (!counts) return Levels(perk, value.ToInt());
    if (!is_known) return "";
    return perk.number.empty() ? Concat(value.ToInt()) : Concat(value.ToInt(), '/', perk.number[0]);
}

}  // namespace game
