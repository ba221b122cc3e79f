/*
 * Handles the requests with which a guild is run. Those that change it hand a callback to Lead,
 * which opens the guild, checks the asking player's title, runs the callback and, if nothing was
 * refused, tells the members. Callbacks pass results out through captured variables, and letters
 * and answers follow once the change is over. Listing the applicants only reads, so it goes
 * through WhyNotManage instead. Refused::No means success throughout: "not refused".
 */
#include <algorithm>
#include <chrono>
#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "base/utils.h"
#include "config/managers/lookup.h"
#include "config/records/guild.h"
#include "engine/core/text.h"
#include "net/messages/account.h"
#include "net/messages/guild.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/guilds/guild_profile.h"
#include "tools/local_server/guilds/guilds.h"
#include "tools/local_server/guilds/refusals.h"
#include "tools/local_server/heroes/price.h"
#include "tools/local_server/mail/mailbox.h"
#include "tools/local_server/names.h"
#include "tools/local_server/social/social.h"

// What a guild's leader and elders do: they decide who joins, give titles, and edit the guild's page. If the
// wanted state is reached already, the answer is the same as for a change, as the first one may have been
// lost.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// Changes the player's guild, and tells all members, if his title allows it. The function takes the price,
// and returns the reason if it refuses.
using ChangeGuild = std::function<Refused(GuildRecord& guild, Guilds& all, Player& self)>;

// Lead undoes nothing if the callback refuses, so a callback must do its checks before it alters
// the guild or takes a price. Decide is the exception: it may refuse after some players have
// joined, and deals with that itself.
Refused Lead(const Asked& asked, bool (*may)(GuildTitle own), const ChangeGuild& change) {
    // Stands if the lambda returns early because the player is in no guild.
    Refused why_not = refused::HasNoGuild;
    int32_t id = 0;
    asked.players.Change([&](Changes& changes) {
        Guilds& all = changes.Of(guilds);
        GuildRecord* guild = all.OpenOf(asked.player);
        if (!guild) return;
        // The id is copied out because the pointer is only good inside the change, while TellGuild
        // runs after it.
        id = guild->info.guild_id;
        why_not = may(guild->TitleOf(asked.player)) ? change(*guild, all, changes.Of(asked.player))
                                                    : refused::NoRightInGuild;
    });
    // TellGuild reads the guilds anew, so it has to come after the change. It also runs if the
    // callback found nothing to do, which merely repeats what the members know.
    if (why_not == Refused::No) TellGuild(asked, id);
    return why_not;
}

Messages Answer(Reply<> done, Reply<S2C_Lobby_Error> error, Refused why_not) {
    if (why_not != Refused::No) return {Refuse(error, why_not)};
    return {Say(done)};
}
// Also sends the player's data, as the change has cost something.
Messages AnswerPaid(const Asked& asked, Reply<> done, Reply<S2C_Lobby_Error> error, Refused why_not) {
    // Self() is read after Lead has finished, so the data that goes in front of the answer already
    // has the price taken off.
    Messages messages = Answer(done, error, why_not);
    if (why_not == Refused::No)
        messages.insert(messages.begin(), Say(answer::UPDATE_USER_DATA, asked.Self().character));
    return messages;
}

// A letter for somebody who wasn't there when they decided on him. Who is online is told at once.
void WriteTo(const Asked& asked, int32_t player, const char* decision, const std::string& guild_name) {
    // Sample players get no letters, and neither does a player who is online.
    if (IsSample(player) || asked.service.IsOnline(player)) return;
    asked.players.Change(player, mailbox, [&](Mailbox& letters, Player&) {
        // The time in milliseconds tells letters with the same decision apart. The guild's name
        // travels as an attachment, not in the content.
        letters.Put({.mail_id = engine::Concat(decision, '-', tolvi::Utils::GetCurrentMillisecond()),
                     .title = "GUILD_MAIL_TITLE",
                     .content = decision,
                     .attachment_list = {guild_name}});
    });
}

// ---- who joins

S2C_GetGuildApplyList ApplicantsOn(const Asked& asked, int32_t page) {
    constexpr int32_t rows = 10;
    const Guilds all = asked.players.Find(guilds);
    // Not checked for null: callers must have made sure that the player has a guild, by
    // WhyNotManage or by a successful Lead. The pointer may lead into the local copy, which
    // therefore has to live as long as it's used.
    const GuildRecord* own = all.Of(asked.player);
    const std::vector<int32_t> players = all.ApplicantsOf(own->info.guild_id);
    // Rounds up, with at least one page: 0 or 10 applicants give 1 page, 11 give 2.
    const int32_t pages = std::max(1, (static_cast<int32_t>(players.size()) + rows - 1) / rows);
    // A page out of range becomes the nearest one. With 11 applicants, page 5 turns into page 2,
    // which starts at index 10.
    S2C_GetGuildApplyList list{.total_page = pages, .current_page = std::clamp(page, 1, pages)};
    const auto first = static_cast<size_t>((list.current_page - 1) * rows);
    for (size_t i = first; i < std::min(first + rows, players.size()); ++i) {
        // Applicants whose player isn't found are left out but still count for the pages, so a
        // page can have fewer than ten rows.
        if (!asked.players.Find(players[i])) continue;
        const S2C_SimplePannel about = PageOf(asked, players[i]);
        auto info = Shown<S2C_GuildApplyInfo>(about);
        info.age = about.age;
        info.online = static_cast<int32_t>(PresenceOf(asked.service, players[i]));
        list.apply_infos.push_back(std::move(info));
    }
    return list;
}

// The same two checks as in Lead, but without opening the guild: that would copy a sample guild
// into the kept ones and send news to the members just for reading a list.
Refused WhyNotManage(const Asked& asked) {
    const Guilds all = asked.players.Find(guilds);
    const GuildRecord* own = all.Of(asked.player);
    return !own                                    ? refused::HasNoGuild
           : MayManage(own->TitleOf(asked.player)) ? Refused::No
                                                   : refused::NoRightInGuild;
}

Messages ListApplicants(const Asked& asked, const C2S_IntHolder& page) {
    const Refused why_not = WhyNotManage(asked);
    if (why_not != Refused::No) return {Refuse(answer::GUILD_GET_GUILD_APPLY_LIST_ERROR, why_not)};
    return {Say(answer::GUILD_GET_GUILD_APPLY_LIST, ApplicantsOn(asked, page.int_value)), GuildDots(asked)};
}

// Skips applicants who have joined another guild, or whom another leader has decided on.
Messages Decide(const Asked& asked, const C2S_ManageGuildApply& wanted) {
    const Reply<S2C_Lobby_Error> error = answer::GUILD_MANAGE_GUILD_JOIN_APPLY_ERROR;
    std::vector<int32_t> joined;
    std::string guild_name;
    const Refused why_not = Lead(asked, MayManage, [&](GuildRecord& guild, Guilds& all, Player&) {
        guild_name = guild.info.guild_name;
        for (const int32_t player : wanted.player_session_id) {
            const GuildApplication application{player, guild.info.guild_id};
            // Only applications to this very guild count, so nobody can be taken in who hasn't
            // asked. A player named twice in the request is skipped the second time, as his
            // application is gone by then.
            if (!all.HasApplied(player, application.guild)) continue;
            if (wanted.agree && !all.Of(player)) {
                // Checked anew for each player, since each one who joins takes a place. With 29 of
                // 30 places taken and three players accepted, the first joins and the second ends
                // the loop. His application and the third one's stay for later.
                if (std::ssize(guild.seats) >= PlacesOf(asked, guild)) return refused::GuildIsFull;
                all.Join(guild, player);
                joined.push_back(player);
            }
            // Reached for a rejection, for a player who belongs to a guild already, and after
            // Join, which has removed the application itself, so that nothing is left to erase.
            std::erase(all.applications, application);
        }
        return Refused::No;
    });
    // WriteTo makes a change of its own, so it waits for Lead's to end. It runs before the refusal
    // is looked at, because those who joined before the guild was full are members all the same.
    for (const int32_t player : joined) WriteTo(asked, player, "GUILD_MAIL_WELCOME", guild_name);
    if (why_not == refused::GuildIsFull) TellGuild(asked, wanted.guild_id);  // some may have found room
    if (why_not != Refused::No) return {Refuse(error, why_not)};
    // The list may have become shorter than the page that the client shows. If one of 11
    // applicants on page 2 is dealt with, 10 remain and ApplicantsOn falls back to page 1.
    return {Say(answer::GUILD_MANAGE_GUILD_JOIN_APPLY, ApplicantsOn(asked, wanted.current_page)),
            GuildDots(asked)};
}

// ---- who is what

Messages Expel(const Asked& asked, const C2S_KickOutOfGuild& wanted) {
    const int32_t player = wanted.player_session_id;
    bool is_expelled = false;
    std::string guild_name;
    const Refused why_not = Lead(asked, MayManage, [&](GuildRecord& guild, Guilds&, Player&) {
        if (player == asked.player) return refused::ExpelsHimself;
        const GuildTitle title = guild.TitleOf(player);
        // He is gone already, so this is a success, but is_expelled stays false and he isn't told
        // a second time.
        if (title == GuildTitle::None) return Refused::No;
        if (!MayExpel(guild.TitleOf(asked.player), title)) return refused::NoRightInGuild;
        std::erase_if(guild.seats, [player](const GuildSeat& seat) { return seat.player == player; });
        is_expelled = true;
        guild_name = guild.info.guild_name;
        return Refused::No;
    });
    // He has no seat any more when Lead tells the members, so he needs his own messages. His dots
    // are worked out after the change, as for a player without a guild, which turns them off.
    if (is_expelled && !IsSample(player)) {
        asked.service.Tell(player, Say(answer::GUILD_BE_KICKED_OUT_OF_GUILD));
        asked.service.Tell(player, GuildDots(asked.service.For(player)));
        WriteTo(asked, player, "GUILD_MAIL_EXPELLED", guild_name);
    }
    return Answer(answer::GUILD_KICK_OUT_OF_GUILD, answer::GUILD_KICK_OUT_OF_GUILD_ERROR, why_not);
}

Messages GiveTitle(const Asked& asked, const C2S_ChangeGuildPlayerLevel& wanted) {
    const auto title = static_cast<GuildTitle>(wanted.level);
    // Lets in any member, because the right is checked later, in the callback. A leader who has
    // handed over his title is a plain member when he repeats the request, and should still get a
    // success.
    const auto may = [](GuildTitle own) { return own != GuildTitle::None; };
    const Refused why_not = Lead(asked, may, [&](GuildRecord& guild, Guilds&, Player&) {
        GuildSeat* his = guild.Find(wanted.player_session_id);
        if (!his) return refused::MemberIsGone;
        // Must come before the check of the right, for the repeated request described above.
        if (his->title == wanted.level) return Refused::No;
        if (!MayGiveTitles(guild.TitleOf(asked.player)) || his->player == asked.player)
            return refused::NoRightInGuild;
        // The level comes from the client as a bare number, so it's held against the known titles
        // before it's stored.
        if (title < GuildTitle::Leader || title > GuildTitle::Member) return refused::BadGuildRules;
        his->title = wanted.level;
        // A guild has one leader: whoever gives this title away becomes a member, and leader_id
        // has to follow the title. Find can't return null here, as Lead opened the guild through
        // this player's seat. The flag lights the new leader's red dot until KnowTools clears it.
        if (title == GuildTitle::Leader) {
            guild.Find(asked.player)->title = static_cast<int32_t>(GuildTitle::Member);
            guild.info.leader_id = his->player;
            guild.has_new_leader = true;
        }
        return Refused::No;
    });
    return Answer(answer::GUILD_CHANGE_MEMBER_LEVEL, answer::GUILD_CHANGE_MEMBER_LEVEL_ERROR, why_not);
}

// When players last bought room for members. The request doesn't say which step it's for. Clients wait two
// seconds between steps, so a second request before that is a repeated one.
struct BoughtRoom {
    std::map<int32_t, GameService::Clock::time_point> by_player;

    bool HasJust(int32_t player, GameService::Clock::time_point now) const {
        constexpr std::chrono::seconds pause(1);
        const auto last = by_player.find(player);
        // A player who hasn't bought yet isn't in the map. A request 0.4 seconds after the last
        // purchase counts as repeated, one after 2 seconds doesn't.
        return last != by_player.end() && now - last->second < pause;
    }
};

// Buys room for more members.
Messages Expand(const Asked& asked) {
    const auto& steps = asked.service.tables.Get<GuildConfigVO>().guild_add;
    auto& bought = asked.service.Remember<BoughtRoom>();
    const auto now = asked.service.Now();
    const Refused why_not = Lead(asked, MayManage, [&](GuildRecord& guild, Guilds&, Player& self) {
        // A repeated request succeeds without a second payment.
        if (bought.HasJust(asked.player, now)) return Refused::No;
        // The number of steps bought so far is the index of the next one: 0 gives the first row.
        // Past the last row there is nothing left to buy.
        const GuildAdd* next = RowAt(steps, guild.info.expanded_times);
        if (!next) return refused::GuildIsLargest;
        if (!Price::Of(next->cost_resource, {}).TakeFrom(self)) return refused::TooDearForGuild;
        ++guild.info.expanded_times;
        // Noted only after a successful payment, so that a refused player can try again at once.
        // It's kept by player, so purchases by two members of one guild don't pass for repeats.
        bought.by_player[asked.player] = now;
        return Refused::No;
    });
    return AnswerPaid(asked, answer::GUILD_MEMBER_EXPAND, answer::GUILD_MEMBER_EXPAND_ERROR, why_not);
}

// ---- what the guild shows of itself

Messages Proclaim(const Asked& asked, const C2S_UpdateGuildProclamation& wanted) {
    constexpr size_t longest = 600;  // bytes: more than clients let him write
    const Refused why_not = Lead(asked, MayManage, [&](GuildRecord& guild, Guilds&, Player&) {
        if (wanted.proclamation.size() > longest) return refused::TextTooLong;
        guild.info.guild_proclamation = wanted.proclamation;
        return Refused::No;
    });
    return Answer(answer::GUILD_UPDATE_PROCLAMATION, answer::GUILD_UPDATE_PROCLAMATION_ERROR, why_not);
}

Messages ChangeProfile(const Asked& asked, const C2S_UpdateGuildDeclare& wanted) {
    const GuildConfigVO& table = asked.service.tables.Get<GuildConfigVO>();
    const Refused why_not = Lead(asked, MayManage, [&](GuildRecord& guild, Guilds&, Player&) {
        // The whole page is checked before the first field is written, so a bad one changes
        // nothing.
        const Refused bad = WhyNotProfile(table, wanted);
        if (bad != Refused::No) return bad;
        guild.info.guild_declare = wanted.declare;
        guild.info.icon = wanted.guild_icon;
        guild.info.join_condition = wanted.join_condition;
        guild.info.guild_restrictions_ids = wanted.guild_restrictions_ids;
        return Refused::No;
    });
    return Answer(answer::GUILD_UPDATE_DECLARE, answer::GUILD_UPDATE_DECLARE_ERROR, why_not);
}

// Costs nothing if the guild has this name already.
Messages Rename(const Asked& asked, const C2S_UpdateGuildName& wanted) {
    const GuildConfigVO& table = asked.service.tables.Get<GuildConfigVO>();
    const std::string name = NameIn(wanted.guildName, longest_guild_name);
    const Refused why_not = Lead(asked, MayManage, [&](GuildRecord& guild, Guilds& all, Player& self) {
        // Has to precede IsNameTaken, which also looks at this guild and would call its own name
        // taken.
        if (guild.info.guild_name == name) return Refused::No;
        if (name.empty()) return refused::BadName;
        if (IsNameTaken(all, name)) return refused::GuildNameTaken;
        // The price comes last, so that a refused name costs nothing.
        if (!Price::Of(table.change_guild_name_cost, {}).TakeFrom(self)) return refused::TooDearForGuild;
        guild.info.guild_name = name;
        return Refused::No;
    });
    return AnswerPaid(asked, answer::GUILD_UPDATE_GUILD_NAME, answer::GUILD_UPDATE_GUILD_NAME_ERROR, why_not);
}

constexpr ServerAnswer leader_answers[] = {
    On<ask::GUILD_GET_GUILD_APPLY_LIST, ListApplicants>(),
    On<ask::GUILD_MANAGE_GUILD_JOIN_APPLY, Decide>(),
    On<ask::GUILD_KICK_OUT_OF_GUILD, Expel>(),
    On<ask::GUILD_CHANGE_MEMBER_LEVEL, GiveTitle>(),
    On<ask::GUILD_MEMBER_EXPAND, Expand>(),
    On<ask::GUILD_UPDATE_PROCLAMATION, Proclaim>(),
    On<ask::GUILD_UPDATE_DECLARE, ChangeProfile>(),
    On<ask::GUILD_UPDATE_GUILD_NAME, Rename>(),
};

}  // namespace

Refused WhyNotProfile(const GuildConfigVO& table, const C2S_UpdateGuildDeclare& wanted) {
    constexpr size_t longest = 400;      // bytes
    // Rules are matched by position: the first must be of type 2, the second of type 1. None, or
    // just the first, will do too.
    constexpr int32_t types[] = {2, 1};  // of a rule for heroes, and for the player
    const std::vector<int32_t>& rules = wanted.guild_restrictions_ids;
    if (wanted.declare.size() > longest) return refused::TextTooLong;
    const bool has_way = wanted.join_condition >= 1 && wanted.join_condition <= 3;
    // The limit on the number also keeps types[i] within its array.
    bool are_rules = rules.size() <= std::size(types);
    for (size_t i = 0; are_rules && i < rules.size(); ++i) {
        // Rule ids count from 1, rows from 0: id 3 is the row at index 2.
        const GuildRestrictions* rule = RowAt(table.guild_restrictions, rules[i] - 1);
        are_rules = rule && rule->type == types[i];
    }
    const bool is_icon = FirstWhere(table.guild_icon, &GuildIcon::icon, wanted.guild_icon) != nullptr;
    return has_way && are_rules && is_icon ? Refused::No : refused::BadGuildRules;
}

// Compares the names exactly. As List leaves out a sample guild that has a kept copy, the old name
// of a renamed sample guild is free again.
bool IsNameTaken(const Guilds& all, const std::string& name) {
    return std::ranges::any_of(all.List(),
                               [&](const GuildRecord* guild) { return guild->info.guild_name == name; });
}

namespace server_features {
// Without extern, a const at namespace scope would be visible in this file only.
extern const ServerFeature guild_leaders{.answers = leader_answers};
}

}  // namespace game
