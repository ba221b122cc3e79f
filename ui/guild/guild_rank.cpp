#include "ui/guild/guild_rank.h"

#include <utility>
#include <vector>

#include "app/states/state_events.h"
#include "app/stores/server.h"
#include "base/string_data.h"
#include "engine/templates/fields.h"
#include "ui/guild/guild_events.h"

namespace game {

FIELDS(GuildRank_V4, gorank_button, rank_list_adapter, loading, no_guild_gob, guild_self, close_button);

void GuildRank_V4::OnCreate() {
    BasicUIScreen::OnCreate();
    guilds_.ask = Bind<&GuildRank_V4::GetGuildList>(this);
    rank_list_adapter->drawn = Bind<&PagedItems<RankGuildItemModel>::OnDrawn>(&guilds_);
    ListenForLife(S2C_MESSAGE_TYPE::RANK_GUILD_PVP, Bind<&GuildRank_V4::RespGetGuildList>(this));
}

void GuildRank_V4::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, [] { EVENT_DEFINE::GUILD_TOGUILDMAIN.Raise(); });
    Listen(gorank_button, [] { EVENT_DEFINE::GUILD_TO_GUILDRANK.Raise(); });
    Listen(EVENT_DEFINE::RECONNECT_SUCCESS, Callback<void()>([this] {
               guilds_.Drop();
               guilds_.More();
           }));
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

void GuildRank_V4::GetGuildList(int64_t page) {
    Server::Send(C2S_MESSAGE_TYPE::RANK_GUILD_PVP, {.int_value = static_cast<int32_t>(page)});
}

void GuildRank_V4::RespGetGuildList(const S2C_GuildRankList& ranks) {
    constexpr size_t full_page = 20, most = 500;
    const size_t before = guilds_.Items().size();
    std::vector<RankGuildItemModel> more;
    for (const S2C_GuildSimpleInfo& guild : ranks.guild_infos)
        more.push_back({guild, static_cast<int32_t>(before + more.size()) + 1});
    const bool is_last = more.size() < full_page || before + more.size() >= most;
    if (!guilds_.Take(std::move(more), is_last ? 0 : guilds_.Page() + 1)) return;
    loading.SetActive(false);
    no_guild_gob->SetValue(
        guilds_.Items().empty() ? tolvi::StringData::Instance().GetString("RANK_LIST_TIPS_4") : "");
    guild_self.SetActive(true);
    const bool has_guild = ranks.self_guild.guild_id > 0 && !ranks.self_guild.guild_name.empty();
    has_guild ? guild_self->SetData({ranks.self_guild, ranks.self_rank}) : guild_self->SetNoGuild();
    FillLater(rank_list_adapter, Bind<&GuildRank_V4::Fill>(this), before == 0 ? Then::ToStart : Then::Stay);
}

}  // namespace game
