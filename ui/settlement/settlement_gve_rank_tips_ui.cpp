#include "ui/settlement/settlement_gve_rank_tips_ui.h"

#include <algorithm>
#include <string>

#include "app/services/sound_play_manager.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "app/text/game_utils.h"
#include "app/text/labels.h"
#include "app/text/text_of.h"
#include "engine/scene/runtime.h"
#include "ui/main/hall_events.h"

namespace game {

void SettlementGveRankItem::ListFields(engine::FieldList& list) {
    list.Add(NAMED_FIELDS(choose_gob, rank_gobs, rank_text, no_rank_list));
    PlayerRow::ListFields(list);
    list.Add(
        NAMED_FIELDS(server_name, gve_level_text, time_text, date_text, In(final_damage_obj, final_damage)));
}
FIELDS(SettlementGveRankTipsUI, title_text, In(item_parent, rank_item), close_button);

namespace {

constexpr float wait = 1, flight = 0.5f;  // seconds

}  // namespace

void SettlementGveRankItem::SetData(const S2C_GVERankUpPlayerInfo& info) {
    PlayerRow::SetData(CardOf(info));
    choose_gob.SetActive(info.session_id == Store<UserCurrentDBVO>().session_id);
    const bool has_rank = info.cur_rank > 0;
    no_rank_list.SetActive(!has_rank);
    rank_text->SetValue(has_rank ? std::to_string(info.cur_rank) : "");
    for (int32_t i = 0; i < static_cast<int32_t>(rank_gobs.size()); ++i)
        rank_gobs[static_cast<size_t>(i)].SetActive(i + 1 == info.cur_rank);
    server_name->SetValue(UserDBManager::Instance().GetServerName(info.server_id));

    const auto fighter =
        std::find_if(info.player_arr.begin(), info.player_arr.end(),
                     [&](const auto& player) { return player.session_id == info.session_id; });
    const bool has_damage = fighter != info.player_arr.end() && fighter->damage > 0;
    final_damage_obj.SetActive(has_damage);
    if (has_damage) final_damage->SetValue(GameUtils::GetSimpleValue(fighter->damage));

    const bool has_fought = info.wave_index != 0;
    gve_level_text->SetValue(!has_fought   ? ""
                             : info.is_win ? TextOf("SYSTEM_TIPS_47")
                                           : Labels::HeldUntil(info.wave_index));
    time_text->SetValue(has_fought ? GameUtils::GetTimeDownMillSec(info.waste_time) : "");
    date_text->SetValue(has_fought ? GameUtils::GetDateText(info.result_time) : "");
}

void SettlementGveRankTipsUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&SettlementGveRankTipsUI::OnClose>(this));
}

void SettlementGveRankTipsUI::Open(const S2C_GVERankUpListInfo& rank, int32_t num) {
    Object().SetActive(true);
    title_text->SetValue(TextOf(num == 1 ? "SYSTEM_TIPS_988" : "SYSTEM_TIPS_989"));
    ranking_ = rank.info_list;
    old_rank_ = rank.last_self_rank;
    const auto self = std::find_if(ranking_.begin(), ranking_.end(), [](const auto& player) {
        return player.session_id == Store<UserCurrentDBVO>().session_id;
    });
    self_ = static_cast<size_t>(self - ranking_.begin());
    const bool has_risen = self_ + 1 < ranking_.size();
    time_left_ = has_risen ? wait + flight : 0;
    has_risen ? SetOldRank() : SetList();
    SoundPlayManager::Instance().PlayFunctionSound(336);
}

// The rows are made in the new order, and then moved to their old places.
void SettlementGveRankTipsUI::SetOldRank() {
    Ranking before = ranking_;
    const int32_t new_rank = before[self_].cur_rank;
    for (S2C_GVERankUpPlayerInfo& player : before) {
        if (player.cur_rank > new_rank) --player.cur_rank;
    }
    before[self_].cur_rank = old_rank_;
    rows_.Show(rank_item, before, &SettlementGveRankItem::SetData);
    if (const auto own = rows_[static_cast<int>(self_)]) own->Object().MoveToFront();
    Place(1);
}

void SettlementGveRankTipsUI::SetList() {
    rows_.Show(rank_item, ranking_, &SettlementGveRankItem::SetData);
    Place(0);
}

// Moves each row; `way` is the part of the way from its old place that is still ahead.
void SettlementGveRankTipsUI::Place(float way) {
    constexpr float pitch = 68;  // points from row to row
    const auto last = static_cast<float>(ranking_.size()) - 1;
    const engine::Vec2 first = engine::Area::Of(rank_item->Object())->Position();
    for (int i = 0; i < rows_.Count(); ++i) {
        const auto row = rows_[i];
        const auto now = static_cast<float>(i);
        const auto self = static_cast<float>(self_);
        const float before = now == self ? last : now > self ? now - 1 : now;
        const engine::Vec2 below = {0, pitch * (now + (before - now) * way)};
        if (row) engine::Area::Of(row->Object())->SetPosition(first - below);
    }
}

void SettlementGveRankTipsUI::OnStep() {
    if (time_left_ <= 0) return;
    time_left_ -= static_cast<float>(engine::Runtime::Current().Clock().delta);
    if (time_left_ <= 0) return SetList();
    Place(std::min(time_left_ / flight, 1.0f));
}

void SettlementGveRankTipsUI::OnClose() {
    Object().SetActive(false);
    EVENT_DEFINE::POP_TIPUI_CLOSE.Raise();
}

}  // namespace game
