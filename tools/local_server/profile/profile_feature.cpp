#include <algorithm>
#include <iterator>

#include "net/messages/account.h"
#include "net/messages/profile.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/honours/honours.h"
#include "tools/local_server/ornaments/ornaments.h"
#include "tools/local_server/pictures/reports.h"
#include "tools/local_server/profile/likes.h"
#include "tools/local_server/profile/refusals.h"
#include "tools/local_server/social/social.h"

// A player's profile, and what he can change there.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

Messages TellSelf(const Asked& asked) {
    return {Say(answer::UPDATE_USER_DATA, asked.Self().character)};
}

// No answer for a player who doesn't exist, so the page stays empty.
Messages TellOfProfile(const Asked& asked, const D2D_SessionIdHolder& wanted) {
    constexpr size_t most_faces = 5;
    const int32_t id = wanted.session_id;
    if (!asked.players.Find(id)) return {};
    KeepVisit(asked, id);
    const Following following = FollowingOf(asked, id);
    S2C_Pannel panel{.simple_pannel = PageOf(asked, id),
                     .top_like_users = LikersOf(asked, id, LikesOf::All),
                     .follow_count = following.followed,
                     .fans_count = following.fans,
                     .decorations = HonoursOf(asked, id).worn,
                     .reported = HasReported(asked, id)};
    panel.top_like_users.resize(std::min(panel.top_like_users.size(), most_faces));
    return {Say(answer::USER_PANNEL, panel)};
}

Messages RankLikers(const Asked& asked, const C2S_LikeRank& wanted) {
    constexpr size_t rows = 20;  // of a page
    const LikesOf time = wanted.type == 0 ? LikesOf::ThisWeek : LikesOf::All;
    const std::vector<S2C_LikeUserInfo> all = LikersOf(asked, wanted.session_id, time);
    const size_t first = std::min(static_cast<size_t>(std::max(wanted.page, 1) - 1) * rows, all.size());
    S2C_LikeRankInfo page{.total_page = static_cast<int32_t>((all.size() + rows - 1) / rows)};
    std::copy_n(all.begin() + static_cast<std::ptrdiff_t>(first), std::min(rows, all.size() - first),
                std::back_inserter(page.rank_list));
    if (time == LikesOf::ThisWeek) {
        for (const S2C_LikeUserInfo& liker : all) page.total_like_count += liker.like_count;
    } else if (asked.players.Find(wanted.session_id)) {
        page.total_like_count = PageOf(asked, wanted.session_id).like_count;
    }
    return {Say(answer::USER_LIKE_RANK, page)};
}

Messages ChangeFacts(const Asked& asked, const C2S_UpdateUserInfo& wanted) {
    constexpr int32_t youngest = 18, oldest = 120, girl = 1;
    asked.players.Change(asked.player, [&](Player& player) {
        if (wanted.age >= youngest && wanted.age <= oldest) player.character.age = wanted.age;
        if (wanted.gender >= 0 && wanted.gender <= girl) player.character.gender = wanted.gender;
    });
    return TellSelf(asked);
}

Messages ShowSkin(const Asked& asked, const C2S_UserShowSkin& wanted) {
    const Player self = asked.Self();
    const S2C_GveHeroInfo* hero = self.heroes.gve_card_package.Find(wanted.hero_id);
    const bool is_own = hero && (wanted.skin_id == wanted.hero_id || hero->have_skin_map.Has(wanted.skin_id));
    if (!is_own) return {Refuse(answer::UPDATE_SHOW_SKIN_ERROR, refused::NoSuchSkin)};
    asked.players.Change(asked.player, [&](Player& player) {
        player.character.show_hero_id = wanted.hero_id;
        player.character.show_skin_id = wanted.skin_id;
    });
    ShowOthers(asked);
    return TellSelf(asked);
}

constexpr ServerAnswer answers[] = {
    On<ask::USER_PANNEL, TellOfProfile>(),
    On<ask::USER_LIKE_RANK, RankLikers>(),
    On<ask::UPDATE_USER_INFO, ChangeFacts>(),
    On<ask::UPDATE_SHOW_SKIN, ShowSkin>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature profile{.answers = answers};
}

}  // namespace game
