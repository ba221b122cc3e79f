#include "ui/endless/endless_today_waves.h"

#include <algorithm>

#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/reward_lists.h"
#include "app/text/text_of.h"
#include "config/constants/system_config_id.h"
#include "config/managers/items/item_config_manager.h"
#include "config/managers/lobby/system_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/templates/picture_loader.h"
#include "net/messages/endless.h"
#include "ui/base/ui_utils.h"
#include "ui/endless/endless_events.h"
#include "ui/endless/endless_levels.h"

namespace game {

FIELDS(EndlessTodayWaveItem, next_gob, wave_text, wave_bar, reward_icon, receivedImg, show_info_button);
FIELDS(EndlessWaveRewardTipUI, wave_text, rewardIcons, btn_close);
FIELDS(EndlessSweepUI, title_text, note_text, cost_item, In(num_gob, num_text), sweep_button);

namespace {

std::vector<ItemAnyInfo> BandRewardsOf(const StageRewardInfo& band) {
    std::vector<ItemAnyInfo> rewards = RewardLists::GetAnyInfoList(band.resource_rewards, band.item_rewards);
    RewardLists::ListClearRepeat(rewards);
    RewardLists::SortRewards(rewards);
    return rewards;
}

}  // namespace

// ---- a band

float EndlessTodayWaveModel::Share() const {
    if (curwave <= minwave) return 0;
    if (curwave > maxwave || maxwave <= minwave) return 1;
    return static_cast<float>(curwave - minwave) / static_cast<float>(maxwave - minwave);
}

std::vector<EndlessTodayWaveModel> EndlessTodayWaveModel::Of(int32_t level, int32_t received, int32_t key) {
    std::vector<EndlessTodayWaveModel> rows;
    for (const StageRewardInfo* band : EndlessLevels::BandsOf(level, key)) {
        rows.push_back({.index = static_cast<int32_t>(rows.size()),
                        .level = level,
                        .maxwave = band->wave_max,
                        .minwave = rows.empty() ? 0 : rows.back().maxwave,
                        .curwave = received,
                        .received = received >= band->wave_min,
                        .use_key_id = key});
    }
    return rows;
}

void EndlessTodayWaveItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(show_info_button, Bind<&EndlessTodayWaveItem::ShowReward>(this));
}

void EndlessTodayWaveItem::SetData(const EndlessTodayWaveModel& model) {
    model_ = model;
    wave_text->SetValue(engine::Concat(model.maxwave, TextOf("SYSTEM_TIPS_38")));
    wave_bar->SetValue(model.Share());
    receivedImg.SetActive(model.received);
    next_gob.SetActive(!model.received && model.curwave >= model.minwave);

    const SystemVO* icons =
        SystemConfigManager::Instance().GetSystemVOByIndex(SYSTEMCONFIG_ID::ENDLESS_REWARD_BOX_ICON);
    const int32_t item = icons ? ItemAt(icons->param, model.level - 1) : 0;
    ShowAsset(reward_icon, FieldOf(ItemConfigManager::Instance().GetItemInfoByID(item), &ItemInfo::icon));
    EVENT_DEFINE::ENDLESS_SWEEP_REWARD_TIP.Raise(model.maxwave, Object());
}

void EndlessTodayWaveItem::ShowReward() const {
    EVENT_DEFINE::ENDLESS_REWARDTIP_OPEN.Raise(model_.index);
}

// ---- what it brings

void EndlessWaveRewardTipUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&EndlessWaveRewardTipUI::Close>(this));
}

void EndlessWaveRewardTipUI::Open(int32_t level, int32_t index) {
    Object().SetActive(true);
    const auto bands = EndlessLevels::BandsOf(level, EndlessLevels::no_key);
    const bool is_there = index >= 0 && static_cast<size_t>(index) < bands.size();
    const StageRewardInfo* band = is_there ? bands[static_cast<size_t>(index)] : nullptr;
    wave_text->SetValue(band ? TextOf("SYSTEM_TIPS_1119", {std::to_string(band->wave_max)}) : std::string());
    rewardIcons->SetShowName(true, true);
    rewardIcons->SetData(band ? BandRewardsOf(*band) : std::vector<ItemAnyInfo>());
}

// ---- without a battle

void EndlessSweepUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(sweep_button, Bind<&EndlessSweepUI::SweepClick>(this));
    Listen(EVENT_DEFINE::REFRESH_USER_CARDBACKPACK, Bind<&EndlessSweepUI::SetItemData>(this));
    Listen(S2C_MESSAGE_TYPE::EGVE_REWARD_SWEEP_POWER_ERROR, engine::Bind<&UIUtils::ShowRefusal>());
}

void EndlessSweepUI::Open(int32_t level) {
    level_ = level;
    const EndlessLevelInfo* info = EndlessLevels::InfoOf(level);
    const bool can_sweep = info && !info->use_sweep_item.Empty();
    Object().SetActive(can_sweep);
    if (!can_sweep) return;
    const CampaignProgress& progress = Store<CampaignProgress>();
    const int32_t alone = progress.EndlessSinglePassWave(level);
    const bool is_deep_enough = alone >= info->sweep_limit;
    title_text->SetValue(TextOf(is_deep_enough ? "ENDLESS_SWEEP" : "ENDLESS_SWEEP_CLOSED",
                                {std::to_string(is_deep_enough ? alone : info->sweep_limit)}));
    // Rewards that today's battles have already brought aren't paid again.
    const bool is_all_paid = is_deep_enough && progress.EndlessGetMaxWave(level) >= alone;
    note_text->SetValue(TextOf(progress.EndlessSweepTimes(level) > 0 ? "ENDLESS_SWEPT"
                               : is_all_paid                         ? "KEY_ERROR_2223"
                                                                     : "ENDLESS_SWEEP_NOTE"));
    SetItemData();
}

void EndlessSweepUI::SetItemData() {
    const EndlessLevelInfo* info = EndlessLevels::InfoOf(level_);
    if (!info || info->use_sweep_item.Empty()) return;
    const ItemRewardConfigVO& cost = info->use_sweep_item[0];
    cost_item->SetCostItemData(cost, false);
    num_text->SetValue(engine::Concat(Store<Backpack>().GetItemNumByConfigyID(cost.id)));
}

void EndlessSweepUI::SweepClick() {
    const EndlessLevelInfo* info = EndlessLevels::InfoOf(level_);
    if (!info) return;
    const CampaignProgress& progress = Store<CampaignProgress>();
    if (progress.EndlessSinglePassWave(level_) < info->sweep_limit)
        return UIUtils::ShowTip("SYSTEM_TIPS_1363");
    if (progress.EndlessSweepTimes(level_) >= 1) return UIUtils::ShowTip("SYSTEM_TIPS_1365");
    if (!Store<Backpack>().ItemIsEnough(info->use_sweep_item)) return UIUtils::ShowTip("SYSTEM_TIPS_1364");
    Server::Send(C2S_MESSAGE_TYPE::EGVE_REWARD_SWEEP_POWER, {.int_value = level_});
    LockUntilAnswer(sweep_button,
                    {S2C_MESSAGE_TYPE::GET_ALCHEMY_INFO, S2C_MESSAGE_TYPE::EGVE_REWARD_SWEEP_POWER_ERROR});
}

}  // namespace game
