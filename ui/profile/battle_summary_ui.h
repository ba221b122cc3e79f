#pragma once

#include <cstdint>

#include "net/messages/honours_records.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// The number of battles of one kind, and of victories.
struct BattleSum {
    int64_t battles = 0, wins = 0;
    int32_t max_wave = 0;

    void Add(const S2C_BattleStatisticsSummary& summary);
};

// A line about one kind of battles, with a bar for how well the player does there.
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

// Three facts about a player's battles. A touch opens all of them.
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
