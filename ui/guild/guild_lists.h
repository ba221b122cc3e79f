#pragma once

#include <string>
#include <vector>

#include "engine/ui/drop_down.h"
#include "engine/ui/input_field.h"
#include "ui/guild/guild_applications.h"
#include "ui/lists/paged_items.h"
#include "ui/ranks/rank_guild_ui.h"

namespace game {

using GuildCard = RankGuildCurr;  // all about one, beside the list

// A guild that the player can ask to take him.
struct GuildItemModel {
    S2C_GuildSimpleInfo guild_vo;
    int32_t rank = -1;  // from 1, in a list with ranks
};
struct GuildApplyListItemModel {
    S2C_GuildSimpleInfo guild_vo;
};
class GuildItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const GuildItemModel& model);
    void SetData(const GuildApplyListItemModel& model);

    Widget<Button> btn_checked;
    Widget<Picture> medal;
    Widget<Text> guild_rank;
    Widget<Picture> guild_icon;
    Widget<Text> guild_name, guild_level, guild_member, guild_activity;
    Widget<Button> btn_join, btn_cancel;

  private:
    void Mark(const S2C_GuildSimpleInfo& chosen);

    S2C_GuildSimpleInfo guild_info_;
};
struct GuildBasicListAdapter : ListOf<GuildItemModel, GuildItem> {
    void SetData(const std::vector<S2C_GuildSimpleInfo>& guilds, bool is_rank) {
        int32_t rank = 0;
        Fill(guilds, [&](const S2C_GuildSimpleInfo& guild) {
            return GuildItemModel{guild, is_rank ? ++rank : -1};
        });
    }
};
struct GuildListBasicGridAdapter : AsGrid<GuildBasicListAdapter> {
    // Ignores a place without a guild.
    void CustomScrol1lTo(int place) {
        if (place >= 0 && place < GetItemsCount()) ScrollTo(place);
    }
};
struct GuildApplyListAdapter : ListOf<GuildApplyListItemModel, GuildItem> {
    void SetData(const std::vector<S2C_GuildSimpleInfo>& guilds) {
        Fill(guilds, [](const S2C_GuildSimpleInfo& guild) { return GuildApplyListItemModel{guild}; });
    }
};

// A list of guilds that comes in pages, with a chosen one. It changes the row of a guild that the player
// asks, or doesn't ask any more.
class GuildListPage : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;

    void Close() { Object().SetActive(false); }
    void CheckGuild(const S2C_GuildSimpleInfo& info);
    const S2C_GuildSimpleInfo& Current() const { return current_guild_info_; }
    // The event with which the rows hear which guild is chosen.
    virtual tolvi::Event<S2C_GuildSimpleInfo> Chosen() const = 0;

    Widget<GuildBasicListAdapter> guildListBasicAdapter;
    Widget<GuildCard> info_panel;
    Widget<Text> no_guild;

  protected:
    virtual void AskFrom(int32_t cursor) = 0;
    virtual bool HasRanks() const = 0;
    virtual bool ShowsTips() const { return true; }

    void Restart();
    void Take(const std::vector<S2C_GuildSimpleInfo>& guilds, int32_t cursor);
    const std::vector<S2C_GuildSimpleInfo>& Guilds() const { return guilds_.Items(); }

  private:
    void Fill();
    void SetApplied(int32_t guild, bool is_applied);

    PagedItems<S2C_GuildSimpleInfo> guilds_;
    S2C_GuildSimpleInfo current_guild_info_;
};

// Guilds that a search has found.
class GuildFindResult : public GuildListPage {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;
    void Open(const std::string& text);
    tolvi::Event<S2C_GuildSimpleInfo> Chosen() const override;

    Widget<Button> btn_close;

  protected:
    void AskFrom(int32_t cursor) override;
    bool HasRanks() const override { return false; }

  private:
    std::string find_str_;
};

// All guilds, in one of three orders.
class GuildJoin_V3 : public GuildListPage {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;
    void Open();
    tolvi::Event<S2C_GuildSimpleInfo> Chosen() const override;

    Widget<engine::DropDown> sort_dropdown;
    Widget<engine::InputField> input_guild_id;
    Widget<Button> btn_find_guild_by_id, btn_apply_list;
    Widget<GuildFindResult> findResultUI;
    Widget<GuildApplyListUI> applyListUI;

  protected:
    void AskFrom(int32_t cursor) override;
    bool HasRanks() const override { return true; }
    // Only the list in front shows the message: the others hear the same answer.
    bool ShowsTips() const override { return !findResultUI.Active() && !applyListUI.Active(); }

  private:
    void SortDropDownChange(int value);
    void FindGuildButtonClick();
    void ChangeValue(const std::string& text);
};

}  // namespace game
