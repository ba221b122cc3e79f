#include "config/managers/lobby/pass_rules.h"

#include <algorithm>

#include "base/number_set.h"
#include "config/managers/lookup.h"

namespace game {

PassRules::BarPart PassRules::Bar(TwoInt part, int32_t reached_at, int32_t crowns) {
    const auto [start, end] = part;
    if (crowns < start) return {};
    if (crowns > end) return {.fill = 1};
    const auto half = [&](int32_t from, int32_t to) {
        return 0.5f * static_cast<float>(crowns - from) / static_cast<float>(to - from);
    };
    if (crowns == reached_at) return {0.5f, true};
    return {crowns < reached_at ? half(start, reached_at) : 0.5f + half(reached_at, end), true};
}

int32_t PassRules::LevelAt(const std::vector<TwoInt>& parts, int32_t crowns) {
    const auto is_behind = [&](const TwoInt& part) { return part.value2 < crowns; };
    const auto level = std::ranges::find_if_not(parts, is_behind) - parts.begin();
    return std::max(0, static_cast<int32_t>(std::min<ptrdiff_t>(level, std::ssize(parts) - 1)));
}

namespace {

int32_t NumberOf(int32_t level, bool is_senior) {
    return 2 * level + (is_senior ? 1 : 0);
}

}  // namespace

bool PassRules::IsTaken(const S2C_BattlePassSimpleInfo& own, int32_t level, bool is_senior) {
    return tolvi::HasNumber(own.receive_states, NumberOf(level, is_senior));
}
void PassRules::Take(S2C_BattlePassSimpleInfo& own, int32_t level, bool is_senior) {
    tolvi::AddNumber(own.receive_states, NumberOf(level, is_senior));
}

bool PassRules::CanTake(const BattlePassConfigVO& pass, const S2C_BattlePassSimpleInfo& own, int32_t level,
                        bool is_senior) {
    const BattlePassInfo* row = RowAt(pass.battlepass, level);
    if (!row || own.exp < row->exp_level_up || IsTaken(own, level, is_senior)) return false;
    if (!is_senior) return !row->resource_free.Empty() || !row->item_rewards_free.Empty();
    const bool has_any =
        !row->resource_battlepass.Empty() || !row->item_rewards_battlepass.Empty() || row->is_custom == 1;
    return own.is_senior && has_any && !NeedsHero(pass, own, level);
}

int32_t PassRules::Waiting(const BattlePassConfigVO& pass, const S2C_BattlePassSimpleInfo& own) {
    int32_t count = 0;
    for (int32_t level = 0; level < static_cast<int32_t>(pass.battlepass.Count()); ++level) {
        for (const bool is_senior : {false, true}) count += CanTake(pass, own, level, is_senior) ? 1 : 0;
    }
    return count;
}

const ItemRewardConfigVO* PassRules::ChosenHero(const BattlePassConfigVO& pass,
                                                const S2C_BattlePassSimpleInfo& own) {
    return RowAt(pass.hero_id, own.self_selected_hero);
}

bool PassRules::NeedsHero(const BattlePassConfigVO& pass, const S2C_BattlePassSimpleInfo& own,
                          int32_t level) {
    const BattlePassInfo* row = RowAt(pass.battlepass, level);
    return row && row->is_custom == 1 && row->resource_battlepass.Empty() &&
           row->item_rewards_battlepass.Empty() && !ChosenHero(pass, own);
}

}  // namespace game
