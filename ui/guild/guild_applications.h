#pragma once

#include <cstdint>
#include <vector>

#include "app/stores/question.h"
#include "net/messages/guild_records.h"
#include "ui/lists/list_adapter.h"
#include "ui/players/player_row.h"

namespace game {

struct GuildApplyListAdapter;

// A player who wants to join the guild.
struct GuildApplyGridItemModel {
    S2C_GuildApplyInfo s2C_GuildApplyInfo;
    int32_t page = 1;  // on which he stands
};
class GuildMemberApplyItem : public PlayerRow {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const GuildApplyGridItemModel& model);

    Widget<Text> age_text;
    Widget<Button> btn_refuse, btn_allow;

  private:
    void ManageGuildApply(bool allow);

    int32_t page_ = 1;
};
struct GuildJoinApplyListBasicGridAdapter : ListOf<GuildApplyGridItemModel, GuildMemberApplyItem> {};

// All players who want to join, page by page. The leader and the elders decide on one of them, or on a whole
// page.
class GuildMembershipApplicationUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }

    Widget<Button> btn_close;
    Widget<GuildJoinApplyListBasicGridAdapter> guildJoinApplyListBasicGridAdapter;
    Widget<Text> nohas_gob;
    Widget<SceneObject> page_root;
    Widget<Button> btn_left, btn_right;
    Widget<Text> page_text;
    Widget<Button> btn_refuse_all, btn_agree_all;

  private:
    void GetApplyList(int32_t page, Then then = Then::ToStart);
    void TakeNews();
    void GuildJoinApply(const S2C_GetGuildApplyList& list, Then then);
    void ManageAll(bool agree);

    std::vector<GuildApplyGridItemModel> applyList_;
    int32_t current_page_ = 1;  // changes with the press already
    int32_t total_page_ = 1;
    Question page_{Question::IfLost::Forget};
    bool has_news_ = false;
};

// Guilds that the player has asked to take him, in front of the list of all.
class GuildApplyListUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }

    Widget<Button> btn_close;
    Widget<GuildApplyListAdapter> guildApplyListAdapter;
    Widget<Text> nohas_gob;

  private:
    void UpdateGuildList(Then then);

    Question applications_;
    std::vector<S2C_GuildSimpleInfo> guildInfoList_;
};

}  // namespace game
