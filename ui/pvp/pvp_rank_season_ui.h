#pragma once

#include <cstdint>
#include <vector>

#include "net/messages/honours_records.h"
#include "ui/main/line_up_ui.h"
#include "ui/ranks/pvp_rank_icon_item.h"
#include "ui/rewards/reward_icons.h"

namespace game {

struct PvpSeasonBoxAward;

// Tells that a new season has begun: first how the last one has ended, then the player's new rank.
class PvpRankSeasonChangeUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // The seasons of both arenas end at once: they are told one after the other.
    void Open(const S2C_SeasonChange& info);
    void Close() { Object().SetActive(false); }

    Widget<Text> season_text, desc_text;
    Widget<PvpRankIconItem> rankIconItem;
    Widget<Button> continue_button;

  private:
    void Draw();
    void Continue();

    std::vector<S2C_SeasonChange> changes_;  // those that he hasn't read to the end
    int32_t step_ = 0;
};

// A hero of the season. A touch describes him.
using PvpRankSeasonHeroItem = LineUpFace;

// The season's rewards, and the player's progress.
class PvpRankSeasonUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // `rank` is a row of the table of ranks.
    void SetData(int32_t rank, int32_t win_count);
    void SetNextBox(const PvpSeasonBoxAward* box);
    void Close() { Object().SetActive(false); }

    Widget<Button> close_button;
    Widget<SceneObject> rank_reward_gob;  // reward for reaching the next ranks
    Widget<Text> rank_reward_text;
    Widget<RewardIcons> rewardIcons;
    Widget<RewardIcons> skinRewardIcons, seasonRewardIcons;
    Widget<Text> rank_condition_text, rank_value_text, win_condition_text, win_value_text;
    Widget<Text> need_text;  // for whom the second strip is
};

}  // namespace game
