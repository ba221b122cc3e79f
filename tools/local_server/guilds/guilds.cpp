/*
 * Keeps the guilds and tells players about them. Sample guilds are built in and stay unchanged:
 * Open copies one into kept when it's about to change, and from then on Find returns the copy in
 * its place. Lookups of a player's guild, lists and changes all rest on that rule. The second half
 * turns guild records into messages and red dots, for one member or for all who are online.
 */
#include "tools/local_server/guilds/guilds.h"

#include <algorithm>
#include <utility>

#include "base/serialization/own_records.h"
#include "config/managers/lobby/guild_rules.h"
#include "config/records/guild.h"
#include "net/messages/account.h"
#include "net/messages/guild.h"
#include "tools/local_server/calendar.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/guild_war/war_watch.h"
#include "tools/local_server/guilds/sample_guilds.h"
#include "tools/local_server/red_dots.h"
#include "tools/local_server/social/social.h"

namespace game {

RECORD(GuildSeat, player, title, contribution, week_contribution, week);
RECORD(GuildRecord, info, seats, has_new_leader, day, day_contribution);
RECORD(GuildApplication, player, guild);
RECORD(Guilds, kept, applications, founded);
RECORD(GuildDeeds, signed_on, rewarded_in, bought_in, bought, left, ranked_in);

// ---- one

// Sample players have brought something before they first sign.
int32_t GuildSeat::ContributionOfThisWeek() const {
    // Such a seat shows a quarter of its total: 1000 gives 250.
    if (week == 0) return contribution / 4;
    // The sum of an earlier week isn't cleared, only ignored.
    return week == Calendar::ThisWeek() ? week_contribution : 0;
}

// The pointer leads into seats, so don't use it after seats have been added or removed.
const GuildSeat* GuildRecord::Find(int32_t player) const {
    const auto seat = std::ranges::find(seats, player, &GuildSeat::player);
    return seat == seats.end() ? nullptr : &*seat;
}
// Casting const away is fine here, as this overload only runs on a record that may be changed.
GuildSeat* GuildRecord::Find(int32_t player) {
    return const_cast<GuildSeat*>(std::as_const(*this).Find(player));
}
GuildTitle GuildRecord::TitleOf(int32_t player) const {
    const GuildSeat* seat = Find(player);
    return seat ? static_cast<GuildTitle>(seat->title) : GuildTitle::None;
}

// ---- all of them

namespace {

int32_t IdOf(const GuildRecord& guild) {
    return guild.info.guild_id;
}

}  // namespace

// Kept guilds are searched first, so a changed copy hides the sample with the same id.
const GuildRecord* Guilds::Find(int32_t guild) const {
    const auto own = std::ranges::find(kept, guild, IdOf);
    return own == kept.end() ? FindSampleGuild(guild) : &*own;
}
const GuildRecord* Guilds::Of(int32_t player) const {
    for (const GuildRecord& guild : kept) {
        if (guild.Find(player)) return &guild;
    }
    const GuildRecord* sample = SampleGuildOf(player);
    // A sample guild counts only while no copy hides it. Otherwise a sample player expelled from
    // the copy would still be found in the original.
    return sample && Find(IdOf(*sample)) == sample ? sample : nullptr;
}
std::vector<const GuildRecord*> Guilds::List() const {
    std::vector<const GuildRecord*> list;
    for (const GuildRecord& guild : kept) list.push_back(&guild);
    for (const GuildRecord& guild : SampleGuilds()) {
        // Leaves out samples that have a kept copy, so that no guild is listed twice.
        if (Find(IdOf(guild)) == &guild) list.push_back(&guild);
    }
    return list;
}

GuildRecord* Guilds::Open(int32_t guild) {
    const GuildRecord* found = Find(guild);
    // Copies the sample on its first change. Later calls find the copy, and an unknown id gives
    // null.
    if (found && found == FindSampleGuild(guild)) return &kept.emplace_back(*found);
    return const_cast<GuildRecord*>(found);
}
GuildRecord* Guilds::OpenOf(int32_t player) {
    const GuildRecord* own = Of(player);
    return own ? Open(IdOf(*own)) : nullptr;
}

bool Guilds::HasApplied(int32_t player, int32_t guild) const {
    return std::ranges::find(applications, GuildApplication{player, guild}) != applications.end();
}
std::vector<int32_t> Guilds::ApplicantsOf(int32_t guild) const {
    std::vector<int32_t> players;
    for (const GuildApplication& one : applications) {
        if (one.guild == guild) players.push_back(one.player);
    }
    return players;
}

// Doesn't check for room or for another guild: that is up to the caller. His applications to other
// guilds go too, and joining twice adds no second seat.
void Guilds::Join(GuildRecord& guild, int32_t player) {
    std::erase_if(applications, [player](const GuildApplication& one) { return one.player == player; });
    if (!guild.Find(player)) guild.seats.push_back({.player = player});
}
void Guilds::Leave(int32_t player) {
    GuildRecord* own = OpenOf(player);
    if (!own) return;
    std::erase_if(own->seats, [player](const GuildSeat& seat) { return seat.player == player; });
    // The guild lives on while a real player is left in it. If there are only sample players, or
    // nobody, it's removed below.
    if (!std::ranges::all_of(own->seats, IsSample, &GuildSeat::player)) return;
    // Copied now, because own no longer points to this guild once it's erased.
    const int32_t id = IdOf(*own);
    // Without its copy, a sample guild shows its original state again under the same id, so
    // applications to it still make sense. For other guilds they would lead nowhere.
    if (!FindSampleGuild(id))
        std::erase_if(applications, [id](const GuildApplication& one) { return one.guild == id; });
    std::erase_if(kept, [id](const GuildRecord& guild) { return IdOf(guild) == id; });
}

// ---- what players are told

int64_t FightPowerOf(const Players& players, const GuildRecord& guild) {
    int64_t power = 0;
    for (const GuildSeat& seat : guild.seats) {
        const Person* sample = FindPerson(seat.player);
        const FoundPlayer player = sample ? std::nullopt : players.Find(seat.player);
        // A player who can't be found adds nothing.
        const int64_t level = sample ? sample->player.character.level : player ? player->character.level : 0;
        // Levels 10 and 20 give 13000 + 52000 = 65000.
        power += level * level * 130;
    }
    return power;
}

int32_t PlacesOf(const Asked& asked, const GuildRecord& guild) {
    return GuildRules::Places(asked.service.tables.Get<GuildConfigVO>(), guild.info.level,
                              guild.info.expanded_times);
}

S2C_GuildSimpleInfo SimpleInfoOf(const Asked& asked, const Guilds& all, const GuildRecord& guild) {
    const S2C_GuildInfo& info = guild.info;
    // If the leader isn't found, his name stays empty.
    const FoundPlayer leader = asked.players.Find(info.leader_id);
    return {.guild_id = info.guild_id,
            .guild_name = info.guild_name,
            .guild_declare = info.guild_declare,
            .guild_proclamation = info.guild_proclamation,
            .icon = info.icon,
            .level = info.level,
            .leader_name = leader ? leader->character.name : std::string(),
            .join_condition = info.join_condition,
            .is_applyed = all.HasApplied(asked.player, info.guild_id),
            .guild_restrictions_ids = info.guild_restrictions_ids,
            .member_count = static_cast<int32_t>(guild.seats.size()),
            .max_member_count = PlacesOf(asked, guild),
            .fight_power = FightPowerOf(asked.players, guild)};
}

namespace {

bool HasSigned(const Asked& asked) {
    return asked.players.Find(asked.player, guild_deeds).signed_on == Calendar::Today();
}

// The same for all members, but for what they have done themselves.
S2C_GetGuildInformation InformationOf(const Asked& asked, const GuildRecord& guild) {
    // The phase and status follow from the clock alone, so the wars needn't be loaded for this.
    const WarMoment war = WarWatch::Of(asked).Moment();
    S2C_GetGuildInformation information{
        .joined = true,
        .guild_info = guild.info,
        .guild_warfare_basic_info = {.phase = static_cast<int32_t>(war.phase),
                                     .guild_warfare_status = static_cast<int32_t>(war.status)}};
    // Both numbers are worked out for the message and set in its copy, not in the stored record.
    information.guild_info.member_size = static_cast<int32_t>(guild.seats.size());
    information.guild_info.total_fight_power = FightPowerOf(asked.players, guild);
    return information;
}

// Takes the guilds as an argument so that TellGuild reads them just once for all members. Without
// a guild each dot is sent as off.
Said DotsOf(const Asked& asked, const Guilds& all) {
    const GuildRecord* own = all.Of(asked.player);
    const bool has_applicants =
        own && MayManage(own->TitleOf(asked.player)) && !all.ApplicantsOf(own->info.guild_id).empty();
    const bool may_sign = own && !HasSigned(asked);
    // The flag belongs to the guild, so leader_id decides who sees it.
    const bool is_new_leader = own && own->has_new_leader && own->info.leader_id == asked.player;
    return TellRedDots({{RedDotType::GUILD, has_applicants},
                        {RedDotType::GUILD_LEADER, is_new_leader},
                        {RedDotType::GUILD_SIGNIN, may_sign}});
}

}  // namespace

S2C_GetGuildInformation GuildInformation(const Asked& asked) {
    const Guilds all = asked.players.Find(guilds);
    const GuildRecord* own = all.Of(asked.player);
    if (!own) return {};
    S2C_GetGuildInformation information = InformationOf(asked, *own);
    information.signed_ = HasSigned(asked);
    return information;
}

void TellMember(GameService& service, int32_t player) {
    if (IsSample(player)) return;
    const Asked his = service.For(player);
    service.Tell(player, Say(S2C_MESSAGE_TYPE::GUILD_UPDATE_SYNC, GuildInformation(his)));
    service.Tell(player, GuildDots(his));
}
// Anybody can make a guild hear something, so that takes no long, however many members it has.
void TellGuild(const Asked& asked, int32_t guild) {
    const Guilds all = asked.players.Find(guilds);
    const GuildRecord* found = all.Find(guild);
    if (!found) return;
    // Adding up the fight power looks up every member, so it's done once, before the loop, and not
    // again for each receiver.
    S2C_GetGuildInformation information = InformationOf(asked, *found);
    for (const GuildSeat& seat : found->seats) {
        if (IsSample(seat.player) || !asked.service.IsOnline(seat.player)) continue;
        const Asked his = asked.service.For(seat.player);
        // Set anew for each receiver, or he would get the value of the one before him.
        information.signed_ = HasSigned(his);
        asked.service.Tell(seat.player, Say(S2C_MESSAGE_TYPE::GUILD_UPDATE_SYNC, information));
        asked.service.Tell(seat.player, DotsOf(his, all));
    }
}

Said GuildDots(const Asked& asked) {
    return DotsOf(asked, asked.players.Find(guilds));
}

Messages KnowTools(const Asked& asked) {
    asked.players.Change([&](Changes& changes) {
        GuildRecord* own = changes.Of(guilds).OpenOf(asked.player);
        // Only the leader himself can clear the flag. The dots are worked out after the change, so
        // his goes off with this answer.
        if (own && own->info.leader_id == asked.player) own->has_new_leader = false;
    });
    return {GuildDots(asked)};
}

}  // namespace game
