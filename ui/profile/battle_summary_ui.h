#pragma once

#include <cstdint>

#include "net/messages/honours.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// Battles of some kind, counted together.
struct BattleSum {
    int64_t battles = 0, wins = 0;
    int32_t max_wave = 0;

    void Add(const S2C_BattleStatisticsSummary& summary);
};

// What is to be said of one kind of battles, on a bar how good that is.
class BattleSummaryItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetRatio(const BattleSum& sum);
    void SetWave(const BattleSum& sum);

    Widget<Text> value_text, count_text;
    Widget<ProgressBar> bar;

  private:
    void SetCount(const BattleSum& sum);
};

// How a player fights, in three facts. Touched, it leads to all of them.
class BattleSummaryUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;

    void SetData(const S2C_BattleStatisticsSummarys& all);

    Widget<Button> open_button;
    Widget<Text> total_text;
    Widget<BattleSummaryItem> ranked_item, expedition_item, endless_item;
};

}  // namespace game
