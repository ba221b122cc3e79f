/*
 * Rewrites the arguments of three kinds of commands between ids and places in the player's own
 * lists. Both directions share ForEachName, which finds the arguments and the current ids that
 * they are looked up in, so the lists must be as they were when the command was given.
 */
#include "battle/recordings/unit_places.h"

#include <algorithm>
#include <cstdint>
#include <vector>

#include "battle/players/player_in_game_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "config/constants/frame_sync_action_type.h"

namespace game {

namespace {

constexpr int32_t first = -2;  // -1 is nobody

// Calls with each number that names a hero or an item, and with the ids of all that the player has there.
template <class Call>
void ForEachName(D2D_PlayerActionsVO& action, const Call& call) {
    using enum FrameSyncActionType;
    const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(action.session_id);
    std::vector<int32_t>& args = action.cmds.args;
    // A command of an unknown player, or with nothing after its code, stays as it is.
    if (!player || args.size() < 2) return;
    const auto code = static_cast<FrameSyncActionType>(args[0]);
    if (code != sell_hero_from_battle && code != set_use_skill_type && code != equipment_load) return;
    std::vector<int32_t> ids;
    for (const int32_t smid : player->heroInBattleSMID.GetReadOnlyArray()) ids.push_back(smid);
    call(args[1], ids);
    if (code != equipment_load || args.size() < 3) return;
    ids.clear();
    for (const Equipment& item : player->equipment_backpack.GetReadOnlyArray()) ids.push_back(item->smid);
    call(args[2], ids);
}

}  // namespace

void UnitPlaces::IntoIds(D2D_PlayerActionsVO& action) {
    ForEachName(action, [](int32_t& name, const std::vector<int32_t>& ids) {
        // -2 gives place 0 and -4 gives place 2. A positive id gives a negative place and is kept.
        // In 32 bits, -2 less the largest id would overflow.
        const int64_t place = int64_t{first} - name;
        if (place >= 0 && place < std::ssize(ids)) name = ids[static_cast<size_t>(place)];
    });
}

void UnitPlaces::FromIds(D2D_PlayerActionsVO& action) {
    ForEachName(action, [](int32_t& name, const std::vector<int32_t>& ids) {
        const auto own = std::ranges::find(ids, name);
        if (own != ids.end()) name = first - static_cast<int32_t>(own - ids.begin());
    });
}

}  // namespace game
