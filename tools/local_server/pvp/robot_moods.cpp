#include "tools/local_server/pvp/robot_moods.h"

#include <chrono>
#include <map>
#include <random>
#include <vector>

#include "config/constants/frame_sync_action_type.h"
#include "config/managers/lookup.h"
#include "config/records/items.h"
#include "net/messages/pvp_records.h"

namespace game {

namespace {

using std::chrono::seconds;

struct Moods {
    std::map<int32_t, GameService::Clock::time_point> next;  // by room
    std::minstd_rand random;

    int32_t Below(size_t end) { return static_cast<int32_t>(random() % end); }
};

std::vector<int32_t> EmojisOfDuels(const GameService& service) {
    constexpr int32_t duels = 2;  // a type of them
    std::vector<int32_t> emojis;
    for (const auto& [id, emoji] : service.tables.Get<ItemConfigVO>().expression) {
        if (emoji.type == duels) emojis.push_back(id);
    }
    return emojis;
}

}  // namespace

void ShowMoods(GameService& service) {
    constexpr seconds first(8), pause(25);
    constexpr size_t longer = 30;  // seconds, at most
    constexpr int32_t no_item = -1;
    Moods& moods = service.Remember<Moods>();
    std::erase_if(moods.next, [&](const auto& mood) { return !service.rooms.All().contains(mood.first); });
    for (const auto& [id, room] : service.rooms.All()) {
        if (!room.players.Is<S2C_PVPReadyFinishData>() || !room.Has(RoomMember::Stage::Fighting)) continue;
        const auto [next, is_new] = moods.next.try_emplace(id, service.Now() + first);
        if (service.Now() < next->second) continue;
        next->second = service.Now() + pause + seconds(moods.Below(longer));
        std::vector<int32_t> robots;
        for (const auto& duellist : room.players.Get<S2C_PVPReadyFinishData>().players) {
            if (duellist.robot_level > 0) robots.push_back(duellist.session_id);
        }
        const std::vector<int32_t> emojis = EmojisOfDuels(service);
        if (robots.empty() || emojis.empty()) continue;
        const auto fighter = std::ranges::find(room.members, RoomMember::Stage::Fighting, &RoomMember::stage);
        service.rooms.relay.TakeFor(ItemAt(robots, moods.Below(robots.size())), fighter->player,
                                    {.args = {static_cast<int32_t>(FrameSyncActionType::pet_emoji),
                                              ItemAt(emojis, moods.Below(emojis.size())), no_item}});
    }
}

}  // namespace game
