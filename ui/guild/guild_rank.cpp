#include "ui/guild/guild_rank.h"

#include "app/text/text_of.h"
#include "engine/templates/fields.h"
#include "net/messages/pvp.h"
#include "ui/guild/guild_events.h"

namespace game {

FIELDS(GuildRank_V4, gorank_button, rank_list_adapter, loading, no_guild_gob, guild_self, close_button);

void GuildRank_V4::OnCreate() {
    BasicUIScreen::OnCreate();
    rank_list_adapter->drawn = Bind<&PagedItems<RankGuildItemModel>::OnDrawn>(&guilds_);
    guilds_.SetTaker(Bind<&GuildRank_V4::RespGetGuildList>(this));
}

void GuildRank_V4::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, [] { EVENT_DEFINE::GUILD_TOGUILDMAIN.Raise(); });
    Listen(gorank_button, [] { EVENT_DEFINE::GUILD_TO_GUILDRANK.Raise(); });
}

void GuildRank_V4::Open(bool is_return) {
    Object().SetActive(true);
    if (is_return && !guilds_.Items().empty()) return;
    guild_self.SetActive(false);
    no_guild_gob->SetValue("");
    loading.SetActive(true);
    guilds_.Start();
    FillLater(rank_list_adapter, Bind<&GuildRank_V4::Fill>(this));
}

void GuildRank_V4::RespGetGuildList(const S2C_GuildRankList& ranks) {
    const bool is_first = guilds_.Items().empty();
    if (!guilds_.TakeRanks(ranks, guild_self)) return;
    loading.SetActive(false);
    no_guild_gob->SetValue(guilds_.Items().empty() ? TextOf("RANK_LIST_TIPS_4") : "");
    FillLater(rank_list_adapter, Bind<&GuildRank_V4::Fill>(this), is_first ? Then::ToStart : Then::Stay);
}

}  // namespace game
