#include "ui/guild/guild_rewards.h"

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "app/stores/people/guild.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/managers/lobby/guild_config_manager.h"
#include "engine/templates/fields.h"
#include "net/messages/guild.h"
#include "ui/base/player_name.h"
#include "ui/base/tab_pages.h"

namespace game {

FIELDS(GuildRewardItem, own_gob, level_text, reward_icons);
FIELDS(GuildRewardUI, btn_close, btn_tips, btn_reward, In(tips_gob, In(tips_scroll, tips_text), own_reward),
       guildrewardAdapter);
FIELDS(GuildNewSeasonRankingUI, season_rank, guild_rank_icon, guild_name, guild_rank, btn_close);

void GuildRewardItem::SetData(const GuildRewardItemModel& model) {
    level_text->SetValue(TextOf("SYSTEM_TIPS_720", {std::to_string(model.level)}));
    own_gob.SetActive(model.level == Store<Guild>().guild_info.level);
    const GuildInfo* row = GuildConfigManager::Instance().GetGuildInfo(model.level - 1);
    reward_icons->SetShowName(false, false);  // a touch tells what it is
    if (row) reward_icons->SetListed(row->weekly_resource_rewards, row->weekly_item_rewards);
}

void GuildRewardUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&GuildRewardUI::Close>(this));
    const auto tabs = TabPages::On(engine::Ref<engine::Component>(this));
    tabs->chosen = Bind<&GuildRewardUI::Fill>(this);
    tabs->SetTabs({{.button = btn_tips, .page = tips_gob},
                   {.button = btn_reward, .page = engine::Ref(guildrewardAdapter->Object())}});
}

void GuildRewardUI::Open() {
    Object().SetActive(true);
    tips_text->SetValue(TextOf("SYSTEM_TIPS_787"));
    own_reward->SetData({Store<Guild>().guild_info.level});
    TabPages::On(engine::Ref<engine::Component>(this))->Select(0);
}

void GuildRewardUI::Fill(int page) {
    if (page == 0) return;
    std::vector<GuildRewardItemModel> levels;
    for (int32_t level = 1; level <= GuildConfigManager::Instance().GetGuildLevelNum(); ++level)
        levels.push_back({level});
    FillLater(
        guildrewardAdapter, [this, levels] { guildrewardAdapter->SetItems(levels); }, Then::ToStart);
}

// ---- the last season

void GuildNewSeasonRankingUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, [this] { Object().SetActive(false); });
}

void GuildNewSeasonRankingUI::Open(const S2C_GuildRankPopUp& record) {
    constexpr std::string_view badges[] = {"guild/stone-block", "guild/medal", "guild/ribbon-medal",
                                           "guild/trophy", "guild/laurel-crown"};
    Object().SetActive(true);
    Server::Send(C2S_MESSAGE_TYPE::GUILD_RANK_POPUP_CONFIRM);
    season_rank->SetValue(TextOf("SYSTEM_TIPS_346", {std::to_string(record.last_season)}));
    ShowPlayerName(guild_name, record.guild_name);
    guild_rank->SetValue(std::to_string(record.pvp_season_rank));
    SetAddressableRawImage(
        guild_rank_icon, std::string(badges[RankingCalculator(record.pvp_season_rank, record.total_count)]));
}

// The badge for the best hundredth, tenth, quarter or half. When few guilds are ranked, each badge has at
// least so many places.
int32_t GuildNewSeasonRankingUI::RankingCalculator(int32_t rank, int32_t total) {
    struct Band {
        int32_t part, least, badge;
    };
    constexpr Band bands[] = {{100, 1, 4}, {10, 2, 3}, {4, 4, 2}, {2, 8, 1}};
    int32_t last = 0;  // place that has a better badge
    for (const Band& band : bands) {
        last = std::max(total / band.part, last + band.least);
        if (rank >= 1 && rank <= last) return band.badge;
    }
    return 0;
}

}  // namespace game
