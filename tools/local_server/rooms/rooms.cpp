#include "tools/local_server/rooms/rooms.h"

#include <algorithm>
#include <set>
#include <utility>

#include "config/constants/frame_sync_action_type.h"
#include "config/constants/server_phrase.h"
#include "engine/core/guard.h"
#include "net/messages/account.h"
#include "net/messages/battle_records.h"
#include "net/messages/chat.h"
#include "net/messages/rooms.h"
#include "tools/local_server/battles/fought_battles.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/names.h"
#include "tools/local_server/preparation/preparation.h"
#include "tools/local_server/recharge/stakes.h"
#include "tools/local_server/rooms/company.h"
#include "tools/local_server/rooms/refusals.h"
#include "tools/local_server/rooms/room_answers.h"

namespace game {

using Stage = RoomMember::Stage;
using std::chrono_literals::operator""min;
using std::chrono_literals::operator""s;

namespace {

// Players who send nothing for so long have left. Clients send something every other second.
constexpr auto longest_silence = 5s;

bool IsPlayer(const RoomMember& member) {
    return !member.is_company;
}

// Shows a phrase beside the player's portrait when he loses his connection, and when he's back, as if he said
// it himself. The mark of his microphone goes and comes with him.
void TellWhetherLost(GameService& service, const Room& room, RoomMember& member) {
    constexpr auto says = static_cast<int32_t>(FrameSyncActionType::quick_chat);
    const bool is_lost = service.rooms.IsLost(member.player);
    if (std::exchange(member.is_told_lost, is_lost) == is_lost) return;
    service.rooms.relay.TakeOwn(member.player, {.args = {says, is_lost ? SERVER_PHRASE::connection_lost
                                                                       : SERVER_PHRASE::back_again}});
    if (member.voice_state != 0) service.rooms.TellVoices(room, S2C_MESSAGE_TYPE::SYNC_VOICE_STATES_BATTLE);
}

// Battles that the server fights along take a processor, and much memory, from their first moment on.
bool MayBegin(GameService& service, const Room& room) {
    return !room.kind->referee || service.Allows("begin a battle", room.leader, 5, 20s);
}

}  // namespace

bool MayCatchUp(GameService& service, int32_t player) {
    return service.Allows("catch up with a battle", player, 5, 5s);
}

RoomMember* Room::Find(int32_t player) {
    const auto member = std::ranges::find(members, player, &RoomMember::player);
    return member == members.end() ? nullptr : &*member;
}
bool Room::Has(Stage stage) const {
    return std::ranges::count(members, stage, &RoomMember::stage) > 0;
}
bool Room::HasBattle() const {
    return std::ranges::any_of(members, &RoomMember::IsInBattle);
}
bool Room::HasPlace() const {
    return std::ranges::count(sites, 0) > 0 || std::ranges::any_of(members, &RoomMember::is_company);
}

int32_t Room::BattleCount() const {
    return kind->battle_seats > 0 ? static_cast<int32_t>(sites.size()) / kind->battle_seats : 1;
}
int32_t Room::BattleOf(int32_t player) const {
    const auto seat = static_cast<int32_t>(std::ranges::find(sites, player) - sites.begin());
    return kind->battle_seats > 0 ? seat / kind->battle_seats : 0;
}
int32_t Room::NumberOfBattle(int32_t player) const {
    constexpr int32_t most_rooms = 1'000'000;
    return kind->battle_seats > 0 ? most_rooms * (BattleOf(player) + 1) + id : id;
}
bool Room::HasSides() const {
    return !parts.empty() || mode == GameMode::pvp_1v1_friend;
}

RoomService::RoomService(GameService& service)
    : relay([&service](int32_t player, const Said& frame) { service.Tell(player, frame); }),
      service_(service) {}

Room* RoomService::Open(const RoomKind& kind, GameMode mode, int32_t level, int32_t player,
                        std::string password, Payload own) {
    const int32_t seats = kind.seats(service_, mode, level);
    if (seats < 1 || password.size() > longest_password) return nullptr;
    Leave(player);
    const int32_t id = ++opened_;
    Room& room = rooms_[id];
    room = {.id = id,
            .kind = &kind,
            .mode = mode,
            .level = level,
            .password = std::move(password),
            .leader = player,
            .own = std::move(own),
            .sites = std::vector<int32_t>(static_cast<size_t>(seats)),
            .members = {{.player = player, .is_ready = true}}};
    room.sites[0] = player;
    room.next_visit = service_.Now() + Company::ComesAfter(room);
    TellAll(room);
    return &room;
}

RoomService::Entry RoomService::Join(const RoomKind& kind, int32_t id, int32_t player,
                                     const std::string& password) {
    const auto found = rooms_.find(id);
    if (found == rooms_.end() || found->second.kind != &kind) return Entry::NoSuchRoom;
    Room& room = found->second;
    if (!room.Find(player)) {
        if (room.password != password) return Entry::WrongPassword;
        if (room.put_out.contains(player)) return Entry::PutOut;
        if (room.HasBattle() || !room.parts.empty()) return Entry::Fighting;
        if (!room.HasPlace()) return Entry::Full;
        const Room* before = Of(player);
        const RoomMember* self = before ? before->Find(player) : nullptr;
        const bool reads_result = self && (self->stage == Stage::Done || self->reads_result);
        Leave(player);
        if (std::ranges::count(room.sites, 0) == 0) Company::MakePlace(room);
        room.members.push_back({.player = player, .reads_result = reads_result});
        *std::ranges::find(room.sites, 0) = player;
        room.next_visit = service_.Now() + Company::ComesAfter(room);
    }
    TellAll(room);
    return Entry::Open;
}

void RoomService::Leave(int32_t player) {
    Room* room = Of(player);
    if (!room) return;
    const RoomMember before = *room->Find(player);
    const bool has_dropped_out = before.stage == Stage::Fighting && !room->HasSides() && IsLost(player);
    Finish(player, End::Left);
    if (has_dropped_out && before.is_paid) {
        WriteOfShare(service_.For(player), *room, before);
    } else if (has_dropped_out) {
        room->dropped_out.push_back(before);  // what he gets is only known once the others are through
        const auto goes_on = [this](const RoomMember& one) {
            return one.IsInBattle() && !IsLost(one.player);
        };
        if (std::ranges::any_of(room->members, goes_on)) WriteOfLostPlace(service_.For(player), *room);
    } else if (room->Find(player)->stage == Stage::Done && room->players) {
        // Somebody whom a friend has brought back has fought elsewhere.
        left_[player] = *room;
    }
    if (room->kind->leave)
        engine::Guard("the end of a battle", [&] { room->kind->leave(service_.For(player)); });
    std::erase_if(room->members, [player](const RoomMember& member) { return member.player == player; });
    std::ranges::replace(room->sites, player, 0);
    NotePlaces(player);
    const auto next = std::ranges::find_if(room->members, IsPlayer);
    if (next == room->members.end()) {
        rooms_.erase(room->id);
        return;
    }
    if (room->leader == player) {
        room->leader = next->player;
        next->is_ready = true;
    }
    // His seat stays free for a while, but for whoever is invited.
    if (room->invited == 0) room->next_visit = service_.Now() + Company::ComesAfter(*room);
    TellAll(*room);
    BeginWhenAllAreThere(*room);
}

void RoomService::Close(int32_t id) {
    const auto closed = rooms_.extract(id);
    if (!closed) return;
    for (const RoomMember& member : closed.mapped().members) NotePlaces(member.player);
}

bool RoomService::Kick(int32_t leader, int32_t player) {
    Room* room = Of(leader);
    const RoomMember* member = room ? room->Find(player) : nullptr;
    if (!member || room->leader != leader || leader == player || !room->parts.empty()) return false;
    if (member->IsInBattle() && !IsLost(player)) return false;
    room->put_out.insert(player);
    Leave(player);
    return true;
}

void RoomService::HandOver(int32_t leader, int32_t player) {
    Room* room = Of(leader);
    if (!room) return;
    if (RoomMember* next = room->Find(player); next && IsPlayer(*next) && room->leader == leader) {
        room->leader = player;
        next->is_ready = true;
    }
    TellAll(*room);
}

void RoomService::SetReady(int32_t player, bool is_ready) {
    Room* room = Of(player);
    if (!room) return;
    room->Find(player)->is_ready = is_ready || room->leader == player;
    TellAll(*room);
}

Refused RoomService::Rename(int32_t leader, const std::string& name,
                            const std::optional<std::string>& password) {
    constexpr size_t longest_name = 30;  // UTF-16 units
    Room* room = Of(leader);
    if (!room || room->leader != leader) return refused::NoSuchRoom;
    if (password && password->size() > longest_password) return refused::TextTooLong;
    const std::string kept = NameIn(name, longest_name);
    if (kept.empty() && !name.empty()) return refused::BadName;
    room->name = kept;
    if (password) room->password = *password;
    TellAll(*room);
    return Refused::No;
}

void RoomService::ChangeLevel(int32_t leader, int32_t level) {
    Room* room = Of(leader);
    if (!room || room->leader != leader || room->level == level || room->HasBattle()) return;
    if (room->kind->seats(service_, room->mode, level) != std::ssize(room->sites)) return;
    room->level = level;
    for (RoomMember& member : room->members)
        if (member.player != leader && !member.is_company) member.is_ready = false;
    TellAll(*room);
}

void RoomService::ChangeSites(int32_t leader, int32_t from, int32_t to) {
    Room* room = Of(leader);
    if (!room) return;
    const auto is_seat = [room](int32_t site) { return site >= 0 && site < std::ssize(room->sites); };
    if (room->leader == leader && !room->HasBattle() && is_seat(from) && is_seat(to))
        std::swap(room->sites[static_cast<size_t>(from)], room->sites[static_cast<size_t>(to)]);
    TellAll(*room);
}

Room* RoomService::Of(int32_t player) {
    const auto room =
        std::ranges::find_if(rooms_, [player](const auto& room) { return room.second.Find(player); });
    return room == rooms_.end() ? nullptr : &room->second;
}

const Room* RoomService::FoughtIn(int32_t player) {
    // Others may have fought in the one where he is now.
    if (const auto left = left_.find(player); left != left_.end()) return &left->second;
    const Room* room = Of(player);
    return room && room->players ? room : nullptr;
}

void RoomService::Start(Room& room, int32_t player) {
    RoomMember& leader = *room.Find(player);
    // A repeated request gets the same answer.
    if (leader.stage == Stage::Loading || leader.stage == Stage::Ready)
        return service_.Tell(player, room.kind->start(service_, room, player));
    Finish(player, End::Left);
    leader.stage = Stage::Waiting;
    const bool all_wait = std::ranges::all_of(room.members, &RoomMember::CanBegin);
    // The record of the room enables the start button again.
    if (room.leader != player || !all_wait || !room.kind->start)
        return service_.Tell(player, room.kind->info(service_, room, player));
    if (!MayBegin(service_, room)) {
        service_.Tell(player, Refuse(S2C_MESSAGE_TYPE::GLOBAL_ERROR_MESSAGE, refused::TooManyBattles));
        return service_.Tell(player, room.kind->info(service_, room, player));
    }
    room.random_seed = service_.NextSeed();
    room.players = {};
    room.end_frame = 0;
    room.referee.reset();
    room.dropped_out.clear();
    const int32_t level = room.kind->opens_next_level ? room.level : 0;
    service_.SaveTogether([&] {
        room.battle_uid = BeginBattle(service_.For(player), level);
        for (const RoomMember& member : room.members) {
            if (IsPlayer(member) && member.player != player)
                TakePart(service_.For(member.player), room.battle_uid, level);
        }
    });
    room.is_alone = room.members.size() == 1;
    for (RoomMember& member : room.members) {
        if (!IsPlayer(member)) continue;
        left_.erase(member.player);
        member = {.player = member.player,
                  .is_ready = member.player == player,
                  .stage = Stage::Loading,
                  .own = std::move(member.own)};
        NotePlaces(member.player);
        service_.Tell(member.player, room.kind->start(service_, room, member.player));
    }
}

void RoomService::StartTogether(const std::vector<int32_t>& rooms, std::vector<int32_t> sites) {
    std::vector<Room> parts;
    for (const int32_t id : rooms) parts.push_back(std::move(rooms_.extract(id).mapped()));
    const int32_t id = ++opened_;
    Room& room = rooms_[id];
    room = {.id = id,
            .kind = parts.at(0).kind,
            .mode = parts.at(0).mode,
            .level = parts.at(0).level,
            .leader = parts.at(0).leader,
            .sites = std::move(sites)};
    for (const Room& part : parts)
        room.members.insert(room.members.end(), part.members.begin(), part.members.end());
    for (const int32_t player : room.sites) {
        if (!room.Find(player))
            room.members.push_back({.player = player, .is_ready = true, .is_company = true});
    }
    room.parts = std::move(parts);
    Start(room, room.leader);
}

void RoomService::Enter(Room& room, int32_t player) {
    RoomMember& member = *room.Find(player);
    if (member.stage == Stage::Fighting) {
        if (!MayCatchUp(service_, player)) return;
        relay.CatchUp(player);
        return TellPlayers(room, player);
    }
    if (member.stage != Stage::Loading) return;
    if (!room.Has(Stage::Ready)) room.asked = service_.Now();
    member.stage = Stage::Ready;
    BeginWhenAllAreThere(room);
}

void RoomService::SignIn(int32_t player) {
    relay.Miss(player);
    if (voices) voices->Allow(player, 0);  // his last client may still speak
    NotePlaces(player);
    Room* room = Of(player);
    if (RoomMember* member = room ? room->Find(player) : nullptr; member && member->stage == Stage::Ready)
        member->stage = Stage::Loading;
}

void RoomService::BeginWhenAllAreThere(Room& room) {
    if (room.Has(Stage::Ready) && !room.Has(Stage::Loading)) Begin(room);
}

void RoomService::Begin(Room& room) {
    room.players = room.kind->players(service_, room);
    try {
        service_.SaveTogether([&] {
            if (room.kind->referee) {
                room.referee = room.kind->referee(service_, room);
                relay.Prepare(room.id, room.BattleCount(), room.referee);
            }
            for (const RoomMember& member : room.members) {
                if (!member.IsInBattle()) continue;
                relay.Join(room.id, member.player, room.BattleOf(member.player),
                           member.stage == Stage::Ready);
                PlayCards(service_.For(member.player));
                SpendSkillCard(service_.For(member.player), room.mode);
            }
        });
    } catch (...) {  // Tick tries again, with another battle
        for (RoomMember& member : room.members) {
            relay.Leave(member.player);
            member.has_played_cards = false;
        }
        throw;
    }
    for (RoomMember& member : room.members) {
        if (member.IsInBattle() && std::exchange(member.stage, Stage::Fighting) == Stage::Ready)
            TellPlayers(room, member.player);
    }
}

void RoomService::TellPlayers(const Room& room, int32_t player) {
    service_.Tell(player, room.kind->tell_players(room.players, player, relay.PlayedSince(player, 0)));
}

void RoomService::Finish(int32_t player, End end, bool is_won, int32_t wave_index) {
    Room* room = Of(player);
    RoomMember* member = room ? room->Find(player) : nullptr;
    if (!member || member->stage != Stage::Fighting) return;
    member->last_frame = relay.FrameOf(player);
    if (end == End::Left && room->end_frame == member->last_frame) room->end_frame = 0;  // others fight on
    relay.Leave(player, end == End::Left);
    member->stage = Stage::Done;
    member->is_won = is_won;
    member->wave_index = wave_index;
    if (end == End::Left) ForgetStake(service_.For(player));  // else with what the battle brings
}

void RoomService::ComeBack(Room& room, int32_t player) {
    if (!room.parts.empty()) return GoHome(room, player);
    Finish(player, End::Left);
    RoomMember& member = *room.Find(player);
    member.stage = Stage::Waiting;
    member.reads_result = false;
    TellAll(room);
    BeginWhenAllAreThere(room);
}

// Brings a player back from a battle of several rooms. The first one opens his old room again, with all
// friends whose battle is over, too: they only read its result. Who still fights follows later, and leads the
// room again if it was his. All of them can still ask for the result.
void RoomService::GoHome(const Room& room, int32_t player) {
    const Room before =
        *std::ranges::find_if(room.parts, [player](const Room& part) { return part.Find(player); });
    std::vector<int32_t> friends;
    for (const RoomMember& member : room.members) {
        const bool has_fought = IsPlayer(member) && member.stage == Stage::Done;
        if (has_fought && member.player != player && before.Find(member.player))
            friends.push_back(member.player);
    }
    Leave(player);
    if (!rooms_.contains(before.id)) {
        for (const int32_t mate : friends) Leave(mate);
        Room& own = rooms_[before.id] = before;
        std::erase_if(own.members, [&](const RoomMember& member) {
            return IsPlayer(member) && member.player != player &&
                   std::ranges::count(friends, member.player) == 0;
        });
        for (int32_t& site : own.sites) site = own.Find(site) ? site : 0;
        if (!own.Find(own.leader)) own.leader = player;
        for (const int32_t mate : friends) own.Find(mate)->stage = Stage::Done;
        for (RoomMember& member : own.members)
            if (IsPlayer(member)) member.is_ready = member.player == own.leader;
        Company::Rest(own, service_.Now());
        TellAll(own);
    } else if (Join(*before.kind, before.id, player, before.password) != Entry::Open) {
        Open(*before.kind, before.mode, before.level, player);
    } else if (before.leader == player) {
        Room& own = rooms_.at(before.id);
        own.Find(own.leader)->is_ready = false;
        HandOver(own.leader, player);
    }
    NotePlaces(player);
}

bool RoomService::IsLost(int32_t player) const {
    return !service_.IsOnline(player) || relay.AwaySince(player);
}

bool RoomService::HasGone(const Room& room, const RoomMember& member) const {
    // He has closed the game, and only looks at the start screen: his friends couldn't begin.
    if (member.stage == Stage::Waiting && service_.TimeAtDoor(member.player) >= 1min) return true;
    auto absence = service_.SilenceOf(member.player);
    if (const auto away_since = relay.AwaySince(member.player))
        absence = std::max(absence, service_.Now() - *away_since);
    if (member.is_company || absence < longest_silence) return false;
    // A client notices only after 6.5 s that its connection is lost (reconnect_time in content/server.json).
    if (member.stage == Stage::Waiting) return absence >= 10s;
    if (member.stage == Stage::Loading && room.Has(Stage::Ready))
        return absence >= 15s;  // others wait for him
    const bool do_others_fight = std::ranges::any_of(room.members, [&](const RoomMember& other) {
        return other.player != member.player && other.IsInBattle();
    });
    // Among strangers a duel goes on when the other one has left it: he still wins it, or reads how he has
    // lost.
    const bool goes_on = do_others_fight || !room.parts.empty();
    return absence >= (member.IsInBattle() && goes_on ? room.kind->longest_absence : 1min);
}

void RoomService::Tick() {
    constexpr auto longest_wait = 20s;
    std::vector<int32_t> gone;
    for (auto& [id, room] : rooms_) {
        std::vector<int32_t> lost, asleep;
        for (RoomMember& member : room.members) {
            if (member.stage == Stage::Fighting) {
                TellWhetherLost(service_, room, member);
                if (member.is_told_lost) {
                    // The relay itself takes out players who are online but play no more.
                    relay.Expect(member.player);
                    lost.push_back(member.player);
                } else {
                    member.there_until = relay.FrameOf(member.player);
                    if (relay.Sleeps(member.player)) asleep.push_back(member.player);
                }
                if (!relay.Plays(member.player)) {
                    member.stage = Stage::Done;
                    ForgetStake(service_.For(member.player));
                }
            }
            if (HasGone(room, member)) gone.push_back(member.player);
        }
        if (room.referee) room.referee->StandInFor(std::move(lost), std::move(asleep));
        if (room.kind->has_company && Company::Pass(room, rooms_, service_.Now())) TellAll(room);
        if (!room.Has(Stage::Ready) || service_.Now() - room.asked < longest_wait) continue;
        room.asked = service_.Now();  // if it fails, there is another try
        engine::Guard("the start of a battle", [this, &room = room] { Begin(room); });
    }
    for (const int32_t player : gone) {
        const Room* room = Of(player);
        const bool has_waited = room && room->Find(player)->stage == Stage::Waiting;
        Leave(player);
        // His client may only have slept, and would still show the room.
        if (has_waited) service_.Tell(player, Say(S2C_MESSAGE_TYPE::RECREATE_ROOM_ERROR));
    }
}

void RoomService::TellAll(const Room& room, int32_t but) {
    for (const RoomMember& member : room.members) {
        if (!IsPlayer(member) || member.player == but) continue;
        NotePlaces(member.player);
        service_.Tell(member.player, room.kind->info(service_, room, member.player));
    }
}

void RoomService::TellVoices(const Room& room, Reply<S2C_SyncVoiceStates> told) {
    S2C_SyncVoiceStates all;
    for (const RoomMember& member : room.members) {
        const int32_t state = IsLost(member.player) ? 0 : member.voice_state;
        all.states.push_back({.session_id = member.player, .state = state});
    }
    for (const RoomMember& member : room.members) service_.Tell(member.player, Say(told, all));
}

void RoomService::NotePlaces(int32_t player) {
    std::set<std::string, std::less<>> places;
    Room* own = Of(player);
    const auto left = left_.find(player);
    // Back in his room he still talks with those whom he has only met for a battle, and whoever is called
    // away from its result with all who read it.
    const bool hears_both =
        left != left_.end() && (!own || !left->second.parts.empty() || own->Find(player)->reads_result);
    for (const Room* room : {own, hears_both ? &left->second : nullptr}) {
        if (!room) continue;
        const std::string number = std::to_string(room->id);
        places.insert({number, room->battle_uid, std::to_string(room->NumberOfBattle(player))});
        const auto seat = std::ranges::find(room->sites, player) - room->sites.begin();
        const bool is_blue = 2 * seat < std::ssize(room->sites);
        const bool hears_all = !room->HasSides() || room->mode == GameMode::pvp_1v1_friend;
        if (is_blue || hears_all) places.insert(number + "_blue");
        if (!is_blue || hears_all) places.insert(number + "_red");
        for (const Room& part : room->parts) {
            if (part.Find(player)) places.insert(std::to_string(part.id));
        }
    }
    const bool is_among_friends = own && own->parts.empty();
    if (voices) voices->Allow(player, is_among_friends ? own->id : 0);
    const std::lock_guard lock(places_mutex_);
    places_[player] = std::move(places);
}

bool RoomService::MayHear(int32_t player, std::string_view place) const {
    const std::lock_guard lock(places_mutex_);
    const auto is_there = [place](const auto& one) { return one.second.contains(place); };
    const auto own = places_.find(player);
    return (own != places_.end() && is_there(*own)) || std::ranges::none_of(places_, is_there);
}

}  // namespace game
