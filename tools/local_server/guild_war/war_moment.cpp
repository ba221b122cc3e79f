#include "tools/local_server/guild_war/war_moment.h"

#include <algorithm>

namespace game {

WarMoment WarMoment::At(int64_t time) {
    constexpr int64_t second = 1000;
    constexpr int64_t war = 1800 * second, phase = 435 * second;
    constexpr int64_t fight = 30 * second, show = 420 * second;  // begin then in a phase
    constexpr int64_t phases = 4;

    const int64_t war_begins = time - time % war;
    const int64_t at = (time - war_begins) / phase;
    const int64_t phase_begins = war_begins + std::min(at, phases - 1) * phase;
    WarMoment moment{.phase = static_cast<GuildWarPhaseType>(at + 1),
                     .status = GuildWarfarePhaseStatus::show,
                     .begins = phase_begins + show,
                     .ends = phase_begins + phase,
                     .fight_begins = phase_begins + fight,
                     .fight_ends = phase_begins + show};
    if (at == phases) {
        moment.begins = moment.ends;
        moment.ends = war_begins + war;
    } else if (time < moment.fight_begins) {
        moment.status = GuildWarfarePhaseStatus::prepare;
        moment.begins = phase_begins;
        moment.ends = moment.fight_begins;
    } else if (time < moment.fight_ends) {
        moment.status = GuildWarfarePhaseStatus::fight;
        moment.begins = moment.fight_begins;
        moment.ends = moment.fight_ends;
    }
    return moment;
}

}  // namespace game
