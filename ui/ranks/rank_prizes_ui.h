#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/templates/fields.h"
#include "net/messages/profile_records.h"
#include "ui/ranks/pvp_rank_icon_item.h"
#include "ui/rewards/reward_icons.h"

namespace game {

// The reward for some places of a leaderboard.
struct RankPrize {
    int32_t rank = 0;  // of the first three, who have a medal
    std::string places;
    std::string note;
    std::optional<S2C_PVPArenaRankLevelInfo> badge = {};  // the rank that a player needs for it
    std::vector<ItemAnyInfo> rewards;

    // Converts a row of a table of prizes: it's for one place, for several, or for everybody who took part.
    static RankPrize Of(int32_t rank, const std::vector<int32_t>& first_and_last,
                        std::vector<ItemAnyInfo> rewards);
    static constexpr int32_t for_taking_part = 1001;
};

class RankPrizeItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const RankPrize& prize);

    Widget<Picture> medal;
    Widget<Text> rank_text, note_text;
    Widget<PvpRankIconItem> rankIconItem;
    Widget<RewardIcons> rewardIcons;
};
struct RankPrizeListAdapter : ListOf<RankPrize, RankPrizeItem> {};

// All rewards of a leaderboard, or of several that belong together.
class RankPrizesUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    struct Page {
        std::string name;  // of its tab, if there are several
        std::vector<RankPrize> prizes;
    };
    // Opens the list in front of any screen.
    static void Open(const std::string& title, const std::string& note, const std::vector<Page>& pages);

    Widget<Text> title_text, note_text;
    std::vector<Widget<Button>> tabs{most};
    Widget<RankPrizeListAdapter> prizeListAdapter;
    Widget<Button> close_button;

  private:
    static constexpr size_t most = 2;

    void SetPage(int page);
    void Fill();

    std::vector<Page> pages_;
    int current_page_ = 0;
};

}  // namespace game
