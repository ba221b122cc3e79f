/*
 * Keeps a working copy of the wars in memory beside the stored ones, and sends watching players
 * the differences between two states. Orders, departures and the end of a war change the stored
 * war within a Change, and the result then goes through Spread, which updates the copy and tells
 * the watchers. In between, KeepWarsGoing only advances the copy, so each change to a stored war
 * has to advance that one first. A war is recognised in both places by its beginning and its
 * group.
 */
#include "tools/local_server/guild_war/war_watch.h"

#include <algorithm>
#include <chrono>
#include <set>
#include <string>
#include <tuple>
#include <utility>

#include "config/managers/lobby/guild_config_manager.h"
#include "config/records/guild.h"
#include "engine/core/text.h"
#include "net/messages/guild_war.h"
#include "tools/local_server/goods.h"
#include "tools/local_server/guild_war/war_muster.h"
#include "tools/local_server/guilds/guilds.h"
#include "tools/local_server/mail/mailbox.h"

namespace game {

namespace {

namespace answer = S2C_MESSAGE_TYPE;

const GuildConfigVO& GuildTableOf(const Asked& asked) {
    return asked.service.tables.Get<GuildConfigVO>();
}

// The result points into the vector, so it's only good until wars are added or erased.
War* FindWar(std::vector<War>& wars, int64_t begins, int32_t guild) {
    const auto war = std::ranges::find_if(
        wars, [&](const War& one) { return one.begins == begins && one.HasGuild(guild); });
    return war == wars.end() ? nullptr : &*war;
}
War* FindSame(std::vector<War>& wars, const War& war) {
    const auto same = std::ranges::find_if(
        wars, [&](const War& one) { return one.begins == war.begins && one.group == war.group; });
    return same == wars.end() ? nullptr : &*same;
}

// ---- what those are told who look on

// A record without heroes, which makes clients remove the team.
S2C_GuildWarfarePlayerTeamInfo Gone(const WarTeam& team) {
    S2C_GuildWarfarePlayerTeamInfo info = team.info;
    info.ready_squad_info = {.team_status = static_cast<int32_t>(GuildWarTeamStatus::Resting)};
    return info;
}

// Compares two states of the same war and makes one message for each difference, so an unchanged
// war costs the watchers nothing.
Messages NewsOf(const War& before, const War& now) {
    Messages news;
    const auto same = [](const WarTeam& team) {
        return [&team](const WarTeam& other) {
            // The guild is part of what makes a team the same. If a player's teams go over to
            // another guild, the old ones are therefore reported as gone and the new ones as
            // added.
            return std::tuple(other.info.guild_id, other.info.session_id, other.info.team_index) ==
                   std::tuple(team.info.guild_id, team.info.session_id, team.info.team_index);
        };
    };
    for (const WarTeam& team : now.teams) {
        const auto old = std::ranges::find_if(before.teams, same(team));
        if (team.info.guild_id != 0 && (old == before.teams.end() || old->info != team.info))
            news.push_back(Say(answer::GUILD_WAR_TEAM_UPDATE, team.info));
    }
    for (const WarTeam& team : before.teams) {
        if (std::ranges::none_of(now.teams, same(team)))
            news.push_back(Say(answer::GUILD_WAR_TEAM_UPDATE, Gone(team)));
    }
    for (size_t i = 0; i < std::min(before.cities.size(), now.cities.size()); ++i) {
        S2C_GuildWarfareGroupCityInfo old = before.cities[i].info;
        const S2C_GuildWarfareGroupCityInfo& city = now.cities[i].info;
        if (old == city) continue;
        // With the flag made equal, the second comparison shows whether anything else differs. If
        // only the flag has changed, the short message is enough; otherwise the whole city is
        // sent.
        old.battle_flag = city.battle_flag;
        news.push_back(old == city ? Say(answer::GUILD_WAR_CITY_BATTLE_FLAG_PUSH,
                                         {.city_id = city.city_id, .battle_flag = city.battle_flag})
                                   : Say(answer::GUILD_WAR_CITY_GROUP_PUSH, city));
    }
    for (size_t i = 0; i < std::min(before.guilds.size(), now.guilds.size()); ++i) {
        const S2C_GuildWarfareGuildInfo& guild = now.guilds[i];
        // Only scores are compared here. That another guild has taken a place is signalled by
        // setting told_until to 0 instead.
        if (before.guilds[i].score != guild.score)
            news.push_back(Say(answer::GUILD_WAR_GUILD_SCORE_UPDATE,
                               {.guild_id = guild.guild_id, .score = guild.score}));
    }
    return news;
}

// Stores the new state of a war, and tells those who look on what has changed.
void Spread(const Asked& asked, War war) {
    // A war that isn't known yet is stored without any message, as there is no earlier state to
    // compare it with. Storing it can move the other wars in memory, so callers mustn't keep
    // pointers or iterators into the list across this call.
    WarWatch& watch = WarWatch::Of(asked);
    War* known = FindSame(watch.wars, war);
    if (!known) return watch.wars.push_back(std::move(war));
    // This has to come before the assignment below, which overwrites the old state.
    const Messages news = NewsOf(*known, war);
    *known = std::move(war);
    for (const auto& [player, guild] : watch.watchers) {
        if (!known->HasGuild(guild)) continue;
        for (const Said& message : news) asked.service.Tell(player, message);
    }
}

// Works on its own copy and leaves the stored war as it is. The caller passes the result to
// Spread.
War Advanced(const Asked& asked, War war) {
    WarRules(GuildTableOf(asked), war).Advance(WarWatch::Of(asked).clock());
    return war;
}

// ---- the end of a phase

// The letter with the reward for the members of a guild that ended at this place.
S2C_MailVO LetterOf(const GuildConfigVO& table, const War& war, const S2C_GuildWarfareGuildInfo& guild,
                    int32_t place) {
    // If the table has no reward for this place, the letter is still sent, but without goods.
    const GuildWarRankRewardVO* reward = GuildConfigManager::GetRankReward(table, war.phase, place);
    const Goods goods = reward ? GoodsOf(reward->resource_rewards, reward->item_rewards) : Goods();
    return {.mail_id = engine::Concat("guild_war-", war.begins),
            .title = "GUILD_WAR_MAIL_TITLE",
            .content = engine::Concat("GUILD_WAR_MAIL_", war.phase),
            .resources = goods.resources,
            .item_rewards = goods.items,
            .attachment_list = {guild.guild_name, std::to_string(place), std::to_string(guild.score)}};
}

// The members who have sent a team and are still in the guild.
std::set<int32_t> FightersOf(const Guilds& all, const War& war, int32_t guild) {
    // As a set, it names a player once even if several of his teams have marched, so he gets a
    // single letter. If the guild no longer exists, it stays empty.
    std::set<int32_t> fighters;
    const GuildRecord* record = all.Find(guild);
    for (const WarTeam& team : war.teams) {
        if (team.info.guild_id == guild && team.has_marched && record && record->Find(team.info.session_id))
            fighters.insert(team.info.session_id);
    }
    return fighters;
}

// Gives the rewards of a war once, even if several servers share the players.
void End(const Asked& asked, War& known) {
    // Marked before anything else, so that KeepWarsGoing doesn't come back to this war even if the
    // stored one isn't found.
    known.is_told = true;
    const GuildConfigVO& table = GuildTableOf(asked);
    const Guilds all = asked.players.Find(guilds);
    std::set<int32_t> told;
    War after;
    asked.players.Change([&](Changes& changes) {
        War* war = FindSame(changes.Of(guild_wars).wars, known);
        if (!war) return;
        // The stored war may have stood still since the last order, so it's brought to its end
        // before the ranking is read.
        WarRules(table, *war).Advance(war->ends);
        // Whoever sets the stored mark first gets the ranking and writes the letters. Anyone later
        // finds it already set, gets an empty list and only takes over the final state.
        const std::vector<S2C_GuildWarfareGuildInfo> untold =
            std::exchange(war->is_told, true) ? std::vector<S2C_GuildWarfareGuildInfo>() : war->Ranking();
        after = *war;
        int32_t place = 0;
        for (const S2C_GuildWarfareGuildInfo& guild : untold) {
            // The place is counted for each guild, even one without fighters. If the second guild
            // has none, the next one is still third.
            const S2C_MailVO letter = LetterOf(table, *war, guild, ++place);
            for (const int32_t fighter : FightersOf(all, *war, guild.guild_id)) {
                changes.Of(fighter, mailbox).Put(letter);
                told.insert(fighter);
            }
        }
    });
    // Stays empty if the stored war wasn't found, and then there is nothing to spread.
    if (!after.guilds.empty()) Spread(asked, std::move(after));
    for (const int32_t fighter : told) asked.service.Tell(fighter, NewMail());
}

// ---- who comes and goes

// Removes the teams of players who have left their guild.
void CallTheRoll(const Asked& asked) {
    WarWatch& watch = WarWatch::Of(asked);
    const Guilds all = asked.players.Find(guilds);
    const auto is_in = [&](int32_t player, int32_t guild) {
        const GuildRecord* own = all.Of(player);
        return own && own->info.guild_id == guild;
    };
    const auto is_stray = [&](const auto& watcher) { return !is_in(watcher.first, watcher.second); };
    // With 0 here, KeepWarsGoing returns true at the end of the same round.
    if (std::ranges::any_of(watch.watchers, is_stray)) watch.told_until = 0;  // he sees another war now
    // A copy, because Spread writes to the list in the watch while this loop runs.
    const std::vector<War> wars = watch.wars;
    for (const War& known : wars) {
        std::set<int32_t> strays;
        for (const WarTeam& team : known.teams) {
            if (team.IsOfPlayer() && !is_in(team.info.session_id, team.info.guild_id))
                strays.insert(team.info.session_id);
        }
        if (strays.empty() || known.is_told) continue;
        War after;
        asked.players.Change([&](Changes& changes) {
            War* war = FindSame(changes.Of(guild_wars).wars, known);
            if (!war) return;
            WarRules rules(GuildTableOf(asked), *war);
            // What happened up to now is played out with these teams still in the war; only then
            // are they removed.
            rules.Advance(watch.clock());
            for (const int32_t stray : strays) rules.Disband(stray);
            after = *war;
        });
        if (!after.guilds.empty()) Spread(asked, std::move(after));
    }
}

// Lets a guild join a war that has begun, in place of one without players, so that players meet each other.
War* TakePlace(const GuildConfigVO& table, std::vector<War>& wars, int64_t begins, const Guilds& all,
               const GuildRecord& own) {
    for (War& war : wars) {
        if (war.begins != begins || war.is_told) continue;
        for (const S2C_GuildWarfareGuildInfo& guild : war.guilds) {
            const GuildRecord* record = all.Find(guild.guild_id);
            // A guild that no longer has a record counts as one without players, so its place can
            // be taken too.
            if (record && HasPlayers(*record)) continue;
            WarRules(table, war).Replace(guild.guild_id, InWar(own));
            return &war;
        }
    }
    return nullptr;
}

}  // namespace

WarWatch& WarWatch::Of(const Asked& asked) {
    WarWatch& watch = asked.service.Remember<WarWatch>();
    // The stored wars are read only at the first call. After that the list is kept up to date by
    // Spread.
    if (!std::exchange(watch.has_begun, true)) watch.wars = asked.players.Find(guild_wars).wars;
    return watch;
}

// Returns 0 for a player without a guild, which CurrentWar takes as having no war.
int32_t GuildOf(const Asked& asked) {
    const Guilds all = asked.players.Find(guilds);
    const GuildRecord* own = all.Of(asked.player);
    return own ? own->info.guild_id : 0;
}

// Finds, joins or begins the war of the player's guild, makes sure that his teams are in it, and
// then carries out the deed. The war is stored and spread even if the deed is refused, because the
// time and the teams may have changed anyway.
Refused ActInWar(const Asked& asked, const WarDeed& deed) {
    const Guilds all = asked.players.Find(guilds);
    const GuildRecord* own = all.Of(asked.player);
    if (!own) return refused::HasNoGuild;
    const int32_t guild = own->info.guild_id;
    const GuildConfigVO& table = GuildTableOf(asked);
    WarWatch& watch = WarWatch::Of(asked);
    const int64_t now = watch.clock();
    const WarMoment moment = WarMoment::At(now);
    const std::vector<S2C_ReadySquadInfo> squads = SquadsOf(asked);
    Refused why_not = Refused::No;
    War after;
    asked.players.Change([&](Changes& changes) {
        std::vector<War>& wars = changes.Of(guild_wars).wars;
        // Wars that have been told are dropped once another fight is current. This comes before
        // the search, as erasing would make the pointer to the war invalid.
        std::erase_if(wars, [&](const War& war) { return war.is_told && war.begins != moment.fight_begins; });
        War* war = FindWar(wars, moment.fight_begins, guild);
        if (!war) {
            war = TakePlace(table, wars, moment.fight_begins, all, *own);
            if (war) watch.told_until = 0;  // the others see another guild
        }
        if (!war) {
            wars.push_back(WarRules::Begin(table, moment, GroupOf(all, *own, moment, wars), PowerOf(squads)));
            war = &wars.back();
            // Counted after the new war was added, so the first war of this beginning gets group 1
            // and the second group 2. No number comes twice, since wars of the current beginning
            // aren't erased above.
            war->group = static_cast<int32_t>(std::ranges::count(wars, moment.fight_begins, &War::begins));
        }
        WarRules rules(table, *war);
        rules.Advance(now);
        const WarTeam* first = war->FindTeam(asked.player, 0);
        // The player has changed to another guild of the same war. His old teams must go first, or
        // the next line would find them and not let him join for the new guild.
        if (first && first->info.guild_id != guild) rules.Disband(asked.player);
        if (!war->HasTeamsOf(asked.player)) rules.Join(guild, asked.player, squads);
        why_not = deed(rules, changes.Of(asked.player));
        after = *war;
    });
    Spread(asked, std::move(after));
    return why_not;
}

const War* CurrentWar(const Asked& asked) {
    const int32_t guild = GuildOf(asked);
    if (guild == 0) return nullptr;
    WarWatch& watch = WarWatch::Of(asked);
    const int64_t begins = watch.Moment().fight_begins;
    const War* known = FindWar(watch.wars, begins, guild);
    const WarTeam* first = known ? known->FindTeam(asked.player, 0) : nullptr;
    // If his teams are already there, it's enough to advance the copy in memory. Otherwise a deed
    // that does nothing is sent through ActInWar, which brings him into the war.
    if (first && first->info.guild_id == guild) {
        Spread(asked, Advanced(asked, *known));
    } else {
        ActInWar(asked, [](WarRules&, Player&) { return Refused::No; });
    }
    // Searched again, because both ways above may have added to the list and moved its wars.
    return FindWar(watch.wars, begins, guild);
}

// Does a round at most every 100 ms. Returns true once when the current moment has a new end, or
// after told_until was set to 0.
bool KeepWarsGoing(GameService& service) {
    constexpr std::chrono::milliseconds step(100);
    constexpr std::chrono::seconds roll_call(1);
    const Asked asked = service.For(0);
    WarWatch& watch = WarWatch::Of(asked);
    if (service.Now() < watch.next_look) return false;
    watch.next_look = service.Now() + step;
    const WarMoment moment = watch.Moment();
    // Comes before the check for watchers, so that rewards are given even if nobody looks on.
    for (size_t i = 0; i < watch.wars.size(); ++i) {
        if (watch.clock() >= watch.wars[i].ends && !watch.wars[i].is_told) End(asked, watch.wars[i]);
    }
    std::erase_if(watch.wars,
                  [&](const War& war) { return war.is_told && war.begins != moment.fight_begins; });

    std::erase_if(watch.watchers, [&](const auto& one) { return !service.IsOnline(one.first); });
    if (watch.watchers.empty()) return false;
    if (service.Now() >= watch.next_roll_call) {
        watch.next_roll_call = service.Now() + roll_call;
        CallTheRoll(asked);
    }
    const std::vector<War> wars = watch.wars;
    for (const War& war : wars) {
        const bool is_watched =
            std::ranges::any_of(watch.watchers, [&](const auto& one) { return war.HasGuild(one.second); });
        if (is_watched && !war.is_told) Spread(asked, Advanced(asked, war));
    }
    // Remembers the end that was reported: the first round with a new end gives true, the
    // following ones false. Rounds without watchers return earlier and leave the value alone, so
    // the news isn't lost.
    return std::exchange(watch.told_until, moment.ends) != moment.ends;
}

}  // namespace game
