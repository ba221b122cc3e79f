#include "ui/profile/game_user_info_page_ui.h"

#include <optional>

#include "app/stores/progress/campaign_progress.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/player_texts.h"
#include "app/text/text_of.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "engine/templates/fields.h"
#include "net/messages/honours.h"
#include "ui/base/number_text.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(GameUserInfoPvpItem, rankIconItemCurrent, rankIconItemHistory, pvpWinRatioNum, ratio_bar, pvpTotalNum,
       pvpWinNum, pvpLoseNum);
FIELDS(GameUserInfoLevelItem, level_dropdown, AllNum, PassNum, OutOddsNum, fightingNum, PassCountNum);
void GameUserInfoGveItem::ListFields(engine::FieldList& list) {
    GameUserInfoLevelItem::ListFields(list);
    list.Add(NAMED_FIELDS(hall_dropdown));
}
FIELDS(GameUserInfoPageUI, pvpItem, fair_pvpItem, endlessItem, gveList);

// ---- duels

void GameUserInfoPvpItem::SetData(int32_t arena_type, const S2C_PVPStatisticsSummarys& summary) {
    rankIconItemCurrent->SetRankData(arena_type, summary.rank_level_info, true);
    rankIconItemHistory->SetRankData(arena_type, summary.history_rank_level_info, true);
    const int32_t battles = summary.summarys.total_count, wins = summary.summarys.total_win_count;
    ShowNumber(pvpTotalNum, battles);
    pvpWinRatioNum->SetValue(PlayerTexts::WinRatio(wins, battles));
    ratio_bar->SetValue(battles > 0 ? static_cast<float>(wins) / static_cast<float>(battles) : 0);
    ShowNumber(pvpWinNum, wins);
    ShowNumber(pvpLoseNum, battles - wins);
}

// ---- levels

void GameUserInfoLevelItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(level_dropdown, Bind<&GameUserInfoLevelItem::ShowLevel>(this));
}

void GameUserInfoLevelItem::SetLevels(std::vector<Level> levels, const BattleSummaries& summaries) {
    levels_ = std::move(levels);
    summaries_ = summaries;
    int last = 0;
    std::vector<std::string> names;
    for (const Level& level : levels_) {
        if (summaries_.Has(level.id)) last = static_cast<int>(names.size());
        names.push_back(level.name);
    }
    level_dropdown->SetOptions(std::move(names));
    level_dropdown->SetValueSilently(last);
    ShowLevel(last);
}

void GameUserInfoLevelItem::ShowLevel(int index) {
    const auto place = static_cast<size_t>(index);
    const S2C_BattleStatisticsSummary* known =
        place < levels_.size() ? summaries_.Find(levels_[place].id) : nullptr;
    const S2C_BattleStatisticsSummary summary = known ? *known : S2C_BattleStatisticsSummary();
    ShowNumber(AllNum, summary.total_count);
    ShowNumber(PassNum, summary.total_win_count);
    ShowNumber(OutOddsNum, summary.gold_damage_ratio.ToText(),
               GameUtils::GetSimpleValue(summary.gold_damage_ratio));
    ShowNumber(fightingNum, summary.fight_power);
    ShowNumber(PassCountNum, summary.max_wave);
}

void GameUserInfoEndlessItem::SetData(const BattleSummaries& endlessdata) {
    std::vector<Level> levels;
    for (const EndlessLevelInfo& level : EndlessLevelCampaignConfigManager::Instance().GetLevelInfos())
        levels.push_back({level.level, TextOf(level.name)});
    SetLevels(std::move(levels), endlessdata);
}

void GameUserInfoGveItem::OnShow() {
    GameUserInfoLevelItem::OnShow();
    Listen(hall_dropdown, Bind<&GameUserInfoGveItem::ChooseHall>(this));
}

void GameUserInfoGveItem::SetData(const Shown& shown) {
    shown_ = shown;
    ishall_ = false;
    hall_dropdown->SetOptions({TextOf("PROFILE_USUAL_LEVELS"), TextOf("PROFILE_HARD_LEVELS")});
    hall_dropdown->SetValueSilently(0);
    Fill();
}

void GameUserInfoGveItem::ChooseHall(int value) {
    if (value == 1 && !Store<CampaignProgress>().IsHasHallByChapter(shown_.chapter)) {
        hall_dropdown->SetValueSilently(0);
        return UIUtils::ShowTip("SYSTEM_TIPS_825");
    }
    ishall_ = value == 1;
    Fill();
}

void GameUserInfoGveItem::Fill() {
    const std::optional<ChapterInfo> chapter = Store<CampaignProgress>().GetChapterInfo(shown_.chapter, true);
    std::vector<Level> levels;
    if (chapter) {
        for (const LevelOpenData& level : ishall_ ? chapter->hallLevelList : chapter->levelList) {
            const LevelInfo* info = LevelCampaignConfigManager::Instance().GetLevelInfo(level.levelID);
            if (!info) continue;
            levels.push_back({level.levelID, TextOf(info->chapters_name) + "  " + TextOf(info->name)});
        }
    }
    SetLevels(std::move(levels), shown_.summaries);
}

// ---- the page

void GameUserInfoPageUI::Ask() {
    ShowParts(false);  // empty they would say that he has never fought
    battles_.Ask(*this, C2S_MESSAGE_TYPE::BATTLE_STATISTICS_SUMMARY, {.session_id = session_id},
                 S2C_MESSAGE_TYPE::BATTLE_STATISTICS_SUMMARY, Bind<&GameUserInfoPageUI::Take>(this));
}

void GameUserInfoPageUI::Take(const S2C_BattleStatisticsSummarys& all) {
    constexpr int32_t normal = 0, fair = 1;  // arenas
    pvpItem->SetData(normal, all.pvp_summarys);
    fair_pvpItem->SetData(fair, all.fair_pvp_summarys);
    endlessItem->SetData(all.gve_endless_summarys);
    std::vector<GameUserInfoGveItem::Shown> chapters;
    for (int32_t chapter = 1; chapter <= Store<CampaignProgress>().GetChapterNum(false); ++chapter)
        chapters.push_back({chapter, all.gve_summarys});
    FillLater(gveList, [list = gveList, chapters] {
        list->SetData(chapters);
        list->SetNormalizedPosition(0);  // the latest ones are seen first
    });
    ShowParts(true);
}

void GameUserInfoPageUI::ShowParts(bool are_known) {
    pvpItem.SetActive(are_known);
    fair_pvpItem.SetActive(are_known);
    endlessItem.SetActive(are_known);
    gveList.SetActive(are_known);
}

}  // namespace game
