#include "ui/ranks/pvp_rank_icon_item.h"

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "app/text/text_of.h"
#include "config/managers/levels/pvp_level_campaign_config_manager.h"
#include "engine/animation/tween.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/profile_records.h"

namespace game {

FIELDS(PvpRankStar, lit);
FIELDS(PvpRankStarItem, In(row_gob, stars));
FIELDS(PvpRankIconItem, rank_icon, rank_name_text, rankStarItem, In(high_rank_gob, high_stars_text));

void PvpRankStarItem::SetStar(int32_t total_star, int32_t star) {
    Stop();
    // Centres the stars, however many there are.
    engine::Area& row = *engine::Area::Of(*row_gob);
    const float free_places = static_cast<float>(most) - static_cast<float>(total_star);
    row.SetShift({row.Size().x * free_places / static_cast<float>(most) / 2, 0});
    for (size_t i = 0; i < stars.size(); ++i) stars[i].SetActive(static_cast<int32_t>(i) < total_star);
    Light(star);
}

void PvpRankStarItem::Light(int32_t star) {
    lit_ = star;
    for (size_t i = 0; i < stars.size(); ++i) {
        stars[i]->lit->Object().SetLocalScale({1, 1, 1});
        stars[i]->lit.SetActive(static_cast<int32_t>(i) < star);
    }
}

void PvpRankStarItem::SetStarUp(int32_t current_star, int32_t new_star, const Callback<void()>& done) {
    constexpr float seconds_a_star = 0.5f;
    const int32_t places = static_cast<int32_t>(stars.size());
    current_star = std::max(current_star, 0);
    new_star = std::max(new_star, 0);
    const auto star_at = [&](int32_t place) -> SceneObject& {
        return stars[static_cast<size_t>(place)]->lit->Object();
    };
    Stop();
    Light(current_star);
    lit_ = new_star;
    std::vector<engine::Tween> changes;
    for (int32_t i = current_star; i < std::min(new_star, places); ++i) {
        star_at(i).SetLocalScale({});
        star_at(i).SetActive(true);
        changes.push_back(
            engine::ScaleTo(star_at(i), {1, 1, 1}, seconds_a_star).Ease(engine::easing::OutCubic));
    }
    for (int32_t i = std::min(current_star, places); i-- > new_star;)
        changes.push_back(engine::ScaleTo(star_at(i), {}, seconds_a_star).Ease(engine::easing::InCubic));
    if (changes.empty()) return done();
    // Each star has its moment, as if all were lit from the first one on.
    const float begins = current_star < new_star ? static_cast<float>(current_star) * seconds_a_star : 0;
    change_ = engine::PlayTween(engine::InTurn(std::move(changes)).After(begins).WhenDone(done));
}

void PvpRankStarItem::Stop() {
    engine::StopTween(std::exchange(change_, 0));
    Light(lit_);
}

void PvpRankIconItem::SetRankData(const S2C_PVPArenaRankLevelInfo& info, bool is_show_stars) {
    SetRankData(info.arena_type, info.rank_level_info, is_show_stars);
}

void PvpRankIconItem::SetRankData(int32_t arena_type, const S2C_PVPRankLevelInfo& info, bool is_show_stars) {
    constexpr int32_t no_fixed_number = -1;
    const PvpRankV2* rank = RowAt(
        PVPLevelCampaignConfigManager::Instance().GetPVPLevelCampaignConfigVO().pvp2_rank, info.rank_level);
    const bool is_fair = arena_type != 0;
    SetAddressableRawImage(rank_icon, FieldOf(rank, is_fair ? &PvpRankV2::fair_icon : &PvpRankV2::icon));
    rank_name_text->SetValue(TextOf(FieldOf(rank, is_fair ? &PvpRankV2::fair_name : &PvpRankV2::name)));
    const int32_t total = FieldOf(rank, &PvpRankV2::rank_star);
    const bool has_stars = is_show_stars && rank && total != no_fixed_number;
    rankStarItem.SetActive(has_stars);
    high_rank_gob.SetActive(rank && !has_stars);
    if (has_stars) {
        rankStarItem->SetStar(total, info.rank_star);
    } else {
        high_stars_text->SetValue(std::to_string(info.rank_star));
    }
}

void PvpRankIconItem::SetRankLine(const S2C_PVPArenaRankLevelInfo& info) {
    SetRankData(info, false);
    high_rank_gob.SetActive(false);
    const std::string& name = rank_name_text->Value();
    if (name.empty()) return;
    const std::string stars = std::to_string(info.rank_level_info.rank_star);
    rank_name_text->SetValue(engine::Concat(name, ' ', TextOf("PVP_RANK_STARS", {stars})));
}

}  // namespace game
