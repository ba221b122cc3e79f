#pragma once

#include "ui/ranks/rank_guild_ui.h"

namespace game {

// The strongest guilds, and the place of the player's own one.
class GuildRank_V4 : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;

    // `is_return`: the player comes back, and finds the list as he has left it.
    void Open(bool is_return);
    void Close() { Object().SetActive(false); }

    Widget<Button> close_button, gorank_button;
    Widget<RankGuildListAdapter> rank_list_adapter;
    Widget<SceneObject> loading;
    Widget<Text> no_guild_gob;
    Widget<RankGuildSelf> guild_self;

  private:
    void RespGetGuildList(const S2C_GuildRankList& ranks);
    void Fill() { rank_list_adapter->SetData(guilds_.Items()); }

    GuildPlaces guilds_;
};

}  // namespace game
