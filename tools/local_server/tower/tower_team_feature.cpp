/*
 * Lets two players share a climb by means of two kinds of rooms: one in which the climb is begun,
 * and one in which they meet for a battle. Requests arrive through the table team_answers; choices
 * within a climb pass through PlaysTogether, which runs a method of the climb and then tells the
 * mate. A battle room carries the id of its climb, by which TeamOf and TeamClimbs::With lead back
 * from the room to each player's own record. The functions outside the anonymous namespace connect
 * a running battle with these rooms.
 */
#include <algorithm>
#include <set>
#include <utility>
#include <vector>

#include "config/constants/frame_sync_action_type.h"
#include "net/messages/battle.h"
#include "net/messages/rooms_records.h"
#include "net/messages/tower.h"
#include "tools/local_server/heroes/battle_setup.h"
#include "tools/local_server/people.h"
#include "tools/local_server/rooms/company.h"
#include "tools/local_server/rooms/invitations.h"
#include "tools/local_server/social/social.h"
#include "tools/local_server/tower/tower_play.h"
#include "tools/local_server/tower/tower_rooms.h"

// Two players who climb the tower together: the room in which they begin, their climbs, and the room for
// battles that need both.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// The number of the enumerator goes to the client unchanged, so renumbering TeamRefusal would
// change what clients are told.
Said RefuseTeam(Reply<S2C_Lobby_Error> reply, TeamRefusal why) {
    return Say(reply, {.error_code = static_cast<int32_t>(why)});
}

// ---- rooms

template <class Info>
Info TeamRoomOf(GameService& service, const Room& room) {
    Info info{.room_id = room.id, .leader_id = room.leader};
    // Serves the records of both kinds of room: the level goes into difficulty where the record
    // has such a field, and into battle_id otherwise.
    if constexpr (requires { info.difficulty; }) {
        info.difficulty = room.level;
    } else {
        info.battle_id = room.level;
    }
    for (const RoomMember& member : room.members)
        info.players.push_back(MemberOf<S2C_TowerTeamRoomPlayerInfo>(service, room, member));
    return info;
}
// The unnamed last parameter is the player who is told; it isn't needed, because the record is the
// same for each member.
template <auto reply, class Info>
Said TellTeamRoom(GameService& service, const Room& room, int32_t) {
    return Say(reply, TeamRoomOf<Info>(service, room));
}

// The room in which two players begin a climb. Its level is the difficulty.
constexpr RoomKind begins{
    .seats = [](const GameService& service, GameMode, int32_t difficulty) -> int32_t {
        // The number of seats also checks the level: a difficulty that the table doesn't have gets
        // 0.
        return service.tables.Get<TowerConfigVO>().difficulty_info.Has(difficulty) ? 2 : 0;
    },
    .info = TellTeamRoom<answer::TOWER_CREATE_TEAM_ROOM, S2C_TowerTeamRoomInfo>,
    .has_company = true,
};

// The heroes that a member brings into the battle: those of the climb that it belongs to. A helper from
// outside brings his best ones, with the level of the leader's.
S2C_TowerEnterBattleNode PartyOf(const Asked& asked, const Room& room) {
    S2C_TowerEnterBattleNode party{.session_id = asked.player};
    const TeamClimbs climbs = asked.players.Find(asked.player, team_climbs);
    // Whoever shares the climb of this battle brings the party from his own record of it. The rest
    // of the function is for players without such a climb.
    if (const TeamClimb* climb = climbs.With(TeamOf(room))) {
        InClimb(asked, climb->record.place, [&](TowerRecord& record, Player& player) {
            party = Climb(record, player, asked.service.tables).Party();
        });
        return party;
    }
    constexpr int32_t most_stars = 4;
    const bool leads = asked.player == room.leader;
    // A helper learns the leader's party by calling this function for the leader. That call can't
    // go deeper, since the leader takes the other branch or has already returned with his climb's
    // party. A leader without a climb counts as tower level 3.
    const S2C_TowerEnterBattleNode leader =
        leads ? S2C_TowerEnterBattleNode{.tower_level = 3} : PartyOf(asked.service.For(room.leader), room);
    // A helper brings as many heroes as the leader has placed, but may bring 5 even if the leader
    // has fewer: 3 placed give 5, and 7 give 7.
    const size_t helpers = std::max<size_t>(leader.battle_array.Count(), 5);
    party.tower_level = leader.tower_level;
    for (const BattleSetup::Hero& hero : BattleSetup::HeroesOf(asked)) {
        if (party.season_heroes.size() == helpers) break;
        // The size before push_back is the seat, so seats run from 0 without gaps. The stars are
        // one less than the tower level, within 0 to 4: level 3 gives 2, and level 9 gives 4.
        party.battle_array[static_cast<int32_t>(party.season_heroes.size())] =
            hero.InTower(std::clamp(leader.tower_level - 1, 0, most_stars));
        party.season_heroes.push_back(hero.id);
    }
    return party;
}

// All players defend one base, with the leader's health.
Payload FightersOf(GameService& service, const Room& room) {
    S2C_TowerReadyFinishData all{
        .random_seed = room.random_seed, .battle_id = room.level, .battle_speed = service.rooms.relay.speed};
    constexpr int32_t whole = 20;
    // Read once from the leader's party and used for the whole room. If nothing above 0 comes out,
    // each fighter gets the whole 20 instead.
    const int32_t hp = std::max(PartyOf(service.For(room.leader), room).hp, 0);
    for (const int32_t id : room.sites) {
        const RoomMember* member = room.Find(id);
        // Sites of players who have left or haven't entered the battle are passed over. Sample
        // players count without having entered, as no client enters for them.
        if (!member || !(member->IsInBattle() || member->is_company)) continue;
        const Asked asked = service.For(id);
        const Player player = asked.Self();
        const S2C_TowerEnterBattleNode party = PartyOf(asked, room);
        S2C_TowerBattlePlayerInfo& fighter = all.players.emplace_back();
        fighter = {.session_id = id,
                   .name = player.character.name,
                   .image = player.character.image,
                   .level = player.character.level,
                   .ornament_map = WornWithCard(asked),
                   .buffs = party.buffs,
                   .tower_level = party.tower_level,
                   .battle_array = party.battle_array,
                   .hp = hp > 0 ? hp : whole,
                   .hero_soul_unlock = true};
        for (const auto& [relic, count] : party.collections) fighter.collections[relic] = count;
        // Gathers the heroes of all parties without duplicates: {1, 2} and {2, 3} become {1, 2,
        // 3}.
        for (const int32_t hero : party.season_heroes) {
            if (!Has(all.season_heroes, hero)) all.season_heroes.push_back(hero);
        }
    }
    return all;
}

// The room in which both meet before a battle. Its level is that of the battle.
constexpr RoomKind fights{
    .seats = [](const GameService&, GameMode, int32_t battle) -> int32_t { return battle > 0 ? 2 : 0; },
    .info = TellTeamRoom<answer::TOWER_JOIN_2P_ROOM, S2C_TowerTeam2PRoomInfo>,
    .start = TellStart<answer::TOWER_START_BATTLE_INFO>,
    .players = FightersOf,
    .tell_players = [](const Payload& players, int32_t, S2C_FrameSupplement played) -> Said {
        // Adds the frames played so far to a copy of the stored fighters, so that a client that
        // enters a running battle can catch up to current_frame.
        auto all = players.Get<S2C_TowerReadyFinishData>();
        all.all_frame = std::move(played.frames);
        all.current_frame = played.current_frame;
        return Say(answer::TOWER_READY_FINISH, all);
    },
    .pays_by_itself = true,
    .has_company = true,
};

// Kinds are told apart by address, not by content, so a room must point to the very object begins
// or fights. A player in a room of another kind is treated as having none.
Room* RoomOf(const Asked& asked, const RoomKind& kind) {
    Room* room = asked.service.rooms.Of(asked.player);
    return room && room->kind == &kind ? room : nullptr;
}

// ---- where a climb begins

Messages OpenTeamRoom(const Asked& asked, const C2S_TowerCreateTeamRoom& wanted) {
    TeamRefusal why = WhyNotClimb(asked, wanted.difficulty);
    const TeamClimbs climbs = asked.players.Find(asked.player, team_climbs);
    // Places run from 0 to TeamClimbs::places - 1, and one that already holds a climb can't be
    // used again. This reason replaces the one that WhyNotClimb may have given.
    if (wanted.archive_index < 0 || wanted.archive_index >= TeamClimbs::places ||
        climbs.At(wanted.archive_index))
        why = TeamRefusal::NoPlace;
    if (why != TeamRefusal::No) return {RefuseTeam(answer::TOWER_CREATE_TEAM_ROOM_ERROR, why)};
    Room* room = asked.service.rooms.Open(begins, GameMode::tower, wanted.difficulty, asked.player);
    if (!room) return {RefuseTeam(answer::TOWER_CREATE_TEAM_ROOM_ERROR, TeamRefusal::NotOpen)};
    // The request stays with the room because BeginClimb needs its place and difficulty, and the
    // request to start carries neither.
    room->own = wanted;
    return {};
}

Messages JoinTeamRoom(const Asked& asked, const C2S_IntHolder& wanted) {
    const auto& rooms = asked.service.rooms.All();
    const auto room = rooms.find(wanted.int_value);
    // A room that doesn't exist has no difficulty to check. It passes here, and the result of Join
    // below decides the answer.
    const TeamRefusal why = room == rooms.end() ? TeamRefusal::No : WhyNotClimb(asked, room->second.level);
    if (why != TeamRefusal::No) return {RefuseTeam(answer::TOWER_JOIN_ROOM_ERROR, why)};
    const RoomService::Entry entry = asked.service.rooms.Join(begins, wanted.int_value, asked.player);
    if (entry != RoomService::Entry::Open) return {Refuse(answer::TOWER_JOIN_ROOM_ERROR, WhyNot(entry))};
    return {Say(answer::TOWER_JOIN_ROOM)};
}

Messages InviteToClimb(const Asked& asked, const C2S_IntHolder& friend_id) {
    const Room* own = RoomOf(asked, begins);
    // Without a room of this kind, or if RoomToShare finds none to share, the request ends
    // silently. On success only the friend gets a message.
    const Room* room = own ? RoomToShare(asked, own->id, friend_id.int_value) : nullptr;
    if (!room) return {};
    asked.service.Tell(friend_id.int_value,
                       Say(answer::TOWER_INVITE_FRIEND_JOIN_ROOM,
                           {.room_info = TeamRoomOf<S2C_TowerTeamRoomInfo>(asked.service, *room),
                            .session_id = asked.player}));
    return {};
}

// The leader must be ready too, as the test covers all members. The size is tested as well, since
// a leader who is alone and ready would pass otherwise.
bool CanStart(const Room& room, int32_t player) {
    return room.leader == player && room.members.size() > 1 &&
           std::ranges::all_of(room.members, &RoomMember::is_ready);
}

// If the player can't start, the record of the room enables his button again.
Messages BeginClimb(const Asked& asked) {
    Room* room = RoomOf(asked, begins);
    if (!room) return NoRoom();
    if (!CanStart(*room, asked.player)) return {room->kind->info(asked.service, *room, asked.player)};
    // CanStart has made sure of a second member, so the search finds one and mate can be
    // dereferenced.
    const auto mate = std::ranges::find_if(
        room->members, [&](const RoomMember& member) { return member.player != asked.player; });
    // The mate's id and the kept request are copied out before Close, after which neither room nor
    // mate may be used.
    const int32_t other = mate->player;
    const auto wanted = room->own.Get<C2S_TowerCreateTeamRoom>();
    asked.service.rooms.Close(room->id);
    BeginTogether(asked, other, wanted.archive_index, wanted.difficulty);
    // Each of the two gets the climb as his own record shows it. The place is looked up for each
    // player, because the mate's need not be the archive_index that the leader chose.
    for (const int32_t player : {asked.player, other}) {
        const Asked self = asked.service.For(player);
        if (const auto info = TeamInfo(self, PlayedPlace(self)))
            asked.service.Tell(player, Say(answer::TOWER_TEAM_CONTINUE_ARCHIVE, *info));
    }
    return {};
}

Messages ContinueClimb(const Asked& asked, const C2S_IntHolder& place) {
    // Looked up before Play, so that a place without a climb is refused and the place being played
    // stays as it was.
    const auto info = TeamInfo(asked, place.int_value);
    if (!info) return {Refuse(asked.message.type, TowerRefusal::NoClimb)};
    Play(asked, place.int_value);
    return {Say(answer::TOWER_TEAM_CONTINUE_ARCHIVE, *info)};
}

// Clients send this whenever a player leaves the tower, even without a room.
template <const RoomKind& kind, auto left>
Messages LeaveTeamRoom(const Asked& asked) {
    const Room* room = RoomOf(asked, kind);
    // Must be read before Leave, which may end the room that the pointer refers to.
    const bool had_battle = room && room->HasBattle();
    if (room) asked.service.rooms.Leave(asked.player);
    Messages messages = {Say(left)};
    if (had_battle) messages.push_back(Say(answer::BATTLE_FINISH_REPLY));
    return messages;
}

// Who has left the tower himself isn't led back there when he comes into the game again.
Messages LeaveTower(const Asked& asked) {
    if (PlayedPlace(asked) != TowerRecord::alone) Play(asked, TowerRecord::alone);
    return LeaveTeamRoom<begins, answer::TOWER_TEAM_QUIT_ROOM>(asked);
}

// ---- a battle for two

// Invitations to such a battle, the latest last: the record that accepts one tells only the place of the
// climb that it belongs to.
struct BattleInvitations {
    struct One {
        int32_t inviter = 0, invited = 0, place = 0;
    };
    // InviteToBattle removes the older entry of the same two players before it appends, so each
    // pair occurs at most once and the order is that of the latest invitations.
    std::vector<One> all;
};

// The room into which the latest of them leads; 0: there is none.
int32_t InvitedTo(const Asked& asked, int32_t place) {
    const auto& open = asked.service.Remember<OpenInvitations>().rooms;
    const auto& all = asked.service.Remember<BattleInvitations>().all;
    // Searches from the end, so the latest matching invitation wins. An entry counts only while
    // OpenInvitations still holds the pair and the inviter is still in that same room; if he has
    // moved to another room, the ids differ and an older invitation may apply.
    const auto latest = std::find_if(all.rbegin(), all.rend(), [&](const BattleInvitations::One& one) {
        if (one.invited != asked.player || one.place != place) return false;
        const Room* room = asked.service.rooms.Of(one.inviter);
        const auto invitation = open.find({one.inviter, one.invited});
        const bool is_open = invitation != open.end() && room && room->id == invitation->second;
        return is_open && room->kind == &fights;
    });
    // The inviter's room can be dereferenced, because the search accepted the entry only with him
    // in a room.
    return latest == all.rend() ? 0 : asked.service.rooms.Of(latest->inviter)->id;
}

// The battle is also that of his own climb if he shares it with the player who called him. His client may not
// have it open.
Messages GoAlong(const Asked& asked) {
    const Room* room = RoomOf(asked, fights);
    const TeamClimbs climbs = asked.players.Find(asked.player, team_climbs);
    const TeamClimb* climb = room ? climbs.With(TeamOf(*room)) : nullptr;
    // A helper from outside has no climb to bring along, so he needs nothing beyond having joined.
    if (!climb) return {};
    const int32_t place = climb->record.place;
    // Changes his own record first: TellMate and ContinueClimb report the climb afterwards and
    // would otherwise show it without this battle.
    InClimb(asked, place, [&](TowerRecord& record, Player& player) {
        Climb(record, player, asked.service.tables).JoinBattleOfTwo(room->level);
    });
    TellMate(asked, place);
    return ContinueClimb(asked, {place});
}

// Joins the room in which the other player is waiting, or opens one. Outside of a climb the battle is a
// trial.
Messages MeetForBattle(const Asked& asked, const C2S_TowerTeamJoin2PRoom& wanted) {
    RoomService& rooms = asked.service.rooms;
    const auto enter = [&](int32_t room) -> Messages {
        const RoomService::Entry entry = rooms.Join(fights, room, asked.player);
        // Only a player who came by invitation may have to be led into the climb. One who named
        // his own climb already has it open.
        if (entry == RoomService::Entry::Open) return wanted.is_outer ? GoAlong(asked) : Messages{};
        return {Refuse(answer::TOWER_JOIN_2P_ROOM_ERROR, WhyNot(entry))};
    };
    // Here archive_index is the place that the invitation named, not necessarily one of the
    // player's own climbs, so it serves only to find the invitation.
    if (wanted.is_outer) {
        const int32_t room = InvitedTo(asked, wanted.archive_index);
        return room != 0 ? enter(room)
                         : Messages{Refuse(answer::TOWER_JOIN_2P_ROOM_ERROR, refused::NoSuchRoom)};
    }
    const TeamClimbs climbs = asked.players.Find(asked.player, team_climbs);
    const TeamClimb* climb = climbs.At(wanted.archive_index);
    constexpr int32_t trial = 1113;
    // A climb starts with 0, which stays if no battle of two is waiting at its current place and
    // is refused below. Without a climb the number of the trial remains.
    int32_t battle = climb ? 0 : trial;
    InClimb(asked, wanted.archive_index, [&](TowerRecord& record, Player& player) {
        const Climb here(record, player, asked.service.tables);
        if (climb && here.HasBattleOfTwo()) battle = here.EnterBattle().battle_id;
    });
    if (battle == 0) return {Refuse(asked.message.type, TowerRefusal::NothingThere)};
    const std::string team = climb ? climb->id : "";
    for (const auto& [id, room] : rooms.All()) {
        // If the mate has opened a room for this climb, its id matches and the player joins him
        // there instead of opening a second one. A room whose battle already runs isn't entered
        // this way.
        if (climb && room.kind == &fights && TeamOf(room) == team && !room.HasBattle()) return enter(id);
    }
    Room* room = rooms.Open(fights, GameMode::tower, battle, asked.player);
    // Ties the room to the climb. Without this id the mate wouldn't find the room above, and
    // PartyOf would treat both as helpers from outside.
    room->own = S2C_StrHolder{team};
    // In a trial the partner is the first of People(). Only a sample player is called in here; a
    // real mate has to join by himself.
    const int32_t mate = climb ? climb->mate : People().front().player.id;
    if (IsSample(mate)) Company::Invite(*room, mate, asked.service.Now());
    return {};
}

Messages InviteToBattle(const Asked& asked, const C2S_TowerTeamInvite2PRoom& wanted) {
    const Room* own = RoomOf(asked, fights);
    const Room* room = own ? RoomToShare(asked, own->id, wanted.target_session_id) : nullptr;
    if (!room) return {};
    auto& invitations = asked.service.Remember<BattleInvitations>().all;
    // A new invitation to the same player replaces the old one, even if it was for another place,
    // so that InvitedTo doesn't find the outdated place.
    std::erase_if(invitations, [&](const BattleInvitations::One& one) {
        return one.inviter == asked.player && one.invited == wanted.target_session_id;
    });
    invitations.push_back({asked.player, wanted.target_session_id, wanted.archive_index});
    asked.service.Tell(wanted.target_session_id,
                       Say(answer::TOWER_INVITE_2P_ROOM,
                           {.room_info = TeamRoomOf<S2C_TowerTeam2PRoomInfo>(asked.service, *room),
                            .session_id = asked.player,
                            .archive_index = wanted.archive_index}));
    return {};
}

Messages StartBattle(const Asked& asked) {
    Room* room = RoomOf(asked, fights);
    if (!room) return NoRoom();
    if (room->members.size() < 2) return {RefuseTeam(answer::TOWER_2P_ROOM_START_ERROR, TeamRefusal::Alone)};
    asked.service.rooms.Start(*room, asked.player);
    return {};
}

// Places the heroes of sample players on free pads.
void PlaceCompany(const Asked& asked, const Room& room) {
    constexpr auto place = static_cast<int32_t>(FrameSyncActionType::shangzhen_from_backpack);
    constexpr int32_t last_pad = 11;
    BattleRelay& relay = asked.service.rooms.relay;
    std::set<int32_t> taken;
    // Goes through the frames played so far to learn which pads are in use.
    for (const D2D_SyncFrameAction& frame : relay.PlayedSince(asked.player, 0).frames) {
        for (const auto& action : frame.actions) {
            const RoomMember* member = room.Find(action.session_id);
            // An action of a sample player shows that the heroes were placed before, so a further
            // call for the same battle adds nothing.
            if (member && member->is_company) return;
            const std::vector<int32_t>& numbers = action.cmds.args;
            // The arguments are the kind of action, the hero and the pad, in the same order as
            // they are sent below. Shorter lists have no pad to read.
            if (numbers.size() > 2 && numbers[0] == place) taken.insert(numbers[2]);
        }
    }
    const auto& all = room.players.Get<S2C_TowerReadyFinishData>();
    for (const S2C_TowerBattlePlayerInfo& fighter : all.players) {
        const RoomMember* member = room.Find(fighter.session_id);
        if (!member || !member->is_company) continue;
        // Pads are filled from 11 downwards: if 11 and 9 are taken, three heroes get 10, 8 and 7.
        int32_t pad = last_pad;
        for (const auto& [seat, hero] : fighter.battle_array) {
            while (taken.contains(pad)) --pad;
            // Once pad 0 has been passed, no pad is left, and the remaining heroes aren't placed.
            if (pad < 0) break;
            relay.TakeFor(fighter.session_id, asked.player, {.args = {place, hero.id, pad--}});
        }
    }
}

}  // namespace

std::string TeamOf(const Room& room) {
    // Rooms of the kind begins keep a request in the same field, so the type must be tested before
    // the value is read.
    return room.own.Is<S2C_StrHolder>() ? room.own.Get<S2C_StrHolder>().value : "";
}

std::optional<TowerBattle> TowerBattleOf(const Asked& asked) {
    const Room* room = RoomOf(asked, fights);
    const RoomMember* self = room ? room->Find(asked.player) : nullptr;
    // Being in the room isn't enough: before he fights and after he has finished, the player has
    // no battle here.
    if (!self || self->stage != RoomMember::Stage::Fighting) return {};
    const TeamClimbs climbs = asked.players.Find(asked.player, team_climbs);
    const TeamClimb* climb = climbs.With(TeamOf(*room));
    // The first fighter stands for all, since FightersOf gives each the same health. The place
    // stays `alone` unless the lookup below finds one.
    TowerBattle battle{.hp = room->players.Get<S2C_TowerReadyFinishData>().players.at(0).hp};
    if (!climb) return battle;
    InClimb(asked, climb->record.place, [&](TowerRecord& record, Player& player) {
        const Climb here(record, player, asked.service.tables);
        // Sharing the climb isn't sufficient either. His own record must stand at this very
        // battle, or else the result would count for a different step of his climb; in that case
        // he only helps.
        if (here.HasBattleOfTwo() && here.EnterBattle().battle_id == room->level) battle.place = record.place;
    });
    return battle;
}

void BeginTowerBattle(const Asked& asked) {
    if (const Room* room = RoomOf(asked, fights)) PlaceCompany(asked, *room);
}

void FinishTowerBattle(const Asked& asked, bool is_won) {
    // The work waits until WhenSaved runs it. The player and the result are captured by value,
    // because asked may no longer exist then; only the rooms are held by reference. Finish
    // precedes Leave, as it reports the end for a player who is still in the room.
    asked.service.WhenSaved([&rooms = asked.service.rooms, player = asked.player, is_won] {
        rooms.Finish(player, RoomService::End::Fought, is_won);
        rooms.Leave(player);
    });
}

namespace {

// ---- what players do in a climb of two, which the request names

// The record for the same action of a player who climbs alone, which is a part of this request.
template <auto argument, class Record>
auto ArgumentOf(const Record& record) {
    // Three cases: no member gives an empty record, a number is wrapped, so that a path_id of 3
    // becomes C2S_IntHolder{3}, and a nested record is passed on as it is. PlayIn ignores the
    // empty one for methods without a parameter.
    if constexpr (std::is_null_pointer_v<decltype(argument)>) {
        return C2S_EmptyVO();
    } else if constexpr (std::is_same_v<std::remove_cvref_t<decltype(record.*argument)>, int32_t>) {
        return C2S_IntHolder{record.*argument};
    } else {
        return record.*argument;
    }
}
template <class Record>
int32_t PlaceIn(const Record& record) {
    // Requests that carry nothing but the place hold it in int_value; the others name it
    // archive_index.
    if constexpr (requires { record.archive_index; }) {
        return record.archive_index;
    } else {
        return record.int_value;
    }
}

// Builds the table entry for one action: reads the place from the request, runs the method act on
// the climb there, and answers with the message reply. A captureless lambda suffices, because all
// choices are template arguments.
template <auto request, auto reply, auto act, auto argument = nullptr>
constexpr ServerAnswer PlaysTogether() {
    return {request.id, Who::Players, [](const Asked& asked) -> Messages {
                const auto record = RecordOf(asked, request);
                const int32_t place = PlaceIn(record);
                // The value -1 marks a player's own tower, which requests for a climb of two must
                // not change.
                if (place == TowerRecord::alone) return {Refuse(asked.message.type, TowerRefusal::NoClimb)};
                Messages messages = PlayIn<reply, act>(asked, place, ArgumentOf<argument>(record));
                // Comes after the action, so that the mate is told of the climb as it is now. It
                // also runs when the action was refused.
                TellMate(asked, place);
                return messages;
            }};
}

// For who comes into the game while the other one fights a battle of their climb with him: his client knows
// nothing of it any more.
Messages TellOfTheirClimb(const Asked& asked) {
    const TeamClimbs climbs = asked.players.Find(asked.player, team_climbs);
    const TeamClimb* climb = climbs.At(climbs.played);
    const Room* room = asked.service.rooms.Of(asked.player);
    // The room's battle must belong to the climb that he is playing. If he was helping in another
    // climb, or the battle hasn't begun, nothing is sent.
    if (!climb || !room || !room->HasBattle() || TeamOf(*room) != climb->id) return {};
    return {Say(answer::TOWER_TEAM_CONTINUE_ARCHIVE, *TeamInfo(asked, climb->record.place))};
}

// Handlers under On get the whole request and find the place themselves. Entries with
// PlaysTogether name the method and the member that holds its argument, which is left out for
// methods such as Climb::Leave. A path_id of 3 for place 1 thus calls Climb::ChoosePath with 3 on
// the climb at place 1 and then tells the mate.
constexpr ServerAnswer team_answers[] = {
    On<ask::TOWER_CREATE_TEAM_ROOM, OpenTeamRoom>(),
    On<ask::TOWER_JOIN_ROOM, JoinTeamRoom>(),
    On<ask::TOWER_INVITE_FRIEND_JOIN_ROOM, InviteToClimb>(),
    On<ask::TOWER_TEAM_KICK_PLAYER, KickFromRoom<answer::TOWER_TEAM_KICK_PLAYER>>(),
    On<ask::TOWER_TEAM_QUIT_ROOM, LeaveTower>(),
    On<ask::TOWER_TEAM_START, BeginClimb>(),
    On<ask::TOWER_TEAM_CONTINUE_ARCHIVE, ContinueClimb>(),
    PlaysTogether<ask::TOWER_TEAM_DELEVE_ARCHIVE, answer::TOWER_TEAM_DELEVE_ARCHIVE, &Climb::GiveUp>(),

    On<ask::TOWER_BATTLE_CREATE_TEAM_ROOM, MeetForBattle>(),
    On<ask::TOWER_INVITE_2P_ROOM, InviteToBattle>(),
    On<ask::TOWER_2P_ROOM_START, StartBattle>(),
    On<ask::TOWER_2P_QUIT_ROOM, LeaveTeamRoom<fights, answer::TOWER_2P_QUIT_ROOM>>(),
    On<ask::TOWER_READY_FINISH, EnterBattle>(),

    PlaysTogether<ask::TOWER_TEAM_CHOOSE_START_BUFF, answer::TOWER_TEAM_CHOOSE_START_BUFF, &Climb::ChoosePerk,
                  &C2S_TowerTeamChooseStartBuff::buff_id>(),
    PlaysTogether<ask::TOWER_TEAM_HERO_SUBSTITUTION, answer::TOWER_TEAM_HERO_SUBSTITUTION,
                  &ClimbTeam::Substitute, &C2S_TowerTeamHeroSubstitution::hero_substitution>(),
    PlaysTogether<ask::TOWER_TEAM_STRATEGY_START, answer::TOWER_TEAM_STRATEGY_START, &Climb::Start>(),
    PlaysTogether<ask::TOWER_TEAM_CHOOSE_PATH, answer::TOWER_TEAM_CHOOSE_PATH, &Climb::ChoosePath,
                  &C2S_TowerTeamChoosePath::path_id>(),
    PlaysTogether<ask::TOWER_TEAM_OPTIONS_SELECT, answer::TOWER_TEAM_OPTIONS_SELECT, &Climb::SelectOption,
                  &C2S_TowerTeamOptionsSelect::option_id>(),
    PlaysTogether<ask::TOWER_TEAM_GAMBLE, answer::TOWER_TEAM_GAMBLE, &Climb::Gamble>(),
    PlaysTogether<ask::TOWER_TEAM_SHOP_BUY, answer::TOWER_TEAM_SHOP_BUY, &Climb::Buy,
                  &C2S_TowerTeamShopBuy::goods_id>(),
    PlaysTogether<ask::TOWER_TEAM_LEAVE, answer::TOWER_TEAM_LEAVE, &Climb::Leave>(),
    PlaysTogether<ask::TOWER_TEAM_RECRUIT, answer::TOWER_TEAM_RECRUIT, &Climb::Recruit,
                  &C2S_TowerTeamRecruit::recruit_info>(),
    PlaysTogether<ask::TOWER_TEAM_RECRUIT_GIVE_UP, answer::TOWER_TEAM_RECRUIT_GIVE_UP,
                  &Climb::GiveUpRecruit>(),
    PlaysTogether<ask::TOWER_TEAM_BATTLE_CHOOSE_REWARD, answer::TOWER_TEAM_BATTLE_CHOOSE_REWARD,
                  &Climb::ChooseReward, &C2S_TowerTeamSelectionEventRewards::rewards_index>(),
    PlaysTogether<ask::TOWER_TEAM_EQUIP_WEAR, answer::TOWER_TEAM_EQUIP_WEAR, &ClimbTeam::Wear,
                  &C2S_TowerTeamWear::wear_info>(),
    PlaysTogether<ask::TOWER_TEAM_EQUIP_UNWEAR, answer::TOWER_TEAM_EQUIP_UNWEAR, &ClimbTeam::TakeOff,
                  &C2S_TowerTeamUnwear::unwear_info>(),
    PlaysTogether<ask::TOWER_TEAM_TRANSFORM_EQUIP, answer::TOWER_TEAM_TRANSFORM_EQUIP, &ClimbTeam::MovePiece,
                  &C2S_TowerTeamTransformEquip::transform_info>(),
    PlaysTogether<ask::TOWER_TEAM_EQUIP_SYNTHESIS, answer::TOWER_TEAM_EQUIP_SYNTHESIS, &ClimbTeam::Synthesise,
                  &C2S_TowerTeamEquipSynthesis::equip_synthesis>(),
    PlaysTogether<ask::TOWER_TEAM_BATTLE_ARRAY_SETTING, answer::TOWER_TEAM_BATTLE_ARRAY_SETTING,
                  &ClimbTeam::SetLineUp, &C2S_TowerTeamBattleArraySetting::battle_array_setting>(),
};

}  // namespace

namespace server_features {
// A const object at namespace scope is visible only in its own source file by default; extern lets
// others refer to it.
extern const ServerFeature tower_team{.answers = team_answers, .after_login = TellOfTheirClimb};
}

}  // namespace game
