#include "battle/players/refusal.h"

#include "battle/players/player_items.h"

namespace game {

std::string_view NameOf(Refusal refusal) {
#define NAME(reason)      \
    case Refusal::reason: \
        return #reason;
    switch (refusal) {
        NAME(none)
        NAME(not_in_this_mode)
        NAME(incomplete)
        NAME(no_such_player)
        NAME(no_such_thing)
        NAME(not_yours)
        NAME(no_gold)
        NAME(no_soul)
        NAME(bench_full)
        NAME(backpack_full)
        NAME(population_full)
        NAME(slots_full)
        NAME(highest_level)
        NAME(pad_taken)
        NAME(not_on_offer)
        NAME(too_early)
        NAME(not_alike)
        NAME(already_there)
        NAME(shares_full)
        NAME(not_earned)
        NAME(no_ingredients)
        NAME(for_another_hero)
        NAME(not_allowed_in_level)
    }
#undef NAME
    return "";
}

Refusal TooPoor(int32_t res_type) {
    return static_cast<BattleCurrencyType>(res_type) == BattleCurrencyType::soul ? Refusal::no_soul
                                                                                 : Refusal::no_gold;
}

}  // namespace game
