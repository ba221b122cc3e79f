#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/templates/fields.h"
#include "net/messages/gve_records.h"
#include "ui/base/row_pool.h"
#include "ui/players/player_row.h"

namespace game {

// A player in the ranking of a level.
class SettlementGveRankItem : public PlayerRow {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const S2C_GVERankUpPlayerInfo& info);

    Widget<SceneObject> choose_gob;  // the player himself
    std::array<Widget<Picture>, 3> rank_gobs;
    Widget<Text> rank_text;
    Widget<SceneObject> no_rank_list;
    Widget<Text> server_name, gve_level_text, time_text, date_text;
    Widget<SceneObject> final_damage_obj;
    Widget<Text> final_damage;
};
using SettlementGveRankListAdapter = RowPool<SettlementGveRankItem>;

// Shows how the player has risen in the ranking: he flies from his old place past the others.
class SettlementGveRankTipsUI : public BasicUIScreen {
  public:
    static constexpr bool outlives_pages = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    // `num` is the number of players in the battle.
    void Open(const S2C_GVERankUpListInfo& rank, int32_t num);

    Widget<Text> title_text;
    Widget<SceneObject> item_parent;
    engine::Template<SettlementGveRankItem> rank_item;
    Widget<Button> close_button;

  private:
    using Ranking = std::vector<S2C_GVERankUpPlayerInfo>;

    void SetOldRank();
    void SetList();
    void Place(float way);
    void OnClose();

    Ranking ranking_;
    int32_t old_rank_ = 0;  // of the player
    size_t self_ = 0;       // the player's place in the list
    float time_left_ = 0;   // seconds until he is there; 0: the list is as it should be
    RowPool<SettlementGveRankItem> rows_;
};

}  // namespace game
