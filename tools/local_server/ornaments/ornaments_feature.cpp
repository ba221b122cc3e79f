#include <algorithm>
#include <chrono>
#include <tuple>
#include <utility>
#include <vector>

#include "base/utils.h"
#include "config/constants/adorn_type.h"
#include "config/constants/red_dot_type.h"
#include "config/managers/lookup.h"
#include "config/records/heroes.h"
#include "config/records/play_with.h"
#include "engine/core/text.h"
#include "net/messages/account.h"
#include "net/messages/companion.h"
#include "net/messages/items.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/guilds/guilds.h"
#include "tools/local_server/line_ups/line_ups.h"
#include "tools/local_server/mail/mailbox.h"
#include "tools/local_server/ornaments/ornaments.h"
#include "tools/local_server/ornaments/refusals.h"

// Players' ornaments: which ones they have, wear, and haven't looked at yet.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

constexpr int64_t for_ever = -1;

// Ornaments that the player hasn't looked at yet.
constexpr Kept<S2C_RedDotSpecific> kept_news{"new_ornaments"};

int64_t Now() {
    return tolvi::Utils::GetCurrentMillisecond();
}
int32_t DotOf(const S2C_AccompanyOrnament& ornament) {
    return RedDotOf(static_cast<ADORN_TYPE>(ornament.type));
}

// ---- cards for rooms, which are numbered like the heroes on them

constexpr auto card_kind = static_cast<int32_t>(ADORN_TYPE::ROOM);
constexpr int32_t first_card = 400301, first_hero = 600100;

S2C_AccompanyOrnament CardOfHero(int32_t hero) {
    return {.id = first_card + (hero - first_hero) / 100, .type = card_kind, .expire_time = for_ever};
}

// ---- what he has

const S2C_AccompanyOrnament* FindOrnament(const S2C_OrnamentPackage& package, int32_t id) {
    const auto found = std::ranges::find(package.ornaments, id, &S2C_AccompanyOrnament::id);
    return found == package.ornaments.end() ? nullptr : &*found;
}

// Gives new ornaments their kind and their time. The time begins now, or if the player has the same ornament
// already, when that expires.
void TakeGifts(const ServerTables& tables, S2C_OrnamentPackage& package, std::vector<int32_t>& news) {
    const auto& rows = tables.Get<PlayWithConfigVO>().play_with_ornament;
    const auto gifts = std::stable_partition(package.ornaments.begin(), package.ornaments.end(),
                                             [](const auto& one) { return one.type != 0; });
    const std::vector<S2C_AccompanyOrnament> given(gifts, package.ornaments.end());
    package.ornaments.erase(gifts, package.ornaments.end());
    for (const S2C_AccompanyOrnament& gift : given) {
        const PlayWithOrnament* row = rows.Find(gift.id);
        if (!row) continue;
        auto had = std::ranges::find(package.ornaments, gift.id, &S2C_AccompanyOrnament::id);
        if (had == package.ornaments.end())
            had = package.ornaments.insert(had, {.id = gift.id, .type = row->ornament_type});
        const bool is_limited = row->card_effectivetime > 0 && had->expire_time != for_ever;
        had->num += gift.num;
        had->expire_time = is_limited ? std::max(had->expire_time, Now()) +
                                            int64_t{row->card_effectivetime} * 1000 * std::max(gift.num, 1)
                                      : for_ever;
        if (std::ranges::count(news, gift.id) == 0) news.push_back(gift.id);
    }
}

// What the player wears although it has expired.
std::vector<S2C_AccompanyOrnament> LapsedOn(const S2C_OrnamentPackage& package) {
    std::vector<S2C_AccompanyOrnament> lapsed;
    for (const int32_t id : package.ornament_map.Values()) {
        const S2C_AccompanyOrnament* worn = FindOrnament(package, id);
        if (worn && HasLapsed(*worn, Now())) lapsed.push_back(*worn);
    }
    return lapsed;
}

Said TellPackage(const Asked& asked) {
    const Player player = asked.Self();
    S2C_OrnamentPackage package = player.ornaments;
    for (const auto& [hero, owned] : player.heroes.gve_card_package) {
        if (hero >= first_hero) package.ornaments.push_back(CardOfHero(hero));
    }
    for (const auto& [kind, worn] : WornWithCard(asked)) package.ornament_map[kind] = worn.id;
    return Say(answer::PACKAGE_ORNAMENT_SYNC, package);
}

Said TellNews(const Asked& asked) {
    const Player self = asked.Self();
    S2C_GetRedDotInfo dots;
    for (const S2C_AccompanyOrnament& one : self.ornaments.ornaments)
        dots.operate_reddot_map[DotOf(one)] = {};
    for (const int32_t id : asked.players.Find(asked.player, kept_news).lower_dot_info) {
        const S2C_AccompanyOrnament* ornament = FindOrnament(self.ornaments, id);
        if (!ornament || HasLapsed(*ornament, Now())) continue;
        S2C_RedDotSpecific& dot = dots.operate_reddot_map[DotOf(*ornament)];
        dot.has_red = 1;
        dot.lower_dot_info.push_back(id);
    }
    return Say(answer::RED_DOT_PUSH, dots);
}

// Adds new ornaments, and takes off expired ones, of which a letter tells. Returns whether anything has
// changed.
bool Settle(const Asked& asked) {
    const S2C_OrnamentPackage now = asked.Self().ornaments;
    const bool has_gifts = std::ranges::count(now.ornaments, 0, &S2C_AccompanyOrnament::type) > 0;
    const bool has_lapsed = !LapsedOn(now).empty();
    if (!has_gifts && !has_lapsed) return false;
    const ServerTables& tables = asked.service.tables;
    asked.players.Change([&](Changes& all) {
        S2C_OrnamentPackage& package = all.Of(asked.player).ornaments;
        TakeGifts(tables, package, all.Of(asked.player, kept_news).lower_dot_info);
        for (const S2C_AccompanyOrnament& lapsed : LapsedOn(package)) {
            package.ornament_map.Remove(lapsed.type);
            const PlayWithOrnament* row = tables.Get<PlayWithConfigVO>().play_with_ornament.Find(lapsed.id);
            all.Of(asked.player, mailbox)
                .Put({.mail_id = engine::Concat("ornament-", lapsed.id, '-', lapsed.expire_time),
                      .title = FieldOf(row, &PlayWithOrnament::card_name),
                      .content = "ORNAMENT_LAPSED_MAIL"});
        }
    });
    if (has_lapsed) asked.service.Tell(asked.player, NewMail());
    return true;
}

// ---- what he is told

// Settles the ornaments, as rewards of any family can bring some, and others expire.
void LookAfter(const Asked& asked) {
    if (!Settle(asked)) return;
    asked.service.Tell(asked.player, TellPackage(asked));
    asked.service.Tell(asked.player, TellNews(asked));
    ShowOthers(asked);
}

Messages Wear(const Asked& asked, const C2S_Accompany_OrnamentUse& wanted) {
    Settle(asked);
    const Player self = asked.Self();
    const S2C_AccompanyOrnament* owned = FindOrnament(self.ornaments, wanted.id);
    const bool is_card = std::ranges::any_of(self.heroes.gve_card_package.Keys(), [&](int32_t hero) {
        return hero >= first_hero && CardOfHero(hero).id == wanted.id;
    });
    const int32_t kind = owned ? owned->type : is_card ? card_kind : 0;
    const bool is_his = kind != 0 && kind == wanted.type && !(owned && HasLapsed(*owned, Now()));
    if (!is_his && !wanted.is_cancel) return {Refuse(answer::USE_ORNAMENT_ERROR, refused::NoSuchOrnament)};
    asked.players.Change(asked.player, [&](Player& player) {
        auto& worn = player.ornaments.ornament_map;
        if (!wanted.is_cancel) {
            worn[kind] = wanted.id;
        } else if (const int32_t* id = worn.Find(wanted.type); id && *id == wanted.id) {
            worn.Remove(wanted.type);
        }
    });
    ShowOthers(asked);
    return {Say(answer::USE_ORNAMENT), TellPackage(asked)};
}

// Removes red dots that the player has seen. Item -1 stands for all of a kind.
Messages ForgetNews(const Asked& asked, const C2S_RemItemRedDot& seen) {
    if (seen.red_dot_id == static_cast<int32_t>(RedDotType::GUILD_LEADER)) return KnowTools(asked);
    if (seen.red_dot_id < RedDotOf(ADORN_TYPE::CARD)) return {};  // nothing else is marked one by one
    asked.players.Change(asked.player, kept_news, [&](S2C_RedDotSpecific& news, Player& player) {
        std::erase_if(news.lower_dot_info, [&](int32_t id) {
            const S2C_AccompanyOrnament* ornament = FindOrnament(player.ornaments, id);
            const bool is_meant =
                std::ranges::count(seen.rem_item_id, id) > 0 || std::ranges::count(seen.rem_item_id, -1) > 0;
            return !ornament || (DotOf(*ornament) == seen.red_dot_id && is_meant);
        });
    });
    return {TellNews(asked)};
}

Messages TellOrnaments(const Asked& asked) {
    Settle(asked);
    return {TellPackage(asked), TellNews(asked)};
}

constexpr ServerAnswer answers[] = {
    On<ask::PACKAGE_ORNAMENT_SYNC, TellOrnaments>(),
    On<ask::USE_ORNAMENT, Wear>(),
    On<ask::REM_ITEM_RED_DOT, ForgetNews>(),
};

}  // namespace

bool HasLapsed(const S2C_AccompanyOrnament& ornament, int64_t now) {
    return ornament.expire_time > 0 && ornament.expire_time <= now;
}

int32_t HeroOnShow(const Asked& who) {
    const Player player = who.Self();
    if (player.character.show_skin_id > 0) return player.character.show_skin_id;
    const auto& table = who.service.tables.Get<HeroConfigVO>().hero;
    const S2C_RecommondBattleArrays teams = LineUps::Of(who).coop_teams;
    const std::vector<int32_t>& team = ItemAt(teams.recommond_battle_arrays, teams.selected_id).hero_ids;
    int32_t best = 0;
    std::tuple<bool, int32_t, int32_t, int32_t, int32_t> most(false, -1, 0, 0, 0);
    for (const auto& [hero, info] : player.heroes.gve_card_package) {
        const int32_t colour = FieldOf(table.Find(hero), &HeroDataVO::colour);
        const std::tuple worth(std::ranges::count(team, hero) > 0, colour, info.quality, info.level, -hero);
        if (worth > most) std::tie(best, most) = std::pair(hero, worth);
    }
    return best;
}

bool KeepsOrnament(const ServerTables& tables, const Player& player, int32_t id) {
    const S2C_AccompanyOrnament* had = FindOrnament(player.ornaments, id);
    const PlayWithOrnament* row = tables.Get<PlayWithConfigVO>().play_with_ornament.Find(id);
    return had && (had->expire_time == for_ever || !row || row->card_effectivetime <= 0);
}

tolvi::OrderedMap<int32_t, S2C_AccompanyOrnament> WornBy(const Player& player) {
    tolvi::OrderedMap<int32_t, S2C_AccompanyOrnament> worn;
    for (const auto& [kind, id] : player.ornaments.ornament_map) {
        const S2C_AccompanyOrnament* owned = FindOrnament(player.ornaments, id);
        if (!owned) {
            worn[kind] = {.id = id, .type = kind, .expire_time = for_ever};
        } else if (!HasLapsed(*owned, Now())) {
            worn[kind] = *owned;
        }
    }
    return worn;
}

tolvi::OrderedMap<int32_t, S2C_AccompanyOrnament> WornWithCard(const Player& player, int32_t on_show) {
    tolvi::OrderedMap<int32_t, S2C_AccompanyOrnament> worn = WornBy(player);
    if (!worn.Has(card_kind) && on_show >= first_hero) worn[card_kind] = CardOfHero(on_show);
    return worn;
}
tolvi::OrderedMap<int32_t, S2C_AccompanyOrnament> WornWithCard(const Asked& who) {
    const Player self = who.Self();
    return WornWithCard(self, WornBy(self).Has(card_kind) ? 0 : HeroOnShow(who));
}

void ShowOthers(const Asked& asked) {
    const Room* room = asked.service.rooms.Of(asked.player);
    if (room && !room->HasBattle()) asked.service.rooms.TellAll(*room);
}

namespace server_features {
extern const ServerFeature ornaments{
    .answers = answers, .after_login = TellOrnaments, .after_return = TellOrnaments, .look_after = LookAfter};
}

}  // namespace game
