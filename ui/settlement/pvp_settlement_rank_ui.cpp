#include "ui/settlement/pvp_settlement_rank_ui.h"

#include <algorithm>
#include <string>
#include <utility>

#include "app/stores/player/data_state_manager.h"
#include "app/stores/player/held_records.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/pvp_ranks.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/constants/game_mode.h"
#include "config/managers/levels/pvp_level_campaign_config_manager.h"
#include "engine/animation/tween.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "ui/main/level_up_tips.h"

namespace game {

FIELDS(PvpSettlementRankUI, result_text, result_value, In(keep_gob, keep_text, keep_value_text), rankIconItem,
       standings_point_bar, standings_point_text, continue_button, rankRewardUI);

namespace {

// Reasons for points.
enum class PointKind : int32_t { victory = 1, victories_in_a_row = 2, defeat = 3 };

const PvpRankV2* RankOf(const S2C_PVPRankLevelInfo& info) {
    return PVPLevelCampaignConfigManager::Instance().GetRankV2VO(info.rank_level);
}
// Hands the rank to its store, which hasn't got it so far: otherwise other screens would show it before this
// page.
void TakeHeldRank() {
    Store<PvpRanks>().SetPvpRankInfo(Store<HeldRecords>().getPVPRankInfo);
}

}  // namespace

void PvpSettlementRankUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(continue_button, Bind<&PvpSettlementRankUI::ContinueBtnClick>(this));
}
void PvpSettlementRankUI::OnHide() {
    engine::StopTween(std::exchange(change_, 0));
    rankIconItem->rankStarItem->Stop();
    if (std::exchange(is_changing_, false)) TakeHeldRank();
    BasicUIScreen::OnHide();
}

void PvpSettlementRankUI::Open(const S2C_PVPBattleResult& battle, bool is_win) {
    constexpr float seconds = 1.5f;
    engine::StopTween(std::exchange(change_, 0));
    battle_ = battle;
    is_changing_ = true;
    Object().SetActive(true);
    rankRewardUI.SetActive(false);
    const auto points_for = [&](PointKind kind) {
        const int32_t* points = battle_.protect_point_add_types.Find(static_cast<int32_t>(kind));
        return points ? engine::Concat(*points < 0 ? "" : "+", *points) : std::string();
    };
    result_text->SetValue(TextOf(is_win ? "SYSTEM_TIPS_63" : "SYSTEM_TIPS_64"));
    result_value->SetValue(points_for(is_win ? PointKind::victory : PointKind::defeat));
    result_value->SetColor(is_win ? engine::look::good : engine::look::note);
    const std::string for_row = is_win ? points_for(PointKind::victories_in_a_row) : "";
    keep_gob.SetActive(!for_row.empty());
    keep_text->SetValue(engine::Concat(battle_.keep_win_count, TextOf("SYSTEM_TIPS_62")));
    keep_value_text->SetValue(for_row);

    ShowRank(battle_.pre_rank_level_info);
    // After a victory that used up the points, the bar first fills. One that doesn't count changes nothing.
    const int32_t before = battle_.pre_protect_point, now = battle_.protect_point;
    const int32_t full = FieldOf(RankOf(battle_.pre_rank_level_info), &PvpRankV2::win_max);
    const bool has_risen = battle_.rank_level_info != battle_.pre_rank_level_info;
    const int32_t target = is_win && (now < before || (now == 0 && has_risen)) ? full : now;
    const auto from = static_cast<float>(before);
    const float way = static_cast<float>(target) - from;
    ShowPoints(from, battle_.pre_rank_level_info);
    const auto count = [this, from, way] {
        return [this, from, way](float progress) {
            ShowPoints(from + way * progress, battle_.pre_rank_level_info);
        };
    };
    change_ = engine::PlayTween(
        engine::Tween(*this, seconds, count).WhenDone(Bind<&PvpSettlementRankUI::ChangeBadge>(this)));
}

void PvpSettlementRankUI::ShowPoints(float points, const S2C_PVPRankLevelInfo& rank) {
    const int32_t limit = FieldOf(RankOf(rank), &PvpRankV2::win_max);
    standings_point_bar->SetValue(points / static_cast<float>(std::max(limit, 1)));
    standings_point_text->SetValue(engine::Concat(static_cast<int32_t>(points), '/', limit));
}

void PvpSettlementRankUI::ShowRank(const S2C_PVPRankLevelInfo& rank) {
    const bool is_fair = battle_.mode == static_cast<int32_t>(GameMode::pvp_fair);
    rankIconItem->SetRankData(is_fair ? 1 : 0, rank, true);
}

// Replaces the badge by that of the new rank.
void PvpSettlementRankUI::ChangeBadge() {
    constexpr float goes = 0.4f;
    const int32_t before = FieldOf(RankOf(battle_.pre_rank_level_info), &PvpRankV2::rank_notation);
    const int32_t now = FieldOf(RankOf(battle_.rank_level_info), &PvpRankV2::rank_notation);
    if (before == now) return ChangeStars();
    const float size = now > before ? 1.4f : 0.6f;
    change_ = engine::PlayTween(engine::ScaleTo(rankIconItem->rank_icon->Object(), {size, size, 1}, goes)
                                    .Ease(engine::easing::InOutCubic)
                                    .WhenDone(Bind<&PvpSettlementRankUI::ChangeStars>(this)));
}

void PvpSettlementRankUI::ChangeStars() {
    constexpr float settles = 0.2f;
    const S2C_PVPRankLevelInfo &before = battle_.pre_rank_level_info, &now = battle_.rank_level_info;
    const bool is_same = before.rank_level == now.rank_level;
    if (!is_same) DataStateManager::Instance().isAppStoreComment_PvpLevelUp = true;
    ShowRank(now);
    engine::PlayTween(engine::ScaleTo(rankIconItem->rank_icon->Object(), {1, 1, 1}, settles));
    if (!rankIconItem->rankStarItem.Active() || now.rank_level < before.rank_level) return Finish();
    rankIconItem->rankStarItem->SetStarUp(is_same ? before.rank_star : 0, now.rank_star,
                                          Bind<&PvpSettlementRankUI::Finish>(this));
}

void PvpSettlementRankUI::Finish() {
    is_changing_ = false;
    ShowPoints(static_cast<float>(battle_.protect_point), battle_.rank_level_info);
    TakeHeldRank();
    const S2C_UserReward* reward = RankReward();
    if (!reward) return;
    if (reward->rank_point_resource.empty() && reward->rank_point_item.empty()) {
        ShowPopTips();
        return;
    }
    rankRewardUI->Open({.resources = reward->rank_point_resource}, {.items = reward->rank_point_item});
}

const S2C_UserReward* PvpSettlementRankUI::RankReward() const {
    const auto own = std::ranges::find(battle_.users_reward, Store<UserCurrentDBVO>().session_id,
                                       &S2C_UserReward::session_id);
    return own == battle_.users_reward.end() ? nullptr : &*own;
}

void PvpSettlementRankUI::ContinueBtnClick() {
    engine::StopTween(std::exchange(change_, 0));
    if (!is_changing_) return Object().SetActive(false);
    rankIconItem->rank_icon->Object().SetLocalScale({1, 1, 1});
    ShowRank(battle_.rank_level_info);
    Finish();
}

}  // namespace game
