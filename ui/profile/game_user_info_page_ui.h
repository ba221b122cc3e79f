#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "app/stores/question.h"
#include "engine/ui/drop_down.h"
#include "net/messages/honours_records.h"
#include "ui/lists/list_adapter.h"
#include "ui/profile/profile_page.h"
#include "ui/ranks/pvp_rank_icon_item.h"

namespace game {

using BattleSummaries = tolvi::OrderedMap<int32_t, S2C_BattleStatisticsSummary>;  // by level

// The player's duels in one of the arenas.
class GameUserInfoPvpItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData(int32_t arena_type, const S2C_PVPStatisticsSummarys& summary);

    Widget<PvpRankIconItem> rankIconItemCurrent, rankIconItemHistory;
    Widget<Text> pvpTotalNum, pvpWinRatioNum, pvpWinNum, pvpLoseNum;
    Widget<ProgressBar> ratio_bar;
};

// The player's battles in one level, which is chosen from a list. The level that he has fought last comes
// first.
class GameUserInfoLevelItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<engine::DropDown> level_dropdown;
    Widget<Text> AllNum, PassNum, OutOddsNum, fightingNum, PassCountNum;

  protected:
    struct Level {
        int32_t id = 0;
        std::string name;
    };
    void SetLevels(std::vector<Level> levels, const BattleSummaries& summaries);

  private:
    void ShowLevel(int index);

    std::vector<Level> levels_;
    BattleSummaries summaries_;
};

class GameUserInfoEndlessItem : public GameUserInfoLevelItem {
  public:
    void SetData(const BattleSummaries& endlessdata);
};

// Battles in a chapter, in its normal or its hard levels.
class GameUserInfoGveItem : public GameUserInfoLevelItem {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    struct Shown {
        int32_t chapter = 0;
        BattleSummaries summaries;
    };
    void SetData(const Shown& shown);

    Widget<engine::DropDown> hall_dropdown;

  private:
    void ChooseHall(int value);
    void Fill();

    Shown shown_;
    bool ishall_ = false;
};
struct GameUserInfoGveAdapter : ListOf<GameUserInfoGveItem::Shown, GameUserInfoGveItem> {};

// All numbers about a player's battles.
class GameUserInfoPageUI : public ProfilePage {
  public:
    void ListFields(engine::FieldList& list) override;

    Widget<GameUserInfoPvpItem> pvpItem, fair_pvpItem;
    Widget<GameUserInfoEndlessItem> endlessItem;
    Widget<GameUserInfoGveAdapter> gveList;

  protected:
    void Ask() override;

  private:
    void Take(const S2C_BattleStatisticsSummarys& all);
    void ShowParts(bool are_known);

    Question battles_;
};

}  // namespace game
