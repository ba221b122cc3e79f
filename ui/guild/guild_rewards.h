#pragma once

#include <cstdint>

#include "engine/ui/scroll_view.h"
#include "net/messages/guild_records.h"
#include "ui/lists/list_adapter.h"
#include "ui/rewards/reward_icons.h"

namespace game {

// The weekly reward for members of a guild of this level.
struct GuildRewardItemModel {
    int32_t level = 0;
};
class GuildRewardItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData(const GuildRewardItemModel& model);

    Widget<Text> level_text;
    Widget<SceneObject> own_gob;  // the level that the guild has
    Widget<RewardIcons> reward_icons;
};
using GuildRewardItemListAdapter = RewardIcons;
struct GuildRewardListAdapter : ListOf<GuildRewardItemModel, GuildRewardItem> {};

class GuildRewardUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }

    Widget<Button> btn_close, btn_tips, btn_reward;
    Widget<SceneObject> tips_gob;
    Widget<engine::ScrollView> tips_scroll;
    Widget<Text> tips_text;
    Widget<GuildRewardItem> own_reward;
    Widget<GuildRewardListAdapter> guildrewardAdapter;

  private:
    void Fill(int page);
};

// Tells the guild's rank at the end of the last season.
class GuildNewSeasonRankingUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const S2C_GuildRankPopUp& record);
    // The badge for a rank: from 0, the plainest one, to 4.
    static int32_t RankingCalculator(int32_t rank, int32_t total);

    Widget<Text> season_rank;
    Widget<Picture> guild_rank_icon;
    Widget<Text> guild_name, guild_rank;
    Widget<Button> btn_close;
};

}  // namespace game
