#pragma once

#include <array>
#include <vector>

#include "battle/statistics/statis_records.h"
#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/players/player_icon_item.h"

namespace game {

// A player's damage to the last boss.
class SettlementFinalDamageItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const PlayerFinalBossDamageRankVO& data, int index);

    Widget<SceneObject> me_obj;
    std::array<Widget<Picture>, 3> rank_gobs;
    Widget<Text> rank_text;
    Widget<PlayerIconItem> player_icon;
    Widget<Text> name_text, final_damage;
};

// Ranks the players by their damage to the last boss, before the banner of the victory. Closes by itself or
// with a touch, and raises "GVE_FINALDAMAGERANK_CLOSE".
class SettlementFinalDamageRankUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    // `ranking` is sorted already.
    void Open(const std::vector<PlayerFinalBossDamageRankVO>& ranking);
    void Close();

    Widget<SceneObject> item_parent;
    engine::Template<SettlementFinalDamageItem> rank_item;
    Widget<Button> close_button;

  private:
    RowPool<SettlementFinalDamageItem> rows_;
    double time_ = 0;  // seconds until it goes
};

}  // namespace game
