#include <chrono>

#include "base/utils.h"
#include "config/managers/lookup.h"
#include "config/records/mode_campaigns.h"
#include "net/messages/account.h"
#include "net/messages/friends.h"
#include "net/messages/presence.h"
#include "net/messages/rooms.h"
#include "tools/local_server/people.h"
#include "tools/local_server/pvp/ladder.h"
#include "tools/local_server/rooms/company.h"
#include "tools/local_server/rooms/invitations.h"
#include "tools/local_server/rooms/room_answers.h"
#include "tools/local_server/social/social.h"

namespace game {

namespace {

// Each opens something on somebody's screen.
bool MayInvite(const Asked& asked) {
    return asked.service.Allows("invite", asked.player, 30, std::chrono::seconds(2));
}

}  // namespace

const Room* RoomToShare(const Asked& asked, int32_t id, int32_t invited) {
    Room* room = asked.service.rooms.Of(asked.player);
    if (!room || room->id != id || room->Find(invited)) return nullptr;
    if (HasBlocked(asked.players, invited, asked.player)) return nullptr;
    const bool has_place = room->HasPlace();
    if (!has_place || !MayInvite(asked)) {
        const Refused why_not = has_place ? refused::TooManyInvitations : refused::RoomIsFull;
        asked.service.Tell(asked.player, Refuse(S2C_MESSAGE_TYPE::GLOBAL_ERROR_MESSAGE, why_not));
        return nullptr;
    }
    if (PresenceOf(asked.service, invited) != Presence::Online) {
        if (asked.players.Find(invited))
            asked.service.Tell(asked.player,
                               Say(S2C_MESSAGE_TYPE::INVITED_IS_BUSY, FriendOf(asked, invited)));
        return nullptr;
    }
    room->put_out.erase(invited);
    if (IsSample(invited)) {
        if (!Company::Invite(*room, invited, asked.service.Now()))
            asked.service.Tell(asked.player,
                               Say(S2C_MESSAGE_TYPE::REFUSE_INVITE_JOINROOM, {.refuse_session_id = invited}));
        return nullptr;
    }
    if (room->invited == 0) room->next_visit = asked.service.Now() + Company::player_comes;
    asked.service.Remember<OpenInvitations>().rooms[{asked.player, invited}] = id;
    return room;
}

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// All players who are online, so that nobody needs friends to find company. Sample players come last.
Messages TellWhoIsThere(const Asked& asked) {
    S2C_FriendList list;
    for (const int32_t id : asked.service.Online()) {
        const bool is_seen = PresenceOf(asked.service, id) != Presence::Offline;  // or he hides it
        const FoundPlayer player = asked.players.Find(id);
        const bool has_name = player && player->character.is_init_finish;
        if (is_seen && has_name && id != asked.player) list.friend_list.push_back(FriendOf(asked, id));
    }
    for (const Person& person : People()) {
        if (person.minutes_away == 0) list.friend_list.push_back(FriendOf(asked, person.player.id));
    }
    return {Say(answer::GET_RECENTLY_FRIEND_LIST, list)};
}

// The ranks that the leader's partner in a duel may have, as their ranks must be close.
void TellRanksOfTeam(const Asked& leader, S2C_RoomStateInfo& state) {
    const auto& ranks = leader.service.tables.Get<PVPLevelCampaignConfigVO>().pvp2_rank;
    const auto best_partner = [&](int32_t rank) {
        return FieldOf(RowAt(ranks, rank), &PvpRankV2::team_restrictions);
    };
    const int32_t own = RankOf(leader, GameMode::pvp_nvn).rank_level;
    int32_t& lowest = state.rank_level_lower_limit;
    for (lowest = 0; lowest < own && best_partner(lowest) < own;) ++lowest;
    state.rank_level_upper_limit = best_partner(own);
}

Messages TellRoomStates(const Asked& asked, const C2S_GetRoomState& wanted) {
    constexpr size_t most = 100;  // no screen shows so many
    S2C_GetRoomState states;
    if (wanted.room_id_list.size() > most) return {};
    for (const int32_t id : wanted.room_id_list) {
        constexpr int32_t closed = 1;
        const auto found = asked.service.rooms.All().find(id);
        S2C_RoomStateInfo& state = states.infos.emplace_back();
        state = {.room_id = id, .state = closed};
        if (found == asked.service.rooms.All().end()) continue;
        // State 0 lets clients go on asking. A full room keeps it, as somebody may still leave.
        const Room& room = found->second;
        if (!room.HasBattle()) state.state = 0;
        const S2C_LobbyRoomInfo listed = ListedAs(asked, room);
        state.is_new_room = listed.is_new_room;
        state.current_player_count = listed.player_count;
        state.max_player_count = static_cast<int32_t>(room.sites.size());
        if (room.mode == GameMode::pvp_nvn) TellRanksOfTeam(asked.service.For(room.leader), state);
    }
    return {Say(answer::GET_ROOM_STATE, states)};
}

Messages CallOthers(const Asked& asked) {
    Room* room = asked.service.rooms.Of(asked.player);
    if (room && room->leader == asked.player) room->call_time = tolvi::Utils::GetCurrentMillisecond();
    return {};
}

constexpr ServerAnswer invitation_answers[] = {
    On<ask::GET_RECENTLY_FRIEND_LIST, TellWhoIsThere>(),
    On<ask::GET_ROOM_STATE, TellRoomStates>(),
    On<ask::ROOM_CALL_UP, CallOthers>(),
    // Other modes send this refusal, too.
    On<ask::REFUSE_INVITE_JOINROOM, RefuseInvitation<answer::REFUSE_INVITE_JOINROOM>>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature invitations{.answers = invitation_answers};
}

}  // namespace game
