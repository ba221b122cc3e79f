#include <algorithm>
#include <chrono>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/utils.h"
#include "config/managers/lookup.h"
#include "net/messages/account.h"
#include "net/messages/friends.h"
#include "net/messages/profile.h"
#include "tools/local_server/calendar.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/guilds/guilds.h"
#include "tools/local_server/heroes/price.h"
#include "tools/local_server/honours/honours.h"
#include "tools/local_server/ornaments/ornaments.h"
#include "tools/local_server/people.h"
#include "tools/local_server/profile/likes.h"
#include "tools/local_server/pvp/ladder.h"
#include "tools/local_server/social/presence.h"
#include "tools/local_server/social/refusals.h"
#include "tools/local_server/social/social.h"
#include "tools/local_server/social/ties.h"
#include "tools/local_server/system_settings.h"

// Players' pages, and who visits, likes and follows them.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

std::string Told(std::string_view text) {
    return std::string(text.empty() ? "empty" : text);
}

// ---- his page

Messages TellOfPlayer(const Asked& asked, const D2D_SessionIdHolder& wanted) {
    const int32_t id = wanted.session_id;
    if (!asked.players.Find(id)) return {Refuse(answer::USER_SIMPLE_PANNEL_ERROR, refused::NoSuchPlayer)};
    return {Say(answer::USER_SIMPLE_PANNEL, PageOf(asked, id))};
}

Messages ListVisitors(const Asked& asked, const D2D_SessionIdHolder& wanted) {
    const std::vector<Visit> visits = TiesOf(asked, wanted.session_id).visits;
    const auto on_day = [&](int64_t day) {
        return static_cast<int32_t>(std::ranges::count(visits, day, &Visit::day));
    };
    S2C_UserVisitorsInfo info{.day_count = on_day(Calendar::Today()),
                              .yestoday_count = on_day(Calendar::Today() - 1),
                              .total_count = static_cast<int32_t>(visits.size())};
    for (auto visit = visits.rbegin(); visit != visits.rend(); ++visit) {
        if (!asked.players.Find(visit->player)) continue;
        const S2C_SimplePannel page = PageOf(asked, visit->player);
        info.visitors.push_back(Shown<S2C_Visitor>(page));
        info.visitors.back().visit_time = visit->time;
        info.visitors.back().location = page.address;
    }
    return {Say(answer::USER_VISITORS, info)};
}

Messages KeepIntroduction(const Asked& asked, const C2S_UpdateIntroduction& wanted) {
    constexpr size_t longest = 400;  // bytes: much more than clients let him write
    if (wanted.introduction.size() > longest)
        return {Refuse(answer::USER_UPDATE_INTRODUCTION_ERROR, refused::TextTooLong)};
    asked.players.Change(asked.player,
                         [&](Player& player) { player.character.introduction = wanted.introduction; });
    return {Say(answer::USER_UPDATE_INTRODUCTION), Say(answer::UPDATE_USER_DATA, asked.Self().character)};
}

// ---- who likes him

void AddLike(Changes& all, int32_t player, int32_t liker) {
    all.Of(player, ties).likers[liker] += 1;
    all.Of(player, week_of_likes).Add(liker);
    all.Of(player).character.like_count += 1;
}

// The first like for a player is free, more cost something. Sample players return the first one.
Messages Like(const Asked& asked, const D2D_SessionIdHolder& wanted) {
    const int32_t id = wanted.session_id;
    if (!asked.players.Find(id)) return {Refuse(answer::USER_LIKE_ERROR, refused::NoSuchPlayer)};
    const SystemVO* row = Setting(asked.service.tables, SYSTEMCONFIG_ID::LIKE_COST);
    const Price price = row ? Price::Of(row->resource, row->item_rewards) : Price();
    bool is_done = false;
    asked.players.Change([&](Changes& all) {
        Player& self = all.Of(asked.player);
        std::vector<int32_t>& liked = self.character.liked_session_ids;
        is_done = !IsIn(liked, id) || price.TakeFrom(self);
        if (!is_done) return;
        const bool is_first = !IsIn(liked, id);
        if (is_first) liked.push_back(id);
        if (all.Has(id)) {
            AddLike(all, id, asked.player);
        } else {
            all.Of(asked.player, ties).liked[id] += 1;
            if (is_first) AddLike(all, asked.player, id);
        }
    });
    if (!is_done) return {Refuse(answer::USER_LIKE_ERROR, refused::TooDear)};
    if (id != asked.player)
        asked.service.Tell(id, Say(answer::UPDATE_USER_DATA, asked.players.Find(id)->character));
    return {Say(answer::UPDATE_USER_DATA, asked.Self().character),
            Say(answer::USER_LIKE, {.num = PageOf(asked, id).like_count})};
}

// ---- who follows him

template <bool is_on>
Messages Follow(const Asked& asked, const D2D_SessionIdHolder& wanted) {
    const int32_t id = wanted.session_id;
    if constexpr (is_on) {
        const auto refuse = [](Refused why) -> Messages { return {Refuse(answer::FOLLOW_ERROR, why)}; };
        if (id == asked.player || !asked.players.Find(id)) return refuse(refused::NoSuchPlayer);
        if (HasBlocked(asked.players, id, asked.player)) return refuse(refused::BlockedByHim);
    }
    const bool is_away = !asked.service.IsOnline(id);
    bool is_new = false;
    asked.players.Change([&](Changes& all) {
        Ties& own = all.Of(asked.player, ties);
        is_new = is_on && !IsIn(own.followed, id);
        Put(own.followed, id, is_on);
        if (!is_on) {
            std::erase(own.followed_closely, id);
            std::erase(own.announced, id);
        }
        Ties& his = all.Of(id, ties);
        Put(his.fans, asked.player, is_on);
        if (is_away || !is_on) Put(his.new_fans, asked.player, is_on);
    });
    if (is_new) asked.service.Tell(id, Say(answer::PUSH_NEW_FANS, {.fan_session_ids = {asked.player}}));
    return {Say(is_on ? answer::FOLLOW : answer::UNFOLLOW)};
}
template <bool is_on>
Messages FollowClosely(const Asked& asked, const D2D_SessionIdHolder& wanted) {
    asked.players.Change(asked.player, ties, [&](Ties& own, Player&) {
        if (IsIn(own.followed, wanted.session_id)) Put(own.followed_closely, wanted.session_id, is_on);
    });
    return {Say(is_on ? answer::SPECIAL_FOLLOW : answer::CANCEL_SPECIAL_FOLLOW)};
}

template <bool is_on>
Messages Announce(const Asked& asked, const D2D_SessionIdHolder& wanted) {
    asked.players.Change(asked.player, ties, [&](Ties& own, Player&) {
        if (IsIn(own.followed, wanted.session_id)) Put(own.announced, wanted.session_id, is_on);
    });
    return {Say(is_on ? answer::ONLINE_REMIND : answer::CANCEL_ONLINE_REMIND, wanted)};
}
// Tells the player's followers that he is online, if they want to know it.
void AnnounceHim(const Asked& asked) {
    if (asked.Self().character.invisible) return;
    for (const int32_t fan : asked.players.Find(asked.player, ties).fans) {
        if (!IsIn(asked.players.Find(fan, ties).announced, asked.player)) continue;
        const S2C_SimplePannel page = PageOf(asked.service.For(fan), asked.player);
        asked.service.Tell(fan, Say(answer::PUSH_ONLINE_REMIND, Shown<S2C_OnlineRemind>(page)));
    }
}

// Tells the player who has visited and followed him since he was there last.
Messages TellMissed(const Asked& asked) {
    Messages missed;
    const Ties own = asked.players.Find(asked.player, ties);
    if (!own.new_visitors.empty())
        missed.push_back(Say(answer::PUSH_NEW_VISITOR, {.visitor_session_ids = own.new_visitors}));
    if (!own.new_fans.empty())
        missed.push_back(Say(answer::PUSH_NEW_FANS, {.fan_session_ids = own.new_fans}));
    if (missed.empty()) return missed;
    asked.players.Change(asked.player, ties, [](Ties& kept, Player&) {
        kept.new_visitors.clear();
        kept.new_fans.clear();
    });
    return missed;
}
Messages Greet(const Asked& asked) {
    AnnounceHim(asked);
    return TellMissed(asked);
}

S2C_Relation RelationOf(const Asked& asked, const Ties& own, int32_t player) {
    const Following other = FollowingOf(asked, player);
    S2C_Relation relation = Shown<S2C_Relation>(PageOf(asked, player));
    relation.online = static_cast<int32_t>(PresenceOf(asked.service, player));
    relation.special_follow = IsIn(own.followed_closely, player);
    relation.online_remind = IsIn(own.announced, player);
    relation.follow_count = other.followed;
    relation.fans_count = other.fans;
    return relation;
}

// Sorts by time, latest first, unless the player has chosen another order.
void Sort(std::vector<S2C_Relation>& relations, int32_t order, const std::vector<int32_t>& contacts) {
    enum Order : int32_t { level = 1, rank, fans, online, contact = 6 };  // others are a matter of time
    const auto last_contact = [&](int32_t player) {
        const auto place = std::ranges::find(contacts, player);
        return place == contacts.end() ? -1 : static_cast<int32_t>(place - contacts.begin());
    };
    const auto worth = [&](const S2C_Relation& relation) {
        return order == level     ? relation.level
               : order == rank    ? relation.rank_level_info.rank_level_info.rank_level
               : order == fans    ? relation.fans_count
               : order == online  ? std::min(relation.online, 1)
               : order == contact ? last_contact(relation.session_id)
                                  : 0;
    };
    std::ranges::reverse(relations);
    std::ranges::stable_sort(relations, std::greater(), worth);
}

Messages ListRelations(const Asked& asked, const C2S_Relationship& wanted) {
    constexpr int32_t fans = 2;  // 1: those whom he follows
    constexpr size_t rows = 20;  // of a page
    const Ties his = TiesOf(asked, wanted.target_session_id);
    std::vector<S2C_Relation> all;
    for (const int32_t id : wanted.type == fans ? his.fans : his.followed) {
        const bool is_wanted = !wanted.need_mutual_follow || (IsIn(his.fans, id) && IsIn(his.followed, id));
        if (is_wanted && asked.players.Find(id)) all.push_back(RelationOf(asked, his, id));
    }
    Sort(all, wanted.order_type, his.contacts);
    const size_t first = std::min(static_cast<size_t>(std::max(wanted.page, 1) - 1) * rows, all.size());
    S2C_Relations page{.count = static_cast<int32_t>(all.size())};
    page.relations.assign(all.begin() + static_cast<std::ptrdiff_t>(first),
                          all.begin() + static_cast<std::ptrdiff_t>(std::min(first + rows, all.size())));
    return {Say(answer::RELATIONSHIP, page)};
}

constexpr ServerAnswer answers[] = {
    On<ask::USER_SIMPLE_PANNEL, TellOfPlayer>(),
    On<ask::USER_VISITORS, ListVisitors>(),
    On<ask::USER_UPDATE_INTRODUCTION, KeepIntroduction>(),
    On<ask::USER_LIKE, Like>(),
    On<ask::FOLLOW, Follow<true>>(),
    On<ask::UNFOLLOW, Follow<false>>(),
    On<ask::SPECIAL_FOLLOW, FollowClosely<true>>(),
    On<ask::CANCEL_SPECIAL_FOLLOW, FollowClosely<false>>(),
    On<ask::ONLINE_REMIND, Announce<true>>(),
    On<ask::CANCEL_ONLINE_REMIND, Announce<false>>(),
    On<ask::RELATIONSHIP, ListRelations>(),
};

}  // namespace

void KeepVisit(const Asked& asked, int32_t id) {
    // Half of the sample players return a visit, if they are in the game.
    const Person* sample = FindPerson(id);
    if (id == asked.player || (sample && (id % 2 == 0 || sample->minutes_away > 0))) return;
    const int32_t host = IsSample(id) ? asked.player : id;
    const int32_t guest = IsSample(id) ? id : asked.player;
    const Visit visit{
        .player = guest, .time = tolvi::Utils::GetCurrentMillisecond(), .day = Calendar::Today()};
    const bool is_away = !asked.service.IsOnline(host);
    bool is_first = false;  // of the day
    asked.players.Change(host, ties, [&](Ties& his, Player&) {
        const auto known = std::ranges::find(his.visits, guest, &Visit::player);
        is_first = known == his.visits.end() || known->day != visit.day;
        if (!is_first && IsSample(id)) return;
        std::erase_if(his.visits, [guest](const Visit& one) { return one.player == guest; });
        his.visits.push_back(visit);
        if (is_away) Put(his.new_visitors, guest);
    });
    if (is_first || !IsSample(id))
        asked.service.Tell(host, Say(answer::PUSH_NEW_VISITOR, {.visitor_session_ids = {guest}}));
}

bool IsSample(int32_t player) {
    return FindPerson(player) != nullptr;
}

// Sample players who are in a room count as busy.
Presence PresenceOf(GameService& service, int32_t player) {
    const Person* sample = FindPerson(player);
    const bool is_there = sample ? sample->minutes_away == 0 : service.IsOnline(player);
    const FoundPlayer found = service.For(player).players.Find(player);
    if (!is_there || !found || found->character.invisible) return Presence::Offline;
    const Room* room = service.rooms.Of(player);
    const bool is_busy = service.Remember<OwnBattles>().fighters.contains(player) ||
                         (room && (sample || room->Find(player)->IsInBattle()));
    return is_busy ? Presence::Fighting : Presence::Online;
}

Following FollowingOf(const Asked& asked, int32_t player) {
    const Ties his = TiesOf(asked, player);
    return {.followed = static_cast<int32_t>(his.followed.size()),
            .fans = static_cast<int32_t>(his.fans.size())};
}

namespace {

// Pages as everybody sees them, as long as nobody has changed: a list shows a hundred of them to each who
// hears of it.
struct Pages {
    int64_t change = -1;
    GameService::Clock::time_point until;
    std::map<int32_t, S2C_SimplePannel> all;
};

// Most sample players tell where they are.
std::string PlaceOf(const Asked& asked, int32_t id) {
    constexpr std::string_view places[] = {"", "老码头", "灯塔广场", "梧桐街"};
    if (IsSample(id)) return Told(places[static_cast<size_t>(id / 2) % std::size(places)]);
    return Told(asked.players.See(id, ties)->address);
}

S2C_SimplePannel MakePage(const Asked& asked, int32_t id) {
    const FoundPlayer found = asked.players.Find(id);
    const Player& player = found.value();
    const S2C_UserInfo& character = player.character;
    const int32_t on_show = HeroOnShow(asked.service.For(id));
    S2C_SimplePannel page{.session_id = id,
                          .name = character.name,
                          .image = character.image,
                          .sound = character.sound,
                          .level = character.level,
                          .guild_name = "empty",
                          .guild_icon = "empty",
                          .like_count = IsSample(id) ? SampleLikes(player) : character.like_count,
                          .gender = character.gender,
                          .cover = Told(character.cover),
                          .introduction = Told(character.introduction),
                          .age = character.age > 0 ? character.age : -1,
                          .address = PlaceOf(asked, id),
                          .ornament_map = WornWithCard(player, on_show),
                          .show_hero_id = character.show_hero_id,
                          .show_skin_id = on_show,
                          .achievement = AchievementOf(asked, id),
                          .peerage_info = player.ShownPeerage()};
    page.rank_level_info.rank_level_info = RankOf(asked.service.For(id), GameMode::pvp_1v1_rank);
    const auto all = asked.players.See(guilds);
    if (const GuildRecord* guild = all->Of(id)) {
        page.guild_name = guild->info.guild_name;
        page.guild_icon = guild->info.icon;
    }
    return page;
}

}  // namespace

S2C_SimplePannel PageOf(const Asked& asked, int32_t id) {
    auto& pages = asked.service.Remember<Pages>();
    const int64_t change = asked.players.LastChange();
    if (pages.change != change || asked.service.Now() >= pages.until)
        pages = {.change = change, .until = asked.service.Now() + std::chrono::seconds(1)};
    auto known = pages.all.find(id);
    if (known == pages.all.end()) known = pages.all.emplace(id, MakePage(asked, id)).first;
    S2C_SimplePannel page = known->second;
    const auto own = asked.players.See(asked.player, ties);
    page.followed = IsIn(own->followed, id);
    // Nobody else hears of his likes for sample players.
    const int32_t* const liked = IsSample(id) ? own->liked.Find(id) : nullptr;
    if (liked) page.like_count += *liked;
    return page;
}

S2C_FriendVO FriendOf(const Asked& asked, int32_t player) {
    return {.pannel = PageOf(asked, player),
            .state = static_cast<int32_t>(PresenceOf(asked.service, player)),
            .server_id = this_server};
}

namespace server_features {
extern const ServerFeature social{.answers = answers, .after_login = Greet, .after_return = TellMissed};
}  // namespace server_features

}  // namespace game
