#pragma once

#include <cstdint>
#include <string>

#include "base/event.h"
#include "net/messages/pvp_records.h"
#include "ui/lists/paged_items.h"
#include "ui/ranks/rank_board.h"

namespace game {

// A guild and its rank, from 1.
struct RankGuildItemModel {
    S2C_GuildSimpleInfo info;
    int32_t rank = RankLine::unranked;
};

namespace EVENT_DEFINE {
EVENT(SELECT_GUILD_RANK_ITEM, RankGuildItemModel)
}

class RankGuildListItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const RankGuildItemModel& model);
    // For a player without a guild.
    void SetNoGuild();

    Widget<Button> choose_button;
    Widget<GoldBorder> own_border;
    Widget<Picture> medal;
    Widget<Text> rank_text;
    Widget<Picture> guild_icon;
    Widget<Text> guild_name, guild_level, guild_team_number, guild_fight;

  private:
    void ShowChosen(const RankGuildItemModel& model);

    RankGuildItemModel model_;
};
struct RankGuildListAdapter : ListOf<RankGuildItemModel, RankGuildListItem> {};
using RankGuildSelf = RankGuildListItem;
using RankGuildTop = RankGuildListItem;  // the first three have a medal

// The chosen guild, beside the list.
class RankGuildCurr : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;

    void SetData(const RankGuildItemModel& model);
    void Close() { Object().SetActive(false); }

    Widget<Picture> guild_icon;
    Widget<Text> guild_name, id_text, leader_text, members_text, fight_text, level_text;
    Widget<Text> conditions_text, declare_text;
};

// The list of guilds, page by page.
class GuildPlaces : public PagedItems<RankGuildItemModel> {
  public:
    // Has to be called first: who hears of each page.
    void SetTaker(const Callback<void(const S2C_GuildRankList&)>& take);
    // Takes an answer, and fills the row of the player's own guild. False if the answer was for an older
    // list.
    bool TakeRanks(const S2C_GuildRankList& ranks, const Widget<RankGuildSelf>& own_row);
};

// The strongest guilds. More of them are loaded when the player gets near the end.
class RankGuildUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;

    void Open();
    void OnChoose(const RankGuildItemModel& model);
    int32_t Select_Rank() const { return select_rank_; }

    Widget<Text> next_session_text;
    Widget<RankGuildListAdapter> rank_list_adapter;
    Widget<Text> no_guild_text;
    Widget<RankGuildSelf> guild_self;
    Widget<RankGuildCurr> guild_curr;

  private:
    void TakePage(const S2C_GuildRankList& ranks);
    void Fill() { rank_list_adapter->SetData(guilds_.Items()); }

    GuildPlaces guilds_;
    int32_t select_rank_ = RankLine::unranked;
};

}  // namespace game
