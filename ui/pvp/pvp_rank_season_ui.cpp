#include "ui/pvp/pvp_rank_season_ui.h"

#include "app/text/text_of.h"
#include "config/managers/levels/pvp_level_campaign_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(PvpRankSeasonChangeUI, season_text, desc_text, rankIconItem, continue_button);
FIELDS(PvpRankSeasonUI, close_button, rank_condition_text, rank_value_text, win_condition_text,
       win_value_text, skinRewardIcons, need_text, seasonRewardIcons,
       In(rank_reward_gob, rank_reward_text, rewardIcons));

// ---- a new season

void PvpRankSeasonChangeUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(continue_button, Bind<&PvpRankSeasonChangeUI::Continue>(this));
}

void PvpRankSeasonChangeUI::Open(const S2C_SeasonChange& info) {
    changes_.push_back(info);
    if (changes_.size() > 1) return;  // behind the one that he reads
    step_ = 0;
    Object().SetActive(true);
    Draw();
}

void PvpRankSeasonChangeUI::Draw() {
    constexpr int32_t fair = 1;  // arena
    const bool is_new = step_ == 1;
    const S2C_SeasonChange& info = changes_.front();
    const std::string season = std::to_string(is_new ? info.now_season_id : info.now_season_id - 1);
    season_text->SetValue(
        engine::Concat(TextOf("PVP_SEASON", {season}), "  ",
                       TextOf(info.arena_type == fair ? "SYSTEM_TIPS_1473" : "SYSTEM_TIPS_43")));
    desc_text->SetValue(TextOf(is_new ? "SYSTEM_TIPS_458" : "SYSTEM_TIPS_457", {season}));
    rankIconItem->SetRankData(info.arena_type, is_new ? info.now_rank_level_info : info.pre_rank_level_info,
                              false);
}

void PvpRankSeasonChangeUI::Continue() {
    if (++step_ > 1) {
        changes_.erase(changes_.begin());
        step_ = 0;
    }
    changes_.empty() ? Close() : Draw();
}

// ---- what it brings

void PvpRankSeasonUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&PvpRankSeasonUI::Close>(this));
}

void PvpRankSeasonUI::SetData(int32_t rank, int32_t win_count) {
    const PVPLevelCampaignConfigManager& ranks = PVPLevelCampaignConfigManager::Instance();
    const PVPLevelCampaignConfigVO& season = ranks.GetPVPLevelCampaignConfigVO();
    const auto name_of = [&](int32_t id) {
        return TextOf(FieldOf(RowAt(ranks.GetRanks(), id), &PvpRank::name));
    };
    const tolvi::Rows<ItemRewardConfigVO> no_items;
    Object().SetActive(true);
    skinRewardIcons->SetData(season.skin_reward, no_items);
    rank_condition_text->SetValue(TextOf("SYSTEM_TIPS_58", {name_of(season.pvp_rank_id)}));
    rank_value_text->SetValue(rank >= season.pvp_rank_id ? "1/1" : "0/1");
    win_condition_text->SetValue(TextOf("SYSTEM_TIPS_57", {std::to_string(season.season_win_count)}));
    win_value_text->SetValue(engine::Concat(win_count, '/', season.season_win_count));
    const PvpRank* own = RowAt(ranks.GetRanks(), rank);
    seasonRewardIcons->SetData(own ? own->season_reward : tolvi::Rows<ResourceCountVO>(), no_items);
    need_text->SetValue(TextOf("SYSTEM_TIPS_55") + name_of(rank) + TextOf("SYSTEM_TIPS_56"));
}

void PvpRankSeasonUI::SetNextBox(const PvpSeasonBoxAward* box) {
    rank_reward_gob.SetActive(box != nullptr);
    if (!box) return;
    const std::string& rank = PVPLevelCampaignConfigManager::Instance().GetRankName(box->rank_point);
    rank_reward_text->SetValue(TextOf("PVP_NEXT_BOX", {TextOf(rank), TextOf(box->name)}));
    rewardIcons->SetData(box->resource_reward, box->item_reward);
}

}  // namespace game
