#include <chrono>
#include <set>

#include "net/messages/battle.h"
#include "net/messages/raid.h"
#include "net/messages/raid_alone_records.h"
#include "tools/local_server/raids/raid_battles.h"
#include "tools/local_server/raids/raid_results.h"
#include "tools/local_server/rooms/room_answers.h"

// Entering and ending raids that friends fight together. Requests about their room are answered in
// raid_rooms_feature.cpp.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// No answer while the result isn't known yet: clients ask again.
Messages TellRaidReport(const Asked& asked) {
    RoomService& rooms = asked.service.rooms;
    const Room* room = rooms.FoughtIn(asked.player);
    const S2C_RaidReadyFinish* raid = room ? RaidBattles::FindRoom(room->players, asked.player) : nullptr;
    if (!raid) return NoRoom();
    const RoomMember& self = *room->Find(asked.player);
    const Payload result =
        self.IsInBattle() ? Payload() : room->referee->ResultOf(raid->room_index, self.last_frame);
    if (!result) return {};
    const auto& told = result.Get<C2S_RaidBattleResult>();
    Messages messages;
    asked.service.SaveTogether([&] {
        messages = SettleRoom(asked, *room, self).messages;
        if (Room* own = rooms.Of(asked.player); own == room && told.is_win) PayLost(asked, *own, self);
    });
    messages.insert(messages.end() - 1, Say(answer::RAID_BATTLE_REPORT, {.is_win = told.is_win,
                                                                         .wave_index = told.wave_index,
                                                                         .phase = raid->phase,
                                                                         .room_index = raid->room_index}));
    return messages;
}

// For whom a raid is over, while the server's own fight is still on its way to the end.
struct OpenResults {
    std::set<int32_t> players;
    GameService::Clock::time_point next_try;  // to save them
};

// Their clients may not live to ask again.
void TellOpenResults(GameService& service) {
    OpenResults& open = service.Remember<OpenResults>();
    if (service.Now() < open.next_try) return;
    open.next_try = service.Now() + std::chrono::minutes(1);  // if it throws
    std::erase_if(open.players, [&](int32_t player) {
        const Room* room = service.rooms.FoughtIn(player);
        if (!room || !RaidBattles::FindRoom(room->players, player)) return true;  // he fights elsewhere
        const Messages messages = TellRaidReport(service.For(player));
        for (const Said& message : messages) service.Tell(player, message);
        return !messages.empty();
    });
    open.next_try = {};
}

// Ends the battle for a player. If the server's own fight isn't over, he has left the raid, whatever result
// his client reports.
Messages EndRaidBattle(const Asked& asked) {
    RoomService& rooms = asked.service.rooms;
    const Room* room = rooms.Of(asked.player);
    const S2C_RaidReadyFinish* raid = room ? RaidBattles::FindRoom(room->players, asked.player) : nullptr;
    if (raid) {
        const bool has_ended = room->referee->HasEnded(raid->room_index);
        rooms.Finish(asked.player, has_ended ? RoomService::End::Fought : RoomService::End::Left);
    }
    // With the result, if the server has it by now.
    Messages messages = raid ? TellRaidReport(asked) : Messages();
    if (raid && messages.empty()) asked.service.Remember<OpenResults>().players.insert(asked.player);
    messages.push_back(Say(answer::BATTLE_FINISH_REPLY));
    return messages;
}

constexpr ServerAnswer raid_battle_answers[] = {
    On<ask::RAID_READY_FINISH, EnterBattle>(),
    On<ask::RAID_BATTLE_END, EndRaidBattle>(),
    On<ask::RAID_BATTLE_REPORT, TellRaidReport>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature raid_battles{.answers = raid_battle_answers, .tick = TellOpenResults};
}

}  // namespace game
