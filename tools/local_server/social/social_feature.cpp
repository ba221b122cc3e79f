#include <algorithm>
#include <iterator>
#include <vector>

#include "net/messages/account.h"
#include "net/messages/friends.h"
#include "net/messages/profile.h"
#include "net/messages/shared.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/people.h"
#include "tools/local_server/social/social.h"

namespace game {

namespace {

struct Ties {
    std::vector<int32_t> followed, friends;
    std::vector<int32_t> asking;    // to be a friend
    std::vector<int32_t> answered;  // sample players who have asked

    static const tolvi::RecordType Type;
};
const tolvi::RecordType Ties::Type = [] {
    static constexpr tolvi::Field fields[] = {
        {"players", offsetof(Ties, followed), tolvi::value_type<std::vector<int32_t>>},
        {"friends", offsetof(Ties, friends), tolvi::value_type<std::vector<int32_t>>},
        {"asking", offsetof(Ties, asking), tolvi::value_type<std::vector<int32_t>>},
        {"answered", offsetof(Ties, answered), tolvi::value_type<std::vector<int32_t>>},
    };
    return tolvi::MakeRecordType<Ties>("Ties", fields);
}();
constexpr Kept<Ties> ties{"social"};

// All have some from others already.
int32_t LikesOf(int32_t session_id, bool is_liked) {
    return session_id % 100 * 7 + (is_liked ? 1 : 0);
}
bool Has(const std::vector<int32_t>& players, int32_t session_id) {
    return std::find(players.begin(), players.end(), session_id) != players.end();
}

S2C_SimplePannel PageOf(const Asked& asked, int32_t session_id, const S2C_UserInfo& character) {
    const bool is_liked = Has(asked.Self().character.liked_session_ids, session_id);
    return {.session_id = session_id,
            .name = character.name,
            .image = character.image,
            .level = character.level,
            .like_count = LikesOf(session_id, is_liked),
            .followed = Has(asked.players.Find(asked.player, ties).followed, session_id),
            .age = -1,
            .peerage_info = character.peerage_info};
}
Messages TellOfPlayer(const Asked& asked, const D2D_SessionIdHolder& wanted) {
    const std::optional<Player> player = asked.players.Find(wanted.session_id);
    if (!player) return {Say(S2C_MESSAGE_TYPE::USER_SIMPLE_PANNEL_ERROR, S2C_Lobby_Error())};
    return {Say(S2C_MESSAGE_TYPE::USER_SIMPLE_PANNEL, PageOf(asked, wanted.session_id, player->character))};
}

Messages Like(const Asked& asked, const D2D_SessionIdHolder& wanted) {
    S2C_UserInfo self;
    asked.players.Change(asked.player, ties, [&](Ties&, Player& player) {
        std::vector<int32_t>& liked = player.character.liked_session_ids;
        if (!Has(liked, wanted.session_id)) liked.push_back(wanted.session_id);
        self = player.character;
    });
    return {Say(S2C_MESSAGE_TYPE::UPDATE_USER_DATA, self),
            Say(S2C_MESSAGE_TYPE::USER_LIKE, {.num = LikesOf(wanted.session_id, true)})};
}

template <bool is_on>
Messages Follow(const Asked& asked, const D2D_SessionIdHolder& wanted) {
    asked.players.Change(asked.player, ties, [&](Ties& own, Player&) {
        std::erase(own.followed, wanted.session_id);
        if (is_on) own.followed.push_back(wanted.session_id);
    });
    return {Say(is_on ? S2C_MESSAGE_TYPE::FOLLOW : S2C_MESSAGE_TYPE::UNFOLLOW)};
}

Messages TellFriends(const Asked& asked) {
    S2C_FriendList list;
    for (const int32_t id : asked.players.Find(asked.player, ties).friends) {
        if (asked.players.Find(id)) list.friend_list.push_back(FriendOf(asked, id));
    }
    return {Say(S2C_MESSAGE_TYPE::GET_FRIEND_LIST, list)};
}
// Two of the sample players ask, once they see that somebody stays.
std::vector<int32_t> AskingOf(const Asked& asked) {
    constexpr int32_t least_level = 3;
    const Ties own = asked.players.Find(asked.player, ties);
    std::vector<int32_t> asking = own.asking;
    if (asked.Self().character.level < least_level) return asking;
    for (const size_t place : {4, 11}) {
        const int32_t sample = People()[place].player.id;
        if (!Has(own.answered, sample)) asking.push_back(sample);
    }
    return asking;
}
Said TellOfAsking(const Player& other) {
    return Say(S2C_MESSAGE_TYPE::BE_APPLYED_FRIEND, {.session_id = other.id,
                                                     .image = other.character.image,
                                                     .name = other.character.name,
                                                     .peerage_info = other.character.peerage_info});
}

Messages AskToBeFriend(const Asked& asked, const C2S_AddFriend& wanted) {
    const int32_t id = wanted.session_id;
    bool is_new = false;
    asked.players.Change(id, ties, [&](Ties& other, Player&) {
        is_new = id != asked.player && !Has(other.friends, asked.player) && !Has(other.asking, asked.player);
        if (is_new) other.asking.push_back(asked.player);
    });
    if (is_new) asked.service.Tell(id, TellOfAsking(asked.Self()));
    return {Say(S2C_MESSAGE_TYPE::ADD_FRIEND)};
}
// Both have each other then. Nobody becomes the friend of somebody who hasn't asked.
Messages AnswerFriend(const Asked& asked, const C2S_AddFriendConfirm& answer) {
    const int32_t id = answer.session_id;
    if (Has(AskingOf(asked), id)) {
        asked.players.Change([&](Changes& all) {
            Ties& own = all.Of(asked.player, ties);
            Ties& other = all.Of(id, ties);
            std::erase(own.asking, id);
            std::erase(other.asking, asked.player);
            if (!all.Has(id)) own.answered.push_back(id);
            if (!answer.is_agree) return;
            if (!Has(own.friends, id)) own.friends.push_back(id);
            if (!Has(other.friends, asked.player)) other.friends.push_back(asked.player);
        });
        if (answer.is_agree) asked.service.Tell(id, TellFriends(asked.service.For(id)).front());
    }
    Messages messages = TellFriends(asked);
    messages.push_back(Say(S2C_MESSAGE_TYPE::ADD_FRIEND_CONFIRM));
    return messages;
}

using namespace C2S_MESSAGE_TYPE;
constexpr ServerAnswer answers[] = {
    On<GET_FRIEND_LIST, TellFriends>(),
    On<ADD_FRIEND, AskToBeFriend>(),
    On<ADD_FRIEND_CONFIRM, AnswerFriend>(),
    On<USER_SIMPLE_PANNEL, TellOfPlayer>(),
    On<USER_LIKE, Like>(),
    On<FOLLOW, Follow<true>>(),
    On<UNFOLLOW, Follow<false>>(),
};

}  // namespace

bool IsSample(int32_t player) {
    return std::ranges::any_of(People(), [player](const Person& one) { return one.player.id == player; });
}

// Sample players who keep somebody company have no time for others.
Presence PresenceOf(GameService& service, int32_t player) {
    const auto sample =
        std::ranges::find(People(), player, [](const Person& person) { return person.player.id; });
    const bool is_there = sample == People().end() ? service.IsOnline(player) : sample->minutes_away == 0;
    if (!is_there) return Presence::Offline;
    const Room* room = service.rooms.Of(player);
    const bool is_busy = room && (sample != People().end() || room->Find(player)->IsInBattle());
    return is_busy ? Presence::Fighting : Presence::Online;
}

S2C_FriendVO FriendOf(const Asked& asked, int32_t player) {
    return {.pannel = PageOf(asked, player, asked.players.Find(player).value().character),
            .state = static_cast<int32_t>(PresenceOf(asked.service, player))};
}

bool AreFriends(const Asked& asked, int32_t player) {
    return Has(asked.players.Find(asked.player, ties).friends, player);
}

Messages AskForFriendship(const Asked& asked) {
    Messages messages;
    for (const int32_t id : AskingOf(asked)) messages.push_back(TellOfAsking(*asked.players.Find(id)));
    return messages;
}

namespace server_features {
extern const ServerFeature social{.answers = answers, .after_login = AskForFriendship};
}  // namespace server_features

}  // namespace game
