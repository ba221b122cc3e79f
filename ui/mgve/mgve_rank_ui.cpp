#include "ui/mgve/mgve_rank_ui.h"

#include <algorithm>
#include <string>

#include "app/stores/server.h"
#include "app/stores/user_db_manager.h"
#include "app/text/game_utils.h"
#include "app/text/labels.h"
#include "app/text/reward_lists.h"
#include "app/text/text_of.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/mgve.h"
#include "ui/base/ui_utils.h"
#include "ui/ranks/rank_prizes_ui.h"
#include "ui/ranks/run_facts.h"

namespace game {

FIELDS(MGVEWaveRewardItem, rewardItem, progress_bar, progress_text, can_receive_gob, received_gob, btn_click);
FIELDS(MGVEWaveRewardUI, wave_text, waveRewardListAdapter);
FIELDS(MGVERankUI, btn_current_server, btn_full_server, btn_reward, board, waveRewardUI);

namespace {

int32_t WaveOf(int32_t index) {
    const auto& rewards = MGveLevelCampaignConfigManager::Instance().GetWaveRewards();
    return FieldOf(RowAt(rewards, index), &MGveWaveRewardVO::wave);
}

}  // namespace

// ---- waves

void MGVEWaveRewardItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_click, Bind<&MGVEWaveRewardItem::ReceiveBtnClick>(this));
}

void MGVEWaveRewardItem::SetData(const MGVEWaveReward& reward) {
    const MGveWaveRewardVO* row = MGveLevelCampaignConfigManager::Instance().GetWaveReward(reward.index);
    const int32_t before = WaveOf(reward.index - 1);
    wave_ = FieldOf(row, &MGveWaveRewardVO::wave);
    progress_text->SetValue(reward.is_boss ? TextOf("SYSTEM_TIPS_698") : engine::Concat(wave_));
    const int32_t way = std::max(wave_ - before, 1);
    progress_bar->SetValue(
        std::clamp(static_cast<float>(reward.current_wave - before) / static_cast<float>(way), 0.f, 1.f));
    const RewardLists::AnyInfos goods =
        row ? RewardLists::GetAnyInfoList(row->resource_rewards, row->item_rewards) : RewardLists::AnyInfos();
    rewardItem.SetActive(!goods.empty());
    if (!goods.empty()) rewardItem->SetData(goods.front());
    const bool is_reached = reward.current_wave >= wave_;
    received_gob.SetActive(is_reached && reward.is_received);
    can_receive_gob.SetActive(is_reached && !reward.is_received);
    btn_click.SetActive(is_reached && !reward.is_received);
}

void MGVEWaveRewardItem::ReceiveBtnClick() {
    Server::Send(C2S_MESSAGE_TYPE::MGVE_RECEIVE_WAVE_REWARDS, {.int_value = wave_});
    LockUntilAnswer(btn_click, {S2C_MESSAGE_TYPE::MGVE_RECEIVE_WAVE_REWARDS});
}

void MGVEWaveRewardUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(S2C_MESSAGE_TYPE::MGVE_RECEIVE_WAVE_REWARDS, [this](const S2C_MGVEEntrance& now) {
        SetData(now.info.max_wave, now.info.received_wave_rewards);
    });
    Listen(S2C_MESSAGE_TYPE::MGVE_RECEIVE_WAVE_REWARDS_ERROR, &UIUtils::ShowRefusal);
}

void MGVEWaveRewardUI::SetData(int32_t wave, const std::vector<int32_t>& received_wave_rewards) {
    const auto count =
        static_cast<int32_t>(MGveLevelCampaignConfigManager::Instance().GetWaveRewards().Count());
    wave_text->SetValue(engine::Concat(wave));
    rewards_.clear();
    target_ = 0;
    for (int32_t index = 0; index < count; ++index) {
        const bool is_received =
            std::ranges::find(received_wave_rewards, WaveOf(index)) != received_wave_rewards.end();
        if (wave >= WaveOf(index) && !is_received) target_ = index;
        rewards_.push_back({index, index == count - 1, wave, is_received});
    }
    FillLater(waveRewardListAdapter, Bind<&MGVEWaveRewardUI::Fill>(this));
}

void MGVEWaveRewardUI::Fill() {
    waveRewardListAdapter->SetData(rewards_);
    waveRewardListAdapter->ScrollTo(target_);
}

// ---- places

void MGVERankUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_current_server, [this] { SetPage(current_server); });
    Listen(btn_full_server, [this] { SetPage(full_server); });
    Listen(btn_reward, &MGVERankRewardUI::Open);
    Listen(S2C_MESSAGE_TYPE::MGVE_INFO, Bind<&MGVERankUI::Init>(this));
}

void MGVERankUI::Init(const S2C_MGVEEntrance& data) {
    current_rank_list_info_ = data.rank_list;
    UpdateWaveReward(data.info.max_wave, data.info.received_wave_rewards);
    current_page_ = nothing;
    SetPage(current_server);
}

void MGVERankUI::SetPage(int32_t page) {
    if (std::exchange(current_page_, page) == page) return;
    btn_current_server->SetStyle(page == current_server ? Button::Style::Chosen : Button::Style::Quiet);
    btn_full_server->SetStyle(page == full_server ? Button::Style::Chosen : Button::Style::Quiet);
    board->question.Forget();
    if (page == current_server) return SetRankList(current_rank_list_info_);
    board->question.Ask(*this, C2S_MESSAGE_TYPE::MGVE_ALL_SERVER_RANK_LIST, {},
                        S2C_MESSAGE_TYPE::MGVE_ALL_SERVER_RANK_LIST, Bind<&MGVERankUI::SetRankList>(this));
}

void MGVERankUI::SetRankList(const S2C_MGVERankListInfo& info) {
    board->Show(info.rank_list, &MGVERankUI::LineOf, LineOf(info.self_info, info.self_ranking));
}

RankLine MGVERankUI::LineOf(const S2C_MGVERankPlayerInfo& player, int32_t rank) {
    const int32_t server = player.session_id > 0 ? player.server_id : OwnCard().server_id;
    RankLine line{.rank = rank,
                  .player = CardOf(player),
                  .facts = {},
                  .score = TextOf("SYSTEM_TIPS_1170"),
                  .has_plain_name = true};
    line.facts = UserDBManager::Instance().GetServerName(server);
    if (player.wave_index == 0) return line;
    const bool has_won = player.damage > engine::BigInt();
    line.facts = RunFacts::Join(
        {line.facts, has_won ? TextOf("SYSTEM_TIPS_47") : "", GameUtils::GetTimeDownSec(player.use_time)});
    line.score = has_won ? TextOf("GVE_FINAL_FIRST_AWARD_STR") + GameUtils::GetSimpleValue(player.damage)
                         : Labels::HeldUntil(player.wave_index);
    return line;
}

engine::BigInt MGVERankUI::GetDamage(const engine::BigInt& score) {
    constexpr int64_t most_zeros = 18;
    const engine::BigInt digits(10'000);
    if (score < digits) return score;
    engine::BigInt damage = score % digits;
    const engine::BigInt zeros = score / digits;
    for (int64_t zero = 0; zero < most_zeros && engine::BigInt(zero) < zeros; ++zero) damage *= 10;
    return damage;
}

void MGVERankRewardUI::Open() {
    const auto& table = MGveLevelCampaignConfigManager::Instance();
    RankPrizesUI::Page here{.name = TextOf("SYSTEM_TIPS_1479"), .prizes = {}};
    for (const MGveRankRewardVO* tier : AllRows(table.GetCurrentServerRewards())) {
        here.prizes.push_back(RankPrize::Of(
            tier->rank, tier->type, RewardLists::GetAnyInfoList(tier->resource_rewards, tier->item_rewards)));
    }
    RankPrizesUI::Page everywhere{.name = TextOf("SYSTEM_TIPS_1481"), .prizes = {}};
    for (const MGVEFullServerRewardVO* tier : AllRows(table.GetFullServerRewards())) {
        std::vector<ItemAnyInfo> ornaments;
        for (const int32_t id : tier->ornaments) ornaments.push_back(ItemAnyInfo::OfItem(id, 1));
        // Later tiers are for several places together.
        const bool is_one = tier->rank.size() == 1;
        everywhere.prizes.push_back(
            RankPrize::Of(is_one ? tier->rank[0] : 0, tier->rank, std::move(ornaments)));
    }
    RankPrizesUI::Open(TextOf("MGVE_REWARDS"), "", {here, everywhere});
}

}  // namespace game
