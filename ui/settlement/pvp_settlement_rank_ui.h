#pragma once

#include <cstdint>

#include "net/messages/pvp_records.h"
#include "ui/ranks/pvp_rank_icon_item.h"
#include "ui/settlement/settlement_pop_ups.h"

namespace game {

// The changes of the player's rank by a battle: first his points, then his badge, and then its stars. A touch
// shows the end at once.
class PvpSettlementRankUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    void Open(const S2C_PVPBattleResult& battle, bool is_win);

    Widget<Text> result_text, result_value;
    Widget<SceneObject> keep_gob;  // for several victories in a row
    Widget<Text> keep_text, keep_value_text;
    Widget<PvpRankIconItem> rankIconItem;
    Widget<ProgressBar> standings_point_bar;
    Widget<Text> standings_point_text;
    Widget<Button> continue_button;
    Widget<SettlementRewardUI> rankRewardUI;

  private:
    void ShowPoints(float points, const S2C_PVPRankLevelInfo& rank);
    void ShowRank(const S2C_PVPRankLevelInfo& rank);
    void ChangeBadge();
    void ChangeStars();
    void Finish();
    const S2C_UserReward* RankReward() const;  // null without one
    void ContinueBtnClick();

    S2C_PVPBattleResult battle_;
    int64_t change_ = 0;
    bool is_changing_ = false;
};

}  // namespace game
