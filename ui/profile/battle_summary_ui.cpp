#include "ui/profile/battle_summary_ui.h"

#include <algorithm>

#include "app/text/game_utils.h"
#include "app/text/player_texts.h"
#include "app/text/text_of.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(BattleSummaryItem, value_text, count_text, bar);
FIELDS(BattleSummaryUI, open_button, total_text, ranked_item, expedition_item, endless_item);

namespace {

std::string BattlesText(std::string_view key, int64_t battles) {
    return TextOf(key, {GameUtils::GetFullValue(battles)});
}

}  // namespace

void BattleSum::Add(const S2C_BattleStatisticsSummary& summary) {
    battles += summary.total_count;
    wins += summary.total_win_count;
    max_wave = std::max(max_wave, summary.max_wave);
}

void BattleSummaryItem::SetCount(const BattleSum& sum) {
    count_text->SetValue(BattlesText("PROFILE_BATTLES", sum.battles));
}

void BattleSummaryItem::SetRatio(const BattleSum& sum) {
    SetCount(sum);
    value_text->SetValue(PlayerTexts::WinRatio(sum.wins, sum.battles));
    bar->SetValue(sum.battles > 0 ? static_cast<float>(sum.wins) / static_cast<float>(sum.battles) : 0);
}

void BattleSummaryItem::SetWave(const BattleSum& sum) {
    constexpr float far = 100;  // a wave that few have seen
    SetCount(sum);
    value_text->SetValue(BattlesText("PROFILE_WAVES", sum.max_wave));
    bar->SetValue(std::min(static_cast<float>(sum.max_wave) / far, 1.0f));
}

// The bars have the colours of the icons beside them.
void BattleSummaryUI::OnCreate() {
    BasicUIScreen::OnCreate();
    ranked_item->bar->SetColors(engine::Hex(0xffa684), engine::Hex(0xe07a52));
    expedition_item->bar->SetColors(engine::Hex(0x8fe8b0), engine::Hex(0x55b87c));
    endless_item->bar->SetColors(engine::Hex(0xcf9dff), engine::Hex(0x9a62d6));
}

void BattleSummaryUI::SetData(const S2C_BattleStatisticsSummarys& all) {
    BattleSum ranked, expedition, endless;
    for (const S2C_PVPStatisticsSummarys& arena : {all.pvp_summarys, all.fair_pvp_summarys})
        ranked.Add(arena.summarys);
    for (const auto& [level, summary] : all.gve_summarys) expedition.Add(summary);
    for (const auto& [level, summary] : all.gve_endless_summarys) endless.Add(summary);
    ranked_item->SetRatio(ranked);
    expedition_item->SetRatio(expedition);
    endless_item->SetWave(endless);
    total_text->SetValue(
        BattlesText("PROFILE_ALL_BATTLES", ranked.battles + expedition.battles + endless.battles));
}

}  // namespace game
