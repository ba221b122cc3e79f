#include "ui/ranks/rank_gve_ui.h"

#include <optional>
#include <string>

#include "app/stores/progress/campaign_progress.h"
#include "app/stores/settings.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "engine/templates/fields.h"
#include "net/messages/gve.h"
#include "ui/ranks/run_facts.h"
#include "ui/ranks/season_reward_preview_ui.h"

namespace game {

namespace {

std::string NameOf(int32_t level, std::string LevelInfo::*name) {
    return TextOf(FieldOf(LevelCampaignConfigManager::Instance().GetLevelInfo(level), name));
}

}  // namespace

void RankGveUI::ListFields(engine::FieldList& list) {
    RankPage::ListFields(list);
    list.Add(NAMED_FIELDS(numberButtons, chapterDropDown, levelDropDown, SeasonRewardBtn));
}

void RankGveUI::OnShow() {
    RankPage::OnShow();
    for (size_t type = 0; type < numberButtons.size(); ++type)
        Listen(numberButtons[type], [this, type] { SetPage(static_cast<int>(type)); });
    Listen(chapterDropDown, Bind<&RankGveUI::ChapterDropDownOnValueChanged>(this));
    Listen(levelDropDown, Bind<&RankGveUI::LevelDropDownOnValueChanged>(this));
    Listen(SeasonRewardBtn, [this] {
        EVENT_DEFINE::OPEN_SEASON_REWARD_PREVIEW_UI.Raise(curGveRankType == Enum_GveRankType::OneRank
                                                              ? Enumn_SeasonRewardType::Gve
                                                              : Enumn_SeasonRewardType::GveMore);
    });
}

void RankGveUI::Open() {
    curGveRankType = Enum_GveRankType::OneOverallRank;
    Object().SetActive(true);
    InitDropdown();
}

void RankGveUI::InitDropdown() {
    const CampaignProgress& progress = Store<CampaignProgress>();
    chapters_.clear();
    std::vector<std::string> names;
    for (int32_t chapter = 1; chapter <= progress.GetChapterNum(false); ++chapter) {
        const std::optional<ChapterInfo> info = progress.GetChapterInfo(chapter, false);
        if (!info || info->levelList.empty()) continue;
        std::vector<int32_t>& levels = chapters_.emplace_back();
        for (const LevelOpenData& level : info->levelList) levels.push_back(level.levelID);
        names.push_back(NameOf(levels.front(), &LevelInfo::chapters_name));
    }
    chapterDropDown->SetOptions(std::move(names));
    chapterDropDown->SetValueSilently(0);
    ChapterDropDownOnValueChanged(0);
}

void RankGveUI::ChapterDropDownOnValueChanged(int chapter) {
    std::vector<std::string> names;
    for (const int32_t level : ItemAt(chapters_, chapter)) names.push_back(NameOf(level, &LevelInfo::name));
    levelDropDown->SetOptions(std::move(names));
    levelDropDown->SetValueSilently(0);
    LevelDropDownOnValueChanged(0);
}

void RankGveUI::LevelDropDownOnValueChanged(int level) {
    curLevel_ = ItemAt(ItemAt(chapters_, chapterDropDown->Value()), level);
    const std::vector<int32_t>& rewarded = SettingList(SYSTEMCONFIG_ID::GVE_REWARD_LEVELS);
    SeasonRewardBtn.SetActive(std::ranges::find(rewarded, curLevel_) != rewarded.end());
    SetPage(static_cast<int>(curGveRankType));
}

void RankGveUI::SetPage(int type) {
    curGveRankType = static_cast<Enum_GveRankType>(type);
    Mark(numberButtons, type);
    for (const Widget<engine::DropDown>& choice : {chapterDropDown, levelDropDown})
        choice.SetActive(curGveRankType != Enum_GveRankType::OneOverallRank);
    EVENT_DEFINE::RANK_SELECT_PLAYER_RECOMMENDBATTLE.Raise(curLevel_);
    Ask();
}

void RankGveUI::SendRequest() {
    const auto take = Bind<&RankGveUI::GetedRankList>(this);
    const auto refused = Bind<&RankGveUI::TakeRefusal>(this);
    if (curGveRankType == Enum_GveRankType::OneOverallRank) {
        board->question.Ask(*this, C2S_MESSAGE_TYPE::GVE_RANK_LEVEL_LIST, {.type = 0, .chapter = curLevel_},
                            S2C_MESSAGE_TYPE::GVE_RANK_LEVEL_LIST, take,
                            {S2C_MESSAGE_TYPE::GVE_RANK_LEVEL_LIST_ERROR, refused});
    } else {
        board->question.Ask(*this, C2S_MESSAGE_TYPE::GVE_RANK_LIST,
                            {.type = static_cast<int32_t>(curGveRankType), .chapter = curLevel_},
                            S2C_MESSAGE_TYPE::GVE_RANK_LIST, take,
                            {S2C_MESSAGE_TYPE::GVE_RANK_LIST_ERROR, refused});
    }
}

void RankGveUI::GetedRankList(const S2C_GVERankListInfo& ranks) {
    // Rows are drawn while the player scrolls, and by then he may have asked for another board.
    const auto line = [is_overall = curGveRankType == Enum_GveRankType::OneOverallRank](
                          const S2C_GVERankPlayerInfo& run, int32_t rank) {
        return LineOf(run, rank, is_overall);
    };
    Show(ranks.info_list, line, line(ranks.self_info, ranks.self_ranking));
}

RankLine RankGveUI::LineOf(const S2C_GVERankPlayerInfo& run, int32_t rank, bool is_overall) {
    const RunFacts facts(run, GameMode::gve);
    return {.rank = rank,
            .player = CardOf(run),
            .facts = RunFacts::Join({facts.server,
                                     is_overall     ? (run.wave_index > 0 ? facts.level : "")
                                     : facts.is_won ? ""
                                                    : facts.damage,
                                     facts.date, facts.hurry}),
            .score = run.wave_index == 0 ? TextOf("SYSTEM_TIPS_1170")
                     : is_overall        ? facts.Outcome()
                                         : facts.Result(),
            .team = TeamOf(run),
            .is_run = true};
}

}  // namespace game
