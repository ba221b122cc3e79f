#include <algorithm>
#include <iterator>
#include <vector>

#include "net/messages/account.h"
#include "net/messages/friends.h"
#include "net/messages/profile.h"
#include "net/messages/shared.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/server_feature.h"

namespace game {

namespace {

struct Follows {
    std::vector<int32_t> players;

    static const tolvi::RecordType Type;
};
const tolvi::RecordType Follows::Type = [] {
    static constexpr tolvi::Field fields[] = {
        {"players", offsetof(Follows, players), tolvi::value_type<std::vector<int32_t>>},
    };
    return tolvi::MakeRecordType<Follows>("Follows", fields);
}();
constexpr Kept<Follows> follows{"social"};

// All have some from others already.
int32_t LikesOf(int32_t session_id, bool is_liked) {
    return session_id % 100 * 7 + (is_liked ? 1 : 0);
}
bool Has(const std::vector<int32_t>& players, int32_t session_id) {
    return std::find(players.begin(), players.end(), session_id) != players.end();
}

Messages TellOfPlayer(const Asked& asked, const D2D_SessionIdHolder& wanted) {
    const std::optional<Player> player = asked.players.Find(wanted.session_id);
    if (!player) return {Say(S2C_MESSAGE_TYPE::USER_SIMPLE_PANNEL_ERROR, S2C_Lobby_Error())};
    const S2C_UserInfo& character = player->character;
    const bool is_liked = Has(asked.Self().character.liked_session_ids, wanted.session_id);
    return {Say(S2C_MESSAGE_TYPE::USER_SIMPLE_PANNEL,
                {.session_id = wanted.session_id,
                 .name = character.name,
                 .image = character.image,
                 .level = character.level,
                 .like_count = LikesOf(wanted.session_id, is_liked),
                 .followed = Has(asked.players.Find(asked.player, follows).players, wanted.session_id),
                 .age = -1,
                 .peerage_info = character.peerage_info})};
}

Messages Like(const Asked& asked, const D2D_SessionIdHolder& wanted) {
    S2C_UserInfo self;
    asked.players.Change(asked.player, follows, [&](Follows&, Player& player) {
        std::vector<int32_t>& liked = player.character.liked_session_ids;
        if (!Has(liked, wanted.session_id)) liked.push_back(wanted.session_id);
        self = player.character;
    });
    return {Say(S2C_MESSAGE_TYPE::UPDATE_USER_DATA, self),
            Say(S2C_MESSAGE_TYPE::USER_LIKE, {.num = LikesOf(wanted.session_id, true)})};
}

template <bool is_on>
Messages Follow(const Asked& asked, const D2D_SessionIdHolder& wanted) {
    asked.players.Change(asked.player, follows, [&](Follows& own, Player&) {
        std::erase(own.players, wanted.session_id);
        if (is_on) own.players.push_back(wanted.session_id);
    });
    return {Say(is_on ? S2C_MESSAGE_TYPE::FOLLOW : S2C_MESSAGE_TYPE::UNFOLLOW)};
}

using namespace C2S_MESSAGE_TYPE;
constexpr ServerAnswer answers[] = {
    On<USER_SIMPLE_PANNEL, TellOfPlayer>(),
    On<USER_LIKE, Like>(),
    On<FOLLOW, Follow<true>>(),
    On<UNFOLLOW, Follow<false>>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature social{.answers = answers};
}  // namespace server_features

}  // namespace game
