#pragma once

#include <cstdint>
#include <vector>

#include "base/event.h"
#include "engine/ui/drop_down.h"
#include "net/messages/gve_records.h"
#include "ui/ranks/rank_page.h"

namespace game {

namespace EVENT_DEFINE {
EVENT(RANK_SELECT_PLAYER_RECOMMENDBATTLE, int32_t)  // the level whose best battles are looked at
}

// Battles that were fought alone, or by several players.
enum class Enum_GveRankType : int32_t { OneOverallRank = 0, OneRank = 1, PeopleRank = 2 };

// The best players in battles side by side: in all levels together, or in one of them.
class RankGveUI : public RankPage {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void SetPage(int type);

    std::vector<Widget<Button>> numberButtons{3};
    Widget<engine::DropDown> chapterDropDown, levelDropDown;
    Widget<Button> SeasonRewardBtn;

    Enum_GveRankType curGveRankType = Enum_GveRankType::OneOverallRank;

  private:
    void SendRequest() override;
    void InitDropdown();
    void ChapterDropDownOnValueChanged(int chapter);
    void LevelDropDownOnValueChanged(int level);
    void GetedRankList(const S2C_GVERankListInfo& ranks);
    static RankLine LineOf(const S2C_GVERankPlayerInfo& run, int32_t rank, bool is_overall);

    std::vector<std::vector<int32_t>> chapters_;  // the levels of each chapter
    int32_t curLevel_ = 0;
};

}  // namespace game
