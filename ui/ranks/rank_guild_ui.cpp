#include "ui/ranks/rank_guild_ui.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "app/stores/people/guild.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/player_texts.h"
#include "app/text/text_of.h"
#include "config/managers/levels/pvp_level_campaign_config_manager.h"
#include "config/managers/table_dates.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/pvp.h"
#include "ui/base/countdown.h"
#include "ui/base/number_text.h"
#include "ui/base/player_name.h"
#include "ui/guild/join_rules.h"
#include "ui/ranks/gve_rank_ui.h"

namespace game {

FIELDS(RankGuildListItem, choose_button, own_border, medal, rank_text, guild_icon, guild_name, guild_level,
       guild_team_number, guild_fight);
FIELDS(RankGuildCurr, guild_icon, guild_name, id_text, leader_text, members_text, fight_text, level_text,
       conditions_text, declare_text);
FIELDS(RankGuildUI, next_session_text, rank_list_adapter, no_guild_text, Hidden(guild_self), guild_curr);

namespace {

bool IsSame(const RankGuildItemModel& one, const RankGuildItemModel& other) {
    return one.info.guild_id == other.info.guild_id;
}

std::string MembersOf(const S2C_GuildSimpleInfo& guild) {
    return engine::Concat(guild.member_count, "/", guild.max_member_count);
}

// Whether the player who has asked is in a guild.
bool HasGuild(const S2C_GuildRankList& ranks) {
    return ranks.self_guild.guild_id > 0 && !ranks.self_guild.guild_name.empty();
}

}  // namespace

// ---- a guild

void RankGuildListItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(choose_button, [this] {
        if (RankGuildUI* page = Object().GetAbove<RankGuildUI>()) page->OnChoose(model_);
    });
    Listen(EVENT_DEFINE::SELECT_GUILD_RANK_ITEM, Bind<&RankGuildListItem::ShowChosen>(this));
}

void RankGuildListItem::SetData(const RankGuildItemModel& model) {
    model_ = model;
    const S2C_GuildSimpleInfo& guild = model.info;
    ShowRank(medal, rank_text, model.rank);
    guild_icon.SetActive(true);
    SetAddressableRawImage(guild_icon, GameUtils::GetGuildIcon(guild.icon));
    ShowPlayerName(guild_name, guild.guild_name);
    guild_level->SetValue(PlayerTexts::Level(guild.level));
    guild_team_number->SetValue(TextOf("RANK_GUILD_MEMBERS", {MembersOf(guild)}));
    ShowNumber(guild_fight, guild.fight_power);
    own_border.SetActive(guild.guild_id == Store<Guild>().guild_info.guild_id);
    const RankGuildUI* page = Object().GetAbove<RankGuildUI>();
    const bool is_chosen = page && page->Select_Rank() == model.rank && model.rank != RankLine::unranked;
    choose_button.SetActive(true);
    choose_button->SetStyle(is_chosen ? Button::Style::Chosen : Button::Style::Row);
}

void RankGuildListItem::SetNoGuild() {
    model_ = {};
    ShowRank(medal, rank_text, RankLine::unranked);
    guild_icon.SetActive(false);
    guild_name->SetValue(TextOf("PLAYER_WITHOUT_GUILD"));
    guild_level->SetValue(TextOf("RANK_GUILD_NONE"));
    for (const Widget<Text>& text : {guild_team_number, guild_fight}) text->SetValue("");
    own_border.SetActive(true);
    choose_button.SetActive(false);
}

void RankGuildListItem::ShowChosen(const RankGuildItemModel& model) {
    choose_button->SetStyle(IsSame(model, model_) ? Button::Style::Chosen : Button::Style::Row);
}

void RankGuildCurr::SetData(const RankGuildItemModel& model) {
    const S2C_GuildSimpleInfo& guild = model.info;
    Object().SetActive(true);
    SetAddressableRawImage(guild_icon, GameUtils::GetGuildIcon(guild.icon));
    ShowPlayerName(guild_name, guild.guild_name);
    id_text->SetValue(TextOf("RANK_GUILD_ID", {std::to_string(guild.guild_id)}));
    ShowPlayerName(leader_text, guild.leader_name);
    members_text->SetValue(MembersOf(guild));
    ShowNumber(fight_text, guild.fight_power);
    level_text->SetValue(PlayerTexts::Level(guild.level));
    conditions_text->SetValue(JoinRules::All(guild.join_condition, guild.guild_restrictions_ids));
    ShowPlayerName(declare_text, PlayerTexts::IsTold(guild.guild_declare) ? guild.guild_declare : "");
}

// ---- all of them

void GuildPlaces::SetTaker(const Callback<void(const S2C_GuildRankList&)>& take) {
    ask = [this, take](int64_t page) {
        Question::AskOnce(*this, C2S_MESSAGE_TYPE::RANK_GUILD_PVP, {.int_value = static_cast<int32_t>(page)},
                          S2C_MESSAGE_TYPE::RANK_GUILD_PVP, take);
    };
}

bool GuildPlaces::TakeRanks(const S2C_GuildRankList& ranks, const Widget<RankGuildSelf>& own_row) {
    constexpr size_t PAGE_ITEM_COUNT = 20, GUILD_MAX_COUNT = 500;
    const size_t before = Items().size();
    std::vector<RankGuildItemModel> more;
    for (const S2C_GuildSimpleInfo& guild : ranks.guild_infos)
        more.push_back({guild, static_cast<int32_t>(before + more.size()) + 1});
    const bool is_last = more.size() < PAGE_ITEM_COUNT || before + more.size() >= GUILD_MAX_COUNT;
    if (!Take(std::move(more), is_last ? 0 : Page() + 1)) return false;
    own_row.SetActive(true);
    HasGuild(ranks) ? own_row->SetData({ranks.self_guild, ranks.self_rank}) : own_row->SetNoGuild();
    return true;
}

void RankGuildUI::OnCreate() {
    BasicUIScreen::OnCreate();
    rank_list_adapter->drawn = Bind<&PagedItems<RankGuildItemModel>::OnDrawn>(&guilds_);
    guilds_.SetTaker(Bind<&RankGuildUI::TakePage>(this));
}

void RankGuildUI::OnShow() {
    BasicUIScreen::OnShow();
    const PvpSeason* season =
        PVPLevelCampaignConfigManager::Instance().GetPvpSeasonVO(GameUtils::GetSeason());
    const int64_t end = season ? SecondsOf(season->end_time) * 1000 : 0;
    const auto time = Countdown::On(next_session_text);
    time->text = [](int64_t seconds) {
        return engine::Concat(TextOf("SYSTEM_TIPS_49"), seconds / 86'400, TextOf("SYSTEM_TIPS_50"),
                              seconds / 3'600 % 24, TextOf("SYSTEM_TIPS_51"), seconds / 60 % 60,
                              TextOf("SYSTEM_TIPS_52"), seconds % 60, TextOf("SYSTEM_TIPS_53"));
    };
    if (end > Server::Now()) {
        time->Until(end);
    } else {
        time->Stop();
    }
}

void RankGuildUI::Open() {
    select_rank_ = RankLine::unranked;
    Object().SetActive(true);
    EVENT_DEFINE::RANK_SET_LOADING_STATE.Raise(true);
    no_guild_text->SetValue("");
    guilds_.Start();
}

void RankGuildUI::TakePage(const S2C_GuildRankList& ranks) {
    const bool is_first = guilds_.Items().empty();
    if (!guilds_.TakeRanks(ranks, guild_self)) return;
    EVENT_DEFINE::RANK_SET_LOADING_STATE.Raise(false);
    const std::vector<RankGuildItemModel>& guilds = guilds_.Items();
    no_guild_text->SetValue(guilds.empty() ? TextOf("RANK_LIST_TIPS_4") : "");
    FillLater(rank_list_adapter, Bind<&RankGuildUI::Fill>(this), is_first ? Then::ToStart : Then::Stay);
    if (!is_first) return;
    if (!guilds.empty()) {
        OnChoose(guilds.front());
    } else if (HasGuild(ranks)) {
        OnChoose({ranks.self_guild, ranks.self_rank});
    } else {
        guild_curr->Close();
    }
}

void RankGuildUI::OnChoose(const RankGuildItemModel& model) {
    select_rank_ = model.rank;
    guild_curr->SetData(model);
    EVENT_DEFINE::SELECT_GUILD_RANK_ITEM.Raise(model);
}

}  // namespace game
