#include <algorithm>
#include <chrono>
#include <iterator>
#include <limits>
#include <map>
#include <span>
#include <vector>

#include "net/messages/chat.h"
#include "net/messages/friends.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/people.h"
#include "tools/local_server/red_dots.h"
#include "tools/local_server/social/refusals.h"
#include "tools/local_server/social/social.h"
#include "tools/local_server/social/ties.h"
#include "tools/local_server/system_settings.h"

// Friends, requests for friendship, and blocked players.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// A limit from the settings. Without the row there is none.
size_t LimitOf(const Asked& asked, SYSTEMCONFIG_ID setting) {
    const SystemVO* row = Setting(asked.service.tables, setting);
    return row ? static_cast<size_t>(row->intvalue) : std::numeric_limits<size_t>::max();
}

S2C_FriendList ListOf(const Asked& asked, std::span<const int32_t> players) {
    S2C_FriendList list{.all_page = 1};
    for (const int32_t id : players) {
        if (asked.players.Find(id)) list.friend_list.push_back(FriendOf(asked, id));
    }
    return list;
}

}  // namespace

Messages TellFriends(const Asked& asked) {
    return {Say(answer::GET_FRIEND_LIST, ListOf(asked, asked.players.Find(asked.player, ties).friends))};
}

namespace {

// Sends a player his list of friends after a change by somebody else.
void TellFriendsTo(const Asked& asked, int32_t player) {
    asked.service.Tell(player, TellFriends(asked.service.For(player)).front());
}

// ---- who asks

// Two sample players ask for friendship once the player has reached some level.
std::vector<int32_t> SamplesAsking(const Asked& asked) {
    constexpr int32_t least_level = 3;
    std::vector<int32_t> asking;
    if (asked.Self().character.level < least_level) return asking;
    const Ties own = asked.players.Find(asked.player, ties);
    for (const size_t place : {4, 11}) {
        const int32_t sample = People()[place].player.id;
        const bool is_settled =
            IsIn(own.answered, sample) || IsIn(own.friends, sample) || IsIn(own.blocked, sample);
        if (!is_settled) asking.push_back(sample);
    }
    return asking;
}
std::vector<int32_t> AskingOf(const Asked& asked) {
    std::vector<int32_t> asking = asked.players.Find(asked.player, ties).asking;
    const std::vector<int32_t> samples = SamplesAsking(asked);
    asking.insert(asking.end(), samples.begin(), samples.end());
    return asking;
}
Said TellOfAsking(const Asked& asked, int32_t player) {
    return Say(answer::BE_APPLYED_FRIEND, Shown<S2C_NewFriendApply>(PageOf(asked, player)));
}
// When players were told who asks them, while they were there, and whether the way to them is marked.
struct Announced {
    std::map<int32_t, std::map<int32_t, GameService::Clock::time_point>> to;
    std::map<int32_t, bool> marked;
};
// The mark stays as long as somebody waits for an answer.
Said TellMark(const Asked& asked) {
    const bool waits = !AskingOf(asked).empty();
    asked.service.Remember<Announced>().marked[asked.player] = waits;
    return TellRedDots({{RedDotType::FRIEND_REQUEST, waits}});
}
void Announce(const Asked& asked, int32_t id) {
    auto& times = asked.service.Remember<Announced>().to[asked.player];
    times.erase(id);
    if (asked.service.IsOnline(asked.player)) times[id] = asked.service.Now();
    asked.service.Tell(asked.player, TellOfAsking(asked, id));
}
Messages ListAsking(const Asked& asked, const C2S_IntHolder& wanted) {
    constexpr size_t rows = 20;  // of a page
    const std::vector<int32_t> asking = AskingOf(asked);
    const size_t first =
        std::min(static_cast<size_t>(std::max(wanted.int_value, 1) - 1) * rows, asking.size());
    S2C_FriendList list =
        ListOf(asked, std::span(asking).subspan(first, std::min(rows, asking.size() - first)));
    list.all_page = static_cast<int32_t>((asking.size() + rows - 1) / rows);
    return {Say(answer::GET_APPLY_FRIEND_LIST, list)};
}

// Half of the sample players accept all requests; the others never answer.
bool IsGladOfEverybody(int32_t player) {
    return IsSample(player) && player % 2 == 0;
}

// Makes two players friends. Returns false if one of them has too many already.
bool BecomeFriends(const Asked& asked, int32_t id) {
    const size_t most = LimitOf(asked, SYSTEMCONFIG_ID::FRIEND_LIST_LIMIT);
    bool is_done = false;
    asked.players.Change([&](Changes& all) {
        Ties& own = all.Of(asked.player, ties);
        Ties& other = all.Of(id, ties);
        const auto has_room = [most](const Ties& one, int32_t friend_id) {
            return one.friends.size() < most || IsIn(one.friends, friend_id);
        };
        is_done = has_room(own, id) && has_room(other, asked.player);
        if (!is_done) return;
        std::erase(own.asking, id);
        std::erase(other.asking, asked.player);
        if (!all.Has(id)) Put(own.answered, id);
        if (!IsIn(own.friends, id)) own.friends.push_back(id);
        if (!IsIn(other.friends, asked.player)) other.friends.push_back(asked.player);
    });
    if (is_done) TellFriendsTo(asked, id);
    return is_done;
}

}  // namespace

Messages AskToBeFriend(const Asked& asked, const C2S_AddFriend& wanted) {
    const int32_t id = wanted.session_id;
    const auto refuse = [](Refused why) -> Messages {
        return {Refuse(answer::ADD_FRIENDS_FINISH_ERROR, why)};
    };
    if (id == asked.player || !asked.players.Find(id)) return refuse(refused::NoSuchPlayer);
    if (HasBlocked(asked.players, id, asked.player)) return refuse(refused::BlockedByHim);
    Messages messages = {Say(answer::ADD_FRIEND)};
    if (AreFriends(asked, id)) return messages;
    // If the other one has asked before, both are friends now.
    if (IsIn(AskingOf(asked), id) || IsGladOfEverybody(id)) {
        if (!BecomeFriends(asked, id)) return refuse(refused::TooManyFriends);
        messages.push_back(TellFriends(asked).front());
        return messages;
    }
    bool is_new = false;
    asked.players.Change(id, ties, [&](Ties& other, Player&) {
        constexpr size_t most = 200;  // nobody answers so many
        is_new = !IsIn(other.asking, asked.player);
        if (!is_new) return;
        if (other.asking.size() >= most) other.asking.erase(other.asking.begin());
        other.asking.push_back(asked.player);
    });
    if (is_new) Announce(asked.service.For(id), asked.player);
    return messages;
}

namespace {

// Answers a request for friendship. Without such a request nothing happens.
Messages AnswerFriend(const Asked& asked, const C2S_AddFriendConfirm& wanted) {
    const int32_t id = wanted.session_id;
    Messages messages;
    if (IsIn(AskingOf(asked), id)) {
        if (!wanted.is_agree) {
            asked.players.Change(asked.player, ties, [&](Ties& own, Player&) {
                std::erase(own.asking, id);
                if (IsSample(id)) Put(own.answered, id);
            });
        } else if (!BecomeFriends(asked, id)) {
            messages = {Refuse(answer::ADD_FRIENDS_FINISH_ERROR, refused::TooManyFriends)};
        }
    }
    messages.push_back(TellMark(asked));
    messages.push_back(TellFriends(asked).front());
    messages.push_back(Say(answer::ADD_FRIEND_CONFIRM));
    return messages;
}

// ---- and who is one no longer

void EndFriendship(Changes& all, int32_t one, int32_t other) {
    std::erase(all.Of(one, ties).friends, other);
    std::erase(all.Of(other, ties).friends, one);
}

Messages RemoveFriend(const Asked& asked, const C2S_DeleteFriend& wanted) {
    const int32_t id = wanted.session_id;
    if (AreFriends(asked, id)) {
        asked.players.Change([&](Changes& all) { EndFriendship(all, asked.player, id); });
        TellFriendsTo(asked, id);
    }
    return {Say(answer::DELETE_FRIEND), TellFriends(asked).front()};
}

S2C_FriendList BlockedBy(const Asked& asked) {
    return ListOf(asked, asked.players.Find(asked.player, ties).blocked);
}
Messages ListBlocked(const Asked& asked) {
    return {Say(answer::GET_BAN_LIST_FRIEND, BlockedBy(asked))};
}

// Tells the blocked player's client, so that it can explain why he can't chat with the other one.
void TellOfBlock(const Asked& asked, int32_t player, bool is_blocked) {
    asked.service.Tell(player,
                       Say(answer::BANNED_BY_USER, {.session_id = asked.player, .is_banned = is_blocked}));
}

Messages Block(const Asked& asked, const D2D_SessionIdHolder& wanted) {
    const int32_t id = wanted.session_id;
    const auto refuse = [](Refused why) -> Messages { return {Refuse(answer::BAN_USER_FRIEND_ERROR, why)}; };
    if (id == asked.player || !asked.players.Find(id)) return refuse(refused::NoSuchPlayer);
    const Ties before = asked.players.Find(asked.player, ties);
    if (!IsIn(before.blocked, id) &&
        before.blocked.size() >= LimitOf(asked, SYSTEMCONFIG_ID::BLACK_LIST_LIMIT))
        return refuse(refused::TooManyBlocked);
    asked.players.Change([&](Changes& all) {
        EndFriendship(all, asked.player, id);
        Ties& own = all.Of(asked.player, ties);
        std::erase(own.asking, id);
        std::erase(all.Of(id, ties).asking, asked.player);
        if (!IsIn(own.blocked, id)) own.blocked.push_back(id);
    });
    TellOfBlock(asked, id, true);
    Messages messages = {Say(answer::BAN_USER_FRIEND, BlockedBy(asked))};
    if (IsIn(before.friends, id)) {
        TellFriendsTo(asked, id);
        messages.push_back(TellFriends(asked).front());
    }
    return messages;
}
Messages Unblock(const Asked& asked, const D2D_SessionIdHolder& wanted) {
    asked.players.Change(asked.player, ties,
                         [&](Ties& own, Player&) { std::erase(own.blocked, wanted.session_id); });
    TellOfBlock(asked, wanted.session_id, false);
    return {Say(answer::CANCEL_BAN_USER_FRIEND, BlockedBy(asked))};
}

// Asks players who reach the level while they play. Requests of real players were sent at once; the mark
// follows here, whoever has sent or settled one.
void AskWhoGrows(const Asked& asked) {
    Announced& announced = asked.service.Remember<Announced>();
    for (const int32_t sample : SamplesAsking(asked)) {
        if (!announced.to[asked.player].contains(sample)) Announce(asked, sample);
    }
    if (announced.marked[asked.player] == AskingOf(asked).empty())
        asked.service.Tell(asked.player, TellMark(asked));
}

// What a player may not have heard, as his connection was cut. Any other request he may have closed.
Messages AskAgain(const Asked& asked) {
    constexpr std::chrono::minutes surely_noticed(1);  // until then, a cut is known to both sides
    const GameService::Clock::time_point now = asked.service.Now();
    auto& times = asked.service.Remember<Announced>().to[asked.player];
    Messages messages;
    for (const int32_t id : AskingOf(asked)) {
        const auto told = times.find(id);
        if (told != times.end() && now - told->second >= surely_noticed) continue;
        times[id] = now;
        messages.push_back(TellOfAsking(asked, id));
    }
    messages.push_back(TellMark(asked));
    return messages;
}
// All who wait for an answer.
Messages AskForFriendship(const Asked& asked) {
    asked.service.Remember<Announced>().to.erase(asked.player);
    return AskAgain(asked);
}
// Others may have ended a friendship meanwhile, or he himself, without having heard the answer.
Messages TellAgain(const Asked& asked) {
    Messages messages = {TellFriends(asked).front(), ListBlocked(asked).front()};
    std::ranges::move(AskAgain(asked), std::back_inserter(messages));
    return messages;
}

constexpr ServerAnswer friend_answers[] = {
    On<ask::GET_FRIEND_LIST, TellFriends>(), On<ask::GET_APPLY_FRIEND_LIST, ListAsking>(),
    On<ask::ADD_FRIEND, AskToBeFriend>(),    On<ask::ADD_FRIEND_CONFIRM, AnswerFriend>(),
    On<ask::DELETE_FRIEND, RemoveFriend>(),  On<ask::GET_BAN_LIST_FRIEND, ListBlocked>(),
    On<ask::BAN_USER_FRIEND, Block>(),       On<ask::CANCEL_BAN_USER_FRIEND, Unblock>(),
};

}  // namespace

bool AreFriends(const Asked& asked, int32_t player) {
    return IsIn(asked.players.Find(asked.player, ties).friends, player);
}
bool HasBlocked(const Players& players, int32_t player, int32_t other) {
    return IsIn(players.Find(player, ties).blocked, other);
}

namespace server_features {
extern const ServerFeature friends{.answers = friend_answers,
                                   .after_login = AskForFriendship,
                                   .after_return = TellAgain,
                                   .look_after = AskWhoGrows};
}  // namespace server_features

}  // namespace game
